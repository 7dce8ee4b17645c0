/*
 * Moves the game's flow back to the map's waiting state, and tells whether the flow is heading
 * into a level. A skip first dispatches the cancelling events, then sets the trigger and clears
 * popups; the callback and the completion event follow later, once that is done.
 */
#include "Game/Flow/GameControllerUtils.h"

#include "Game/Events/GameControllerEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Events/PopupEvents.h"
#include "Game/Flow/IGameController.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"

#include <algorithm>

namespace Tarrowby {

using Norvex::Services;

void GameControllerUtils::SkipToWaitForInputState(const Action &waitForInputStateCallback) {
    const Norvex::ServiceRef<IGameController> flow;
    // At rest already: the callback runs at once, and no SkipToWaitForInputStateComplete is
    // dispatched.
    if (flow->IsInState(GameControllerState::WAIT_FOR_INPUT_STATE))
        return waitForInputStateCallback();
    Services::Event()->Dispatch<TerminateCurrentPopupSequence>();
    Services::Event()->Dispatch<CancelRequestPreLevelPopup>();
    flow->StateAnimator().SetTrigger(WAIT_FOR_INPUT_STATE);
    Services::Popup()->ClearNextPopup();
    // Captures the callback by value, since this runs after the function has returned and the
    // caller's reference may be gone.
    const Action onSkipped = [waitForInputStateCallback] {
        HandleSkippedToWaitForInputState(waitForInputStateCallback);
    };
    if (Services::Popup()->Showing())
        Services::Popup()->ClearPopups(onSkipped);
    else
        Services::Async()->AtEndOfFrame(onSkipped);
}

void GameControllerUtils::EndGreeting() {
    const Norvex::ServiceRef<IGameController> flow;
    // Without a flow nothing happens. The check belongs here because SkipToWaitForInputState uses
    // the flow unchecked.
    if (flow && (flow->IsInState(GameControllerState::MAP_ENTRY) || flow->IsInState("Forced Navigation")))
        SkipToWaitForInputState();
}

void GameControllerUtils::HandleSkippedToWaitForInputState(const Action &callback) {
    callback();
    Services::Event()->Dispatch<SkipToWaitForInputStateComplete>();
}

bool GameControllerUtils::IsOnTheWayToLevel() {
    // These must match the flow's state names exactly; a renamed state would silently no longer
    // count.
    constexpr std::string_view way[] = {GameControllerState::SHOW_PRE_LEVEL_POPUP_STATE,
                                        "Pre-Level Popup Still Open",
                                        "Store (Pre-Level)",
                                        "Pre-Play",
                                        "Store (Pre-Play)",
                                        "Interstitial",
                                        "Good Luck",
                                        "Load Level"};
    const Norvex::ServiceRef<IGameController> flow;
    return flow && std::ranges::any_of(way, [&flow](std::string_view state) { return flow->IsInState(state); });
}

}
