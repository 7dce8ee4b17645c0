#include "CommonSdk/Platform/Storage.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Foundation/Files.h"

#include <sys/stat.h>

namespace Kelvane::CommonSdk {

namespace fs = std::filesystem;

// Long enough for the coarsest file times to differ.
constexpr int64_t probeDelayMs = 1500;

static Logger &Log() {
    static Logger &log = LoggerManager::GetLogger("Kelvane.CommonSdk.Platform.Storage");
    return log;
}

fs::space_info Storage::Space() const {
    // The folder itself may not have been made yet.
    fs::path existing = fs::absolute(dataPath);
    while (!fs::exists(existing) && existing.has_relative_path())
        existing = existing.parent_path();
    std::error_code error;
    const fs::space_info space = fs::space(existing, error);
    if (!error)
        return space;
    Log().Error("Error fetching filesystem size");
    return {};
}

int64_t Storage::Total() const { return int64_t(Space().capacity); }
int64_t Storage::Free() const { return int64_t(Space().free); }

static std::pair<int64_t, int64_t> AccessTimeOf(const fs::path &file) {
    struct stat status {};
    if (stat(file.c_str(), &status) != 0)
        throw FileError("Cannot read the times of " + file.string());
    return {status.st_atim.tv_sec, status.st_atim.tv_nsec};
}

FuturePtr<bool> Storage::AccessTimeSupport() {
    const std::lock_guard lock(mutex);
    if (accessTimeFuture && !accessTimeFuture->Exception())
        return accessTimeFuture;
    try {
        fs::create_directories(dataPath);
    } catch (const fs::filesystem_error &error) {
        Log().Error(std::current_exception(), "Error creating directory " + dataPath.string() + ": " + error.what());
        return CompletedFuture(*executor, false);
    }
    return accessTimeFuture = Probe();
}

FuturePtr<bool> Storage::Probe() const {
    const fs::path file = dataPath / ToText(Uuid::Random());
    WriteFile(file, "delete me");
    const auto written = AccessTimeOf(file);
    return executor->Execute(probeDelayMs, [file, written] {
        ReadFile(file);
        const auto read = AccessTimeOf(file);
        fs::remove(file);
        return read != written;
    });
}

}
