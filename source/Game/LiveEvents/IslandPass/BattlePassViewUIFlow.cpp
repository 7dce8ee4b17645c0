/*
 * Describes the flow to the type system as a BasicViewUIFlow that adds no fields.
 */
#include "Game/LiveEvents/IslandPass/BattlePassViewUIFlow.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void BattlePassViewUIFlow::Describe(TypeDescription<BattlePassViewUIFlow> type) { type.Base<BasicViewUIFlow>(); }
DESCRIBED_TYPE(BattlePassViewUIFlow, "Tarrowby.BattlePassViewUIFlow")

}
