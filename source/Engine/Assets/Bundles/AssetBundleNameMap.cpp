/*
 * Converts between lists of bundle names and 64-bit masks, in which a name's bit is its position
 * in the sorted list.
 */
#include "Engine/Assets/Bundles/AssetBundleNameMap.h"

#include "Foundation/Describe.h"

namespace Norvex {

AssetBundleNameMap::AssetBundleNameMap(std::vector<std::string> names) : idToBundleName(std::move(names)) {
    if (idToBundleName.size() > MaxNames)
        throw ArgumentError("At most 64 bundles can be needed by others");
    // Sorting makes the ids independent of the input order. Another set of names can shift them,
    // so a mask fits only the set it was made with.
    std::ranges::sort(idToBundleName);
}

uint64_t AssetBundleNameMap::GetBundleDependencyBitMask(const std::vector<std::string> &names) const {
    uint64_t mask = 0;
    // With the names a, b and c, asking for c and a gives 4 + 1 = 5.
    for (size_t id = 0; id < IdCount(); ++id)
        if (std::ranges::find(names, idToBundleName[id]) != names.end())
            mask |= uint64_t(1) << id;
    return mask;
}

std::vector<std::string> AssetBundleNameMap::GetHumanReadableBundleDependencies(uint64_t mask) const {
    std::vector<std::string> names;
    for (size_t id = 0; id < IdCount(); ++id)
        if (mask >> id & 1)
            names.push_back(idToBundleName[id]);
    return names;
}

void AssetBundleNameMap::Describe(TypeDescription<AssetBundleNameMap> type) {
    // The loaded marks are left out of the description.
    type.Field<&AssetBundleNameMap::idToBundleName>("idToBundleName");
}

}
