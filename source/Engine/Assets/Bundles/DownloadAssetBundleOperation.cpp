/*
 * Downloads one bundle and hands it to the load that waits for it. The first Update creates the
 * web request, and later ones poll it or abort it. Complete logs the outcome, passes on the bundle
 * or null, releases the load and calls the callbacks. Failures are counted for the whole process,
 * which limits how many errors are logged.
 */
#include "Engine/Assets/Bundles/DownloadAssetBundleOperation.h"

#include "Engine/Assets/Bundles/BundleArchive.h"
#include "Engine/Services/Configuration/DebugConfigBridge.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Frames/Console.h"

namespace Norvex {

namespace {

struct DownloadFailures {
    int32_t loggedErrorCount = 0;
    std::vector<std::string> addresses;
};
constinit ProcessWide<DownloadFailures> downloadFailures;

void LogOfDownload(LogLevel level, const std::string &message) {
    if (ILogProvider *log = Services::GetLogger<DownloadAssetBundleOperation>().IsLevelEnabled(level))
        log->LogNoStack(message);
}

}

const std::vector<std::string> &DownloadAssetBundleOperation::failedDownloads() {
    return downloadFailures.Get().addresses;
}

void DownloadAssetBundleOperation::SetNextOperation(std::shared_ptr<LoadAssetBundleOperation> load) {
    next = std::move(load);
    // Holds the load back until Complete lowers the count again, so this must be called before the
    // load gets a chance to start.
    next->SetPrerequisiteCount(next->PrerequisiteCount() + 1);
}

bool DownloadAssetBundleOperation::Update() {
    if (canceled)
        return false;
    // An empty request means that the download hasn't begun. The start time is taken here, so time
    // spent waiting isn't part of the logged duration.
    if (!webRequest) {
        startTime = Clock::Current().Monotonic();
        webRequest.emplace(URL, BundleVersion{BundleManifest.Name, BundleManifest.FileHash}, UnpackBundle);
        return true;
    }
    // An aborted request still runs until it is done, and then ends in Complete like any other.
    if (CancelDownload)
        webRequest->Abort();
    return !webRequest->IsDone();
}

void DownloadAssetBundleOperation::Complete() {
    if (Successful()) {
        LogSuccess();
    } else {
        // Logs before canceling, since LogFailure would take a canceled operation for a withdrawn
        // download. The load then gets the result Canceled if the download was withdrawn,
        // otherwise Failed, and BundleLoader falls back to another version only after a failure.
        LogFailure();
        Cancel(!CancelDownload);
    }
    if (next) {
        // The bundle is handed over before the count falls, so that the load has it when it
        // starts. After a failure the load gets null and is released too.
        next->SetDownloadedAssetBundle(Successful() ? webRequest->TakeBundle() : nullptr);
        next->SetPrerequisiteCount(next->PrerequisiteCount() - 1);
    }
    // Empties the list first, so a callback that changes it doesn't disturb this loop.
    for (const Callback &callback : std::exchange(callbacks, {}))
        Guarded([&] { callback(*this); });
}

void DownloadAssetBundleOperation::Cancel(bool failure) {
    // Only the first call reaches the load, so its reason for the cancellation stands.
    if (!std::exchange(canceled, true) && next)
        next->Cancel(failure);
}

std::string DownloadAssetBundleOperation::GetErrorMessage() const {
    if (Successful())
        return {};
    // The request is still empty if the operation was canceled before its first update.
    return Format("Failed to download '{0}': isNetworkError = {1}, isHttpError = {2}, Error = '{3}'", URL,
                  webRequest && webRequest->IsNetworkError(), webRequest && webRequest->IsHttpError(),
                  webRequest ? webRequest->Error() : "");
}

void DownloadAssetBundleOperation::LogSuccess() const {
    if (DownloadedBytes() > MIN_DOWNLOADED_BYTES_TO_LOG)
        LogOfDownload(LogLevel::Info,
                      Format("Completed download of {0}, Size: {1}, Duration: {2}", URL, DownloadedBytes(),
                             int64_t((Clock::Current().Monotonic() - startTime).TotalMilliseconds())));
}

void DownloadAssetBundleOperation::LogFailure() const {
    // This test must come first: without a cancellation the request surely exists, and the
    // branches below dereference it.
    if (CancelDownload || canceled)
        LogOfDownload(LogLevel::Info, "Cancelled download of '" + URL + "'");
    else if (webRequest->Error() == BundleRequest::NoConnection)
        LogOfDownload(LogLevel::Warn, GetErrorMessage());
    else
        LogDownloadFailure(GetErrorMessage());
}

void DownloadAssetBundleOperation::LogDownloadFailure(const std::string &message) const {
    DownloadFailures &failures = downloadFailures.Get();
    // Recorded before the limit is checked, so the list also has the failures that are no longer
    // logged.
    if (DebugConfigBridge::DebugEnabled())
        failures.addresses.push_back(URL);
    // Compares the count before raising it. If the maximum were 3, the first four errors would be
    // logged, and the notice below would follow the third, which is why it speaks of one more log.
    if (failures.loggedErrorCount++ > maxDownloadErrorsToLog)
        return;
    LogOfDownload(LogLevel::Error, message);
    if (webRequest->IsNetworkError() && webRequest->Error() == BundleRequest::UnknownError)
        LogOfDownload(LogLevel::Error,
                      Format("Unknown Error + isNetworkError. Downloaded bytes = {0}", DownloadedBytes()));
    if (failures.loggedErrorCount == maxDownloadErrorsToLog)
        Console::Error("Exceeded max download error count. All future errors (after the next log) will not be logged.");
}

}
