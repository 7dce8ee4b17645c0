#include "GameServices/system/NullSystemServices.h"

#include "Foundation/Describe.h"

namespace gs::system {

Action NullSystemServices::DelayedExecution(int64_t, Action) {
    return [] {};
}

void NullSystemServices::Describe(TypeDescription<NullSystemServices>) {}
DESCRIBED_TYPE(NullSystemServices, "gs.system.NullSystemServices")

}
