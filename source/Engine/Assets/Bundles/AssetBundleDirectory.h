#pragma once

#include "Engine/Assets/Bundles/AssetManifest.h"
#include "Hostside/Bundles/AssetBundle.h"
#include "Hostside/Bundles/BundleCache.h"

namespace Norvex {

// Where bundles lie. A name or hash that could lead elsewhere gives an empty path.
struct AssetBundlePath {
    // Of the downloaded ones, and of those that came with the app.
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

// Knows which bundles are on the device, and keeps their cache tidy.
class AssetBundleDirectory {
public:
    // Makes the cache in the persistent folder the one that downloads go to.
    AssetBundleDirectory();
    void SetManifest(AssetManifest &newManifest) { manifest = &newManifest; }

    // Built in, or cached in that version.
    bool HasBundle(const BundleManifest &entry) const;
    bool HasBundle(std::string_view name) const;
    // The directory of a built-in bundle, or the file of a downloaded one.
    std::filesystem::path GetPath(const BundleManifest &entry) const { return GetPath(entry.Name, entry.FileHash); }
    std::filesystem::path GetPath(const std::string &name, const std::string &fileHash) const;
    // A cached version that does not open is removed, so that it is downloaded again.
    static AssetBundle *LoadFromCache(const BundleManifest &entry);

    static void UpdateDownloadedBundleAndClearOldVersions(const BundleManifest &entry);
    // A cache that forgets after 14 days and above 256 MiB. Downloads do not go there.
    static BundleCache &SetupTransientBundleCache();

private:
    AssetManifest *manifest = nullptr;
};

}
