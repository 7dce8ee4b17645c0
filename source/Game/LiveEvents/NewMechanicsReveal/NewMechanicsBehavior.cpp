#include "Game/Events/LiveEvents.h"
#include "Game/LiveEvents/NewMechanicsReveal/INewMechanicsRevealQuestModel.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/StateActions.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// An action of the game's flow, which shows the player how the portal to new mechanics opens. It does so at most once
// after each level, and never leads the flow to another state.
class NewMechanicsBehavior final : public AbstractStateAction {
public:
    static void Describe(TypeDescription<NewMechanicsBehavior> type) { type.Base<AbstractStateAction>(); }

private:
    void OnEnabled(Animator &) override {
        Services::Event()->AddEventHandler<MatchGame::LevelLoadComplete>(this, &NewMechanicsBehavior::OnLevelLoaded);
    }
    void OnLevelLoaded() { hasRun = false; }

    void PerformAction(Animator &) override {
        if (std::exchange(hasRun, true))
            return;
        auto *portal = INewMechanicsRevealQuestModel::Current();
        if (!portal || !portal->IsActive() || !portal->CanAutoPopProgressPopup() || portal->IsPortalVisuallyOpen() ||
            !portal->IsPortalOpen())
            return;
        portal->TryOpenPortalVisually();
        NewMechanicsRevealBadgeOpenPortalAnimationEvent event;
        event.EventId = portal->Id();
        Services::Event()->Dispatch(event);
    }

    bool hasRun = false;
};
DESCRIBED_TYPE(NewMechanicsBehavior, "Tarrowby.NewMechanicsBehavior")

}
