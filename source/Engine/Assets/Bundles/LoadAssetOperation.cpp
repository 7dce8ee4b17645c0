/*
 * Waits for the bundle through a callback, then polls its dependencies, and finally requests the
 * asset and waits for the result. BeginOperation expects the bundle to be loaded or loading
 * already; otherwise it cancels. The request's callback gets the asset, or null.
 */
#include "Engine/Assets/Bundles/LoadAssetOperation.h"

#include "Engine/Assets/Bundles/BundleLoader.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"

namespace Norvex {

void LoadAssetOperation::BeginOperation() {
    if (!bundles.FindLoaded(*bundleManifest) && !bundles.IsLoading(*bundleManifest))
        return Cancel(true);
    bundles.WhenLoaded(*bundleManifest, Delegate(this, &LoadAssetOperation::OnBundleLoaded));
}

void LoadAssetOperation::OnBundleLoaded(AssetBundle *loaded) {
    bundle = loaded;
    loadingState = LoadingState::AssetBundleDependenciesLoading;
    LoadAssetWhenReady();
}

bool LoadAssetOperation::UpdateOperation() {
    if (loadingState == LoadingState::AssetBundleDependenciesLoading)
        LoadAssetWhenReady();
    // The request is read only in the AssetLoading state, which is set after the request exists.
    return loadingState != LoadingState::AssetLoading || !resourceRequest->IsOver();
}

void LoadAssetOperation::LoadAssetWhenReady() {
    const BundleLoader::Dependencies dependencies = bundles.CheckDependencies(*bundleManifest);
    if (!bundle || dependencies == BundleLoader::Dependencies::Failed)
        return Cancel(true);
    // UpdateOperation tries again in the next update.
    if (dependencies == BundleLoader::Dependencies::Loading)
        return;
    resourceRequest =
        bundle->LoadAssetAsync(assetRequest.asset.Identifier(), assetRequest.assetType, assetLoadPriority);
    loadingState = LoadingState::AssetLoading;
}

void LoadAssetOperation::CompleteOperation() {
    // A load that was canceled before it made a request passes null to its caller.
    Object *asset = resourceRequest ? resourceRequest->Result() : nullptr;
    const WeakReference &wanted = assetRequest.asset;
    // A missing main asset isn't logged here; its callback just gets null.
    if (!asset && !IsCanceled() && !wanted.SubAssetName().empty()) {
        Services::GetLogger<LoadAssetOperation>().Error("Sub-asset not found: {0}, sub asset {1}, from bundle {2}",
                                                        wanted.GUID(), wanted.SubAssetName(), bundleManifest->Name);
    }
    assetRequest.callback(asset);
}

}
