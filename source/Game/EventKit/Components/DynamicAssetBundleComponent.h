#pragma once

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

// A component of an event that needs content which is downloaded. It fetches the missing bundles, and says when all are
// there. What fails stays missing until somebody asks again.
class DynamicAssetBundleComponent final : public DataAsset {
public:
    struct BundleState {
        // On the device.
        bool Ready = false;
        // In a batch.
        bool DownloadStarted = false;
    };

    // The bundles that count from now on, each once.
    void Initialize(const std::vector<std::string> &bundleNames);
    // Back to none.
    void Cleanup();

    // Fetches all in one batch. Each callback hears at its end whether everything is there.
    void TryDownloadAll(Delegate<void(bool isReady)> onComplete = {});
    // One by itself.
    void TryDownloadBundle(const std::string &bundleName, Delegate<void(bool isReady)> onComplete = {});
    // Looks for what has come in other ways.
    void RefreshBundleState(const std::string &bundleName);
    void RefreshBundleState();

    bool IsReady() const;
    bool IsBundleReady(std::string_view bundleName) const;
    std::vector<std::string> GetBundleNames() const;
    // Of every one.
    bool IsDownloadStarted() const;
    bool IsDownloadStarted(std::string_view bundleName) const;
    int32_t GetReadyBundleCount() const;
    int32_t GetTotalBundleCount() const { return int32_t(bundles.size()); }

    // From any bundle, also one that does not count here. The callback gets none where it fails.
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
    // False where there is no such bundle any more.
    bool OnBundleDownloaded(const std::string &bundleName, bool succeeded);
    void CompleteBatch();

    std::vector<Bundle> bundles;
    int32_t pendingDownloadCount = 0;
    std::vector<Delegate<void(bool)>> pendingCompletionCallbacks;
    // Counts up with the lists of bundles, so that a late answer for an old one is told apart.
    int32_t generation = 0;
    bool isQueuing = false;
};

}
