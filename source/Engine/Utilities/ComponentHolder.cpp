/*
 * Gives each holder asset its own components by copying the definitions it refers to, and
 * registers the DataId type.
 */
#include "Engine/Utilities/ComponentHolder.h"

#include "Engine/Utilities/DataId.h"
#include "Foundation/Describe.h"

namespace Norvex {

const std::vector<Owned<DataAsset>> &IComponentHolder::NoComponents() {
    // Static, because callers receive a reference that must outlive the call.
    static const std::vector<Owned<DataAsset>> none;
    return none;
}

void AssetComponentHolder::OnEnabled() {
    for (const Ref<DataAsset> &definition : componentDefinitions)
        if (definition)
            components.push_back(CopyOf(*definition));
}

void AssetComponentHolder::Describe(TypeDescription<AssetComponentHolder> type) {
    type.Base<DataAsset>().Interface<IComponentHolder>().Fields<&AssetComponentHolder::componentDefinitions>();
}
DESCRIBED_TYPE(AssetComponentHolder, "Norvex.AssetComponentHolder")

void DataId::Describe(TypeDescription<DataId> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(DataId, "Norvex.DataId")

}
