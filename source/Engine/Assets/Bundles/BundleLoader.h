#pragma once

#include "Engine/Assets/Bundles/AssetBundleDirectory.h"
#include "Engine/Assets/Bundles/AssetBundleDownloader.h"
#include "Engine/Assets/Bundles/ManifestAssetMap.h"

namespace Norvex {

// The downloaded bundle of a name, once somebody has asked for it.
struct BundleReference {
    // None while it is not loaded, also after it has been unloaded.
    Ref<AssetBundle> bundle;
    std::shared_ptr<LoadAssetBundleOperation> loadOperation;
};
using TrackedBundleCache = std::map<std::string, BundleReference, std::less<>>;

// The half of the ManifestAssetStrategy that loads bundles with those they depend on, and tracks them. A downloaded
// bundle stays loaded, in the version that it had then, until all are unloaded. A built-in one needs no loading.
class BundleLoader : public Target {
public:
    enum class Dependencies { Loaded, Loading, Failed };

    BundleLoader(const Owned<AssetManifest> &manifest, const AssetBundleDirectory &directory,
                 AssetBundleDownloader &downloader, AssetOperationHandler &handler,
                 DownloadAssetBundleOperation::Callback onDownloaded);

    AssetBundle *FindLoaded(const BundleManifest &entry) const;
    bool IsLoading(const BundleManifest &entry) const { return RunningLoad(entry.Name) != nullptr; }
    // Failed: one is neither loaded nor on its way.
    Dependencies CheckDependencies(const BundleManifest &entry);

    // Downloads first, where it must. For a bundle that is at hand it calls back within the call and answers with none.
    std::shared_ptr<LoadAssetBundleOperation> LoadBundleAsync(const BundleManifest &entry, BundleCallback onComplete);
    // For a bundle that is loaded or loading. It counts as no request.
    void WhenLoaded(const BundleManifest &entry, BundleCallback callback);
    // Never downloads.
    AssetBundle *LoadBundleSync(const BundleManifest &entry);
    // Withdraws one request for the bundle, and for each dependency that is not loaded.
    void CancelDownload(const BundleManifest &entry);

private:
    std::shared_ptr<LoadAssetBundleOperation> RunningLoad(std::string_view name) const;
    // Marks those that are loaded, and answers with the rest. One that the manifest lacks is none.
    std::vector<BundleEntry> MissingDependencies(const BundleManifest &entry);
    std::shared_ptr<LoadAssetBundleOperation> BeginLoadingBundle(const BundleManifest &entry,
                                                                 BundleCallback onComplete);
    void LoadDependencies(const BundleManifest &entry);
    void OnLoadCompleted(const BundleManifest &entry, AssetBundle *bundle, const BundleCallback &onComplete);
    AssetBundle *FindLoadedMeanwhile(const std::string &name) const;
    AssetBundle *LoadFromFile(const BundleManifest &entry);
    bool RequestAndCheckIfCanCancel(const BundleManifest &entry);

    // The strategy's, which may come to hold another.
    const Owned<AssetManifest> &manifest;
    const AssetBundleDirectory &bundleDirectory;
    AssetBundleDownloader &downloader;
    AssetOperationHandler &handler;
    const DownloadAssetBundleOperation::Callback onDownloaded;
    TrackedBundleCache trackedBundles;
};

}
