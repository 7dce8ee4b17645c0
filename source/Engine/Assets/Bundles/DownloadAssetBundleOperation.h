#pragma once

#include "Engine/Assets/Bundles/LoadAssetBundleOperation.h"
#include "Hostside/Bundles/BundleRequest.h"

namespace Norvex {

// One download of one version of a bundle into the cache, for all who have asked for it.
class DownloadAssetBundleOperation {
public:
    using Callback = Delegate<void(const DownloadAssetBundleOperation &download)>;

    static constexpr int64_t MIN_DOWNLOADED_BYTES_TO_LOG = 2 << 20;
    // One more than this is logged in a run of the app; failures for want of a connection don't count.
    static constexpr int32_t maxDownloadErrorsToLog = 5;
    // Their addresses, kept only while the debug switch is on.
    static const std::vector<std::string> &failedDownloads();

    DownloadAssetBundleOperation(std::string url, Norvex::BundleManifest entry, int32_t priority)
        : URL(std::move(url)), BundleManifest(std::move(entry)), Priority(priority) {}

    const std::string URL;
    const Norvex::BundleManifest BundleManifest;
    // The larger goes first.
    int32_t Priority;
    // It stops at its next update after it has begun.
    bool CancelDownload = false;

    void AppendCallback(Callback callback) { callbacks.push_back(std::move(callback)); }
    // The load that waits for this, and takes the bundle.
    void SetNextOperation(std::shared_ptr<LoadAssetBundleOperation> load);

    // True while it runs.
    bool Update();
    void Complete();
    void Cancel(bool failure);

    bool Successful() const { return webRequest && webRequest->IsDone() && webRequest->Error().empty(); }
    int64_t DownloadedBytes() const { return webRequest ? webRequest->DownloadedBytes() : 0; }
    float Progress() const { return webRequest ? webRequest->Progress() : 0; }
    // Empty after a success.
    std::string GetErrorMessage() const;

private:
    void LogSuccess() const;
    void LogFailure() const;
    void LogDownloadFailure(const std::string &message) const;

    std::vector<Callback> callbacks;
    std::optional<BundleRequest> webRequest;
    TimeSpan startTime;
    bool canceled = false;
    std::shared_ptr<LoadAssetBundleOperation> next;
};

}
