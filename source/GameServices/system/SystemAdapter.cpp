#include "GameServices/system/SystemAdapter.h"

#include "Foundation/Describe.h"

namespace gs::system {

void NullSystemAdapter::Describe(TypeDescription<NullSystemAdapter>) {}
DESCRIBED_TYPE(NullSystemAdapter, "gs.system.NullSystemAdapter")

}
