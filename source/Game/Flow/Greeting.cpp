#include "Game/Flow/Greeting.h"

#include "Game/Campaigns/ICRMv3Manager.h"
#include "Game/EventKit/Flow/IEventControllers.h"
#include "Game/Events/PresenceEvents.h"
#include "Game/Events/PrizeEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Flow/StateActions.h"
#include "Game/Flow/States/PopupSequenceBehaviours.h"
#include "Game/Levels/LevelStateManager.h"
#include "Game/Map/IMapPages.h"
#include "Game/Player/FreshState.h"
#include "Game/Themes/IThemeService.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/Sequences/PopupSequenceConfig.h"
#include "Game/UI/Sequences/UnaskedPopups.h"

#include "Engine/LiveEvents/GemEvents.h"
#include "Engine/LiveEvents/Pvp/IPVPController.h"
#include "Engine/LiveEvents/Pvp/PVPEvents.h"
#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/Popup.h"
#include "Engine/UI/Tutorials/ITutorialManager.h"
#include "Foundation/Time.h"
#include "GameServices/crm/v3/popup/PopupView.h"
#include "GameServices/pvp/PVPEventManager.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Patience.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Window/Input.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// --- Whether the player is free ---

static bool IsAtRest() {
    const ServiceRef<IGameController> flow;
    return flow && flow->IsInState(GameControllerState::WAIT_FOR_INPUT_STATE);
}

// Whether a campaign's popup is open. It has no parent; views with a parent are badges, which are parts of the map.
static bool IsLetterOpen() {
    return std::ranges::any_of(Hostside::Stage::Current().FindComponents<gs::crm::v3::popup::PopupView>(),
                               [](const auto *view) { return !view->GetTransform()->Parent(); });
}

static bool IsGuided() {
    const ServiceRef<Norvex::ITutorialManager> tutorials;
    return tutorials && tutorials->IsRunning();
}

bool Greeting::MayAnswer() { return IMapPages::IsPlayerStillAtTheMap() && !IsLetterOpen(); }

// Whether something may open for the player: only on the map of the main world, and not while the phone shows a dialog
// of its own.
static bool IsPlayerFree() {
    return IsAtRest() && !IsGuided() && IsOnMainline() && Greeting::MayAnswer() && Patience::HasGameFocus();
}

bool Greeting::MayOffer() {
    const auto states = ServiceRef<IGameController>()->StateAnimator().GetBehaviours<IGreetingState>();
    const bool isAfterLevel = SessionAndRound::Now().round > 0;
    return UnaskedPopups::Left() > 0 &&
           !(isAfterLevel && std::ranges::any_of(states, &IGreetingState::WouldExplainPoints));
}

bool Greeting::IsOver() const { return (greeting.IsOver() && patience.IsOver() && !isBack) || !IsPlayerFree(); }

static Routine TellOfRest() {
    constexpr float interval = 0.5f;
    for (float seconds = 0;;) {
        co_await WaitForSeconds(interval);
        const bool isResting = IsPlayerFree() && ServiceRef<Greeting>()->IsOver();
        seconds = isResting ? seconds + interval : 0;
        PlayerRests event;
        event.Seconds = seconds;
        if (isResting)
            Services::Event()->Dispatch(event);
    }
}

// --- Server answers ---

Greeting::Greeting() { Norvex::RootProjectContext::OnAppInitialized().Add(Delegate(this, &Greeting::FollowAnswers)); }

static void FollowState() {
    if (!IsStateFresh())
        WhenStateIsFresh(&Greeting::GoOn);
}

