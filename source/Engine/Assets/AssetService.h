#pragma once

#include "Engine/Assets/IAssetStrategy.h"
#include "Engine/Utilities/Future.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"

namespace Norvex {

// Loads the game's content: from the bundles that came with the app or, where the live configuration says so, from
// downloaded ones.
//
//     Services::Asset()->Load<Sprite>(definition.Icon())->WithValue(Delegate(this, &OfferView::ShowIcon));
//
// An asset's guid is its identifier. A load never throws: its future gets the asset in a later frame, or null after an
// error in the log. Only an empty or unknown reference is answered at once. Scene objects and components are templates,
// to be copied.
class AssetService : public Target {
public:
    template <typename T>
    using Loaded = std::shared_ptr<Future<Ref<T>>>;
    template <typename T>
    using LoadedList = std::shared_ptr<Future<std::vector<Ref<T>>>>;
    using Priority = AssetLoadPriority;

    AssetService();
    static void Describe(TypeDescription<AssetService> type);

    // --- Assets ---

    template <typename T>
    Loaded<T> Load(const WeakReference &reference, Priority priority = Priority::Normal) {
        const auto loaded = std::make_shared<Future<Ref<T>>>();
        Request(RequestFor(reference, loaded), priority);
        return loaded;
    }
    template <typename T>
    Loaded<T> Load(const std::string &assetGuid, Priority priority = Priority::Normal) {
        return Load<T>(WeakReference(assetGuid), priority);
    }
    template <typename T>
    Loaded<T> Load(const std::string &assetGuid, const std::string &subAssetName,
                   Priority priority = Priority::Normal) {
        return Load<T>(WeakReference(assetGuid, subAssetName), priority);
    }
    // Copies the loaded template to the root of the scene.
    template <typename T>
    Loaded<T> LoadAndInstantiate(const WeakReference &reference, Priority priority = Priority::Normal) {
        const auto instance = std::make_shared<Future<Ref<T>>>();
        Load<T>(reference, priority)->WithValue([instance](const Ref<T> &model) {
            instance->SetValue(model ? Instantiate(model) : nullptr);
        });
        return instance;
    }
    // The future gets the assets in the order of the references.
    template <typename T>
    LoadedList<T> LoadAll(const std::vector<WeakReference> &references) {
        std::vector<Loaded<T>> loads;
        for (const WeakReference &reference : references)
            loads.push_back(Load<T>(reference));
        const auto all = std::make_shared<Future<std::vector<Ref<T>>>>();
        routines.StartRoutine(Collect<T>(loads, all));
        return all;
    }
    template <typename T>
    LoadedList<T> LoadAllAssetsInBundle(const std::string &bundleName, Priority priority = Priority::Normal) {
        const auto all = std::make_shared<Future<std::vector<Ref<T>>>>();
        const auto answer = [all](const std::vector<Ref<Object>> &objects) {
            std::vector<Ref<T>> assets;
            for (const Ref<Object> &object : objects)
                assets.push_back(DynamicCast<T>(object));
            all->SetValue(std::move(assets));
        };
        RequestAll(bundleName, Type::Of<T>(), answer, priority);
        return all;
    }
    // If the bundle is loaded already, loads the asset within the call.
    template <typename T>
    Loaded<T> LoadAssetInBundleAsync(const std::string &bundleName, const std::string &assetGuid) {
        const auto loaded = std::make_shared<Future<Ref<T>>>();
        RequestInBundle(bundleName, RequestFor(WeakReference(assetGuid), loaded));
        return loaded;
    }
    // Loads within the call, so it never downloads. Returns the main asset of the guid, whatever sub-asset the
    // reference names.
    template <typename T>
    Ref<T> LoadSync(const WeakReference &reference) {
        return dynamic_cast<T *>(strategy->LoadSync(reference.GUID(), Type::Of<T>()));
    }

    // --- Bundles ---

    AssetBundle *GetBundleSync(const std::string &bundleName) { return strategy->LoadBundleSync(bundleName); }
    // Downloads the bundle if need be. The bundles that it depends on may still be loading when the callback comes.
    void GetBundleAsync(const std::string &bundleName, BundleCallback callback) {
        strategy->LoadBundleAsync(bundleName, std::move(callback));
    }
    // Despite its name, throws a NotImplementedError for a bundle that the manifest does not list.
    void LoadBundleWithoutManifestAsync(const std::string &bundleName, BundleCallback callback) {
        strategy->LoadBundleWithoutManifestAsync(bundleName, std::move(callback));
    }
    std::shared_ptr<WaitForAssetBundleLoad> LoadBundlesAsync(const std::vector<std::string> &bundleNames) {
        return strategy->LoadBundlesAsync(bundleNames);
    }

    // --- Queries ---

