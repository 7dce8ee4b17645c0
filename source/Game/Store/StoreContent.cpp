#include "Game/Store/StoreContent.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void AbstractStoreProductValidator::Describe(TypeDescription<AbstractStoreProductValidator> type) {
    type.Base<AssetValidator>();
}
DESCRIBED_TYPE(AbstractStoreProductValidator, "Tarrowby.AbstractStoreProductValidator")

void AbstractStoreSectionValidator::Describe(TypeDescription<AbstractStoreSectionValidator> type) {
    type.Base<AssetValidator>();
}
DESCRIBED_TYPE(AbstractStoreSectionValidator, "Tarrowby.AbstractStoreSectionValidator")

void StoreProductFactoryDefinition::Describe(TypeDescription<StoreProductFactoryDefinition> type) {
    type.Base<FactoryProductDefinition>().Field<&StoreProductFactoryDefinition::templateType>("templateType");
}
DESCRIBED_TYPE(StoreProductFactoryDefinition, "Tarrowby.StoreProductFactoryDefinition")

void StoreSectionFactoryDefinition::Describe(TypeDescription<StoreSectionFactoryDefinition> type) {
    type.Base<FactoryProductDefinition>().Field<&StoreSectionFactoryDefinition::templateType>("templateType");
}
DESCRIBED_TYPE(StoreSectionFactoryDefinition, "Tarrowby.StoreSectionFactoryDefinition")

}
