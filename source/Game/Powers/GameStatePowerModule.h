#pragma once

#include "BoardPowers/ManagerModules.h"

#include "Engine/Services/BusHandlers.h"

namespace MatchGame {
struct InputStateChangeEvent;
}

namespace Tarrowby {

// Lets powers be used only while the board waits for the player, and keeps the board from him while one acts.
class TarrowbyGameStatePowerModule final : public BoardPowers::GameStateModule {
public:
    using GameStateModule::GameStateModule;

    bool IsEndOfGame() const override { return endOfGame; }
    bool IsInputValid(const BoardPowers::IActionablePower *power) const override;
    void ModalInput(const BoardPowers::IActionablePower &power, bool modal, bool selfLockBypass) override;
    bool IsBoardOpen() const override;
    // The level's, as long as there is a level manager.
    MatchGame::MoveCompleteHook &OnMoveComplete() override;

    // Begins anew. Nobody has the input any more.
    void Reset();

    void Attach() override;
    void Detach() override;

private:
    void OnPostWinLevelFlow() { endOfGame = true; }
    void OnInputStateChange(MatchGame::InputStateChangeEvent &event);
    void AnnounceInput(bool isValid) const;

    bool isListening = false;
    bool endOfGame = false;
    // As the board's input controller has it.
    int32_t currentInput = 0;
    Norvex::BusHandlers handlers;
};

}
