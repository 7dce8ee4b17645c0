/*
 * Chooses an asset manifest and answers queries, loads and downloads from it. ChooseManifest sets
 * up the manifest, the asset map and the bundle directory together, so that they describe the same
 * bundles. Requests look up a BundleEntry first, and then go to the loader for bundles and assets
 * or to the downloader for missing files. Ended downloads pass through
 * CheckDownloadOperationResult, which adds unknown bundles to the manifest and notes when another
 * override manifest is waiting. A change of configuration leads back to the choice of manifest, or
 * only sets hasManifestOverrideChangeAvailable.
 */
#include "Engine/Assets/Bundles/ManifestAssetStrategy.h"

#include "Engine/Assets/Bundles/AssetConfig.h"
#include "Engine/Assets/Bundles/LoadAssetOperation.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Preferences.h"
#include "Hostside/Device/AppVersion.h"
#include "Hostside/Frames/Console.h"

namespace Norvex {

namespace {

constexpr std::string_view LAST_LAUNCHED_VERSION = "LAST_LAUNCHED_VERSION";
constexpr std::string_view overrideManifestBundle = "manifest_override";
constexpr std::string_view notInAssetMap = "Attempted to load an asset bundle that isn't in the asset map: ";

void LogOfStrategy(LogLevel level, std::string_view message, std::string_view subject = {}) {
    if (ILogProvider *log = Services::GetLogger<ManifestAssetStrategy>().IsLevelEnabled(level))
        log->LogNoStack(std::string(message).append(subject));
}

// Makes "1.2" from "1.2.0".
std::string_view WithoutTrailingZeros(std::string_view version) {
    // "1.0.0" becomes "1", while "1.10" stays, since it ends in "10" and not in ".0".
    while (version.ends_with(".0"))
        version.remove_suffix(2);
    return version;
}

// Returns a copy of the manifest, which can be changed.
Owned<AssetManifest> LoadManifestFile(std::string_view identifier) {
    const Ref<AssetManifest> file = ContentLoader::Current().Load<AssetManifest>(identifier);
    // The copy must not depend on its source: LoadOverrideManifest unloads the bundle right after
    // this.
    return file ? CopyOf(*file) : nullptr;
}

}

// configDataIsStale has its value before this body runs, because its initializer calls
// CheckForStaleConfigData. The loader gets the same result check that this class uses for its own
// downloads.
ManifestAssetStrategy::ManifestAssetStrategy()
    : bundles(manifest, bundleDirectory, downloader, handler,
              Delegate(this, &ManifestAssetStrategy::CheckDownloadOperationResult)) {
    AssetBundle::UnloadAll(true);
    ChooseManifest(!configDataIsStale);
    if (const auto blockades = Services::Blockade())
        blockades->WhenNotBlocked(BlockadeType::AppInitialized,
                                  Delegate(this, &ManifestAssetStrategy::DownloadBundles));
    // Waits for ConfigChangeEvent, not for the event of the configuration's client: that comes before the root "asset"
    // has been read again.
    if (const auto events = Services::Event())
        events->AddEventHandler<ConfigChangeEvent>(this, &ManifestAssetStrategy::OnConfigChange);
}

// --- The manifest in use ---

bool ManifestAssetStrategy::CheckForStaleConfigData() {
    // Without a stored version, "0.0.0" is compared, so the first run of a version such as "1.2"
    // counts as stale. Going from "1.2" to "1.2.0" stores the new text, but isn't a new version.
    Preferences &preferences = Preferences::Current();
    const std::string last = preferences.GetText(LAST_LAUNCHED_VERSION, "0.0.0");
    if (last == AppVersion::Current())
        return false;
    // Stored before the answer is given, so the next run of this version returns false.
    preferences.SetText(LAST_LAUNCHED_VERSION, AppVersion::Current());
    Guarded([&] { preferences.Flush(); });
    return WithoutTrailingZeros(last) != WithoutTrailingZeros(AppVersion::Current());
}

void ManifestAssetStrategy::OnConfigChange(const ConfigChangeEvent &event) {
    const auto isAssetKey = [](const std::string &key) { return key == "asset" || key == "asset.mo"; };
    if (!event.ConfigChangedArgs || std::ranges::none_of(event.ConfigChangedArgs->KeysModified, isAssetKey))
        return;
    configDataIsStale = false;
    // A named manifest, or the app's own in use, allows an update right away. If an override is in
    // use but no longer named, it stays for now, and only the flag tells that a reload would
    // change the manifest.
    if (AssetConfig::Current().OverrideAssetManifestBundleManifest || !loadedManifestFileHash)
        UpdateManifest();
    else
        hasManifestOverrideChangeAvailable = true;
}

void ManifestAssetStrategy::UpdateManifest() {
    const AssetConfig &config = AssetConfig::Current();
    // Replacements of single bundles take effect at once, and with them a named manifest that is
    // on the device. A named manifest alone isn't switched to here: its download ends in
    // CheckDownloadOperationResult, which may set the flag.
    if (config.HasOverriddenBundleManifests()) {
        ChooseManifest(true);
        DownloadBundles();
    }
    if (const auto &named = config.OverrideAssetManifestBundleManifest)
        Download(*named, 0);
}

void ManifestAssetStrategy::ReloadAssetManifest(bool unloadAllObjects) {
    AssetBundle::UnloadAll(unloadAllObjects);
    ChooseManifest(true);
}

void ManifestAssetStrategy::ChooseManifest(bool appliesOverrides) {
    LoadLocalManifest();
    if (appliesOverrides)
        manifest->UpdateManifest(AssetConfig::Current().OverrideBundleManifests);
    // The caller may have unloaded the bundles. Those that are still loaded are marked again when another bundle needs
    // them.
    manifest->AssetBundleNameMap().ClearLoadedMarks();
    // If the manifest was replaced, the asset map has pointed to the old one until now, so no
    // lookup may come earlier. The overrides must be applied before this, since Initialize builds
    // its map from the bundles' asset lists.
    assetMap.Initialize(*manifest);
    bundleDirectory.SetManifest(*manifest);
}

// Loads the manifest that the configuration names, or else the app's own. If this manifest is in use already, it isn't
// loaded again, so that the bundles that were added to it stay.
void ManifestAssetStrategy::LoadLocalManifest() {
    const auto &named = AssetConfig::Current().OverrideAssetManifestBundleManifest;
    const bool wantsOverride = named && !configDataIsStale;
    if (wantsOverride && loadedManifestFileHash == named->FileHash)
        return;
    Owned<AssetManifest> chosen = wantsOverride ? LoadOverrideManifest(*named) : nullptr;
    // With override A in use and B named but not downloaded, chosen is null but the hash is set,
    // so the code goes on to the app's own manifest. If that is in use already, it stays.
    if (!chosen && manifest && !loadedManifestFileHash)
        return;
    // Must be set before the app's own manifest goes into chosen: after that, a chosen manifest no
    // longer means an override, and named may be null.
    loadedManifestFileHash = chosen ? std::optional(named->FileHash) : std::nullopt;
    if (!chosen && ContentLoader::Current().HasAsset(AssetManifest::ASSET_MANIFEST_PATH))
        chosen = LoadManifestFile(AssetManifest::ASSET_MANIFEST_PATH);
    // Without a manifest file, an empty manifest is made, so that the lookups have one to read.
    manifest = chosen ? std::move(chosen) : CreateAsset<AssetManifest>();
}

Owned<AssetManifest> ManifestAssetStrategy::LoadOverrideManifest(const BundleManifest &entry) {
    // Needs this very version: the same name with another hash counts as missing. The caller uses
    // the app's own manifest in the meantime.
    if (!Caching::FindVersion({entry.Name, entry.FileHash})) {
        LogOfStrategy(LogLevel::Warn,
                      "override asset_manifest bundle file does not exist on disk. Kicking off a download now.");
        Download(entry, AssetBundleDownloader::Immediate);
        return nullptr;
    }
    if (!AssetBundleDirectory::LoadFromCache(entry)) {
        LogOfStrategy(LogLevel::Error, "override asset_manifest bundle did not load synchronously");
        return nullptr;
    }
    const std::vector<std::string> files = ContentLoader::Current().FindAll(entry.Name, Type::Of<AssetManifest>());
    Owned<AssetManifest> loaded = files.empty() ? nullptr : LoadManifestFile(files.front());
    AssetBundle::Unload(entry.Name, true);
    if (!loaded)
        LogOfStrategy(LogLevel::Error, "ScriptableAssetManifest was not found in the override asset_manifest. Falling "
                                       "back to base AssetManifest");
    return loaded;
}

// --- Queries ---

std::optional<std::string> ManifestAssetStrategy::AssetBundleForGuid(std::string_view assetGuid) {
    const BundleEntry entry = assetMap.GetBundleManifestByAssetGuid(assetGuid);
    return entry ? std::optional(entry->Name) : std::nullopt;
}

bool ManifestAssetStrategy::IsAssetAvailable(std::string_view assetGuid) {
    const BundleEntry entry = assetMap.GetBundleManifestByAssetGuid(assetGuid);
    return entry && bundleDirectory.HasBundle(*entry);
}

BundleEntry ManifestAssetStrategy::GetBundleManifest(std::string_view bundleName) {
    return manifest->ListBundle(bundleName);
}

std::vector<BundleEntry> ManifestAssetStrategy::GetAllDlcBundleManifests() const {
    std::vector<BundleEntry> entries = manifest->Bundles();
    std::erase_if(entries, std::mem_fn(&BundleManifest::IsBuiltIn));
    return entries;
}

BundleEntry ManifestAssetStrategy::TryGetBundleManifestForAssetGuid(std::string_view assetGuid) {
    return assetMap.TryGetGetBundleManifestByAssetGuid(assetGuid);
}

bool ManifestAssetStrategy::IsBundleAvailable(std::string_view bundleName) {
    return DoesManifestKnowAboutBundle(bundleName) && bundleDirectory.HasBundle(bundleName);
}

// --- Loads ---

Object *ManifestAssetStrategy::LoadSync(const std::string &assetGuid, const Type &type) {
    if (assetGuid.empty()) {
        LogOfStrategy(LogLevel::Error, "LoadSync found empty or null GUID found");
        return nullptr;
    }
    const BundleEntry entry = assetMap.GetBundleManifestByAssetGuid(assetGuid);
    const AssetBundle *bundle = entry ? bundles.LoadBundleSync(*entry) : nullptr;
    return bundle ? bundle->LoadAsset(assetGuid, type) : nullptr;
}

void ManifestAssetStrategy::LoadAsync(AsyncAssetRequest request, AssetLoadPriority priority) {
    if (request.asset.IsEmpty()) {
        LogOfStrategy(LogLevel::Error, "LoadAsync found empty or null GUID");
        return request.callback(nullptr);
    }
    const BundleEntry entry = assetMap.GetBundleManifestByAssetGuid(request.asset.GUID());
    // An unknown asset throws, instead of passing null to the callback.
    if (!entry)
        throw MissingKeyError("No bundle holds it");
    const auto assetLoad = std::make_shared<LoadAssetOperation>(std::move(request), entry, bundles, priority);
    // The bundle load must be requested before the asset load is added, because LoadAssetOperation
    // cancels if its bundle is neither loaded nor loading when it begins. A returned bundle load
    // takes the asset load along; without one, the handler runs it directly.
    if (const auto bundleLoad = bundles.LoadBundleAsync(*entry, {}))
        bundleLoad->Add(assetLoad);
    else
        handler.Add(assetLoad);
}

void ManifestAssetStrategy::LoadAssetInBundleAsync(const std::string &bundleName, AsyncAssetRequest request) {
    if (bundleName.empty())
        LogOfStrategy(LogLevel::Error, "LoadAssetInBundle found empty or null bundleName");
    if (request.asset.IsEmpty())
        LogOfStrategy(LogLevel::Error, "LoadAssetInBundle found empty or null GUID found");
    LoadBundleAsync(bundleName, [request](AssetBundle *bundle) {
        request.callback(bundle ? bundle->LoadAsset(request.asset.GUID(), request.assetType) : nullptr);
    });
}

void ManifestAssetStrategy::LoadAllAssetsInBundle(const std::string &bundleName, const Type &type,
                                                  AssetsCallback callback, AssetLoadPriority priority) {
    // The type is captured by reference, so it must outlive the load. Without a bundle, the caller
    // gets an empty list.
    LoadBundleAsync(bundleName, BundleCallback(this, [this, &type, callback, priority](AssetBundle *bundle) {
                        if (bundle)
                            StartRoutine(CollectAssets(bundle->LoadAllAssetsAsync(type, priority), callback));
                        else
                            callback({});
                    }));
}

// The arguments are taken by value, because the coroutine outlives the call. Waiting for one load
// at a time keeps the assets in the order of the loads, even if a later one ends first.
Routine ManifestAssetStrategy::CollectAssets(std::vector<std::shared_ptr<AssetLoad>> loads, AssetsCallback callback) {
    std::vector<Ref<Object>> assets;
    for (const std::shared_ptr<AssetLoad> &load : loads) {
        co_await load;
        assets.emplace_back(load->Result());
    }
    callback(assets);
}

void ManifestAssetStrategy::LoadBundleWithoutManifestAsync(const std::string &bundleName, BundleCallback callback) {
    // Throws for an unknown bundle, where LoadBundleAsync would only warn and pass null.
    if (!assetMap.GetBundleManifestByBundleName(bundleName))
        throw NotImplementedError(std::string(notInAssetMap) + bundleName);
    LoadBundleAsync(bundleName, std::move(callback));
}

void ManifestAssetStrategy::LoadBundleAsync(const std::string &bundleName, BundleCallback callback) {
    if (const BundleEntry entry = assetMap.GetBundleManifestByBundleName(bundleName)) {
        bundles.LoadBundleAsync(*entry, std::move(callback));
        return;
    }
    LogOfStrategy(LogLevel::Warn, notInAssetMap, bundleName);
    callback(nullptr);
}

std::shared_ptr<WaitForAssetBundleLoad>
ManifestAssetStrategy::LoadBundlesAsync(const std::vector<std::string> &bundleNames) {
    const auto waiter = std::make_shared<WaitForAssetBundleLoad>();
    // Starts at the full number, so that answers within the loop can't complete the waiter early:
    // if two of three bundles answer at once, it goes from 3 to 1, and the last brings it to 0.
    // Failed bundles count too, and a name given twice counts twice.
    const auto outstanding = std::make_shared<size_t>(bundleNames.size());
    if (bundleNames.empty())
        waiter->MarkComplete();
    for (const std::string &name : bundleNames)
        LoadBundleAsync(name, [waiter, outstanding](AssetBundle *) {
            if (--*outstanding == 0)
                waiter->MarkComplete();
        });
    return waiter;
}

AssetBundle *ManifestAssetStrategy::LoadBundleSync(const std::string &bundleName) {
    if (const BundleEntry entry = assetMap.GetBundleManifestByBundleName(bundleName))
        return bundles.LoadBundleSync(*entry);
    LogOfStrategy(LogLevel::Error, notInAssetMap, bundleName);
    return nullptr;
}

// --- Downloads ---

std::optional<std::string> ManifestAssetStrategy::GetDownloadUrlForBundle(std::string_view bundleName) {
    const BundleEntry entry = assetMap.GetBundleManifestByBundleName(bundleName);
    return entry ? std::optional(downloader.GetDownloadUrlForBundle(*entry)) : std::nullopt;
}

void ManifestAssetStrategy::DownloadBundle(const std::string &bundleName, DownloadCallback callback, bool immediately) {
    try {
        const BundleEntry entry = assetMap.GetBundleManifestByBundleName(bundleName);
        // Without a download, the answer comes at once: true for a bundle on the device, false for
        // an unknown one.
        if (!entry || bundleDirectory.HasBundle(*entry))
            callback(entry != nullptr);
        else
            Download(*entry, immediately ? AssetBundleDownloader::Immediate : 0, std::move(callback));
    } catch (const Error &) {
        LogOfStrategy(LogLevel::Warn, "Could not download ", bundleName);
    }
}

bool ManifestAssetStrategy::DownloadPotentiallyUnknownBundle(const std::string &nameOrGuid, DownloadCallback callback) {
    // The text is tried as a guid, then as a bundle name. If neither is listed, an entry is made
    // from the text itself.
    BundleEntry listed = TryGetBundleManifestForAssetGuid(nameOrGuid);
    if (!listed)
        listed = GetBundleManifest(nameOrGuid);
    const BundleManifest entry = listed ? *listed : BundleManifest::FromBundleNameWithGeneratedHash(nameOrGuid);
    // Returns false without calling the callback. An unlisted bundle that is on the device is
    // added to the manifest, so that later lookups by name find it.
    if (bundleDirectory.HasBundle(entry)) {
        if (!listed)
            manifest->OverwriteBundle(entry);
        return false;
    }
    // A callback means that someone is waiting, so the download gets the Immediate priority. This
    // must be read before the callback is moved away.
    const int32_t priority = callback ? AssetBundleDownloader::Immediate : 0;
    Download(entry, priority, std::move(callback));
    return true;
}

void ManifestAssetStrategy::CancelDownloadByAsset(std::string_view assetGuid) {
    if (const BundleEntry entry = assetMap.GetBundleManifestByAssetGuid(assetGuid))
        bundles.CancelDownload(*entry);
}

void ManifestAssetStrategy::CancelDownloadByBundle(std::string_view bundleName) {
    if (const BundleEntry entry = assetMap.GetBundleManifestByBundleName(bundleName))
        bundles.CancelDownload(*entry);
}

void ManifestAssetStrategy::DownloadBundles() {
    for (const BundleEntry &entry : manifest->Bundles())
        if (entry->Behavior == AssetBundleBehavior::DownloadAutomatically && !bundleDirectory.HasBundle(*entry))
            Download(*entry, 0);
}

void ManifestAssetStrategy::Download(const BundleManifest &entry, int32_t priority, DownloadCallback callback) {
    // The check runs before the callback, so that a caller who asks for a new bundle right away
    // finds it in the manifest.
    const auto onEnded = [this, callback](const DownloadAssetBundleOperation &download) {
        CheckDownloadOperationResult(download);
        callback(download.Successful());
    };
    downloader.Download(entry, {this, onEnded}, priority);
}

void ManifestAssetStrategy::CheckDownloadOperationResult(const DownloadAssetBundleOperation &download) {
    const BundleManifest &entry = download.BundleManifest;
    if (!download.Successful())
        return RaiseDownloadFailed(entry.Name, download.GetErrorMessage());
    // The manifest in use isn't replaced here; that takes a call such as ReloadAssetManifest.
    if (entry.Name == overrideManifestBundle && entry.FileHash != loadedManifestFileHash)
        hasManifestOverrideChangeAvailable = true;
    // A listed bundle keeps its entry, even if another version was downloaded.
    if (!manifest->HasBundle(entry.Name))
        manifest->OverwriteBundle(entry);
}

}
