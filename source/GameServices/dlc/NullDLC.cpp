/*
 * Describes both do-nothing DLC classes with empty argument lists, so each can be constructed
 * without any other service.
 */
#include "GameServices/dlc/NullDLC.h"

#include "Foundation/Describe.h"

namespace gs::dlc {

void NullDLC::Describe(TypeDescription<NullDLC> type) { type.Constructor<>(); }
void NullDLCAdapter::Describe(TypeDescription<NullDLCAdapter> type) { type.Constructor<>(); }
DESCRIBED_TYPE(NullDLC, "gs.dlc.NullDLC")
DESCRIBED_TYPE(NullDLCAdapter, "gs.dlc.NullDLCAdapter")

}
