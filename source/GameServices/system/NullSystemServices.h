#pragma once

#include "GameServices/metrics/Profiler.h"
#include "GameServices/system/DeviceInfo.h"
#include "GameServices/system/SystemServices.h"

namespace gs::system {

// No clock, no timers, no files. Only the game's named events work.
class NullSystemServices : public SystemServices {
public:
    class NullDeviceInfo : public system::DeviceInfo {};

    static void Describe(TypeDescription<NullSystemServices> type);

    int64_t EpochMilliseconds() const override { return 0; }
    int64_t TimeZoneOffsetMs() const override { return 0; }
    Action DelayedExecution(int64_t delay, Action action) override;
    bool IsMainThread() const override { return true; }
    int64_t RuntimeInMilliseconds() const override { return 0; }
    void SetGameLocale(const std::string &) override {}

    int32_t RandomInt(int32_t, int32_t) override { return 0; }
    std::string RandomString(int32_t) override { return "abc"; }
    Uuid CreateNewGuid() override { return {}; }

    bool CanStoreFiles() const override { return false; }
    std::filesystem::path PersistentDataPath() const override { return {}; }
    std::vector<std::filesystem::path> AlternativePersistentDataPaths() const override { return {}; }
    std::filesystem::path StreamingAssetsPath() const override { return {}; }
    std::filesystem::path GetUniqueTempPath() const override { return {}; }
    int64_t GetFileInfoLength(const std::filesystem::path &) const override { return -1; }

    OptionalText AppVersion() const override { return {}; }
    OptionalText BundleId() const override { return {}; }
    system::DeviceInfo &DeviceInfo() override { return deviceInfo; }
    metrics::Profiler &Profiler() override { return profiler; }
    bool AppInstalled(std::string_view) const override { return false; }
    bool IsMobilePlatform() const override { return false; }
    bool IsEditor() const override { return false; }
    bool IsTesting() const override { return false; }

    void LogInfo(std::string_view) const override {}
    void LogWarning(std::string_view) const override {}
    void LogError(std::string_view) const override {}
    void LogException(const std::exception_ptr &) const override {}

private:
    NullDeviceInfo deviceInfo;
    metrics::NullProfiler profiler;
};

}
