#pragma once

#include "Foundation/Asset.h"

#include <map>
#include <set>
#include <vector>

// The further assets in an asset's file. For a copy that is being edited, these are the copies from the same file.
namespace LevelEditor::PexlarUtils {

using SubAssets = std::vector<Ref<DataAsset>>;

// The sub-assets of the class and of derived ones whose names begin with the prefix and are not on the black list.
SubAssets FindSubAssets(const DataAsset *assetObject, const Type &subAssetType, std::string_view prefix = {},
                        const std::set<std::string> &blackList = {});

template <typename T, typename F>
void ForEachSubAsset(const DataAsset *assetObject, std::string_view prefix, const std::set<std::string> &blackList,
                     F &&action) {
    for (const Ref<DataAsset> &asset : FindSubAssets(assetObject, Type::Of<T>(), prefix, blackList))
        action(dynamic_cast<T &>(*asset));
}

template <typename T>
std::map<std::string, Ref<T>> GetSubAssetMap(const DataAsset *assetObject, std::string_view prefix = {},
                                             const std::set<std::string> &blackList = {}) {
    std::map<std::string, Ref<T>> map;
    ForEachSubAsset<T>(assetObject, prefix, blackList, [&](T &asset) { map.insert_or_assign(asset.Name(), &asset); });
    return map;
}
template <typename T>
std::set<std::string> GetSubAssetNameSet(const DataAsset *assetObject, std::string_view prefix = {},
                                         const std::set<std::string> &blackList = {}) {
    std::set<std::string> names;
    ForEachSubAsset<T>(assetObject, prefix, blackList, [&](T &asset) { names.insert(asset.Name()); });
    return names;
}

// The sub-assets of exactly this class, by name, for a class that is known only at run time.
std::map<std::string, Ref<DataAsset>> GetSubAssetMap(const Type &subAssetType, const DataAsset *assetObject,
                                                     std::string_view prefix = {},
                                                     const std::set<std::string> &blackList = {});
int GetSubAssetCount(const DataAsset *assetObject, const Type &subAssetType, std::string_view prefix = {});

// The assets in a file that others in the same file refer to, each with the assets that refer to it.
using ReferencingAssets = std::map<const DataAsset *, SubAssets>;
void CacheReferencingAssets(const DataAsset *mainAsset, ReferencingAssets &referencingAssets);

}
