#pragma once

#include "CommonSdk/Http/HttpService.h"

#include <filesystem>

namespace Kelvane::CommonSdk {

// Keeps each request in a file while it is in flight. Requests that were cut off by the end of the app are sent again
// by the next service with the same directory, and their responses are ignored. The files contain all headers, so only
// this user may enter the directory.
class PersistentHttpService : public ObsoleteHttpService {
public:
    // If the directory cannot be made, requests are only passed on.
    PersistentHttpService(std::shared_ptr<IHttpService> service, std::filesystem::path queueDir);

    // Throws a FileError if the request can't be written to its file; then the request is not sent.
    HttpFuture<> Request(const HttpRequestPtr<> &request) override;

private:
    void Replay();
    HttpFuture<> Send(const HttpRequestPtr<> &request, const std::filesystem::path &file);

    const std::shared_ptr<IHttpService> service;
    std::filesystem::path queueDir;
};

}
