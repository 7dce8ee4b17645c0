#include "Game/EventKit/Flow/IEventUIFlows.h"
#include "Game/Events/LiveEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Map/Badges/ModelBadges.h"

#include "Engine/LiveEvents/IPVPModelManager.h"
#include "Engine/LiveEvents/Pvp/IPVPController.h"
#include "Engine/LiveEvents/Pvp/PVPEvents.h"
#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;

// The challenge's badge on RainbowRunTrackerView. RainbowRunBadgeStateBinder sets its model. When the challenge is
// over, a tap asks the backend for the result.
class RainbowChallengePVPBadge final : public BaseEventBadge {
public:
    void Show() override {
        if (!EventModel())
            return;
        if (EventModel()->TimeLeft() > 0) {
            if (EventModel()->IsActive())
                BaseEventBadge::Show();
        } else if (!std::exchange(checkingRewards, true)) {
            using Self = RainbowChallengePVPBadge;
            handlers.Remove();
            handlers.Add<PVPEventShowEndFlow>(this, &Self::OnPVPEventShowEndFlow);
            handlers.Add<PVPControllerCheckComplete>(this, &Self::OnPVPControllerCheckComplete);
            handlers.Add<PVPControllerCheckFailed>(this, &Self::ClearCheck);
            handlers.Add<PVPControllerGetGroupFailed>(this, &Self::ClearCheck);
            handlers.Add<PVPClaimedFinalRewardFailed>(this, &Self::ClearCheck);
            ServiceRef<IPVPController>()->ForceCheck();
        }
    }

    static void Describe(TypeDescription<RainbowChallengePVPBadge> type) { type.Base<BaseEventBadge>(); }

protected:
    void OnStart() override {}

private:
    void ClearCheck() {
        checkingRewards = false;
        handlers.Remove();
    }
    // Called when the backend has answered. The prize is claimed next, and then OnPVPEventShowEndFlow is called.
    void OnPVPControllerCheckComplete() {
        checkingRewards = false;
        Services::Event()->Dispatch<UpdateBadgeManagerEvent>();
    }
    void OnPVPEventShowEndFlow(const PVPEventShowEndFlow &event) {
        const ServiceRef<IPVPModelManager> competitions;
        if (!EventModel() || !competitions || competitions->GetById(event.EventId) != EventModel())
            return;
        ClearCheck();
        Animator &flow = ServiceRef<IGameController>()->StateAnimator();
        if (!Host()->IsActiveInHierarchy() || flow.GetBool(GameControllerState::BADGE_LOCK))
            return;
        auto *end = EventModel()->GetComponent<IPvpEndEventUIFlow>();
        if (!end)
            return;
        // Tells that the end has been shown, so the next return to the map doesn't show it again.
        EventRewardUIFlowAdded shown;
        shown.EventId = event.EventId;
        Services::Event()->Dispatch(shown);
        flow.SetBool(GameControllerState::BADGE_LOCK, true);
        flow.SetTrigger(GameControllerState::MAP_EVENT_BADGE);
        end->Begin(Delegate(this, &RainbowChallengePVPBadge::OnEndFlowComplete), std::string(DEFAULT_ANALYTICS_SOURCE));
    }
    void OnEndFlowComplete() {
        Services::Event()->Dispatch<UpdateBadgeManagerEvent>();
        OnUIFlowComplete();
    }

    // True from the tap until the backend has answered.
    bool checkingRewards = false;
    BusHandlers handlers;
};
DESCRIBED_TYPE(RainbowChallengePVPBadge, "Tarrowby.RainbowChallengePVPBadge")

}
