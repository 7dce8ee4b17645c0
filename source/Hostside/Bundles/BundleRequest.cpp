/*
 * Gets one version of a bundle from a cache or the web. An invalid or cached version is done
 * within the constructor; otherwise OnCompleted checks the answer, stores it and keeps the
 * unpacked files for TakeBundle.
 */
#include "Hostside/Bundles/BundleRequest.h"

namespace Hostside {

BundleRequest::BundleRequest(const std::string &address, BundleVersion wanted, AssetBundle::Unpacker unpack)
    : version(std::move(wanted)), unpack(unpack), request("GET", address) {
    if (!version.IsValid()) {
        Finish("No valid name and hash of a bundle");
    } else if (Caching::FindVersion(version)) {
        isDone = true;
    } else {
        request.OnCompleted.Add(Delegate(this, &BundleRequest::OnCompleted));
        request.Send();
    }
}

void BundleRequest::Abort() {
    if (isDone)
        return;
    request.Abort();
    Finish("Request aborted");
}

AssetBundle *BundleRequest::TakeBundle() {
    // Fresh files are handed over once, without reading the cache; later calls go to the stored
    // file.
    if (archive)
        return AssetBundle::LoadFromArchive(version.name, *std::exchange(archive, std::nullopt));
    const BundleCache *cache = error.empty() ? Caching::FindVersion(version) : nullptr;
    return cache ? AssetBundle::LoadFromFile(version.name, BundleCache::FileOf(cache->Folder(), version), unpack)
                 : nullptr;
}

void BundleRequest::OnCompleted() {
    if (request.Failure() == WebFailure::NoConnection)
        return Finish(NoConnection);
    if (request.IsConnectionError() || request.IsHttpError())
        return Finish(request.Error());
    try {
        // Unpacking comes first, so that an answer that is no archive throws before anything is
        // stored.
        AssetLoader::Archive files = unpack(request.Body());
        Caching::CurrentCacheForWriting().Store(version, request.Body());
        archive = std::move(files);
        isDone = true;
    } catch (const Foundation::Error &failure) {
        Finish(failure.Message());
    }
}

void BundleRequest::Finish(std::string_view failure) {
    // An empty error would mean success to IsNetworkError and TakeBundle.
    error = failure.empty() ? UnknownError : failure;
    isDone = true;
}

}
