#pragma once

#include "Engine/Assets/Bundles/LoadAssetBundleOperation.h"
#include "Hostside/Bundles/BundleRequest.h"

namespace Norvex {

// One download of one version of a bundle into the cache, for all callers that have requested it.
class DownloadAssetBundleOperation {
public:
    using Callback = Delegate<void(const DownloadAssetBundleOperation &download)>;

    static constexpr int64_t MIN_DOWNLOADED_BYTES_TO_LOG = 2 << 20;
    // In each run of the app, this many errors and one more are logged. Missing connections don't count.
    static constexpr int32_t maxDownloadErrorsToLog = 5;
    // The addresses of failed downloads, kept only in debug mode.
    static const std::vector<std::string> &failedDownloads();

    DownloadAssetBundleOperation(std::string url, Norvex::BundleManifest entry, int32_t priority)
        : URL(std::move(url)), BundleManifest(std::move(entry)), Priority(priority) {}

    const std::string URL;
    const Norvex::BundleManifest BundleManifest;
    // Downloads with larger numbers start first.
    int32_t Priority;
    // Set this to stop the download. A download that is still waiting is started before it is stopped.
    bool CancelDownload = false;

    void AppendCallback(Callback callback) { callbacks.push_back(std::move(callback)); }
    // Sets the load that waits for this download, and that takes over the bundle.
    void SetNextOperation(std::shared_ptr<LoadAssetBundleOperation> load);

    // Returns true while the download runs.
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
