/*
 * Keeps the process-wide registers of bundles by name and leaves the work on assets to the
 * ContentLoader. A downloaded bundle is registered and its archive mounted together, and Unload
 * reverses both. Loading goes by the full identifier, so a bundle object holds nothing but its
 * name.
 */
#include "Hostside/Bundles/AssetBundle.h"

#include "Foundation/Files.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Frames/Console.h"

namespace Hostside {

namespace {

// The two maps are independent: a name may be in both at once. Entries of a map don't move, so
// references to bundles outlast later insertions.
struct BundlesByName {
    std::map<std::string, AssetBundle, std::less<>> directories;
    std::map<std::string, AssetBundle, std::less<>> loaded;
};
constinit ProcessWide<BundlesByName> bundlesByName;

}

AssetBundle &AssetBundle::OfDirectory(const std::string &name) {
    return bundlesByName.Get().directories.try_emplace(name, name).first->second;
}

AssetBundle *AssetBundle::LoadFromFile(const std::string &name, const std::filesystem::path &file, Unpacker unpack) {
    try {
        return LoadFromArchive(name, unpack(ReadFile(file)));
    } catch (const Error &error) {
        Console::Warning("Cannot open the bundle \"" + name + "\": " + error.Message());
        return nullptr;
    }
}

AssetBundle *AssetBundle::LoadFromArchive(const std::string &name, AssetLoader::Archive archive) {
    const auto [entry, isNew] = bundlesByName.Get().loaded.try_emplace(name, name);
    // The first bundle stays as it is, and the new archive is dropped without being mounted.
    if (!isNew)
        return nullptr;
    ContentLoader::Current().Mount(name, std::move(archive));
    return &entry->second;
}

AssetBundle *AssetBundle::FindLoaded(std::string_view name) {
    auto &loaded = bundlesByName.Get().loaded;
    const auto found = loaded.find(name);
    return found != loaded.end() ? &found->second : nullptr;
}

void AssetBundle::Unload(const std::string &name, bool unloadAllObjects) {
    // Unlike erase, extract keeps the entry's memory until this method returns. The name may be
    // the entry's own key, as it is when UnloadAll calls.
    const auto entry = bundlesByName.Get().loaded.extract(name);
    if (!entry)
        return;
    if (unloadAllObjects)
        ContentLoader::Current().Unload(name);
    ContentLoader::Current().Unmount(name);
}

void AssetBundle::UnloadAll(bool unloadAllObjects) {
    // Each Unload takes out the first entry, so the loop starts from the beginning again until
    // none is left.
    for (const auto &loaded = bundlesByName.Get().loaded; !loaded.empty();)
        Unload(loaded.begin()->first, unloadAllObjects);
}

Object *AssetBundle::LoadAsset(std::string_view identifier, const Type &type) const {
    return ContentLoader::Current().LoadAs(identifier, type);
}

std::shared_ptr<AssetLoad> AssetBundle::LoadAssetAsync(std::string_view identifier, const Type &type,
                                                       LoadPriority priority) const {
    const auto load = std::make_shared<AssetLoad>(identifier, type, priority);
    ContentLoader::Current().Enqueue(load);
    return load;
}

std::vector<std::shared_ptr<AssetLoad>> AssetBundle::LoadAllAssetsAsync(const Type &type, LoadPriority priority) const {
    std::vector<std::shared_ptr<AssetLoad>> loads;
    for (const std::string &identifier : ContentLoader::Current().FindAll(name, type))
        loads.push_back(LoadAssetAsync(identifier, type, priority));
    return loads;
}

}
