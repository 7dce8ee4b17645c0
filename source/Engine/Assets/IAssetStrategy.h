/*
 * Defines the contract between the code that asks for assets or bundles and the code that looks
 * them up, loads them and downloads them. Requests go in by guid or bundle name. Results come back
 * directly from the synchronous calls, through a delegate from most of the others, or through a
 * waitable object when several bundles are loaded at once. Failed downloads are also announced by
 * a signal, which derived classes raise through a protected helper. The few functions with a body
 * here are built on the virtual ones, so an implementation gets them for free.
 */
#pragma once

#include "Engine/Assets/Bundles/BundleManifest.h"
#include "Hostside/Scene/AssetRequest.h"

namespace Hostside {
// A declaration is enough here, as this header uses bundles only through pointers.
class AssetBundle;
}

namespace Norvex {

using AssetLoadPriority = LoadPriority;
// Called with null if loading has failed.
using BundleCallback = Delegate<void(AssetBundle *bundle)>;
using DownloadCallback = Delegate<void(bool succeeded)>;

struct AsyncAssetRequest {
    WeakReference asset;
    // This is a reference, so the type must outlive the request. It also means that a request can
    // be copied but not assigned to.
    const Type &assetType;
    // Called once, with null if loading has failed.
    Delegate<void(Object *asset)> callback;
};

// Lets a routine wait until several bundles have been loaded, or have failed to load.
class WaitForAssetBundleLoad : public IWaitable {
public:
    // A routine polls this until the flag falls. The object carries no result, so whoever waits
    // must find out separately which bundles were loaded.
    bool IsOver() const override { return !isRunning; }
    void MarkComplete() { isRunning = false; }

private:
    // Starts as true and is never set again, so each object serves a single wait. Marking it
    // complete twice does no harm.
    bool isRunning = true;
};

// Finds and fetches assets and bundles for the AssetService, which describes these operations.
class IAssetStrategy {
public:
    using AssetsCallback = Delegate<void(const std::vector<Ref<Object>> &assets)>;

    virtual ~IAssetStrategy() = default;

    // Raised with the bundle's name and the error's text.
    Signal<IAssetStrategy, const std::string &, const std::string &> OnBundleDownloadFailed;
    virtual bool HasManifestOverrideChangeAvailable() const = 0;
    virtual bool IsLoading() const = 0;

    virtual bool Contains(std::string_view assetGuid) = 0;
    virtual std::optional<std::string> AssetBundleForGuid(std::string_view assetGuid) = 0;
    virtual bool IsAssetAvailable(std::string_view assetGuid) = 0;
    virtual BundleEntry GetBundleManifest(std::string_view bundleName) = 0;
    virtual std::vector<BundleEntry> GetAllDlcBundleManifests() const = 0;
    virtual BundleEntry TryGetBundleManifestForAssetGuid(std::string_view assetGuid) = 0;
    virtual bool IsBundleAvailable(std::string_view bundleName) = 0;
    BundleEntry TryGetBundleManifestForBundle(std::string_view bundleName) { return GetBundleManifest(bundleName); }
    // Relies on GetBundleManifest giving a null entry for an unknown name. An implementation that
    // threw instead would break this check.
    bool DoesManifestKnowAboutBundle(std::string_view bundleName) { return GetBundleManifest(bundleName) != nullptr; }

    virtual Object *LoadSync(const std::string &assetGuid, const Type &type) = 0;
    // Throws for an unknown guid.
    virtual void LoadAsync(AsyncAssetRequest request, AssetLoadPriority priority) = 0;
    virtual void LoadAssetInBundleAsync(const std::string &bundleName, AsyncAssetRequest request) = 0;
    virtual void LoadAllAssetsInBundle(const std::string &bundleName, const Type &type, AssetsCallback callback,
                                       AssetLoadPriority priority) = 0;
    virtual void LoadBundleWithoutManifestAsync(const std::string &bundleName, BundleCallback callback) = 0;
    virtual void LoadBundleAsync(const std::string &bundleName, BundleCallback callback) = 0;
    virtual std::shared_ptr<WaitForAssetBundleLoad> LoadBundlesAsync(const std::vector<std::string> &bundleNames) = 0;
    virtual AssetBundle *LoadBundleSync(const std::string &bundleName) = 0;

    virtual std::optional<std::string> GetDownloadUrlForBundle(std::string_view bundleName) = 0;
    virtual void DownloadBundle(const std::string &bundleName, DownloadCallback callback, bool immediately) = 0;
    virtual bool DownloadPotentiallyUnknownBundle(const std::string &nameOrGuid, DownloadCallback callback) = 0;
    // Passes an empty delegate, so implementations must accept a callback without a target. The
    // returned value is whatever the implementation reports.
    bool FireAndForgetBundleDownload(const std::string &nameOrGuid) {
        return DownloadPotentiallyUnknownBundle(nameOrGuid, {});
    }
    virtual void CancelDownloadByAsset(std::string_view assetGuid) = 0;
    virtual void CancelDownloadByBundle(std::string_view bundleName) = 0;
    virtual void ReloadAssetManifest(bool unloadAllObjects) = 0;

protected:
    // Both arguments are strings, so swapping them would still compile: the bundle's name comes
    // first, then the error.
    void RaiseDownloadFailed(const std::string &bundleName, const std::string &error) {
        OnBundleDownloadFailed.Raise(bundleName, error);
    }
};

}
