#pragma once

#include "Engine/Services/IGameEvent.h"

#include <string>

// What the game's flow and its levels tell each other.
namespace Tarrowby {

// Moves the flow on: "PlayLevel", "WinLevel", "LoseLevel", "Completed".
struct StateMachineTrigger : Norvex::GameEvent<StateMachineTrigger> {
    std::string Trigger;
};

// The board may play its entrance. "Completed" says that it is over.
struct ShowGameEntrance : Norvex::ContextlessEvent {};

// The player gets more moves.
struct AddMoves : Norvex::GameEvent<AddMoves> {
    enum class AddMovesContext { PreGame, DesperateBuy, CoinFlip };

    int32_t Value = 0;
    AddMovesContext Context = AddMovesContext::PreGame;
};

// A move has left five more.
struct LastFiveMovesTriggered : Norvex::ContextlessEvent {};

}
