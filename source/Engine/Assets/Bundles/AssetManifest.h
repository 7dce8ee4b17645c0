#pragma once

#include "Engine/Assets/Bundles/AssetBundleNameMap.h"
#include "Engine/Assets/Bundles/BundleManifest.h"
#include "Foundation/Asset.h"

#include <map>

namespace Norvex {

// Which bundles there are, what they hold and need, and how and in which version they come. Every directory of the
// content is a built-in bundle without being named here; a manifest file names those that are downloaded or that depend
// on others:
//
//     {"type": "AssetManifest", "AssetBundleNameMap": {"idToBundleName": ["snow"]}, "BundleManifests": [
//         {"Name": "snow", "FileHash": "9e10…", "Behavior": "DownloadAutomatically", "AssetGuids": ["snow/flake"]},
//         {"Name": "winter", "FileHash": "07d3…", "Behavior": "DownloadOnDemand", "Dependencies": 1}]}
class AssetManifest : public DataAsset {
public:
    // Of the one that comes with the app, which may be missing.
    static constexpr std::string_view ASSET_MANIFEST_PATH = "AssetManifest";
    // The bundle of the files that lie in no directory.
    static constexpr std::string_view TopBundle = ".";

    // The name of the bundle in whose directory the asset lies.
    static std::string_view DirectoryOf(std::string_view assetGuid);

    // With all assets that lie in its directory.
    BundleEntry ListBundle(std::string_view name);
    // Adds a file of the content to the bundle of its directory. None where there is no such file.
    BundleEntry ListAsset(std::string_view assetGuid);

    Norvex::AssetBundleNameMap &AssetBundleNameMap() { return nameMap; }
    // In the order in which they came. Directories of the content join them when somebody asks for one.
    std::vector<BundleEntry> Bundles() const { return {entries.begin(), entries.end()}; }
    bool HasBundle(std::string_view name) { return bool(GetBundleWithName(name)); }
    BundleEntry GetBundleWithName(std::string_view name);

    // In place of one that is listed, it takes over that one's dependencies and guids.
    void OverwriteBundle(BundleManifest entry);
    void UpdateManifest(const std::vector<BundleManifest> &overrides);
    // It has taken the place of another version.
    bool IsBundleOverridden(std::string_view name) const { return FindOverridden(name) != OverriddenBundles.end(); }
    void RevertBundleOverridden(std::string_view name);

    // For tools that write a manifest file. What is added counts once it has been sorted.
    void AddBundle(BundleManifest entry) { BundleManifests.push_back(std::move(entry)); }
    void Clear();
    void SortBundleManifestsEditor();

    static void Describe(TypeDescription<AssetManifest> type);

protected:
    void OnLoaded() override { GenerateBundleNames(); }

private:
    // A version that was replaced.
    struct AssetBundle {
        std::string Name;
        std::string Hash;
        AssetBundleBehavior Behavior;
    };

    void GenerateBundleNames();
    std::shared_ptr<BundleManifest> Find(std::string_view name) const;
    void Store(BundleManifest entry);
    std::shared_ptr<BundleManifest> AddDirectory(std::string_view name);
    BundleEntry AddToDirectory(std::string_view assetGuid);
    std::vector<AssetBundle>::const_iterator FindOverridden(std::string_view name) const;

    Norvex::AssetBundleNameMap nameMap;
    // As they stand in the file.
    std::vector<BundleManifest> BundleManifests;
    std::vector<std::shared_ptr<BundleManifest>> entries;
    std::map<std::string, size_t, std::less<>> placeByName;
    // The names of those that know all assets in their directories.
    std::set<std::string, std::less<>> listed;
    std::vector<AssetBundle> OverriddenBundles;
};

}
