#include "Engine/Native/AdMediation.h"

#include "Foundation/ProcessState.h"

namespace Norvex {

static constinit ProcessWide<AdMediation> theAdMediation;

AdMediation &AdMediation::Current() { return theAdMediation.Get(); }

}
