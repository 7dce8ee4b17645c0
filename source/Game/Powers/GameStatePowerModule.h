#pragma once

#include "BoardPowers/ManagerModules.h"

#include "Engine/Services/BusHandlers.h"

namespace MatchGame {
struct InputStateChangeEvent;
}

namespace Tarrowby {

// Lets powers be used only while the board waits for the player, and blocks the board while a power acts.
class TarrowbyGameStatePowerModule final : public BoardPowers::GameStateModule {
public:
    using GameStateModule::GameStateModule;

    bool IsEndOfGame() const override { return endOfGame; }
    bool IsInputValid(const BoardPowers::IActionablePower *power) const override;
    void ModalInput(const BoardPowers::IActionablePower &power, bool modal, bool selfLockBypass) override;
    bool IsBoardOpen() const override;
    // Returns the level manager's hook, or the module's own if there is no level manager.
    MatchGame::MoveCompleteHook &OnMoveComplete() override;

    // Called for a new level, in which no power holds the input yet.
    void Reset();

    void Attach() override;
    void Detach() override;

private:
    void OnPostWinLevelFlow() { endOfGame = true; }
    void OnInputStateChange(MatchGame::InputStateChangeEvent &event);
    void AnnounceInput(bool isValid) const;

    bool isListening = false;
    bool endOfGame = false;
    // The state of the board's input controller.
    int32_t currentInput = 0;
    Norvex::BusHandlers handlers;
};

}
