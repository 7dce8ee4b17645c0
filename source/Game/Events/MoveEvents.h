#pragma once

#include "Game/Events/FlowEvent.h"

// The moves that the player has left, and buying more of them.
namespace Tarrowby {

// The player gets more moves.
struct AddMoves : FlowEvent<AddMoves> {
    enum class AddMovesContext { PreGame, DesperateBuy, CoinFlip };

    int32_t Value = 0;
    AddMovesContext Context = AddMovesContext::PreGame;
};
// A move has left five more.
struct LastFiveMovesTriggered : FlowEvent<LastFiveMovesTriggered> {};
// One of the moves that were left flies to the board.
struct ConsumeMovesTriggered : FlowEvent<ConsumeMovesTriggered> {};

struct DesperateBuyPurchaseFlowStartEvent : FlowEvent<DesperateBuyPurchaseFlowStartEvent> {};
struct DesperateBuyPurchaseFlowCompleteEvent : FlowEvent<DesperateBuyPurchaseFlowCompleteEvent> {};
struct DesperateBuyKeepPlaying : FlowEvent<DesperateBuyKeepPlaying> {
    bool IsVideo = false;
    int32_t Tier = 0;
};

}
