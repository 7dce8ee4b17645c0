/*
 * Describes the events about moves that are added or run low, and about the offer to buy more,
 * together with the enum that tells where added moves come from.
 */
#include "Game/Events/MoveEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The pairs are kept by hand in step with AddMovesContext. PreGame is the default in AddMoves, so
// a sender that sets only Value to 5 reports five moves from before the game, not from a purchase.
DESCRIBED_ENUM(AddMovesContext, "Tarrowby.AddMovesContext", {"PreGame", AddMovesContext::PreGame},
               {"DesperateBuy", AddMovesContext::DesperateBuy}, {"CoinFlip", AddMovesContext::CoinFlip})

DESCRIBED_TYPE(AddMoves, "Tarrowby.AddMoves")
DESCRIBED_TYPE(LastFiveMovesTriggered, "Tarrowby.LastFiveMovesTriggered")
DESCRIBED_TYPE(ConsumeMovesTriggered, "Tarrowby.ConsumeMovesTriggered")
DESCRIBED_TYPE(DesperateBuyPurchaseFlowStartEvent, "Tarrowby.DesperateBuyPurchaseFlowStartEvent")
DESCRIBED_TYPE(DesperateBuyPurchaseFlowCompleteEvent, "Tarrowby.DesperateBuyPurchaseFlowCompleteEvent")
DESCRIBED_TYPE(DesperateBuyKeepPlaying, "Tarrowby.DesperateBuyKeepPlaying")
DESCRIBED_TYPE(DesperateBuyPopupDisplayed, "Tarrowby.DesperateBuyPopupDisplayed")
DESCRIBED_TYPE(DesperateBuyCoinsAtStart, "Tarrowby.DesperateBuyCoinsAtStart")
DESCRIBED_TYPE(DesperateBuyAdWatched, "Tarrowby.DesperateBuyAdWatched")
DESCRIBED_TYPE(DesperateBuyMovesPurchased, "Tarrowby.DesperateBuyMovesPurchased")
DESCRIBED_TYPE(DesperateBuyStoreClosedEvent, "Tarrowby.DesperateBuyStoreClosedEvent")

}
