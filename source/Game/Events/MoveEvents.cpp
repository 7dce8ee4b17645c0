#include "Game/Events/MoveEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(AddMoves, "Tarrowby.AddMoves")
DESCRIBED_TYPE(LastFiveMovesTriggered, "Tarrowby.LastFiveMovesTriggered")
DESCRIBED_TYPE(ConsumeMovesTriggered, "Tarrowby.ConsumeMovesTriggered")
DESCRIBED_TYPE(DesperateBuyPurchaseFlowStartEvent, "Tarrowby.DesperateBuyPurchaseFlowStartEvent")
DESCRIBED_TYPE(DesperateBuyPurchaseFlowCompleteEvent, "Tarrowby.DesperateBuyPurchaseFlowCompleteEvent")
DESCRIBED_TYPE(DesperateBuyKeepPlaying, "Tarrowby.DesperateBuyKeepPlaying")

}
