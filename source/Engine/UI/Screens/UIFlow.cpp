#include "Engine/UI/Screens/UIFlow.h"

#include "Foundation/Describe.h"

namespace Norvex {

void AbstractUIFlow::Describe(TypeDescription<AbstractUIFlow> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(AbstractUIFlow, "Norvex.AbstractUIFlow")

}
