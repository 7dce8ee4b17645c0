#pragma once

#include "Foundation/Types.h"

#include <string>
#include <vector>

namespace Norvex {

// Assigns one of 64 bits to each bundle that others depend on, and knows which of these bundles are loaded.
class AssetBundleNameMap {
public:
    static constexpr size_t MaxNames = 64;

    AssetBundleNameMap() = default;
    // Sorts the names. Throws an ArgumentError if there are more than 64.
    explicit AssetBundleNameMap(std::vector<std::string> names);

    const std::string &GetBundleNameForId(size_t id) const { return idToBundleName.at(id); }
    // Ignores names that are not in this map.
    uint64_t GetBundleDependencyBitMask(const std::vector<std::string> &names) const;
    std::vector<std::string> GetHumanReadableBundleDependencies(uint64_t mask) const;

    uint64_t LoadedBundles() const { return loadedBundles; }
    void MarkBundleLoaded(const std::string &name) { loadedBundles |= GetBundleDependencyBitMask({name}); }
    void ClearLoadedMarks() { loadedBundles = 0; }
    bool AreDependenciesLoaded(uint64_t mask) const { return (mask & ~loadedBundles) == 0; }
    // Returns the bundles of the mask that are not marked as loaded, by ascending id.
    std::vector<std::string> GetEnumerator(uint64_t mask) const {
        return GetHumanReadableBundleDependencies(mask & ~loadedBundles);
    }

    static void Describe(TypeDescription<AssetBundleNameMap> type);

private:
    size_t IdCount() const { return std::min(idToBundleName.size(), MaxNames); }

    std::vector<std::string> idToBundleName;
    uint64_t loadedBundles = 0;
};

}
