/*
 * Connects the state of powers with the input of the board. Events keep the current input state
 * and the end of the game up to date, and IsInputValid and IsBoardOpen answer from them together
 * with the base class. In the other direction, changes in whether powers hold the input are sent
 * out as PowerChangeInputEvent. Attach must run before any of these events are heard or sent.
 */
#include "Game/Powers/GameStatePowerModule.h"

#include "Game/Events/BoosterEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Levels/InputControllers.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/Input/InputController.h"

#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using BoardPowers::GameStateModule;
using BoardPowers::IActionablePower;
using Norvex::Services;

bool TarrowbyGameStatePowerModule::IsInputValid(const IActionablePower *power) const {
    // These three states rule out a power whatever the base class says. In other states the base
    // class decides.
    const bool isBoardBusy = currentInput == InputState::DISABLED || currentInput == InputState::RESOLVING ||
                             currentInput == InputState::POWER;
    return !isBoardBusy && GameStateModule::IsInputValid(power);
}

void TarrowbyGameStatePowerModule::ModalInput(const IActionablePower &power, bool modal, bool selfLockBypass) {
    // The base class is asked directly, so that the board's own input state plays no part.
    // Comparing the answers before and after sends an event just when the answer flips, not for
    // each call.
    const bool wasValid = GameStateModule::IsInputValid(nullptr);
    GameStateModule::ModalInput(power, modal, selfLockBypass);
    const bool isValid = GameStateModule::IsInputValid(nullptr);
    if (isValid != wasValid)
        AnnounceInput(isValid);
}

bool TarrowbyGameStatePowerModule::IsBoardOpen() const {
    // POWER counts as open here, although IsInputValid refuses further powers in that state.
    return (currentInput == InputState::SWAP || currentInput == InputState::POWER) && !IsPlayPaused();
}

void TarrowbyGameStatePowerModule::AnnounceInput(bool isValid) const {
    const auto events = Services::Event();
    if (!events || !isListening)
        return;
    PowerChangeInputEvent event;
    event.isValid = isValid;
    events->Dispatch(event);
}

MatchGame::MoveCompleteHook &TarrowbyGameStatePowerModule::OnMoveComplete() {
    const Norvex::ServiceRef<MatchGame::ILevelManager> levels;
    return levels ? levels->OnMoveComplete : GameStateModule::OnMoveComplete();
}

void TarrowbyGameStatePowerModule::OnInputStateChange(MatchGame::InputStateChangeEvent &event) {
    currentInput = event.InputStateTo;
}

void TarrowbyGameStatePowerModule::Reset() {
    endOfGame = false;
    // This must be read before the modal powers are forgotten. ModalInput isn't involved here, so
    // the release has to be announced separately, and that is skipped if no power was active or
    // something still blocks all input.
    const bool wasHeld = IsPowerActive();
    ForgetModalPowers();
    if (wasHeld && !BlockAllInput())
        AnnounceInput(true);
}

void TarrowbyGameStatePowerModule::Attach() {
    // The flag prevents double subscriptions when Attach is called twice. Without an event service
    // it stays false, so a later Attach can still subscribe.
    if (const auto events = Services::Event(); events && !isListening) {
        isListening = true;
        handlers.Add<PostWinLevelFlow>(this, &TarrowbyGameStatePowerModule::OnPostWinLevelFlow);
        handlers.Add<MatchGame::LevelLoadComplete>(this, &TarrowbyGameStatePowerModule::Reset);
        handlers.Add<MatchGame::InputStateChangeEvent>(this, &TarrowbyGameStatePowerModule::OnInputStateChange);
    }
    GameStateModule::Attach();
}

void TarrowbyGameStatePowerModule::Detach() {
    // The base class detaches while isListening is still true, so AnnounceInput can send events
    // until that is done.
    GameStateModule::Detach();
    const auto events = Services::Event();
    // The flag is cleared even if the event service is already gone.
    if (!std::exchange(isListening, false) || !events)
        return;
    handlers.Remove();
}

DESCRIBED_TYPE(BoardPowers::PlainPowerManagerModuleDefinition<TarrowbyGameStatePowerModule>,
               "Tarrowby.TarrowbyGameStatePowerModuleDefinition")

}
