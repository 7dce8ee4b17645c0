#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Debug/IDebugService.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Events/PageEvents.h"
#include "Game/Events/TutorialEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Flow/GameControllerUtils.h"
#include "Game/Flow/IGameController.h"
#include "Game/Flow/StateActions.h"
#include "Game/Inbox/IInboxManager.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/UI/BackButton.h"

#include "Engine/LiveEvents/Pvp/IPVPController.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Stage.h"

// Small behaviours for the flow's states around the map: while the player arrives there, and while it waits for him.
namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// --- Arriving ---

// Holds the flow back as long as the loading screen has to stay, since nothing could be seen behind it. Then sets the
// trigger "Affirmative".
STATE_ACTION(WaitForLoadingScreenAction, animator) {
    Services::Blockade()->WhenNotBlocked(Norvex::BlockadeType::Loading,
                                         AnswerWith(animator, GameControllerState::AFFIRMATIVE));
}

// Sets the trigger "ContinueAfterMapLoad", or others if the player is in the tier challenge.
struct WorldTypeCheckBehaviour final : PlainStateBehaviour<WorldTypeCheckBehaviour> {
    void OnStateEntered(Animator &animator, const AnimatorStateInfo &) override {
        if (ServiceRef<User>()->GetComponent<ILevelProgressionManager>()->Type() != WorldType::TIER_CHALLENGE)
            return animator.SetTrigger(GameControllerState::CONTINUE_AFTER_MAP_LOAD);
        animator.SetBool(GameControllerState::IS_IN_TIER_CHALLENGE, true);
        animator.SetTrigger(GameControllerState::MAP_READY);
        animator.SetTrigger(GameControllerState::ENTER_TIER_CHALLENGE);
    }
};
DESCRIBED_TYPE(WorldTypeCheckBehaviour, "Tarrowby.WorldTypeCheckBehaviour")

STATE_ACTION(TierChallengeEnterBehaviour, ) { Services::Event()->Dispatch<TierChallengeEnter>(); }

struct TierChallengeFlowBehavior final : PlainStateBehaviour<TierChallengeFlowBehavior> {
    void OnStateEntered(Animator &, const AnimatorStateInfo &) override {
        Services::Event()->Dispatch<DoTierChallengeFlow>();
    }
};
DESCRIBED_TYPE(TierChallengeFlowBehavior, "Tarrowby.TierChallengeFlowBehavior")

STATE_ACTION(PVPCheckEventsBehaviour, ) {
    if (const ServiceRef<Norvex::IPVPController> competitions; competitions)
        competitions->Check();
}

struct InboxListBehaviour final : PlainStateBehaviour<InboxListBehaviour> {
    void OnStateEntered(Animator &, const AnimatorStateInfo &) override {
        std::vector<IInbox *> inboxes{Services::Container().ResolveOpt<IInboxManager>(),
                                      Services::Container().ResolveOpt<IInboxV3Manager>()};
        std::erase(inboxes, nullptr);
        if (!std::exchange(hasRun, true))
            std::ranges::for_each(inboxes, &IInbox::GetLocalMessages);
        std::ranges::for_each(inboxes, &IInbox::GetRemoteMessages);
    }

    bool hasRun = false;
};
DESCRIBED_TYPE(InboxListBehaviour, "Tarrowby.InboxListBehaviour")

struct CheckMapBadgesBehaviour final : PlainStateBehaviour<CheckMapBadgesBehaviour> {
    void OnStateExited(Animator &, const AnimatorStateInfo &) override {
        Services::Event()->Dispatch<CheckMapBadges>();
    }
};
DESCRIBED_TYPE(CheckMapBadgesBehaviour, "Tarrowby.CheckMapBadgesBehaviour")

STATE_ACTION(MapTutorialAction, ) { Services::Event()->Dispatch<CheckMapTutorials>(); }

struct DebugBehaviour final : PlainStateBehaviour<DebugBehaviour> {
    void OnStateExited(Animator &, const AnimatorStateInfo &) override {
        if (const ServiceRef<IDuplicateGemModelDebugLogger> logger; logger)
            logger->LogSnapshot();
        if (const ServiceRef<IBiscaneWalkDebugLogger> logger; logger)
            logger->LogSnapshot();
    }
};
DESCRIBED_TYPE(DebugBehaviour, "Tarrowby.DebugBehaviour")

// --- Waiting for input ---

struct WaitForInputBehavior final : PlainStateBehaviour<WaitForInputBehavior> {
    void OnStateEntered(Animator &, const AnimatorStateInfo &) override { Announce(true); }
    void OnStateExited(Animator &, const AnimatorStateInfo &) override { Announce(false); }

