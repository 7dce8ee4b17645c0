/*
 * Builds the addresses of bundles and works through a queue of downloads. Download joins an
 * operation for the same bundle or appends one to the pending list, and starts the monitor routine
 * unless it is running. In each frame the monitor moves due operations to the active list, updates
 * the active ones, and completes those that have finished. It ends when both lists are empty.
 */
#include "Engine/Assets/Bundles/AssetBundleDownloader.h"

#include "Engine/Assets/Bundles/AssetBundleDirectory.h"
#include "Engine/Assets/Bundles/AssetConfig.h"
#include "Engine/Services/Configuration/EnvironmentData.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Uri.h"
#include "GameServices/util/PlatformUtils.h"
#include "Hostside/Device/AppVersion.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Web/ServerRoot.h"
#include "Hostside/Window/KeepAwake.h"

namespace Norvex {

std::string AssetBundlePathBuilder::CreateBundleURL(const BundleManifest &entry) const {
    std::string form = AssetConfig::Current().mobileCDNOverride;
    // The environment is asked only if the configuration has no override.
    if (const auto *environment = form.empty() ? Services::Container().ResolveOpt<EnvironmentData>() : nullptr)
        form = environment->cdnURL;
    try {
        // Name and hash are escaped, but the first argument is not, so the slash between platform
        // and version stays a path separator.
        return Format(ServerRoot::Fill(form), gs::util::PlatformUtils::GetPlatform() + "/" + AppVersion::Current(),
                      Uri::EscapeDataString(entry.Name), Uri::EscapeDataString(entry.FileHash));
    } catch (const FormatError &) {
        CaughtExceptionLogger::Error<AssetBundlePathBuilder>();
        return {};
    }
}

AssetBundleDownloader::AssetBundleDownloader()
    : maxSimultaneousDownloads(size_t(std::max(AssetConfig::Current().maxSimultaneousDownloads, 1))),
      intervalBetweenDownloads(AssetConfig::Current().downloadStartInterval) {}

std::shared_ptr<DownloadAssetBundleOperation>
AssetBundleDownloader::Download(const BundleManifest &entry, Operation::Callback callback, int32_t priority) {
    std::shared_ptr<Operation> download = Find(entry);
    if (!download)
        download = pending.emplace_back(std::make_shared<Operation>(GetDownloadUrlForBundle(entry), entry, priority));
    download->AppendCallback(std::move(callback));
    download->Priority = std::max(download->Priority, priority);
    // The sort is stable, so equal priorities keep the order of their requests: 0, 5, 0 becomes 5,
    // then the first 0, then the second.
    std::ranges::stable_sort(pending, std::greater(), &Operation::Priority);
    // A request made from a callback finds the monitor still running, and its loop picks up the
    // new entry.
    if (monitor.IsOver())
        StartRoutine(monitor = DownloadMonitor());
    return download;
}

void AssetBundleDownloader::CancelDownload(const BundleManifest &entry) {
    // The operation is shared, so this cancels it for all callers that joined. A waiting one keeps
    // its place in the queue and leaves through the active list like the others.
    if (const std::shared_ptr<Operation> download = Find(entry))
        download->CancelDownload = true;
}

std::shared_ptr<DownloadAssetBundleOperation> AssetBundleDownloader::Find(const BundleManifest &entry) const {
    for (const auto *downloads : {&active, &pending})
        if (const auto found = std::ranges::find(*downloads, entry, &Operation::BundleManifest);
            found != downloads->end())
            return *found;
    return nullptr;
}

Routine AssetBundleDownloader::DownloadMonitor() {
    // Lives as long as the routine, which covers waiting downloads as well as active ones.
    const KeepAwake awake;
    // Each new monitor begins at 0, so the interval is not carried over from a queue that ran
    // empty before.
    for (float lastStartTime = 0; !pending.empty() || !active.empty();) {
        StartNextDownload(lastStartTime);
        UpdateOperations();
        co_await NextFrame();
    }
}

void AssetBundleDownloader::StartNextDownload(float &lastStartTime) {
    // Starts only one download in each call, unless the interval is negative.
    const float now = FrameTime::UnscaledSinceStart();
    // After a start, lastStartTime equals now, so an interval of 0 or more ends the loop. With -1,
    // now > now - 1 holds, and starts go on up to the limit.
    while (now > lastStartTime + intervalBetweenDownloads && active.size() < maxSimultaneousDownloads &&
           !pending.empty()) {
        active.push_back(std::move(pending.front()));
        pending.erase(pending.begin());
        lastStartTime = now;
    }
}

void AssetBundleDownloader::UpdateOperations() {
    // A callback may request the same bundle again, or end the app's services, which destroys this object.
    const Ref<AssetBundleDownloader> self(this);
    // Going backwards keeps the lower indexes valid after an erase. self is tested first, before
    // any member is touched, since a callback may have destroyed this object.
    for (size_t index = active.size(); self && index-- > 0;) {
        // Shares ownership, so the operation outlives its removal from the list.
        const std::shared_ptr<Operation> download = active[index];
        if (download->Update())
            continue;
        // Removed before its callbacks run, so that a new request for the same bundle makes a new
        // operation instead of joining the finished one.
        active.erase(active.begin() + ptrdiff_t(index));
        download->Complete();
        // Uses only the local operation and a static method, because this object may be gone by
        // now.
        if (download->Successful())
            AssetBundleDirectory::UpdateDownloadedBundleAndClearOldVersions(download->BundleManifest);
    }
}

}
