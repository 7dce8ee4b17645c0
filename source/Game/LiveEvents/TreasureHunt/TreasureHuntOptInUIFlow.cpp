/*
 * Describes and registers the flow of the invitation, which adds no fields to its base flow.
 */
#include "Game/LiveEvents/TreasureHunt/TreasureHuntOptInUIFlow.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void TreasureHuntOptInUIFlow::Describe(TypeDescription<TreasureHuntOptInUIFlow> type) {
    type.Base<BaseEventInfoUIFlow>();
}
DESCRIBED_TYPE(TreasureHuntOptInUIFlow, "Tarrowby.TreasureHuntOptInUIFlow")

}
