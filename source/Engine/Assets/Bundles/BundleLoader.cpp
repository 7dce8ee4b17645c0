/*
 * Loads bundles by name and keeps one record for each, with the loaded bundle or the running load.
 * An asynchronous request joins a running load or begins one, which requests the missing
 * dependencies, waits for a download if the bundle isn't in the directory, and ends in
 * OnLoadCompleted. That method records the result or, if an overridden version failed, tries
 * another one. Synchronous loading fills the same records from the cache alone.
 */
#include "Engine/Assets/Bundles/BundleLoader.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"

namespace Norvex {

static void LogOfBundle(LogLevel level, std::string_view format, const std::string &name) {
    if (ILogProvider *log = Services::GetLogger<BundleLoader>().IsLevelEnabled(level))
        log->LogNoStack(Format(format, name));
}

BundleLoader::BundleLoader(const Owned<AssetManifest> &manifest, const AssetBundleDirectory &directory,
                           AssetBundleDownloader &downloader, AssetOperationHandler &handler,
                           DownloadAssetBundleOperation::Callback onDownloaded)
    : manifest(manifest), bundleDirectory(directory), downloader(downloader), handler(handler),
      onDownloaded(std::move(onDownloaded)) {}

AssetBundle *BundleLoader::FindLoaded(const BundleManifest &entry) const {
    // Looks up by name only, so a tracked bundle is returned even if the manifest names another
    // version by now.
    if (const auto record = trackedBundles.find(entry.Name); record != trackedBundles.end() && record->second.bundle)
        return record->second.bundle.Get();
    return entry.IsBuiltIn() ? &AssetBundle::OfDirectory(entry.Name) : nullptr;
}

BundleLoader::Dependencies BundleLoader::CheckDependencies(const BundleManifest &entry) {
    if (manifest->AssetBundleNameMap().AreDependenciesLoaded(entry.Dependencies))
        return Dependencies::Loaded;
    const std::vector<BundleEntry> missing = MissingDependencies(entry);
    // With two missing dependencies of which one is being loaded and the other isn't, the result
    // is Failed. An empty list passes this test and gives Loaded below.
    if (!std::ranges::all_of(missing, [&](const BundleEntry &needed) { return needed && IsLoading(*needed); }))
        return Dependencies::Failed;
    return missing.empty() ? Dependencies::Loaded : Dependencies::Loading;
}

std::shared_ptr<LoadAssetBundleOperation> BundleLoader::LoadBundleAsync(const BundleManifest &entry,
                                                                        BundleCallback onComplete) {
    if (AssetBundle *bundle = FindLoaded(entry)) {
        // The bundle can be loaded while its dependencies are not, so they are requested here too.
        // The callback doesn't wait for them.
        LoadDependencies(entry);
        onComplete(bundle);
        return nullptr;
    }
    std::shared_ptr<LoadAssetBundleOperation> load = RunningLoad(entry.Name);
    if (load)
        load->AppendCallback(std::move(onComplete));
    else
        load = BeginLoadingBundle(entry, std::move(onComplete));
    // Counts each caller, whether it began the load or joined it; CancelDownload takes one off
    // again.
    ++load->RequestCount;
    return load;
}

void BundleLoader::WhenLoaded(const BundleManifest &entry, BundleCallback callback) {
    // A load leaves its record when it ends, so exactly one of these ways applies: the bundle is
    // there, or its load must still be running.
    if (AssetBundle *bundle = FindLoaded(entry))
        callback(bundle);
    else
        Require(RunningLoad(entry.Name), "load").AppendCallback(std::move(callback));
}

AssetBundle *BundleLoader::LoadBundleSync(const BundleManifest &entry) {
    // Dependencies come first, and the first one that can't be loaded ends the attempt. Those
    // loaded before it stay tracked.
    for (const BundleEntry &needed : MissingDependencies(entry))
        if (!needed || !LoadFromFile(*needed))
            return nullptr;
    AssetBundle *loaded = FindLoaded(entry);
    return loaded ? loaded : LoadFromFile(entry);
}

void BundleLoader::CancelDownload(const BundleManifest &entry) {
    // While others still want the bundle, its dependencies keep their requests as well. This
    // matches LoadBundleAsync, which requests them when a load begins, but not when a caller joins
    // it.
    if (!RequestAndCheckIfCanCancel(entry))
        return;
    downloader.CancelDownload(entry);
    for (const BundleEntry &needed : MissingDependencies(entry))
        if (needed && RequestAndCheckIfCanCancel(*needed))
            downloader.CancelDownload(*needed);
}

std::shared_ptr<LoadAssetBundleOperation> BundleLoader::RunningLoad(std::string_view name) const {
    const auto record = trackedBundles.find(name);
    return record != trackedBundles.end() ? record->second.loadOperation : nullptr;
}

std::vector<BundleEntry> BundleLoader::MissingDependencies(const BundleManifest &entry) {
    AssetBundleNameMap &names = manifest->AssetBundleNameMap();
    std::vector<BundleEntry> missing;
    for (const std::string &name : names.GetEnumerator(entry.Dependencies)) {
        // Built-in dependencies are found here without a load, so they never count as missing. A
        // name that the manifest lacks goes into the list as null, which lets callers tell it from
        // a bundle that just isn't loaded.
        if (const BundleEntry needed = manifest->GetBundleWithName(name); needed && FindLoaded(*needed))
            names.MarkBundleLoaded(name);
        else
            missing.push_back(needed);
    }
    return missing;
}

std::shared_ptr<LoadAssetBundleOperation> BundleLoader::BeginLoadingBundle(const BundleManifest &entry,
                                                                           BundleCallback onComplete) {
    // Captures a copy of the entry, since the manifest may change its own while the load runs.
    // OnLoadCompleted compares the two to see whether the version is still the same.
    const BundleCallback completion(
        this, [this, entry, onComplete](AssetBundle *bundle) { OnLoadCompleted(entry, bundle, onComplete); });
    const auto load = std::make_shared<LoadAssetBundleOperation>(entry, completion);
    // Recorded before the dependencies are requested, so that one which needs this bundle in turn
    // joins this load instead of beginning another. OnLoadCompleted also expects to find the
    // operation here.
    trackedBundles[entry.Name].loadOperation = load;
    LoadDependencies(entry);
    // SetNextOperation makes the load wait for the download. This must come before the handler
    // gets the load, because the handler starts whatever has no prerequisites.
    if (!bundleDirectory.HasBundle(entry))
        downloader.DownloadImmediately(entry, onDownloaded)->SetNextOperation(load);
    handler.Add(load);
    return load;
}

// Requests every missing dependency, even if it is being loaded already: requests are counted, and CancelDownload
// withdraws one for each dependency.
void BundleLoader::LoadDependencies(const BundleManifest &entry) {
    for (const BundleEntry &needed : MissingDependencies(entry))
        if (needed)
            LoadBundleAsync(*needed, {});
}

void BundleLoader::OnLoadCompleted(const BundleManifest &entry, AssetBundle *bundle, const BundleCallback &onComplete) {
    const std::string &name = entry.Name;
    // Takes the operation out of the record before any callback runs. Otherwise a new request,
    // such as the fallback below, would join a load that has already ended.
    const bool wasCanceled = std::exchange(trackedBundles[name].loadOperation, nullptr)->OperationResult() ==
                             IAssetOperation::Result::Canceled;
    if (!bundle && !wasCanceled)
        bundle = FindLoadedMeanwhile(name);
    if (bundle)
        trackedBundles[name].bundle = bundle;
    // Tests the record rather than `bundle`, as LoadBundleSync may have loaded the bundle while
    // this load was running. Such a record must not be erased.
    if (trackedBundles[name].bundle) {
        manifest->AssetBundleNameMap().MarkBundleLoaded(name);
        return onComplete(bundle);
    }

    if (wasCanceled)
        LogOfBundle(LogLevel::Info, "AssetBundle '{0}' was canceled", name);
    else
        LogOfBundle(LogLevel::Error,
                    "AssetBundle '{0}' is null. This should only happen if Hostside failed to load it internally or it "
                    "was removed from the cache",
                    name);
    // Without a record, the next request begins a new load. `name` belongs to the entry, not to
    // the map, so it stays valid.
    trackedBundles.erase(name);
    AssetBundleDirectory::UpdateDownloadedBundleAndClearOldVersions(entry);
    // Only a failed load of an overridden bundle gets another try; a canceled one is no longer
    // wanted.
    if (wasCanceled || !manifest->IsBundleOverridden(name))
        return onComplete(nullptr);

    LogOfBundle(LogLevel::Error,
                "Bundle {0} from config override failed to load so we are attempting to fallback using the "
                "pre-override bundle",
                name);
    // Reverts to the bundle before the override, unless the configuration has named yet another version by now.
    if (*manifest->GetBundleWithName(name) == entry)
        manifest->RevertBundleOverridden(name);
    // Searches again, because the entry is now either the reverted version or a newer override.
    // Each revert uses up one override record, so repeated failures end with null above.
    LoadBundleAsync(*manifest->GetBundleWithName(name), onComplete);
}

// Looks for a bundle of this name that was loaded by other means. The record must exist, as `at`
// throws otherwise; OnLoadCompleted has just accessed it.
AssetBundle *BundleLoader::FindLoadedMeanwhile(const std::string &name) const {
    AssetBundle *bundle = AssetBundle::FindLoaded(name);
    if (bundle)
        LogOfBundle(LogLevel::Error,
                    trackedBundles.at(name).bundle
                        ? "AssetBundle '{0}' is null but we found it already loaded. Using previously tracked version."
                        : "AssetBundle '{0}' is null but we found it already loaded. Using previously loaded version.",
                    name);
    return bundle;
}

AssetBundle *BundleLoader::LoadFromFile(const BundleManifest &entry) {
    // A download that has just ended may have loaded the bundle.
    AssetBundle *bundle = AssetBundle::FindLoaded(entry.Name);
    if (!bundle)
        bundle = AssetBundleDirectory::LoadFromCache(entry);
    // A failure leaves the records as they were. A load that is running stays in its record and
    // ends by itself.
    if (bundle) {
        trackedBundles[entry.Name].bundle = bundle;
        manifest->AssetBundleNameMap().MarkBundleLoaded(entry.Name);
    }
    return bundle;
}

bool BundleLoader::RequestAndCheckIfCanCancel(const BundleManifest &entry) {
    const std::shared_ptr<LoadAssetBundleOperation> load = RunningLoad(entry.Name);
    // Withdraws a request as well as testing. With two requests, the first call leaves 1 and
    // returns false, and the second leaves 0 and returns true. Without a running load there is
    // nothing to count, and the result is true.
    return !load || --load->RequestCount < 1;
}

}
