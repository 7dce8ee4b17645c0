#pragma once

#include "Engine/Assets/Bundles/AssetBundleDirectory.h"
#include "Engine/Assets/Bundles/AssetBundleDownloader.h"
#include "Engine/Assets/Bundles/ManifestAssetMap.h"

namespace Norvex {

// The state of a downloaded bundle that was requested.
struct BundleReference {
    // Null while the bundle is not loaded.
    Ref<AssetBundle> bundle;
    std::shared_ptr<LoadAssetBundleOperation> loadOperation;
};
using TrackedBundleCache = std::map<std::string, BundleReference, std::less<>>;

// Loads bundles with their dependencies for the ManifestAssetStrategy, and tracks them. A downloaded bundle stays in
// the same version until all bundles are unloaded; a built-in one needs no loading.
class BundleLoader : public Target {
public:
    enum class Dependencies { Loaded, Loading, Failed };

    BundleLoader(const Owned<AssetManifest> &manifest, const AssetBundleDirectory &directory,
                 AssetBundleDownloader &downloader, AssetOperationHandler &handler,
                 DownloadAssetBundleOperation::Callback onDownloaded);

    AssetBundle *FindLoaded(const BundleManifest &entry) const;
    bool IsLoading(const BundleManifest &entry) const { return RunningLoad(entry.Name) != nullptr; }
    // Returns Failed if a dependency is neither loaded nor being loaded.
    Dependencies CheckDependencies(const BundleManifest &entry);

    // Downloads the bundle first if need be. If it is loaded already, calls back within the call and returns null.
    std::shared_ptr<LoadAssetBundleOperation> LoadBundleAsync(const BundleManifest &entry, BundleCallback onComplete);
    // Calls back when the bundle is loaded. Loading must have begun before. Doesn't count as a request for the bundle.
    void WhenLoaded(const BundleManifest &entry, BundleCallback callback);
    // Never downloads: returns null if the bundle or a dependency is not on the device.
    AssetBundle *LoadBundleSync(const BundleManifest &entry);
    // Withdraws one request for the bundle, and for each dependency that is not loaded.
    void CancelDownload(const BundleManifest &entry);

private:
    std::shared_ptr<LoadAssetBundleOperation> RunningLoad(std::string_view name) const;
    // Returns the dependencies that are not loaded, with null for each that the manifest lacks. Marks loaded
    // dependencies as such in the manifest's AssetBundleNameMap.
    std::vector<BundleEntry> MissingDependencies(const BundleManifest &entry);
    std::shared_ptr<LoadAssetBundleOperation> BeginLoadingBundle(const BundleManifest &entry,
                                                                 BundleCallback onComplete);
    void LoadDependencies(const BundleManifest &entry);
    void OnLoadCompleted(const BundleManifest &entry, AssetBundle *bundle, const BundleCallback &onComplete);
    AssetBundle *FindLoadedMeanwhile(const std::string &name) const;
    AssetBundle *LoadFromFile(const BundleManifest &entry);
    bool RequestAndCheckIfCanCancel(const BundleManifest &entry);

    // A reference to the strategy's pointer, since the strategy may change to another manifest.
    const Owned<AssetManifest> &manifest;
    const AssetBundleDirectory &bundleDirectory;
    AssetBundleDownloader &downloader;
    AssetOperationHandler &handler;
    const DownloadAssetBundleOperation::Callback onDownloaded;
    TrackedBundleCache trackedBundles;
};

}
