/*
 * Reports the size and free space of the disk and finds out by a test whether it records read
 * times. AccessTimeSupport makes sure that the folder exists and keeps the future of Probe, so
 * that callers share one test.
 */
#include "CommonSdk/Platform/Storage.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Foundation/Files.h"
#include "Hostside/Device/Device.h"

#include <sys/stat.h>

namespace Kelvane::CommonSdk {

namespace fs = std::filesystem;

// The wait between writing the test file and reading it. Long enough even for file times that are only exact to a
// second.
constexpr int64_t probeDelayMs = 1500;

static Logger &Log() {
    static Logger &log = LoggerManager::GetLogger("Kelvane.CommonSdk.Platform.Storage");
    return log;
}

int64_t Storage::Total() const {
    const int64_t total = Device::TotalSpace();
    if (total == 0)
        Log().Error("Error fetching filesystem size");
    return total;
}

int64_t Storage::Free() const { return Device::FreeSpace(); }

static std::pair<int64_t, int64_t> AccessTimeOf(const fs::path &file) {
    struct stat status{};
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
        // Not kept in accessTimeFuture, so the next call tries to create the folder again.
        return CompletedFuture(*executor, false);
    }
    return accessTimeFuture = Probe();
}

FuturePtr<bool> Storage::Probe() const {
    const fs::path file = dataPath / ToText(Uuid::Random());
    WriteFile(file, "delete me");
    const auto written = AccessTimeOf(file);
    // The action holds copies of the path and the first time, not the Storage, which may be gone
    // by the time it runs.
    return executor->Execute(probeDelayMs, [file, written] {
        // The content doesn't matter; reading is what should change the access time.
        ReadFile(file);
        const auto read = AccessTimeOf(file);
        fs::remove(file);
        return read != written;
    });
}

}
