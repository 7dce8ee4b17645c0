/*
 * Keeps one flag for the whole process, which the setter writes and the getter reads.
 */
#include "Engine/Services/Configuration/DebugConfigBridge.h"

#include "Foundation/ProcessState.h"

namespace Norvex {

static constinit ProcessWide<bool> isDebugEnabled;

bool DebugConfigBridge::DebugEnabled() { return isDebugEnabled.Get(); }

void DebugConfigBridge::SetDebugEnabled(bool isEnabled) { isDebugEnabled.Get() = isEnabled; }

}
