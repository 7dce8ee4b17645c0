#pragma once

#include "Game/Events/FlowEvent.h"

// Events about the moves that the player has left, and about buying more of them.
namespace Tarrowby {

enum class AddMovesContext : int32_t { PreGame, DesperateBuy, CoinFlip };

struct AddMoves : FlowEvent<AddMoves> {
    int32_t Value = 0;
    AddMovesContext Context = AddMovesContext::PreGame;
};
// Sent the first time in a level that five moves are left.
struct LastFiveMovesTriggered : FlowEvent<LastFiveMovesTriggered> {};
// After a win, one of the moves that were left flies to the board.
struct ConsumeMovesTriggered : FlowEvent<ConsumeMovesTriggered> {};

struct DesperateBuyPurchaseFlowStartEvent : FlowEvent<DesperateBuyPurchaseFlowStartEvent> {};
struct DesperateBuyPurchaseFlowCompleteEvent : FlowEvent<DesperateBuyPurchaseFlowCompleteEvent> {};
struct DesperateBuyKeepPlaying : FlowEvent<DesperateBuyKeepPlaying> {
    bool IsVideo = false;
    int32_t Tier = 0;
};

// The events of the offer that a player gets when he has run out of moves.
struct DesperateBuyPopupDisplayed : FlowEvent<DesperateBuyPopupDisplayed> {};
struct DesperateBuyCoinsAtStart : FlowEvent<DesperateBuyCoinsAtStart> {
    int32_t Coins = 0;
};
struct DesperateBuyAdWatched : FlowEvent<DesperateBuyAdWatched> {
    bool fromSoloButton = false;
};
struct DesperateBuyMovesPurchased : FlowEvent<DesperateBuyMovesPurchased> {
    bool fromBundle = false;
};
struct DesperateBuyStoreClosedEvent : FlowEvent<DesperateBuyStoreClosedEvent> {};

}
