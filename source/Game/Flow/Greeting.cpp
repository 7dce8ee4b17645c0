#include "Game/Flow/Greeting.h"

#include "Game/Events/GameControllerEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Flow/States/PopupSequenceBehaviours.h"
#include "Game/Map/IMapPages.h"
#include "Game/UI/Sequences/UnaskedPopups.h"

#include "Engine/LiveEvents/GemEvents.h"
#include "Engine/LiveEvents/Pvp/PVPEvents.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/UI/Tutorials/ITutorialManager.h"
#include "Foundation/Describe.h"
#include "Foundation/Time.h"
#include "GameServices/Client.h"
#include "GameServices/crm/CustomerRelationshipManager.h"
#include "GameServices/crm/v3/popup/PopupView.h"
#include "Hostside/Scene/Stage.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// --- Whether he is free ---

// Badges are parts of the map.
static bool IsLetterOpen() {
    return std::ranges::any_of(Hostside::Stage::Current().FindComponents<gs::crm::v3::popup::PopupView>(),
                               [](const auto *view) { return !view->GetTransform()->Parent(); });
}

static bool IsBeingGreeted() {
    const ServiceRef<UnaskedPopups> popups;
    return popups && popups->areComing;
}

static bool IsPlayerFree() {
    const ServiceRef<IGameController> flow;
    const ServiceRef<Norvex::ITutorialManager> tutorials;
    return flow && flow->IsInState(GameControllerState::WAIT_FOR_INPUT_STATE) && !IsBeingGreeted() &&
           !(tutorials && tutorials->IsRunning()) && IsOnMainline() && Greeting::MayAnswer();
}

bool Greeting::MayAnswer() { return IMapPages::IsPlayerStillAtTheMap() && !IsLetterOpen(); }

// --- What the servers tell ---

Greeting::Greeting() { Norvex::RootProjectContext::OnAppInitialized().Add(Delegate(this, &Greeting::FollowAnswers)); }

void Greeting::FollowAnswers() {
    ServersTime::BecameKnown().Add({this, [this](TimeSpan) { GoOnAtRest(); }});
    Services::Client()->CRM().OnCrmInitialized.Add(Delegate(this, &Greeting::GoOnAtRest));
    const auto events = Services::Event();
    events->AddEventHandler<Norvex::GemModelsUpdatedEvent>(this, &Greeting::GoOnAtRest);
    events->AddEventHandler<Norvex::PVPControllerGetGroupComplete>(this, &Greeting::GoOnAtRest);
    events->AddEventHandler<Norvex::PVPEventShowEndFlow>(this, &Greeting::GoOnAtRest);
}

std::optional<bool> Greeting::AreCampaignsReady() {
    try {
        return Services::Client()->CRM().IsInitialized();
    } catch (const NotImplementedError &) {
        return std::nullopt;
    }
}

bool Greeting::HasAnswers() {
    if (isPatienceOver || (ServersTime::IsKnown() && AreCampaignsReady().value_or(true)))
        return true;
    if (patience.IsOver())
        patience = Services::Async()->AfterDelay(PATIENCE, {this, [this] {
                                                                isPatienceOver = true;
                                                                GoOnAtRest();
                                                            }});
    return false;
}

// --- Going on ---

void Greeting::GoOn() {
    if (const ServiceRef<Greeting> greeting; greeting)
        greeting->GoOnAtRest();
}

void Greeting::GoOnWithCampaigns() {
    if (const ServiceRef<Greeting> greeting; greeting)
        greeting->areCampaignsLate = true;
    GoOn();
}

void Greeting::GoOnAtRest() {
    if (waiting.IsOver())
        waiting = Services::Async()->StartRoutine(GreetAtRest());
}

Routine Greeting::GreetAtRest() {
    // Whoever has news may have more. The greeting that is under way may have asked for it too early.
    co_await NextFrame();
    co_await WaitUntil([this] { return HasAnswers(); });
    co_await WaitWhile(IsBeingGreeted);
    const auto isFreeOrGreeted = [] { return IsPlayerFree() || IsBeingGreeted(); };
    co_await WaitUntil(isFreeOrGreeted);
    if (!IsBeingGreeted() && std::ranges::any_of(questions, [](const auto &hasNews) { return hasNews(); })) {
        EnterMapAgain();
        co_await WaitWhile(IsBeingGreeted);
        co_await WaitUntil(isFreeOrGreeted);
    }
    if (!IsBeingGreeted())
        OnPlayerFree.Raise();
}

void Greeting::EnterMapAgain() {
    isEnteringAgain = true;
    StateMachineTrigger event;
    event.Trigger = "News";
    Services::Event()->Dispatch(event);
    // Before he can tap anything.
    ServiceRef<IGameController>()->StateAnimator().Advance(0);
}

void Greeting::Describe(TypeDescription<Greeting> type) { type.Constructor<>(); }
DESCRIBED_TYPE(Greeting, "Tarrowby.Greeting")

}
