#pragma once

#include "Engine/Assets/Bundles/AssetManifest.h"
#include "Hostside/Bundles/AssetBundle.h"
#include "Hostside/Bundles/BundleCache.h"

namespace Norvex {

// Where bundles lie on the disk. A name or hash that could lead elsewhere gives an empty path.
struct AssetBundlePath {
    // The folder of the downloaded bundles; streaming() is that of the built-in ones.
    static std::filesystem::path persistent();
    static const std::filesystem::path &streaming();

    static std::filesystem::path PersistentAssetDirectory(const std::string &name, const std::string &hash) {
        return PersistentAsset(name, hash).parent_path();
    }
    static std::filesystem::path PersistentAsset(const std::string &name, const std::string &hash) {
        return BundleCache::FileOf(persistent(), {name, hash});
    }
    static std::filesystem::path StreamingAsset(const std::string &name) { return streaming() / name; }
};

// Knows which bundles are on the device, and removes old versions from their cache.
class AssetBundleDirectory {
public:
    // Makes the cache for downloads, in the persistent folder.
    AssetBundleDirectory();
    void SetManifest(AssetManifest &newManifest) { manifest = &newManifest; }

    // Whether the bundle is built in, or cached in this version.
    bool HasBundle(const BundleManifest &entry) const;
    bool HasBundle(std::string_view name) const;
    // The directory of a built-in bundle, or the file of a downloaded one.
    std::filesystem::path GetPath(const BundleManifest &entry) const { return GetPath(entry.Name, entry.FileHash); }
    std::filesystem::path GetPath(const std::string &name, const std::string &fileHash) const;
    // Returns null if the bundle can't be loaded. A damaged file is removed, so that it is downloaded again.
    static AssetBundle *LoadFromCache(const BundleManifest &entry);

    static void UpdateDownloadedBundleAndClearOldVersions(const BundleManifest &entry);
    // Adds another cache, beside that of the downloaded bundles. It drops entries after 14 days, or above 256 MiB.
    static BundleCache &SetupTransientBundleCache();

private:
    AssetManifest *manifest = nullptr;
};

}
