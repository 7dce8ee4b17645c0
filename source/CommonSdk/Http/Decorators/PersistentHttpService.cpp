#include "CommonSdk/Http/Decorators/PersistentHttpService.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/Time.h"

#include <set>

namespace Kelvane::CommonSdk {

namespace fs = std::filesystem;

static Logger &PersistentLog() { return LoggerManager::GetLogger("Kelvane.CommonSdk.Http.PersistentHttpService"); }

static void RemoveRequestFile(const fs::path &file) {
    std::error_code ignored;
    fs::remove(file, ignored);
}

PersistentHttpService::PersistentHttpService(std::shared_ptr<IHttpService> service, fs::path directory)
    : service(std::move(service)) {
    try {
        fs::create_directories(directory);
        fs::permissions(directory, fs::perms::owner_all);
    } catch (const fs::filesystem_error &) {
        PersistentLog().Error(std::current_exception(),
                              "Could not create queue directory, http request persistence will be disabled!");
        return;
    }
    queueDir = std::move(directory);
    Replay();
}

void PersistentHttpService::Replay() {
    std::set<fs::path> files;
    for (const fs::directory_entry &entry : fs::directory_iterator(queueDir)) {
        if (entry.is_regular_file())
            files.insert(entry.path());
    }
    for (const fs::path &file : files) {
        try {
            Send(HttpRequest<>::FromValue(Json::Parse(ReadFile(file))), file);
        } catch (const Error &) {
            PersistentLog().Error(std::current_exception(), "Dropping the damaged request {0}", file.string());
            RemoveRequestFile(file);
        }
    }
}

HttpFuture<> PersistentHttpService::Request(const HttpRequestPtr<> &request) {
    if (queueDir.empty())
        return service->Request(request);
    int64_t ticks = DateTime::Now().Ticks();
    while (fs::exists(queueDir / ToText(ticks)))
        ++ticks;
    const fs::path file = queueDir / ToText(ticks);
    WriteFile(file, Json::Stringify(request->ToValue()));
    return Send(request, file);
}

HttpFuture<> PersistentHttpService::Send(const HttpRequestPtr<> &request, const fs::path &file) {
    const HttpFuture<> future = service->Request(request);
    future->Finally([file] { RemoveRequestFile(file); });
    return future;
}

}
