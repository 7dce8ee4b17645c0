/*
 * Registers a manager that is built without arguments under the name
 * "gs.crm.NullCustomerRelationshipManager".
 */
#include "Foundation/Describe.h"
#include "GameServices/crm/CustomerRelationshipManager.h"

namespace gs::crm {

void NullCustomerRelationshipManager::Describe(TypeDescription<NullCustomerRelationshipManager> type) {
    type.Constructor<>();
}
DESCRIBED_TYPE(NullCustomerRelationshipManager, "gs.crm.NullCustomerRelationshipManager")

}
