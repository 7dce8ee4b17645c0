#pragma once

#include "Engine/Assets/AssetService.h"
#include "Engine/Assets/BatchedLoadRequest.h"
#include "Engine/Services/Services.h"

#include <deque>

namespace Norvex {

// An asset as one item of a batch, loaded once. One that cannot be loaded counts as a success with none.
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
    // The asset still comes, and is kept for the next run.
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

// Fetches the same assets for everybody who asks. Those who ask while they are being loaded are called back together;
// later ones at once.
template <typename T>
class BatchedAssetLoader : public Target {
public:
    // In the order of the references.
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
    // Nobody is called back any more. What is being loaded still comes.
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

// The same for one asset.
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
