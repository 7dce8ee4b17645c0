/*
 * Takes one asset request through three stages: bundle, dependencies, asset. OnBundleLoaded ends
 * the first stage, and LoadAssetWhenReady the second, called again by each update until the
 * dependencies have loaded or failed.
 */
#pragma once

#include "Engine/Assets/Bundles/AssetOperations.h"
#include "Engine/Assets/IAssetStrategy.h"
#include "Hostside/Bundles/AssetBundle.h"

namespace Norvex {

class BundleLoader;

// Loads one asset, once its bundle and the bundle's dependencies are loaded. If all are loaded already, this costs no
// frame.
class LoadAssetOperation final : public BaseAssetOperation, public Target {
public:
    LoadAssetOperation(AsyncAssetRequest request, BundleEntry entry, BundleLoader &bundles, AssetLoadPriority priority)
        : assetRequest(std::move(request)), bundleManifest(std::move(entry)), bundles(bundles),
          assetLoadPriority(priority) {}

private:
    enum class LoadingState : int32_t { AssetBundleLoading, AssetBundleDependenciesLoading, AssetLoading };

    void BeginOperation() override;
    bool UpdateOperation() override;
    void CompleteOperation() override;
    void OnBundleLoaded(AssetBundle *loaded);
    void LoadAssetWhenReady();

    const AsyncAssetRequest assetRequest;
    const BundleEntry bundleManifest;
    // Held by reference, so the loader must outlive this operation.
    BundleLoader &bundles;
    const AssetLoadPriority assetLoadPriority;
    LoadingState loadingState = LoadingState::AssetBundleLoading;
    // Null until OnBundleLoaded has run with a bundle.
    Ref<AssetBundle> bundle;
    // Null until the state is AssetLoading, so check the state before use.
    std::shared_ptr<AssetLoad> resourceRequest;
};

}
