#pragma once

#include "Engine/Utilities/Future.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"

#include <memory>
#include <string>
#include <vector>

namespace Norvex {

// Where the game gets its content from: what designers refer to is loaded when somebody asks for it.
//
//     Services::Asset()->Load<Sprite>(definition.Icon())->WithValue(Delegate(this, &OfferView::ShowIcon));
//
// A load never fails towards the caller: in a later frame its future gets the asset, or none after a report. Only a
// reference that names nothing is answered at once. Scene objects and components are those of templates, to be copied.
class AssetService : public Target, private RoutineOwner {
public:
    template <typename T>
    using Loaded = std::shared_ptr<Future<Ref<T>>>;
    template <typename T>
    using LoadedList = std::shared_ptr<Future<std::vector<Ref<T>>>>;

    template <typename T>
    Loaded<T> Load(const WeakReference &reference, LoadPriority priority = LoadPriority::Normal) {
        const auto loaded = std::make_shared<Future<Ref<T>>>();
        if (IsMissing(reference.GUID(), "assetGuid")) {
            loaded->SetValue(nullptr);
            return loaded;
        }
        const auto request = ContentLoader::Current().LoadAsync<T>(reference.Identifier(), priority);
        StartRoutine(CallAfter(request, [loaded, request] { loaded->SetValue(request->Asset()); }));
        return loaded;
    }
    template <typename T>
    Loaded<T> Load(const std::string &assetGuid, LoadPriority priority = LoadPriority::Normal) {
        return Load<T>(WeakReference(assetGuid), priority);
    }
    // A copy of the template, at the root of the scene.
    template <typename T>
    Loaded<T> LoadAndInstantiate(const WeakReference &reference) {
        const auto instance = std::make_shared<Future<Ref<T>>>();
        Load<T>(reference)->WithValue(
            [instance](const Ref<T> &model) { instance->SetValue(model ? Instantiate(model) : nullptr); });
        return instance;
    }

    // All of these, in their order.
    template <typename T>
    LoadedList<T> LoadAll(const std::vector<WeakReference> &references) {
        std::vector<Loaded<T>> loads;
        for (const WeakReference &reference : references)
            loads.push_back(Load<T>(reference));
        const auto all = std::make_shared<Future<std::vector<Ref<T>>>>();
        StartRoutine(Collect<T>(loads, all));
        return all;
    }
    // Every asset of the class in the bundle, that is, in a directory of the content.
    template <typename T>
    LoadedList<T> LoadAllAssetsInBundle(const std::string &bundleName) {
        const auto all = std::make_shared<Future<std::vector<Ref<T>>>>();
        if (IsMissing(bundleName, "Bundle name"))
            all->SetValue({});
        else
            StartRoutine(CallAfter(
                nullptr, [all, bundleName] { all->SetValue(ContentLoader::Current().LoadAll<T>(bundleName)); }));
        return all;
    }

    // Within the call.
    template <typename T>
    Ref<T> LoadSync(const WeakReference &reference) {
        return ContentLoader::Current().Load<T>(reference);
    }

    bool IsAssetAvailable(std::string_view assetGuid) const { return ContentLoader::Current().HasAsset(assetGuid); }
    bool IsBundleAvailable(std::string_view bundleName) const { return ContentLoader::Current().HasBundle(bundleName); }

    static void Describe(TypeDescription<AssetService> type);

private:
    // Logs it.
    static bool IsMissing(const std::string &key, std::string_view name);
    // None lasts until the next frame.
    Routine CallAfter(std::shared_ptr<AssetLoad> load, Action action);
    template <typename T>
    Routine Collect(std::vector<Loaded<T>> loads, LoadedList<T> all) {
        std::vector<Ref<T>> assets;
        for (const Loaded<T> &load : loads) {
            co_await load;
            assets.push_back(load->Value());
        }
        all->SetValue(std::move(assets));
    }
};

}
