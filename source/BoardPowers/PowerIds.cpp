/*
 * Registers the ids of power groups, views and action overrides. Their descriptions add no fields
 * to DataId: the separate types keep the kinds of id apart.
 */
#include "BoardPowers/IPower.h"

#include "Foundation/Describe.h"

namespace BoardPowers {

void PowerGroupId::Describe(TypeDescription<PowerGroupId> type) { type.Base<DataId>(); }
DESCRIBED_TYPE(PowerGroupId, "BoardPowers.PowerGroupId")
void PowerViewId::Describe(TypeDescription<PowerViewId> type) { type.Base<DataId>(); }
DESCRIBED_TYPE(PowerViewId, "BoardPowers.PowerViewId")
void PowerActionOverrideId::Describe(TypeDescription<PowerActionOverrideId> type) { type.Base<DataId>(); }
DESCRIBED_TYPE(PowerActionOverrideId, "BoardPowers.PowerActionOverrideId")

}