    bool IsValidAssetGuid(std::string_view assetGuid) const { return strategy->Contains(assetGuid); }
    std::optional<std::string> AssetBundleForGuid(std::string_view assetGuid) const {
        return strategy->AssetBundleForGuid(assetGuid);
    }
    // Whether the asset's bundle is built in, or downloaded in the version that the manifest names.
    bool IsAssetAvailable(std::string_view assetGuid) const { return strategy->IsAssetAvailable(assetGuid); }
    bool IsAssetAvailable(const WeakReference &reference) const { return IsAssetAvailable(reference.GUID()); }
    bool IsBundleAvailable(std::string_view bundleName) const { return strategy->IsBundleAvailable(bundleName); }
    bool DoesManifestKnowAboutBundle(std::string_view bundleName) const {
        return strategy->DoesManifestKnowAboutBundle(bundleName);
    }
    BundleEntry GetBundleManifest(std::string_view bundleName) const { return strategy->GetBundleManifest(bundleName); }
    // Returns the bundles that are not built in.
    std::vector<BundleEntry> GetAllDlcBundleManifests() const { return strategy->GetAllDlcBundleManifests(); }
    // These two functions never log, unlike GetBundleManifest.
    BundleEntry TryGetBundleManifestForBundle(std::string_view bundleName) const {
        return strategy->TryGetBundleManifestForBundle(bundleName);
    }
    BundleEntry TryGetBundleManifestForAssetGuid(std::string_view assetGuid) const {
        return strategy->TryGetBundleManifestForAssetGuid(assetGuid);
    }
    std::optional<std::string> GetDownloadUrlForBundle(std::string_view bundleName) const {
        return strategy->GetDownloadUrlForBundle(bundleName);
    }
    // Whether bundles or assets are being loaded. A download alone does not count.
    bool IsLoading() const { return strategy->IsLoading(); }
    // Whether ReloadAssetManifest, or the next start, would use another manifest.
    bool HasManifestOverrideChangeAvailable() const { return strategy->HasManifestOverrideChangeAvailable(); }

    // --- Downloads ---

    // If the bundle is available or unknown, calls back before this function returns.
    void DownloadBundle(const std::string &bundleName, DownloadCallback callback) {
        strategy->DownloadBundle(bundleName, std::move(callback), false);
    }
    // Downloads the bundle ahead of those that wait in the queue.
    void DownloadBundleImmediately(const std::string &bundleName, DownloadCallback callback) {
        strategy->DownloadBundle(bundleName, std::move(callback), true);
    }
    // Also downloads a bundle that the manifest does not list, under a hash made from its name. Returns false, and
    // never calls back, if the bundle is available already.
    bool DownloadPotentiallyUnknownBundle(const std::string &nameOrGuid, DownloadCallback callback) {
        return strategy->DownloadPotentiallyUnknownBundle(nameOrGuid, std::move(callback));
    }
    bool FireAndForgetBundleDownload(const std::string &nameOrGuid) {
        return strategy->FireAndForgetBundleDownload(nameOrGuid);
    }
    // Withdraws one request for the bundle's download. The download stops when no other request needs it.
    void CancelBundleDownloadByAsset(std::string_view assetGuid) { strategy->CancelDownloadByAsset(assetGuid); }
    void CancelBundleDownloadByBundle(std::string_view bundleName) { strategy->CancelDownloadByBundle(bundleName); }
    // Raised with the bundle's name and the error's text, once for each request that waited for the bundle.
    Signal<AssetService, const std::string &, const std::string &> OnBundleDownloadFailed;

    // Unloads the downloaded bundles, and then uses the manifest that the configuration names now.
    void ReloadAssetManifest(bool unloadAllObjects) { strategy->ReloadAssetManifest(unloadAllObjects); }
    // Called at the beginning of each launch. Clears the cache of bundles at the app's first launch, and at the next
    // launch after ClearBundleCacheNextLaunch.
    static void ClearBundleCacheIfNecessary();
    // Must be called when a level has failed to load: the next launch then clears the cache of bundles. Has an effect
    // once for each version of the app, and only with a network connection.
    static void ClearBundleCacheNextLaunch();

private:
    struct Routines : RoutineOwner {};

    template <typename T>
    static AsyncAssetRequest RequestFor(const WeakReference &reference, const Loaded<T> &loaded) {
        return {reference, Type::Of<T>(), [loaded](Object *asset) { loaded->SetValue(dynamic_cast<T *>(asset)); }};
    }
    void Request(const AsyncAssetRequest &request, Priority priority);
    void RequestInBundle(const std::string &bundleName, const AsyncAssetRequest &request);
    void RequestAll(const std::string &bundleName, const Type &type, const IAssetStrategy::AssetsCallback &callback,
                    Priority priority);
    template <typename T>
    Routine Collect(std::vector<Loaded<T>> loads, LoadedList<T> all) {
        std::vector<Ref<T>> assets;
        for (const Loaded<T> &load : loads) {
            co_await load;
            assets.push_back(load->Value());
        }
        all->SetValue(std::move(assets));
    }

    const std::unique_ptr<IAssetStrategy> strategy;
    Routines routines;
};

}
