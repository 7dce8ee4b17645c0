#pragma once

#include "Foundation/Bytes.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Hostside {

// Assets that are delivered together. A built-in bundle is a directory of the content, and always at hand. A downloaded
// one is an archive: while it is loaded, its files replace the directory of the same name. Either way, an asset's
// identifier begins with the bundle's name.
class AssetBundle final : public Target {
public:
    // Unpacks an archive into its files, or throws.
    using Unpacker = AssetLoader::Archive (*)(ByteView packed);

    static AssetBundle &OfDirectory(const std::string &name);
    // Null if the file is missing or isn't a valid archive, or if a bundle of that name is loaded already.
    static AssetBundle *LoadFromFile(const std::string &name, const std::filesystem::path &file, Unpacker unpack);
    static AssetBundle *LoadFromArchive(const std::string &name, AssetLoader::Archive archive);

    // FindLoaded and Unload concern only downloaded bundles. Assets that were loaded from them live on, unless
    // unloadAllObjects is true.
    static AssetBundle *FindLoaded(std::string_view name);
    static void Unload(const std::string &name, bool unloadAllObjects);
    static void UnloadAll(bool unloadAllObjects);

    explicit AssetBundle(std::string name) : name(std::move(name)) {}
    const std::string &Name() const { return name; }

    // Null, after a report, if there is no such asset of that class.
    Object *LoadAsset(std::string_view identifier, const Type &type) const;
    std::shared_ptr<AssetLoad> LoadAssetAsync(std::string_view identifier, const Type &type,
                                              LoadPriority priority) const;
    // In the order of their paths.
    std::vector<std::shared_ptr<AssetLoad>> LoadAllAssetsAsync(const Type &type, LoadPriority priority) const;

private:
    const std::string name;
};

}

using namespace Hostside;
