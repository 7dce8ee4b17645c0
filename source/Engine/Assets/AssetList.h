#pragma once

#include "Foundation/Asset.h"
#include "Foundation/FieldKinds.h"

#include <vector>

namespace Norvex {

// A designers' list of things of one kind, such as portraits to choose from.
template <typename ItemType>
class AssetList : public DataAsset {
public:
    const std::vector<ItemType> &Items() const { return items; }
    int Count() const { return int(items.size()); }

    static void Describe(TypeDescription<AssetList> type) {
        type.template Base<DataAsset>().template Field<&AssetList::items>("items");
    }

private:
    std::vector<ItemType> items;
};

}