void Greeting::FollowAnswers() {
    ServersTime::BecameKnown().Add({this, [this](TimeSpan) { GoOnAtRest(); }});
    const auto events = Services::Event();
    events->AddEventHandler<Norvex::GemModelsUpdatedEvent>(this, &Greeting::OnEventsUpdated);
    events->AddEventHandler<Norvex::PVPControllerGetGroupComplete>(this, &Greeting::GoOnAtRest);
    events->AddEventHandler<Norvex::PVPEventShowEndFlow>(this, &Greeting::GoOnAtRest);
    events->AddEventHandler<Norvex::PVPControllerCheckFailed>(this, &Greeting::OnRacesFailed);
    events->AddEventHandler<Norvex::PVPControllerGetGroupFailed>(this, &Greeting::OnRacesFailed);
    events->AddEventHandler<Norvex::PVPClaimedFinalRewardFailed>(this, &Greeting::OnRacesFailed);
    events->AddEventHandler<PlayerReturned>(this, &Greeting::OnPlayerReturned);
    FollowState();
    Services::Async()->StartRoutine(TellOfRest());
}

static bool AreEventsComing() {
    const ServiceRef<IEventModelInstanceManager> models;
    return models && models->AreEventsComing();
}

void Greeting::OnEventsUpdated() {
    areEventsKnown |= !AreEventsComing();
    GoOnAtRest();
}

// Asks for the races again, unless the servers have refused.
void Greeting::OnRacesFailed(const Norvex::BasePVPFailedEvent &event) {
    if (racesLater.IsOver() && !dynamic_cast<const gs::pvp::PvpError *>(event.Error))
        racesLater = Services::Async()->StartRoutine(AskForRacesAgain());
}

// Asks again after a pause, since the races are otherwise only asked for when the player arrives on the map, and he may
// stay there.
Routine Greeting::AskForRacesAgain() {
    constexpr float pause = 10;
    co_await WaitForSeconds(pause);
    co_await WaitUntil([] { return ServersTime::IsKnown() && IsPlayerFree(); });
    if (const ServiceRef<Norvex::IPVPController> races; races)
        races->ForceCheck();
}

static bool AreCampaignsReady() {
    const ServiceRef<ICRMv3Manager> campaigns;
    return !campaigns || campaigns->IsReady();
}

// Returns false while the result of a finished race is still to come from the servers.
static bool AreRacesTold() {
    const ServiceRef<Norvex::IPVPController> races;
    return !races || std::ranges::none_of(races->Events(), [&](const auto &race) {
        const auto &[id, event] = race;
        return event->IsExpired() && races->GetGroup(id) && races->MayBeClaimed(id) && !races->FinalRewards().Find(id);
    });
}

bool Greeting::HasAnswers() {
    if (isPatienceOver || !IsOnMainline() ||
        (ServersTime::IsKnown() && IsStateFresh() && AreCampaignsReady() && areEventsKnown && AreRacesTold())) {
        patience.Stop();
        return true;
    }
    if (patience.IsOver())
        patience = Services::Async()->StartRoutine(WaitForAnswers());
    return false;
}

// Waits PATIENCE seconds for the servers' answers, and longer while a request is still in progress, up to
// LONGEST_PATIENCE in all. Without the answers, the player would see again what he has already seen on another device.
Routine Greeting::WaitForAnswers() {
    co_await WaitForSeconds(PATIENCE);
    const auto isComing = [this] {
        return IsFreshStateComing() || (!areEventsKnown && ServersTime::IsKnown() && AreEventsComing());
    };
    for (float seconds = PATIENCE; seconds < LONGEST_PATIENCE && isComing(); seconds += FrameTime::Delta())
        co_await NextFrame();
    isPatienceOver = true;
    GoOnAtRest();
}

// --- Players who come back ---

void Greeting::OnPlayerReturned() {
    isPatienceOver = false;
    isBack = true;
    FollowState();
    arrival.Stop();
    arrival = Services::Async()->StartRoutine(ArriveAnew());
}

// Whether the player's events may change now: not during a level, nor while a popup is open, except for the one before
// a level.
static bool MayEventsChange() {
    const auto popup = Services::Popup()->CurrentPopupConfig();
    const bool isAtCard = popup && popup->type == CanvasViewType::PRE_LEVEL;
    return !LevelStateManager::IsInLevel() && (isAtCard || !Services::Popup()->Showing());
}

