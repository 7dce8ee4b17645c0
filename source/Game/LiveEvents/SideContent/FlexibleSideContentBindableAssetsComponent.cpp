/*
 * Narrows down which bindable assets the event provides: nothing without an active model, and the
 * banner only while the player is in this event's levels.
 */
#include "Game/EventKit/Components/EventBindableObjectComponent.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentLevelProgression.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Provides the out-of-moves popup's banner only in levels of the event's own world.
class FlexibleSideContentBindableAssetsComponent final : public EventBindableObjectComponent {
public:
    static void Describe(TypeDescription<FlexibleSideContentBindableAssetsComponent> type) {
        type.Base<EventBindableObjectComponent>();
    }

private:
    bool ShouldProvideAssetForManager(const ModelBindableObjectManager &manager) const override {
        const auto *model = ActiveModel<FlexibleSideContentGemModel>();
        // Every other location passes on the first condition alone. For DB_BANNER the current
        // model must be this very one, so a different side event doesn't get this banner.
        return model && (manager.Location() != BindableObjectLocation::DB_BANNER ||
                         FlexibleSideContentLevelProgression::CurrentGemModel() == model);
    }
};

DESCRIBED_TYPE(FlexibleSideContentBindableAssetsComponent, "Tarrowby.FlexibleSideContentBindableAssetsComponent")

}
