/*
 * Answers requests for sprite atlases by name. An atlas that is registered is handed over at once;
 * otherwise the callback waits in atlasRequests. If atlases are loaded automatically, the name is
 * translated to a GUID and the asset is loaded, and OnAtlasLoaded leads through RegisterAtlas to
 * the waiting callback. The atlas is filed under its own name, so the map from names to GUIDs must
 * use the names that the atlases really bear.
 */
#include "Engine/UI/Pictures/SpriteAtlasService.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"

namespace Norvex {

HostsideSpriteAtlasProvider::HostsideSpriteAtlasProvider() {
    SpriteAtlasManager &manager = SpriteAtlasManager::Current();
    manager.AtlasRegistered.Add(Delegate(this, &HostsideSpriteAtlasProvider::RaiseRegistered));
    manager.AtlasRequested.Add(Delegate(this, &HostsideSpriteAtlasProvider::RaiseRequested));
}

SpriteAtlasService::SpriteAtlasService(Config &config, AssetService &assetService, ISpriteAtlasProvider &provider,
                                       TypedLogger &logger)
    : automaticallyLoadAtlases(config.automaticallyLoadAtlases), nameToGuidMap(config.initialNameToGuidMap),
      assetService(assetService), typedLogger(logger) {
    // Comes after the members are initialized, since a request uses the maps and the asset
    // service.
    provider.atlasRequested.Add(Delegate(this, &SpriteAtlasService::OnAtlasRequested));
}

void SpriteAtlasService::OnAtlasRequested(const std::string &atlasName, AtlasCallback atlasLoadedCallback) {
    // The entry can outlast its atlas. An empty reference counts as not registered, and the atlas
    // is requested again.
    if (const auto known = registeredAtlases.find(atlasName); known != registeredAtlases.end() && known->second)
        return atlasLoadedCallback(known->second.Get());
    // The callback is stored before the load starts, so that RegisterAtlas finds it even if the
    // load finishes at once. While a request for the same name is waiting, emplace fails and no
    // second load begins. Without automatic loading, the callback waits until an atlas of that
    // name is registered some other way.
    if (!atlasRequests.emplace(atlasName, atlasLoadedCallback).second || !automaticallyLoadAtlases)
        return;
    if (const std::string *guid = GetAtlasGuid(atlasName))
        LoadAndRegisterSpriteAtlas(*guid);
}

// The result points into the map, so it must not be used after its entry is removed. Null means
// that the name is unknown, which has been logged.
const std::string *SpriteAtlasService::GetAtlasGuid(const std::string &atlasName) const {
    if (const auto found = nameToGuidMap.find(atlasName); found != nameToGuidMap.end())
        return &found->second;
    typedLogger.Warn("Unable to find name to guid binding for {0}", atlasName);
    return nullptr;
}

ISpriteAtlasService::LoadedAtlas SpriteAtlasService::LoadAndRegisterSpriteAtlas(const std::string &atlasGuid) {
    const LoadedAtlas load = assetService.Load<SpriteAtlas>(atlasGuid);
    // The GUID is captured by value, because the callback may run after this method has returned
    // and the caller's string is gone.
    load->WithValue(
        {this, [this, atlasGuid](const Ref<SpriteAtlas> &atlas) { OnAtlasLoaded(atlasGuid, atlas.Get()); }});
    return load;
}

void SpriteAtlasService::OnAtlasLoaded(const std::string &atlasGuid, SpriteAtlas *atlas) {
    if (atlas) {
        // Unregister gets only a GUID and needs this entry to find the name under which the atlas
        // is registered.
        loadedAtlasGuidToNameMap[atlasGuid] = atlas->Name();
        return RegisterAtlas(*atlas);
    }
    // The message is put together only if there is a log to take it, which spares the search
    // below.
    if (ILogProvider *log = typedLogger.Warn()) {
        std::string message = "Unable to load sprite atlas for guid " + atlasGuid;
        // The map is keyed by name, so the GUID has to be searched among the values. If several
        // names share it, the first one found is reported.
        const auto named = std::ranges::find(nameToGuidMap, atlasGuid, &TextMap::value_type::second);
        if (named != nameToGuidMap.end())
            message += " for atlas named " + named->first;
        log->Log(message);
    }
}

void SpriteAtlasService::RegisterAtlas(SpriteAtlas &atlas) {
    // An atlas that is still alive under this name keeps its entry. The waiting callback below
    // gets the new one all the same.
    if (Ref<SpriteAtlas> &registered = registeredAtlases[atlas.Name()]; !registered)
        registered = &atlas;
    // The request is taken out before its callback runs, so it is answered once, and the callback
    // may ask for the same name again.
    if (const auto request = atlasRequests.extract(atlas.Name()))
        request.mapped()(&atlas);
}

// Works for atlases that were loaded by their GUID; for others there is no entry, and nothing
// happens.
void SpriteAtlasService::Unregister(const std::string &atlasGuid) {
    if (const auto loaded = loadedAtlasGuidToNameMap.extract(atlasGuid))
        registeredAtlases.erase(loaded.mapped());
}

void SpriteAtlasService::AddAtlasNameToGuidOverrides(const TextMap &nameToGuidMapping) {
    for (const auto &[name, guid] : nameToGuidMapping)
        nameToGuidMap[name] = guid;
}

void SpriteAtlasServiceInstaller::BindDependencies() {
    Services().Bind<ISpriteAtlasProvider, HostsideSpriteAtlasProvider>();
}

void SpriteAtlasServiceInstaller::SetConfigurationObject() {
    // The service takes these values in its constructor, so they must be set before it is created.
    // Without a strategy, the map in the configuration stays as it is.
    auto &config = *Services().GetServiceConfigurationObject<ISpriteAtlasService, SpriteAtlasService::Config>();
    config.automaticallyLoadAtlases = loadAtlasesAutomatically;
    if (nameToGuidStrategy)
        config.initialNameToGuidMap = nameToGuidStrategy->NameToGuidMap();
}

// --- Descriptions ---

void HostsideSpriteAtlasProvider::Describe(TypeDescription<HostsideSpriteAtlasProvider> type) {
    type.Interface<ISpriteAtlasProvider>();
}
void SpriteAtlasService::Config::Describe(TypeDescription<Config> type) {
    type.Fields<&Config::automaticallyLoadAtlases, &Config::initialNameToGuidMap>();
}
void SpriteAtlasService::Describe(TypeDescription<SpriteAtlasService> type) {
    // The constructor's types are listed in the order of its parameters, so a change there needs
    // the same change here.
    type.Interface<ISpriteAtlasService>()
        .Constructor<Config &, AssetService &, ISpriteAtlasProvider &, TypedLogger &>()
        .Mark(ServiceConfigurationAttribute::Of<Config>());
}
void AbstractNameToGuidStrategy::Describe(TypeDescription<AbstractNameToGuidStrategy> type) { type.Base<DataAsset>(); }
void InertNameToGuidStrategy::Describe(TypeDescription<InertNameToGuidStrategy> type) {
    type.Base<AbstractNameToGuidStrategy>().Fields<&InertNameToGuidStrategy::nameToGuidMap>();
}
void SpriteAtlasServiceInstaller::Describe(TypeDescription<SpriteAtlasServiceInstaller> type) {
    type.Base<AbstractServiceInstaller<ISpriteAtlasService, SpriteAtlasService>>()
        .Fields<&SpriteAtlasServiceInstaller::loadAtlasesAutomatically,
                &SpriteAtlasServiceInstaller::nameToGuidStrategy>();
}
DESCRIBED_TYPE(HostsideSpriteAtlasProvider, "Norvex.HostsideSpriteAtlasProvider")
DESCRIBED_TYPE(SpriteAtlasService, "Norvex.SpriteAtlasService")
DESCRIBED_TYPE(AbstractNameToGuidStrategy, "Norvex.AbstractNameToGuidStrategy")
DESCRIBED_TYPE(InertNameToGuidStrategy, "Norvex.InertNameToGuidStrategy")
DESCRIBED_TYPE(SpriteAtlasServiceInstaller, "Norvex.SpriteAtlasServiceInstaller")

}
