/*
 * Describes the id with an attribute that tells an editor what it holds.
 */
#include "Engine/UI/Binding/DataIdBehavior.h"

#include "Foundation/Describe.h"

namespace Norvex {

void DataIdBehavior::Describe(TypeDescription<DataIdBehavior> type) {
    type.Base<Component>().Field<&DataIdBehavior::id>("id", DataIdAttribute());
}
DESCRIBED_TYPE(DataIdBehavior, "Norvex.DataIdBehavior")

}
