/*
 * Passes requests for assets and bundles to a strategy and turns bad requests into empty answers,
 * so that callers waiting for a future are not left hanging. It also decides when the cache of
 * bundles is cleared, using two preferences that survive a restart.
 */
#include "Engine/Assets/AssetService.h"

#include "Engine/Assets/Bundles/ManifestAssetStrategy.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/Reachability.h"
#include "Foundation/Describe.h"
#include "Foundation/Preferences.h"
#include "Hostside/Device/AppVersion.h"

namespace Norvex {

namespace {

// Only the presence of this key counts: while it is there, the cache is kept. The version stored
// with it is not compared.
constexpr std::string_view LAST_CLEARED_CACHE = "LAST_CLEARED_CACHE";
constexpr std::string_view LAST_VERSION_CACHE_FORCE_DELETED = "LAST_VERSION_CACHE_FORCE_DELETED";

// Calls `ask`, which passes a request to the strategy. Returns false, after an error in the log, if the key is empty or
// `ask` throws.
template <typename Ask>
bool TryToAsk(const std::string &key, std::string_view keyName, std::string_view subject, Ask ask) {
    std::string failure;
    try {
        if (!key.empty()) {
            ask();
            return true;
        }
        failure = Format("{0} is null or empty.", keyName);
    } catch (const Error &error) {
        // Only an Error is caught here. Other exceptions reach the caller.
        failure = Format("Failed to load {0} '{1}' => {2}", subject, key, error.Message());
    }
    Services::GetLogger<AssetService>().Error(failure);
    return false;
}

}

AssetService::AssetService() : strategy(std::make_unique<ManifestAssetStrategy>()) {
    // Raises the strategy's signal again as the service's own, so listeners need not know the
    // strategy.
    strategy->OnBundleDownloadFailed.Add([this](const std::string &bundleName, const std::string &error) {
        OnBundleDownloadFailed.Raise(bundleName, error);
    });
}

void AssetService::Request(const AsyncAssetRequest &request, Priority priority) {
    // On false the callback gets null at once, within this call, which settles the future.
    if (!TryToAsk(request.asset.GUID(), "assetGuid", "asset with guid",
                  [&] { strategy->LoadAsync(request, priority); }))
        request.callback(nullptr);
}

void AssetService::RequestInBundle(const std::string &bundleName, const AsyncAssetRequest &request) {
    if (!TryToAsk(bundleName, "Bundle name", "assets in bundle",
                  [&] { strategy->LoadAssetInBundleAsync(bundleName, request); }))
        request.callback(nullptr);
}

void AssetService::RequestAll(const std::string &bundleName, const Type &type,
                              const IAssetStrategy::AssetsCallback &callback, Priority priority) {
    // Here the answer to a failed request is an empty list instead of null.
    if (!TryToAsk(bundleName, "Bundle name", "assets in bundle",
                  [&] { strategy->LoadAllAssetsInBundle(bundleName, type, callback, priority); }))
        callback({});
}

void AssetService::ClearBundleCacheIfNecessary() {
    Preferences &preferences = Preferences::Current();
    if (preferences.Has(LAST_CLEARED_CACHE))
        return;
    Caching::ClearCache();
    preferences.SetText(LAST_CLEARED_CACHE, AppVersion::Current());
    std::error_code ignored;
    // The error code keeps remove_all from throwing, so a file that can't be deleted does not stop
    // the launch.
    std::filesystem::remove_all(AssetBundlePath::persistent(), ignored);
}

void AssetService::ClearBundleCacheNextLaunch() {
    Preferences &preferences = Preferences::Current();
    // Offline, the cleared bundles could not be downloaded again. The version check prevents
    // repeated clearing: after a failure in 1.2, further ones in 1.2 do nothing, but one in 1.3
    // counts again.
    if (preferences.GetText(LAST_VERSION_CACHE_FORCE_DELETED) == AppVersion::Current() || !IsInternetReachable())
        return;
    preferences.SetText(LAST_VERSION_CACHE_FORCE_DELETED, AppVersion::Current());
    // Removing this key is what makes ClearBundleCacheIfNecessary clear the cache at the next
    // launch.
    preferences.Delete(LAST_CLEARED_CACHE);
    Services::GetLogger<AssetService>().Warn("ClearBundleCacheNextLaunch called due to level load failure");
}

void AssetService::Describe(TypeDescription<AssetService> type) {}
DESCRIBED_TYPE(AssetService, "Norvex.AssetService")

}
