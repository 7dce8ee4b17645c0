#pragma once

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

// Downloads the asset bundles that an event needs, and says when all are there. After a failure, only TryDownloadBundle
// tries a bundle again.
class DynamicAssetBundleComponent final : public DataAsset {
public:
    struct BundleState {
        // Whether the bundle is on the device.
        bool Ready = false;
        // Only set by TryDownloadAll.
        bool DownloadStarted = false;
    };

    // Replaces the list of bundles. Duplicates are left out.
    void Initialize(const std::vector<std::string> &bundleNames);
    // Empties the list of bundles.
    void Cleanup();

    // Downloads all missing bundles as one batch. At its end, each callback gets whether all bundles are on the device.
    void TryDownloadAll(Delegate<void(bool isReady)> onComplete = {});
    void TryDownloadBundle(const std::string &bundleName, Delegate<void(bool isReady)> onComplete = {});
    // Sets Ready if the bundle is on the device, whoever has downloaded it.
    void RefreshBundleState(const std::string &bundleName);
    void RefreshBundleState();

    bool IsReady() const;
    bool IsBundleReady(std::string_view bundleName) const;
    std::vector<std::string> GetBundleNames() const;
    // Whether the download of every bundle has started.
    bool IsDownloadStarted() const;
    bool IsDownloadStarted(std::string_view bundleName) const;
    int32_t GetReadyBundleCount() const;
    int32_t GetTotalBundleCount() const { return int32_t(bundles.size()); }

    // Loads from any bundle, also one that isn't in the list. The callback gets null if that fails.
    template <typename T>
    void LoadAssetFromBundle(const std::string &bundleName, const std::string &assetGuid,
                             Delegate<void(const Ref<T> &)> onComplete) {
        if (!CanLoad(bundleName, assetGuid))
            return onComplete(nullptr);
        Norvex::Services::Asset()
            ->LoadAssetInBundleAsync<T>(bundleName, assetGuid)
            ->WithValue([bundleName, assetGuid, onComplete](const Ref<T> &asset) {
                if (!asset)
                    WarnOfMissingAsset(bundleName, assetGuid);
                onComplete(asset);
            });
    }

    static void Describe(TypeDescription<DynamicAssetBundleComponent> type);

private:
    struct Bundle {
        std::string name;
        BundleState state;
    };

    static bool CanLoad(const std::string &bundleName, const std::string &assetGuid);
    static void WarnOfMissingAsset(const std::string &bundleName, const std::string &assetGuid);

    const BundleState *Find(std::string_view bundleName) const;
    BundleState *Find(std::string_view bundleName) {
        return const_cast<BundleState *>(std::as_const(*this).Find(bundleName));
    }
    void QueueDownload(const Bundle &bundle);
    // Returns false if the component no longer needs the bundle.
    bool OnBundleDownloaded(const std::string &bundleName, bool succeeded);
    void CompleteBatch();

    std::vector<Bundle> bundles;
    int32_t pendingDownloadCount = 0;
    std::vector<Delegate<void(bool)>> pendingCompletionCallbacks;
    // Grows with each new list of bundles, so that late answers for an old list are ignored.
    int32_t generation = 0;
    bool isQueuing = false;
};

}
