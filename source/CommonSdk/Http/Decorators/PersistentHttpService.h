#pragma once

#include "CommonSdk/Http/HttpService.h"

#include <filesystem>

namespace Kelvane::CommonSdk {

// Keeps each request in a file while it is in flight. What the end of the app has cut off is sent again by the next
// service on that directory, and nobody hears of its answer. The files have all headers, so only this user may enter
// the directory.
class PersistentHttpService : public ObsoleteHttpService {
public:
    // Where the directory cannot be made, requests are only passed on.
    PersistentHttpService(std::shared_ptr<IHttpService> service, std::filesystem::path queueDir);

    // A request that cannot be written is not sent: a FileError.
    HttpFuture<> Request(const HttpRequestPtr<> &request) override;

private:
    void Replay();
    HttpFuture<> Send(const HttpRequestPtr<> &request, const std::filesystem::path &file);

    const std::shared_ptr<IHttpService> service;
    std::filesystem::path queueDir;
};

}
