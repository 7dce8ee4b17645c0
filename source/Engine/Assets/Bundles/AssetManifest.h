#pragma once

#include "Engine/Assets/Bundles/AssetBundleNameMap.h"
#include "Engine/Assets/Bundles/BundleManifest.h"
#include "Foundation/Asset.h"

#include <map>

namespace Norvex {

// Lists the bundles: what they hold and need, and how and in which version they are delivered. Every directory of the
// content is a built-in bundle without being named here; a manifest file names those that are downloaded or that depend
// on others. In this one "winter" needs "snow", as bit 0 of "Dependencies" stands for the first entry of
// idToBundleName:
//
//     {"type": "AssetManifest", "AssetBundleNameMap": {"idToBundleName": ["snow"]}, "BundleManifests": [
//         {"Name": "snow", "FileHash": "9e10…", "Behavior": "DownloadAutomatically", "AssetGuids": ["snow/flake"]},
//         {"Name": "winter", "FileHash": "07d3…", "Behavior": "DownloadOnDemand", "Dependencies": 1}]}
class AssetManifest : public DataAsset {
public:
    // The manifest that comes with the app, which may be missing.
    static constexpr std::string_view ASSET_MANIFEST_PATH = "AssetManifest";
    // The bundle of the files that lie in no directory.
    static constexpr std::string_view TopBundle = ".";

    // The name of the bundle in whose directory the asset lies.
    static std::string_view DirectoryOf(std::string_view assetGuid);

    // Adds all assets that lie in the bundle's directory to the bundle, and returns it.
    BundleEntry ListBundle(std::string_view name);
    // Adds a file of the content to the bundle of its directory. Returns null if there is no such file.
    BundleEntry ListAsset(std::string_view assetGuid);

    Norvex::AssetBundleNameMap &AssetBundleNameMap() { return nameMap; }
    // The bundles, in the order in which they were added. Each directory of the content is a bundle, too, but is only
    // added when it is first requested.
    std::vector<BundleEntry> Bundles() const { return {entries.begin(), entries.end()}; }
    bool HasBundle(std::string_view name) { return bool(GetBundleWithName(name)); }
    BundleEntry GetBundleWithName(std::string_view name);

    // Replaces the bundle of this name, but keeps its dependencies and guids.
    void OverwriteBundle(BundleManifest entry);
    void UpdateManifest(const std::vector<BundleManifest> &overrides);
    // Whether OverwriteBundle has replaced this bundle by another version. RevertBundleOverridden brings the old one
    // back.
    bool IsBundleOverridden(std::string_view name) const { return FindOverridden(name) != OverriddenBundles.end(); }
    void RevertBundleOverridden(std::string_view name);

    // For tools that write a manifest file. Bundles added here take effect only after SortBundleManifestsEditor.
    void AddBundle(BundleManifest entry) { BundleManifests.push_back(std::move(entry)); }
    void Clear();
    void SortBundleManifestsEditor();

    static void Describe(TypeDescription<AssetManifest> type);

protected:
    void OnLoaded() override { GenerateBundleNames(); }

private:
    // What a bundle was before OverwriteBundle replaced it.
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
    // The bundles as the file lists them.
    std::vector<BundleManifest> BundleManifests;
    std::vector<std::shared_ptr<BundleManifest>> entries;
    std::map<std::string, size_t, std::less<>> placeByName;
    // The names of the bundles to which ListBundle has already added all assets of their directories.
    std::set<std::string, std::less<>> listed;
    std::vector<AssetBundle> OverriddenBundles;
};

}