void Greeting::AskForEvents() {
    // The greeting waits until the events are known, but only if the player is at rest on the map.
    areEventsKnown = !IsAtRest();
    if (const ServiceRef<IEventModelInstanceManager> models; models)
        models->RefreshEventModelInstanceManagers();
    if (const ServiceRef<Norvex::QuestStateController> quests; quests)
        quests->Check();
    if (const ServiceRef<Norvex::IPVPController> races; races)
        races->Check();
}

// Greets a player who has come back to the open app, as soon as he is idle. Asks for the current events before that: if
// he begins a level first, it needs them, too.
Routine Greeting::ArriveAnew() {
    co_await WaitUntil(MayEventsChange);
    AskForEvents();
    // Waits until the player is idle for a moment: what he has just tapped comes before the greeting.
    constexpr float pause = 0.3f;
    for (float rest = 0; rest < pause;) {
        co_await NextFrame();
        const bool isResting = IsPlayerFree() && Hostside::Input::Touches().empty() && HasAnswers();
        rest = isResting ? rest + FrameTime::Delta() : 0;
    }
    if (const ServiceRef<IThemeService> themes; themes)
        themes->UpdateTheme();
    Animator &flow = ServiceRef<IGameController>()->StateAnimator();
    flow.SetTrigger(GameControllerState::MAP_READY);
    flow.Advance(0);
}

// --- Greeting the player ---

void Greeting::Begin() {
    ++number;
    isHastened = false;
    isFirst = std::exchange(isBack, false) || number == 1;
    arrival.Stop();
    areCampaignsDue = true;
}

void Greeting::GoOn() {
    if (const ServiceRef<Greeting> greeting; greeting)
        greeting->GoOnAtRest();
}

void Greeting::GoOnWithCampaigns() {
    if (const ServiceRef<Greeting> greeting; greeting)
        greeting->areCampaignsDue = true;
    GoOn();
}

void Greeting::GoOnAtRest() {
    ++news;
    isDue = true;
    if (greeting.IsOver())
        greeting = Services::Async()->StartRoutine(GreetAtRest());
}

Routine Greeting::GreetAtRest() {
    // Waits a frame, in which more news may arrive.
    co_await NextFrame();
    while (isDue) {
        // Waits until the player has been free for three frames: between two popups, he may seem so for a moment.
        for (int frames = 0; frames < 3; frames = IsPlayerFree() ? frames + 1 : 0) {
            co_await WaitUntil([this] { return !isBack && HasAnswers() && IsPlayerFree(); });
            co_await NextFrame();
        }
        isDue = false;
        const auto states = ServiceRef<IGameController>()->StateAnimator().GetBehaviours<IGreetingState>();
        for (IGreetingState *state : states) {
            isAsking = true;
            co_await state->GoOn();
            isAsking = false;
            // Ends the loop if the state is showing something: after that, the flow itself goes on to the next states.
            if (!IsPlayerFree())
                break;
        }
    }
}

void Greeting::Open(std::string_view state, const Action &open) {
    if (!IsAtRest())
        return open();
    const ServiceRef<UnaskedPopups> popups;
    popups->areComing = true;
    open();
    if (!IsAtRest())
        return;
    if (Services::Popup()->Showing())
        ServiceRef<Greeting>()->Enter(state);
    else
        popups->areComing = false;
}

void Greeting::Receive() {
    if (const ServiceRef<Greeting> greeting; greeting && greeting->isAsking && IsAtRest())
        greeting->Enter(GameControllerState::MAP_ENTRY);
}

void Greeting::Enter(std::string_view state) {
    Animator &flow = ServiceRef<IGameController>()->StateAnimator();
    isEntering = true;
    flow.Play(state);
    flow.Advance(0);
    isEntering = false;
}

void Greeting::Describe(TypeDescription<Greeting> type) { type.Constructor<>(); }
DESCRIBED_TYPE(Greeting, "Tarrowby.Greeting")

// Runs at each arrival on the map.
STATE_ACTION(GreetingBeginsAction, ) { ServiceRef<Greeting>()->Begin(); }

}
