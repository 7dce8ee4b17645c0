/*
 * Decides whether a side-content event offers its assets to a bindable object manager. An active
 * IFlexibleSideContentGemModel is needed at any location, and DB_BANNER also needs the player to
 * be in the event's world.
 */
#include "Game/LiveEvents/EventBindableObjectComponent.h"
#include "Game/LiveEvents/FlexibleSideContent/IFlexibleSideContentGemModel.h"
#include "Game/LiveEvents/FlexibleSideContent/IFlexibleSideContentWorld.h"
#include "Game/Player/LevelProgression.h"
#include "Game/Player/User.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Its banner on the out-of-moves popup is only for the levels of its own world.
class FlexibleSideContentBindableAssetsComponent final : public EventBindableObjectComponent {
public:
    static void Describe(TypeDescription<FlexibleSideContentBindableAssetsComponent> type) {
        type.Base<EventBindableObjectComponent>();
    }

private:
    bool ShouldProvideAssetForManager(const ModelBindableObjectManager &manager) const override {
        return ActiveModel<IFlexibleSideContentGemModel>() &&
               (manager.Location() != BindableObjectLocation::DB_BANNER || IsPlayerInItsWorld());
    }

    // Compares addresses, not contents: the model that the flow service gives for the world's id
    // must be the very object that the user's progression manager has as its current one. False if
    // the event has no world or the service is missing.
    bool IsPlayerInItsWorld() const {
        const auto *world = ActiveModel<IFlexibleSideContentWorld>();
        const Norvex::ServiceRef<IFlexibleSideContentTransitionFlowService> worlds;
        return world && worlds &&
               worlds->GetModel(world->Uuid()).get() ==
                   &Norvex::ServiceRef<User>()->GetComponent<ILevelProgressionManager>()->CurrentModel();
    }
};

DESCRIBED_TYPE(FlexibleSideContentBindableAssetsComponent, "Tarrowby.FlexibleSideContentBindableAssetsComponent")

}
