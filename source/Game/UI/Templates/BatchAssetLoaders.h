#pragma once

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Services.h"

// Both loaders load all assets that were added, and call back when all are loaded. An asset that fails is null.
namespace Tarrowby {

// Loads assets of one class. All futures get their values together at the end, so that a screen changes only once. An
// empty batch never calls back.
template <typename T>
class BatchAssetLoader {
public:
    using Loaded = Norvex::AssetService::Loaded<T>;

    Loaded AddWeakReference(const WeakReference &reference) {
        return pairs.emplace_back(reference, std::make_shared<Norvex::Future<Ref<T>>>()).second;
    }
    void Load(const Action &allLoaded) {
        const auto arrived = std::make_shared<std::vector<std::pair<Loaded, Ref<T>>>>();
        for (const auto &pair : std::vector(pairs)) {
            const auto onLoaded = [arrived, allLoaded, all = pairs.size(), future = pair.second](const Ref<T> &asset) {
                arrived->emplace_back(future, asset);
                if (arrived->size() < all)
                    return;
                for (const auto &[waiting, value] : *arrived)
                    waiting->SetValue(value);
                allLoaded();
            };
            Norvex::Services::Asset()->Load<T>(pair.first)->WithValue({use.get(), onLoaded});
        }
    }
    // Empties the batch, which can then be filled again. Loads that are under way no longer call back.
    void Dispose() {
        use = std::make_unique<Target>();
        for (const auto &[reference, future] : std::exchange(pairs, {}))
            future->ClearListeners();
    }

private:
    std::vector<std::pair<WeakReference, Loaded>> pairs;
    std::unique_ptr<Target> use = std::make_unique<Target>();
};

// Loads assets of any classes, and passes each one on as soon as it is loaded. A second call of Load loads them all
// again.
class GenericBatchAssetLoader final : public Target {
public:
    // Adds an asset. Returns null and adds nothing if the reference is empty, or during a load.
    template <typename T>
    Norvex::AssetService::Loaded<T> AddWeakReference(const WeakReference &reference) {
        if (!Accepts(reference))
            return nullptr;
        const auto future = std::make_shared<Norvex::Future<Ref<T>>>();
        AddWeakReferenceWithCallback<T>(reference, [future](const Ref<T> &asset) { future->SetValue(asset); });
        return future;
    }
    template <typename T>
    void AddWeakReferenceWithCallback(const WeakReference &reference, Delegate<void(const Ref<T> &)> onLoaded) {
        if (!Accepts(reference))
            return;
        const auto handOver = [onLoaded,
                               count = Action(this, &GenericBatchAssetLoader::OnAssetLoaded)](const Ref<T> &asset) {
            onLoaded(asset);
            count();
        };
        loadActions.push_back([this, reference, handOver] {
            Norvex::Services::Asset()->Load<T>(reference)->WithValue({this, handOver});
        });
    }

    // Ignored during a load. An empty batch calls back at once.
    void Load(const Action &allLoaded) {
        if (isLoading)
            return;
        if (loadActions.empty())
            return allLoaded();
        isLoading = true;
        onAllLoaded = allLoaded;
        loadedCount = 0;
        for (const Action &load : std::vector(loadActions))
            load();
    }

private:
    bool Accepts(const WeakReference &reference) const { return !reference.IsEmpty() && !isLoading; }
    void OnAssetLoaded() {
        if (++loadedCount < loadActions.size())
            return;
        isLoading = false;
        std::exchange(onAllLoaded, {})();
    }

    std::vector<Action> loadActions;
    Action onAllLoaded;
    size_t loadedCount = 0;
    bool isLoading = false;
};

}
