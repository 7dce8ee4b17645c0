/*
 * Looks up the parts that share a file with an asset, and works out which of them refer to which.
 * The list comes from PartsBeside, where the main asset has an empty key. FindSubAssets filters
 * that list, and the map and the count build on its result. CacheReferencingAssets instead writes
 * the parts out as data and searches that data for their keys.
 */
#include "LevelEditor/Files/SubAssets.h"

#include "LevelEditor/Files/AssetStore.h"

#include <algorithm>

namespace LevelEditor::PexlarUtils {

SubAssets FindSubAssets(const DataAsset *assetObject, const Type &subAssetType, std::string_view prefix,
                        const std::set<std::string> &blackList) {
    SubAssets found;
    if (!assetObject)
        return found;
    for (const auto &[key, asset] : AssetStore::Current().PartsBeside(*assetObject)) {
        if (!key.empty() && asset && Type::OfObject(*asset).DerivesFrom(subAssetType) &&
            asset->Name().starts_with(prefix) && !blackList.contains(asset->Name()))
            found.push_back(asset);
    }
    return found;
}

std::map<std::string, Ref<DataAsset>> GetSubAssetMap(const Type &subAssetType, const DataAsset *assetObject,
                                                     std::string_view prefix, const std::set<std::string> &blackList) {
    std::map<std::string, Ref<DataAsset>> map;
    for (const Ref<DataAsset> &asset : FindSubAssets(assetObject, subAssetType, prefix, blackList)) {
        // Compares the type objects themselves, so derived classes, which FindSubAssets lets
        // through, drop out here. Of two parts with the same name, the later one stays.
        if (&Type::OfObject(*asset) == &subAssetType)
            map.insert_or_assign(asset->Name(), asset);
    }
    return map;
}

// Counts names, not parts: two parts with the same name count once.
int GetSubAssetCount(const DataAsset *assetObject, const Type &subAssetType, std::string_view prefix) {
    return int(GetSubAssetMap(subAssetType, assetObject, prefix).size());
}

void CacheReferencingAssets(const DataAsset *mainAsset, ReferencingAssets &referencingAssets) {
    referencingAssets.clear();
    if (!mainAsset)
        return;
    AssetStore &store = AssetStore::Current();
    const std::vector<AssetLoader::Part> parts = store.PartsBeside(*mainAsset);
    // The identifier up to '#' stands for the file. Without a '#', substr keeps all of it.
    const std::string &identifier = mainAsset->Identifier();
    const Dictionary content = store.Loader().Write(identifier.substr(0, identifier.find('#')), parts);
    const auto collect = [&](const auto &self, const Value &value, const AssetLoader::Part &from) -> void {
        if (value.IsText()) {
            // A reference is a text that equals a part's key, however deep it is nested. The empty
            // key is ruled out, or every empty text would count as a reference to the main asset.
            const auto part = std::ranges::find(parts, value.AsText(), &AssetLoader::Part::key);
            if (part == parts.end() || part->key.empty())
                return;
            SubAssets &list = referencingAssets[part->asset.Get()];
            // An asset that mentions the same part in several fields is listed once.
            if (std::ranges::find(list, from.asset) == list.end())
                list.push_back(from.asset);
        } else if (value.IsList()) {
            for (const Value &item : value.AsList())
                self(self, item, from);
        } else if (value.IsDictionary()) {
            for (const auto &[key, item] : value.AsDictionary()) {
                // Among the main asset's fields, keys with '#' hold other parts of the file, which are visited on their
                // own.
                if (!from.key.empty() || !key.starts_with('#'))
                    self(self, item, from);
            }
        }
    };
    for (const AssetLoader::Part &part : parts)
        collect(collect, part.key.empty() ? Value(content) : content[part.key], part);
}

}
