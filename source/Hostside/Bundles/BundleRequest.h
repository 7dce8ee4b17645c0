#pragma once

#include "Hostside/Bundles/AssetBundle.h"
#include "Hostside/Bundles/BundleCache.h"
#include "Hostside/Web/WebRequest.h"

namespace Hostside {

// Downloads one version of a bundle into the cache, unless it is there already. Nothing is stored before the whole
// archive has arrived and every file in it has been read.
class BundleRequest final : public Target {
public:
    static constexpr std::string_view NoConnection = "No Internet Connection";
    static constexpr std::string_view UnknownError = "Unknown Error";

    // Sends the request.
    BundleRequest(const std::string &address, BundleVersion version, AssetBundle::Unpacker unpack);

    bool IsDone() const { return isDone; }
    // Ends the request at once, with a network error.
    void Abort();

    int64_t DownloadedBytes() const { return request.DownloadedBytes(); }
    float Progress() const { return isDone ? 1 : request.DownloadProgress(); }
    // Also true for an answer that is no archive, or that cannot be stored.
    bool IsNetworkError() const { return !error.empty() && !IsHttpError(); }
    bool IsHttpError() const { return request.IsHttpError(); }
    // Empty unless the request has failed.
    const std::string &Error() const { return error; }

    // Loads what has been downloaded. Null after a failure, or if a bundle of that name is loaded already.
    AssetBundle *TakeBundle();

private:
    void OnCompleted();
    void Finish(std::string_view failure);

    const BundleVersion version;
    const AssetBundle::Unpacker unpack;
    WebRequest request;
    std::optional<AssetLoader::Archive> archive;
    std::string error;
    bool isDone = false;
};

}

using namespace Hostside;
