#pragma once

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

// Loads levels, and single assets of bundles. Every failure is logged and gives null.
class AssetServiceExtensions {
public:
    template <typename T>
    using Loaded = Norvex::AssetService::Loaded<T>;

    static bool LevelBundleExists(std::string_view levelName);
    // The name is that of an asset or a bundle, possibly with "-variant" after it. A bundle that can't be loaded is
    // downloaded once, even if the manifest doesn't list it.
    template <typename T>
    static Loaded<T> LoadLevelDefinition(const std::string &levelName) {
        const std::string name = SourceOfLevel(levelName);
        const auto assets = Norvex::Services::Asset();
        return assets->IsValidAssetGuid(name) ? assets->Load<T>(name) : Pick<T>(name, Source::LevelBundle);
    }
    // Loads the bundle's first asset of this class.
    template <typename T>
    static Loaded<T> LoadAssetInBundle(const std::string &bundleName) {
        return Pick<T>(bundleName, Source::Manifest);
    }
    template <typename T>
    static Loaded<T> LoadAssetInTransientBundle(const std::string &bundleName) {
        return Pick<T>(bundleName, Source::Transient);
    }
    // Loads a board of the second engine.
    template <typename T>
    static Loaded<T> LoadLevelBoardState(const std::string &levelName) {
        return Pick<T>("minigames", Source::BoardStates, levelName);
    }

private:
    enum class Source { Manifest, Transient, BoardStates, LevelBundle, DownloadedLevelBundle };

    static std::string SourceOfLevel(const std::string &levelName);
    // Calls onDone with whether the bundle could be loaded.
    static void LoadBundle(const std::string &name, Source source, const std::function<void(bool)> &onDone);

    template <typename T>
    static Loaded<T> Pick(const std::string &bundleName, Source source, const std::optional<std::string> &name = {}) {
        const auto picked = std::make_shared<Norvex::Future<Ref<T>>>();
        const auto pick = [=](const std::vector<Ref<T>> &assets) {
            const auto found = std::ranges::find_if(
                assets, [&](const Ref<T> &asset) { return asset && (!name || asset->Name() == *name); });
            picked->SetValue(found != assets.end() ? *found : nullptr);
        };
        LoadBundle(bundleName, source, [=](bool isLoaded) {
            if (isLoaded)
                Norvex::Services::Asset()->LoadAllAssetsInBundle<T>(bundleName)->WithValue(pick);
            else
                pick({});
        });
        return picked;
    }
};

}
