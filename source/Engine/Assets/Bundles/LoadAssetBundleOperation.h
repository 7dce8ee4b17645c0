#pragma once

#include "Engine/Assets/Bundles/AssetOperations.h"
#include "Engine/Assets/IAssetStrategy.h"
#include "Hostside/Bundles/AssetBundle.h"

namespace Norvex {

// Loads a downloaded bundle from the cache, or takes it from the download that it waits for.
class LoadAssetBundleOperation final : public BaseAssetOperation {
public:
    LoadAssetBundleOperation(BundleManifest entry, BundleCallback callback)
        : bundleManifest(std::move(entry)), callbacks{std::move(callback)} {}

    void AppendCallback(BundleCallback callback) { callbacks.push_back(std::move(callback)); }
    void SetDownloadedAssetBundle(AssetBundle *downloaded) { bundle = downloaded; }

    // The number of callers that share this load. Its download may stop when all have withdrawn.
    int32_t RequestCount = 0;

private:
    void BeginOperation() override {}
    bool UpdateOperation() override;
    void CompleteOperation() override;

    const BundleManifest bundleManifest;
    std::vector<BundleCallback> callbacks;
    Ref<AssetBundle> bundle;
};

}
