#include "Game/EventKit/Components/EventBindableObjectComponent.h"
#include "Game/EventKit/IEventTraits.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// For the card before a level: says what its win will bring, as long as it will.
class EventWinObjectComponent final : public EventBindableObjectComponent {
public:
    static void Describe(TypeDescription<EventWinObjectComponent> type) { type.Base<EventBindableObjectComponent>(); }

private:
    bool ShouldProvideAssetForManager(const ModelBindableObjectManager &) const override {
        const auto *const event = ActiveModel<IProgressEvent>();
        return event && event->CanMakeProgressOnLevelWin();
    }
};
DESCRIBED_TYPE(EventWinObjectComponent, "Tarrowby.EventWinObjectComponent")

}
