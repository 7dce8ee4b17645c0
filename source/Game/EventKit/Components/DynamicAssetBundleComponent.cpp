/*
 * Keeps a list of bundles with their states and downloads them through the asset service, either
 * all as one batch or one at a time. Initialize must come first, since both ways refuse to work
 * without listed bundles. For a batch, TryDownloadAll stores the callback, QueueDownload requests
 * what is missing and counts it, and CompleteBatch calls the callbacks once the count is back at
 * 0. A single download bypasses that count and answers its own caller. Both ways write the same
 * Ready flags, from which the queries are computed.
 */
#include "Game/EventKit/Components/DynamicAssetBundleComponent.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"

#include <algorithm>

namespace Tarrowby {

using Norvex::Services;

static void LogBundleError(const std::string &problem) {
    Services::GetLogger<DynamicAssetBundleComponent>().Error("[DynamicAssetBundleComponent] {0}", problem);
}
static void LogBundleWarning(const std::string &problem) {
    Services::GetLogger<DynamicAssetBundleComponent>().Warn("[DynamicAssetBundleComponent] {0}", problem);
}

// Both checks come before Cleanup, so a list without a usable name leaves the old bundles and
// their running batch untouched. Otherwise the names a, empty, a, b become a and b, in that order
// and with fresh states.
void DynamicAssetBundleComponent::Initialize(const std::vector<std::string> &bundleNames) {
    if (bundleNames.empty())
        return LogBundleWarning("Initialize called with null or empty bundle list");
    std::vector<Bundle> tracked;
    for (const std::string &name : bundleNames)
        if (!name.empty() && std::ranges::find(tracked, name, &Bundle::name) == tracked.end())
            tracked.push_back({name, {}});
    if (tracked.empty())
        return LogBundleError("No valid bundle names provided");
    Cleanup();
    bundles = std::move(tracked);
}

// Callbacks that still wait are dropped without being called. Nothing here cancels downloads
// already requested; the new generation keeps their answers from lowering the count of a later
// batch.
void DynamicAssetBundleComponent::Cleanup() {
    bundles.clear();
    pendingDownloadCount = 0;
    pendingCompletionCallbacks.clear();
    ++generation;
}

// The result points into the vector, so it must not be kept across a call that may change the
// list.
const DynamicAssetBundleComponent::BundleState *DynamicAssetBundleComponent::Find(std::string_view bundleName) const {
    const auto found = std::ranges::find(bundles, bundleName, &Bundle::name);
    return found == bundles.end() ? nullptr : &found->state;
}

// --- Downloading all bundles ---

void DynamicAssetBundleComponent::TryDownloadAll(Delegate<void(bool)> onComplete) {
    if (bundles.empty()) {
        LogBundleError("Cannot download - no bundles initialized");
        return onComplete(false);
    }
    if (!Services::Asset()) {
        LogBundleError("AssetService not available");
        return onComplete(false);
    }
    // A call during a running batch joins it: bundles already started are skipped, the count isn't
    // 0 yet, and the new callback waits with the earlier ones.
    if (onComplete)
        pendingCompletionCallbacks.push_back(std::move(onComplete));
    // If an answer arrives while the loop still runs, the count can go from 1 to 0 before the
    // second bundle is queued. The flag keeps the batch from ending at that point.
    isQueuing = true;
    // A copy, since callbacks may change the list.
    for (const Bundle &bundle : std::vector(bundles))
        QueueDownload(bundle);
    isQueuing = false;
    // Nothing is left to wait for. This is also the path after an earlier batch has failed: the
    // failed bundle still counts as started, so it isn't requested again, and the callbacks get
    // false unless it has become ready since.
    if (pendingDownloadCount == 0)
        CompleteBatch();
}

void DynamicAssetBundleComponent::QueueDownload(const Bundle &bundle) {
    // The argument comes from the copy, so the state to change must be looked up in the real list,
    // which may have been replaced meanwhile.
    BundleState *state = Find(bundle.name);
    if (!state || state->DownloadStarted)
        return;
    if (Services::Asset()->IsBundleAvailable(bundle.name)) {
        state->Ready = true;
        return;
    }
    // Both are set before the request, so that an answer during the call lowers a count that
    // already includes this bundle.
    state->DownloadStarted = true;
    ++pendingDownloadCount;
    // The generation is captured at the time of the request. If a new list names the same bundle,
    // a late answer still updates its Ready flag, but leaves the new batch's count alone.
    const auto onAnswer = [this, name = bundle.name, asked = generation](bool succeeded) {
        if (!OnBundleDownloaded(name, succeeded) || asked != generation)
            return;
        if (--pendingDownloadCount == 0 && !isQueuing)
            CompleteBatch();
    };
    if (Services::Asset()->DownloadPotentiallyUnknownBundle(bundle.name, Norvex::DownloadCallback(this, onAnswer)))
        return;
    // False from the service is taken to mean that there is nothing to download, so the bundle
    // gives back its place in the count. TryDownloadAll checks for 0 after its loop.
    state->Ready = true;
    --pendingDownloadCount;
}

bool DynamicAssetBundleComponent::OnBundleDownloaded(const std::string &bundleName, bool succeeded) {
    BundleState *state = Find(bundleName);
    if (!state)
        return false;
    state->Ready = succeeded;
    if (!succeeded)
        LogBundleError("Failed to download bundle: " + bundleName);
    return true;
}

void DynamicAssetBundleComponent::CompleteBatch() {
    if (pendingCompletionCallbacks.empty())
        return;
    // The result is computed once and the list is emptied before the first call. A callback can
    // thus call TryDownloadAll or Cleanup without changing the list being walked, and all
    // callbacks get the same answer.
    const bool isReady = IsReady();
    for (const auto &callback : std::exchange(pendingCompletionCallbacks, {}))
        callback(isReady);
}

// --- Downloading one bundle ---

void DynamicAssetBundleComponent::TryDownloadBundle(const std::string &bundleName, Delegate<void(bool)> onComplete) {
    if (bundleName.empty()) {
        LogBundleError("TryDownloadBundle - bundle name is null or empty");
        return onComplete(false);
    }
    if (!Find(bundleName)) {
        LogBundleError("TryDownloadBundle - bundle '" + bundleName +
                       "' is not initialized. Call Initialize() with this bundle name first.");
        return onComplete(false);
    }
    if (!Services::Asset()) {
        LogBundleError("TryDownloadBundle - AssetService not available");
        return onComplete(false);
    }
    // The bundle may have reached the device in another way since its state was last written,
    // which makes a download needless.
    RefreshBundleState(bundleName);
    if (IsBundleReady(bundleName))
        return onComplete(true);
    // This answer doesn't touch the batch's count, so it can't end a running batch. If the bundle
    // is no longer listed when it comes, onComplete isn't called.
    const auto onAnswer = [this, bundleName, onComplete](bool succeeded) {
        if (OnBundleDownloaded(bundleName, succeeded))
            onComplete(succeeded);
    };
    if (Services::Asset()->DownloadPotentiallyUnknownBundle(bundleName, Norvex::DownloadCallback(this, onAnswer)))
        return;
    if (BundleState *state = Find(bundleName))
        state->Ready = true;
    onComplete(true);
}

void DynamicAssetBundleComponent::RefreshBundleState(const std::string &bundleName) {
    BundleState *state = Find(bundleName);
    if (!state)
        return;
    if (!Services::Asset())
        return LogBundleError("AssetService not available during RefreshBundleState");
    // The flag is only ever raised here: a bundle that was ready stays so, even if the service
    // doesn't report it.
    state->Ready |= Services::Asset()->IsBundleAvailable(bundleName);
}

void DynamicAssetBundleComponent::RefreshBundleState() {
    for (const std::string &name : GetBundleNames())
        RefreshBundleState(name);
}

// --- Queries ---

bool DynamicAssetBundleComponent::IsReady() const {
    // Without this check an empty list would count as ready, since 0 equals 0.
    if (bundles.empty()) {
        LogBundleWarning("IsReady check - no bundles initialized");
        return false;
    }
    return GetReadyBundleCount() == GetTotalBundleCount();
}

bool DynamicAssetBundleComponent::IsBundleReady(std::string_view bundleName) const {
    const BundleState *state = Find(bundleName);
    return state && state->Ready;
}

std::vector<std::string> DynamicAssetBundleComponent::GetBundleNames() const {
    std::vector<std::string> names;
    std::ranges::transform(bundles, std::back_inserter(names), &Bundle::name);
    return names;
}

bool DynamicAssetBundleComponent::IsDownloadStarted() const {
    return std::ranges::all_of(bundles, [](const Bundle &bundle) { return bundle.state.DownloadStarted; });
}
bool DynamicAssetBundleComponent::IsDownloadStarted(std::string_view bundleName) const {
    const BundleState *state = Find(bundleName);
    return state && state->DownloadStarted;
}

int32_t DynamicAssetBundleComponent::GetReadyBundleCount() const {
    return int32_t(std::ranges::count_if(bundles, [](const Bundle &bundle) { return bundle.state.Ready; }));
}

// --- Loading single assets ---

bool DynamicAssetBundleComponent::CanLoad(const std::string &bundleName, const std::string &assetGuid) {
    // The list of bundles isn't consulted. LoadAssetFromBundle relies on the check of the service
    // below, as it dereferences the service right afterwards.
    if (bundleName.empty() || assetGuid.empty()) {
        LogBundleError("LoadAssetFromBundle - bundle name or asset GUID is null/empty");
        return false;
    }
    if (!Services::Asset()) {
        LogBundleError("LoadAssetFromBundle - AssetService not available");
        return false;
    }
    return true;
}

void DynamicAssetBundleComponent::WarnOfMissingAsset(const std::string &bundleName, const std::string &assetGuid) {
    LogBundleWarning("Asset '" + assetGuid + "' not found in bundle '" + bundleName + "'");
}

void DynamicAssetBundleComponent::Describe(TypeDescription<DynamicAssetBundleComponent> type) {
    type.Base<DataAsset>();
}
DESCRIBED_TYPE(DynamicAssetBundleComponent, "Tarrowby.DynamicAssetBundleComponent")

}
