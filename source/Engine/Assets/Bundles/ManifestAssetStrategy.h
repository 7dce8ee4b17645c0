#pragma once

#include "Engine/Assets/Bundles/BundleLoader.h"

namespace Norvex {

struct ConfigChangeEvent;

// Serves the AssetService from a manifest: the app's own, or one that the live configuration names. The configuration
// can also replace single bundles by other versions.
//
// In the first run of a new app version, the stored configuration may be outdated, and is ignored until it changes.
class ManifestAssetStrategy final : public IAssetStrategy, public Target, private RoutineOwner {
public:
    ManifestAssetStrategy();

    bool HasManifestOverrideChangeAvailable() const override { return hasManifestOverrideChangeAvailable; }
    // The hash of the override manifest in use; null while the app's own manifest is used.
    const std::optional<std::string> &LoadedManifestFileHash() const { return loadedManifestFileHash; }
    bool IsLoading() const override { return handler.IsLoading(); }

    bool Contains(std::string_view assetGuid) override { return assetMap.ContainsAssetGuid(assetGuid); }
    std::optional<std::string> AssetBundleForGuid(std::string_view assetGuid) override;
    bool IsAssetAvailable(std::string_view assetGuid) override;
    BundleEntry GetBundleManifest(std::string_view bundleName) override;
    std::vector<BundleEntry> GetAllDlcBundleManifests() const override;
    BundleEntry TryGetBundleManifestForAssetGuid(std::string_view assetGuid) override;
    bool IsBundleAvailable(std::string_view bundleName) override;

    Object *LoadSync(const std::string &assetGuid, const Type &type) override;
    void LoadAsync(AsyncAssetRequest request, AssetLoadPriority priority) override;
    void LoadAssetInBundleAsync(const std::string &bundleName, AsyncAssetRequest request) override;
    void LoadAllAssetsInBundle(const std::string &bundleName, const Type &type, AssetsCallback callback,
                               AssetLoadPriority priority) override;
    void LoadBundleWithoutManifestAsync(const std::string &bundleName, BundleCallback callback) override;
    void LoadBundleAsync(const std::string &bundleName, BundleCallback callback) override;
    std::shared_ptr<WaitForAssetBundleLoad> LoadBundlesAsync(const std::vector<std::string> &bundleNames) override;
    AssetBundle *LoadBundleSync(const std::string &bundleName) override;

    std::optional<std::string> GetDownloadUrlForBundle(std::string_view bundleName) override;
    void DownloadBundle(const std::string &bundleName, DownloadCallback callback, bool immediately) override;
    bool DownloadPotentiallyUnknownBundle(const std::string &nameOrGuid, DownloadCallback callback) override;
    void CancelDownloadByAsset(std::string_view assetGuid) override;
    void CancelDownloadByBundle(std::string_view bundleName) override;
    void ReloadAssetManifest(bool unloadAllObjects) override;

private:
    static bool CheckForStaleConfigData();
    void OnConfigChange(const ConfigChangeEvent &event);
    void UpdateManifest();
    void ChooseManifest(bool appliesOverrides);
    void LoadLocalManifest();
    // Returns null if the manifest is not on the device yet, or damaged.
    Owned<AssetManifest> LoadOverrideManifest(const BundleManifest &entry);

    void DownloadBundles();
    void Download(const BundleManifest &entry, int32_t priority, DownloadCallback callback = {});
    void CheckDownloadOperationResult(const DownloadAssetBundleOperation &download);
    Routine CollectAssets(std::vector<std::shared_ptr<AssetLoad>> loads, AssetsCallback callback);

    bool configDataIsStale = CheckForStaleConfigData();
    bool hasManifestOverrideChangeAvailable = false;
    std::optional<std::string> loadedManifestFileHash;
    Owned<AssetManifest> manifest;
    ManifestAssetMap assetMap;
    AssetBundleDirectory bundleDirectory;
    AssetBundleDownloader downloader;
    AssetOperationHandler handler;
    BundleLoader bundles;
};

}