    static void Announce(bool isEntering) {
        WaitForInput event;
        event.EnterState = isEntering;
        event.ExitState = !isEntering;
        Services::Event()->Dispatch(event);
    }
};
DESCRIBED_TYPE(WaitForInputBehavior, "Tarrowby.WaitForInputBehavior")

// Saves regularly: a browser's page can be closed without warning.
struct PersistWebState final : PlainStateBehaviour<PersistWebState> {
    // In seconds.
    static constexpr int64_t INTERVAL = 15;

    void OnStateEntered(Animator &, const AnimatorStateInfo &) override {
        const int64_t now = Norvex::DateTimeUtil::GetUnixTime();
        if (!Hostside::Platform::IsWeb || lastUpdate + INTERVAL >= now)
            return;
        lastUpdate = now;
        ServiceRef<User>()->ApplyChanges();
    }

    int64_t lastUpdate = 0;
};
DESCRIBED_TYPE(PersistWebState, "Tarrowby.PersistWebState")

// Remembers that a level was asked for on the way to the map, and starts it there.
class RequestPreLevelBehavior final : public Norvex::AbstractStateAction {
public:
    static void Describe(TypeDescription<RequestPreLevelBehavior> type) { type.Base<AbstractStateAction>(); }

private:
    void OnEnabled(Animator &) override {
        const auto events = Services::Event();
        handlers.Add<RequestPreLevelPopup>(this, &RequestPreLevelBehavior::OnRequest);
        events->AddEventHandler<CancelRequestPreLevelPopup>(this, &RequestPreLevelBehavior::Cancel);
        events->AddEventHandler<IslandTransitionStartEvent>(this, &RequestPreLevelBehavior::OnIslandTransition);
    }
    void OnDisabled(Animator &) override {
        Cancel();
        handlers.Remove();
    }
    void PerformAction(Animator &) override {
        if (!std::exchange(requestPreLevelPopup, false))
            return;
        PlayLevel event;
        event.Level = requestedLevel;
        Services::Event()->Dispatch(event);
    }

    // Remembers the request until the map waits for the player. It may come earlier: after a won level, from a greeting
    // popup, or from content/flow/Game.json.
    void OnRequest(Norvex::IGameEvent &event) {
        GameControllerUtils::EndGreeting();
        requestPreLevelPopup = true;
        requestedLevel = static_cast<RequestPreLevelPopup &>(event).Level;
    }
    void Cancel() { requestPreLevelPopup = false; }
    // Drops the request if the player goes to another world. The return from a level is a transition too, but within
    // the same world.
    void OnIslandTransition(IslandTransitionStartEvent &event) {
        if (event.PreviousWorldType != event.NewWorldType)
            Cancel();
    }

    bool requestPreLevelPopup = false;
    int32_t requestedLevel = 0;
    Norvex::BusHandlers handlers;
};
DESCRIBED_TYPE(RequestPreLevelBehavior, "Tarrowby.RequestPreLevelBehavior")

// In this state, the back key leads from another page back to the map. On the map, it sets the trigger "ExitGame".
struct ExitGameOnAndroidBackButtonBehavior final : PlainStateBehaviour<ExitGameOnAndroidBackButtonBehavior> {
    void OnStateEntered(Animator &animator, const AnimatorStateInfo &) override {
        if (!listener) {
            listener = animator.GetComponent<AndroidBackButtonListenerTB1>();
            if (!listener)
                listener = animator.Host()->AddComponent<AndroidBackButtonListenerTB1>();
            listener->OnHandle.Add(Delegate(this, &ExitGameOnAndroidBackButtonBehavior::OnHandle));
        }
        listener->Enable();
    }
    void OnStateExited(Animator &, const AnimatorStateInfo &) override {
        if (listener)
            listener->Disable();
    }
    void OnHandle() {
        // The back key belongs to an open popup, even if that is still moving in and doesn't react to the key yet.
        if (Services::Popup()->Showing() || CloseCross::TapFreeOne(Stage::Current().FindComponents<CloseCross>()))
            return;
        ReturnToMapPage pages;
        Services::Event()->Dispatch(pages);
        if (pages.HasReturned)
            return;
        StateMachineTrigger event;
        event.Trigger = GameControllerState::EXIT_GAME;
        Services::Event()->Dispatch(event);
    }

    Ref<AndroidBackButtonListenerTB1> listener;
};
DESCRIBED_TYPE(ExitGameOnAndroidBackButtonBehavior, "Tarrowby.ExitGameOnAndroidBackButtonBehavior")

// The panel opens by itself; its state only waits.
STATE_ACTION(SocialPanelBehavior, ) {}

STATE_ACTION(CheckOutOfLivesPopUpBehaviour, animator) {
    animator.SetBool(GameControllerState::ENABLE_OUTOFLIVES_V1,
                     Services::Config()->Get<WendalSmallFeatureConfig>()->enableOutOfLivesV1);
}

}
