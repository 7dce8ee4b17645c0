/*
 * Answers requests for sprite atlases by name, while the atlases themselves are loaded and
 * registered by guid. A provider raises one signal when a sprite needs an atlas, passing a
 * callback that takes it, and another when an atlas is registered. The service translates between
 * names and guids with its maps and keeps the callbacks of requests by atlas name. Strategy assets
 * supply tables from names to guids, and the installer has a field for one of them.
 */
#pragma once

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Hostside/Drawing/SpriteAtlas.h"

#include <map>

namespace Norvex {

class TypedLogger;

// Raises signals when a sprite asks for an atlas, and when an atlas is registered.
class ISpriteAtlasProvider {
public:
    using AtlasCallback = Delegate<void(SpriteAtlas *)>;

    virtual ~ISpriteAtlasProvider() = default;
    Signal<ISpriteAtlasProvider, SpriteAtlas *> atlasRegistered;
    Signal<ISpriteAtlasProvider, const std::string &, AtlasCallback> atlasRequested;

protected:
    void RaiseRegistered(SpriteAtlas *atlas) { atlasRegistered.Raise(atlas); }
    void RaiseRequested(const std::string &name, AtlasCallback callback) { atlasRequested.Raise(name, callback); }
};

class HostsideSpriteAtlasProvider final : public Target, public ISpriteAtlasProvider {
public:
    HostsideSpriteAtlasProvider();
    static void Describe(TypeDescription<HostsideSpriteAtlasProvider> type);
};

// Provides sprite atlases by name, once they are loaded.
class ISpriteAtlasService {
public:
    using TextMap = std::map<std::string, std::string>;
    using LoadedAtlas = AssetService::Loaded<SpriteAtlas>;

    virtual ~ISpriteAtlasService() = default;

    // The atlases' names by their guids.
    virtual const TextMap &RegisteredAtlases() const = 0;
    // Looks for the guid among the keys. With {"g1": "Icons"}, "g1" is registered but "Icons" is
    // not, because names are the values.
    bool IsAtlasRegistered(const std::string &atlasGuid) const { return RegisteredAtlases().contains(atlasGuid); }
    virtual LoadedAtlas LoadAndRegisterSpriteAtlas(const std::string &atlasGuid) = 0;
    virtual void Unregister(const std::string &atlasGuid) = 0;
    virtual void AddAtlasNameToGuidOverrides(const TextMap &nameToGuidMapping) = 0;

    // The WeakReference overloads just pass on the guid, so an implementation overrides the string
    // versions alone.
    bool IsAtlasRegistered(const WeakReference &atlas) const { return IsAtlasRegistered(atlas.GUID()); }
    LoadedAtlas LoadAndRegisterSpriteAtlas(const WeakReference &atlas) {
        return LoadAndRegisterSpriteAtlas(atlas.GUID());
    }
    void Unregister(const WeakReference &atlas) { Unregister(atlas.GUID()); }
};

class SpriteAtlasService final : public Target, public ISpriteAtlasService {
public:
    struct Config {
        // If false, a request waits until other code loads the atlas.
        bool automaticallyLoadAtlases = false;
        // Runs from name to guid, such as {"Icons": "g1"}, the reverse of RegisteredAtlases. Both
        // have the type TextMap, so the compiler won't notice if they are swapped.
        TextMap initialNameToGuidMap;
        static void Describe(TypeDescription<Config> type);
    };

    SpriteAtlasService(Config &config, AssetService &assetService, ISpriteAtlasProvider &provider, TypedLogger &logger);

    using ISpriteAtlasService::LoadAndRegisterSpriteAtlas;
    using ISpriteAtlasService::Unregister;
    // The using declarations above are needed because the string overrides in this class would
    // otherwise hide the WeakReference overloads. This returns the live map, not a copy, so later
    // changes show through the reference.
    const TextMap &RegisteredAtlases() const override { return loadedAtlasGuidToNameMap; }
    LoadedAtlas LoadAndRegisterSpriteAtlas(const std::string &atlasGuid) override;
    void Unregister(const std::string &atlasGuid) override;
    void AddAtlasNameToGuidOverrides(const TextMap &nameToGuidMapping) override;

    static void Describe(TypeDescription<SpriteAtlasService> type);

private:
    using AtlasCallback = ISpriteAtlasProvider::AtlasCallback;

    void OnAtlasRequested(const std::string &atlasName, AtlasCallback atlasLoadedCallback);
    // RegisterAtlas takes a reference, so a null atlas must be dealt with before calling it.
    void OnAtlasLoaded(const std::string &atlasGuid, SpriteAtlas *atlas);
    // If two atlases have the same name, the first one stays.
    void RegisterAtlas(SpriteAtlas &atlas);
    const std::string *GetAtlasGuid(const std::string &atlasName) const;

    const bool automaticallyLoadAtlases;
    // A reference, like the two services below: the map must outlive this object, and changes made
    // through it reach the map's owner.
    TextMap &nameToGuidMap;
    AssetService &assetService;
    TypedLogger &typedLogger;
    // Leads from a guid to the key of registeredAtlases: "g1" gives "Icons", and "Icons" gives the
    // atlas.
    TextMap loadedAtlasGuidToNameMap;
    // Both maps are by atlas name. Only the first request for each atlas is answered.
    std::map<std::string, Ref<SpriteAtlas>> registeredAtlases;
    std::map<std::string, AtlasCallback> atlasRequests;
};

// Finds the guid of the asset that holds an atlas, by the atlas's name.
class AbstractNameToGuidStrategy : public DataAsset {
public:
    virtual ISpriteAtlasService::TextMap NameToGuidMap() const = 0;
    static void Describe(TypeDescription<AbstractNameToGuidStrategy> type);
};

class InertNameToGuidStrategy final : public AbstractNameToGuidStrategy {
public:
    // Returns a copy, so a caller can add to its table without changing this asset.
    ISpriteAtlasService::TextMap NameToGuidMap() const override { return nameToGuidMap; }
    static void Describe(TypeDescription<InertNameToGuidStrategy> type);

private:
    ISpriteAtlasService::TextMap nameToGuidMap;
};

class SpriteAtlasServiceInstaller final : public AbstractServiceInstaller<ISpriteAtlasService, SpriteAtlasService> {
public:
    static void Describe(TypeDescription<SpriteAtlasServiceInstaller> type);

protected:
    void BindDependencies() override;
    void SetConfigurationObject() override;

private:
    // Has the same default as Config::automaticallyLoadAtlases.
    bool loadAtlasesAutomatically = false;
    Ref<AbstractNameToGuidStrategy> nameToGuidStrategy;
};

}
