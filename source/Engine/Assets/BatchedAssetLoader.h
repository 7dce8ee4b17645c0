#pragma once

#include "Engine/Assets/AssetService.h"
#include "Engine/Assets/BatchedLoadRequest.h"
#include "Engine/Services/Services.h"

#include <deque>

namespace Norvex {

// An asset as an item of a batch, loaded only once. If the asset cannot be loaded, the item still succeeds, and Asset()
// is null.
template <typename T>
class AssetLoadable final : public Target, public ILoadable {
public:
    explicit AssetLoadable(WeakReference assetWeakReference) : assetWeakReference(std::move(assetWeakReference)) {}
    ~AssetLoadable() override { EndLife(); }

    const Ref<T> &Asset() const { return cachedAsset; }

    void StartLoad() override {
        LoadContext()->LoadStart(*this);
        if (cachedAsset)
            return LoadContext()->LoadSuccess(*this);
        using Callback = typename Future<Ref<T>>::Callback;
        Services::Asset()->Load<T>(assetWeakReference)->WithValue(Callback(this, &AssetLoadable::InstanceLoaded));
    }
    // Cancels only the item: the asset goes on loading, and is kept for the next StartLoad.
    void CancelLoad() override { LoadContext()->LoadCanceled(*this); }
    std::string AnalyticsInfo() const override { return assetWeakReference.GUID().substr(0, 8); }

private:
    void InstanceLoaded(const Ref<T> &asset) {
        cachedAsset = asset;
        if (BatchedLoadRequest *request = LoadContext())
            request->LoadSuccess(*this);
    }

    const WeakReference assetWeakReference;
    Ref<T> cachedAsset;
};

// Loads the same assets for several callers, who are called back together when the assets have arrived. Later callers
// are called back at once.
template <typename T>
class BatchedAssetLoader : public Target {
public:
    // In the order of the constructor's references.
    using Assets = std::vector<Ref<T>>;
    using SuccessCallback = Delegate<void(const Assets &assets)>;
    using FailCallback = Delegate<void(const BatchedLoadRequest::Context &context)>;

    explicit BatchedAssetLoader(const std::vector<WeakReference> &references)
        : assetLoadables(references.begin(), references.end()) {
        request.OnCompleteSuccess.Add(Delegate(this, &BatchedAssetLoader::OnSuccess));
        request.OnCompleteFail.Add(Delegate(this, &BatchedAssetLoader::OnFail));
    }
    ~BatchedAssetLoader() override { EndLife(); }

    void GetAssets(SuccessCallback success, FailCallback fail = {}) {
        callbacks.emplace_back(std::move(success), std::move(fail));
        if (std::exchange(hasRequestRunning, true))
            return;
        request.Reset();
        for (AssetLoadable<T> &loadable : assetLoadables)
            request.Add(loadable);
        request.Execute();
    }
    // Drops all callbacks. Assets that are being loaded still arrive.
    void ClearCallbacksAndControls() { TakeCallbacks(); }

private:
    using Callbacks = std::vector<std::pair<SuccessCallback, FailCallback>>;

    Callbacks TakeCallbacks() {
        hasRequestRunning = false;
        return std::exchange(callbacks, {});
    }
    void OnSuccess() {
        Assets assets;
        for (const AssetLoadable<T> &loadable : assetLoadables)
            assets.push_back(loadable.Asset());
        for (const auto &[success, fail] : TakeCallbacks())
            success(assets);
    }
    void OnFail(const BatchedLoadRequest::Context &context) {
        for (const auto &[success, fail] : TakeCallbacks())
            fail(context);
    }

    std::deque<AssetLoadable<T>> assetLoadables;
    BatchedLoadRequest request;
    Callbacks callbacks;
    bool hasRequestRunning = false;
};

// A BatchedAssetLoader for a single asset.
template <typename T>
class AssetLoader : private BatchedAssetLoader<T> {
public:
    explicit AssetLoader(const WeakReference &reference) : BatchedAssetLoader<T>({reference}) {}

    void GetAsset(Delegate<void(const Ref<T> &asset)> success, Action fail = {}) {
        this->GetAssets([success](const std::vector<Ref<T>> &assets) { success(assets.front()); },
                        [fail](const BatchedLoadRequest::Context &) { fail(); });
    }
    using BatchedAssetLoader<T>::ClearCallbacksAndControls;
};

}
