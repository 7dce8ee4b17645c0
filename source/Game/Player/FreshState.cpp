/*
 * Answers from the account's state manager whether the player's state is up to date, and holds
 * back actions until it is. Each question looks the manager up anew, so an account that
 * disconnects during a wait counts as fresh and ends it.
 */
#include "Game/Player/FreshState.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "GameServices/GS.h"
#include "GameServices/di/DefaultInjector.h"
#include "GameServices/state/AbstractStateManager.h"

namespace Tarrowby {

// The state manager of the player's account, or null if no other device can have changed the state.
static gs::state::AbstractStateManager *StateOfAccount() {
    const auto injector = gs::GS::GetInjector();
    auto *state =
        injector ? dynamic_cast<gs::state::AbstractStateManager *>(&injector->GetService<gs::state::StateManager>())
                 : nullptr;
    return state && state->IsSocialConnected() ? state : nullptr;
}

bool IsStateFresh() {
    const auto *state = StateOfAccount();
    // An answer that has come but still waits for the model isn't fresh yet.
    return !state || (state->IsInformed() && !IsNewStateWaiting());
}

bool IsFreshStateComing() {
    const auto *state = StateOfAccount();
    return state && (IsNewStateWaiting() || (!state->IsInformed() && state->IsAnswerComing()));
}

void AskForFreshState() {
    if (auto *state = StateOfAccount())
        state->AskAnew();
}

// The action is taken by value because the coroutine outlives its caller.
static Routine WaitForFreshState(Action action) {
    co_await WaitUntil(IsStateFresh);
    action();
}

void WhenStateIsFresh(Action action) {
    if (StateOfAccount())
        Norvex::Services::Async()->StartRoutine(WaitForFreshState(std::move(action)));
    else
        action();
}

}
