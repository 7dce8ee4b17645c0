/*
 * Tells whether a version of a bundle is on the device and where its file lies, and opens cached
 * bundles. Built-in bundles are recognized by their manifest entry alone, while downloaded ones
 * are looked up by name and hash in the registered caches. Lookups by bare name go through the
 * manifest, so SetManifest must come before them.
 */
#include "Engine/Assets/Bundles/AssetBundleDirectory.h"

#include "Engine/Assets/Bundles/BundleArchive.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Hostside/Device/Folders.h"

namespace Norvex {

std::filesystem::path AssetBundlePath::persistent() { return Folders::PersistentData() / "AssetBundles"; }

const std::filesystem::path &AssetBundlePath::streaming() { return Folders::Content(); }

AssetBundleDirectory::AssetBundleDirectory() {
    const std::filesystem::path folder = AssetBundlePath::persistent();
    std::error_code ignored;
    // The error code keeps a failure from throwing; the cache is added in either case.
    std::filesystem::create_directories(folder, ignored);
    // If the cache is not valid, the error is logged and the cache used for writing stays as it
    // was.
    if (BundleCache &cache = Caching::AddCache(folder, Caching::Place::BeforeDefault); cache.IsValid())
        Caching::SetCurrentCacheForWriting(cache);
    else
        Services::GetLogger<AssetBundleDirectory>().Error("Could not create asset bundle cache at {0}",
                                                          folder.string());
}

bool AssetBundleDirectory::HasBundle(const BundleManifest &entry) const {
    // A built-in bundle counts as present without a look at the disk. A cached copy with another
    // hash does not count.
    return entry.IsBuiltIn() || Caching::FindVersion({entry.Name, entry.FileHash});
}

bool AssetBundleDirectory::HasBundle(std::string_view name) const {
    const BundleEntry entry = manifest->GetBundleWithName(name);
    return entry && HasBundle(*entry);
}

std::filesystem::path AssetBundleDirectory::GetPath(const std::string &name, const std::string &fileHash) const {
    const BundleEntry entry = manifest->GetBundleWithName(name);
    // A name that the manifest lacks is treated as a downloaded bundle. The path is only computed,
    // so the file need not exist, and the hash plays no part for a built-in bundle.
    return entry && entry->IsBuiltIn() ? AssetBundlePath::StreamingAsset(name)
                                       : AssetBundlePath::PersistentAsset(name, fileHash);
}

AssetBundle *AssetBundleDirectory::LoadFromCache(const BundleManifest &entry) {
    const BundleVersion version{entry.Name, entry.FileHash};
    const BundleCache *cache = Caching::FindVersion(version);
    // Null from here leaves the cached file alone: either it is not cached, or a bundle of this
    // name is loaded already. Only a failed load below removes the version.
    if (!cache || AssetBundle::FindLoaded(entry.Name))
        return nullptr;
    AssetBundle *bundle =
        AssetBundle::LoadFromFile(entry.Name, BundleCache::FileOf(cache->Folder(), version), UnpackBundle);
    if (!bundle)
        cache->ClearVersion(version);
    return bundle;
}

void AssetBundleDirectory::UpdateDownloadedBundleAndClearOldVersions(const BundleManifest &entry) {
    // Older versions are cleared only once the new one is found, so a missing download doesn't
    // cost the copy that is still there.
    if (const BundleVersion version{entry.Name, entry.FileHash}; Caching::FindVersion(version))
        Caching::ClearOtherCachedVersions(version);
    else
        Services::GetLogger<AssetBundleDirectory>().Warn(
            "Attempted to update bundle status for {0}_{1}, but it is not yet cached!", entry.Name, entry.FileHash);
}

BundleCache &AssetBundleDirectory::SetupTransientBundleCache() {
    BundleCache &cache = Caching::AddCache(Folders::PersistentData() / "Transient", Caching::Place::AfterDefault);
    // The shift gives 256 * 1,048,576 = 268,435,456 bytes.
    cache.SetLimits(TimeSpan::FromDays(14), 256 << 20);
    return cache;
}

}
