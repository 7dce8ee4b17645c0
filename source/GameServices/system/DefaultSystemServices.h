#pragma once

#include "GameServices/system/AbstractSystemServices.h"
#include "GameServices/util/TimerThread.h"

namespace gs::system {

// Takes most of the device's data from the client's descriptor, for hosts that can't tell it themselves.
class DefaultDeviceInfo : public DeviceInfo {
public:
    DefaultDeviceInfo(const environment::Environment &env, OptionalText timezone, OptionalText vendorIdentifier,
                      OptionalText gameLocale, OptionalText ostrel);
};

// The system services of a host without frames, such as a tool. They raise no events of the app's life, all files are
// temporary, and timers run in real time on a thread of their own.
class DefaultSystemServices : public AbstractSystemServices {
public:
    DefaultSystemServices(const environment::Environment &env, SystemAdapter &adapter);
    static void Describe(TypeDescription<DefaultSystemServices> type);

    // A delay of 0 counts as 100 ms.
    Action DelayedExecution(int64_t delay, Action action) override;
    int64_t RuntimeInMilliseconds() const override { return 0; }
    void SetGameLocale(const std::string &locale) override;

    bool CanStoreFiles() const override { return true; }
    std::filesystem::path PersistentDataPath() const override { return std::filesystem::temp_directory_path(); }
    std::vector<std::filesystem::path> AlternativePersistentDataPaths() const override { return {}; }
    std::filesystem::path StreamingAssetsPath() const override { return PersistentDataPath(); }
    std::filesystem::path GetUniqueTempPath() const override { return PersistentDataPath(); }
    int64_t GetFileInfoLength(const std::filesystem::path &) const override { return -1; }

    OptionalText BundleId() const override { return ""; }
    system::DeviceInfo &DeviceInfo() override { return deviceInfo; }
    metrics::Profiler &Profiler() override { return profiler; }
    bool IsMobilePlatform() const override { return false; }
    bool IsEditor() const override { return false; }
    bool IsTesting() const override { return isTesting; }
    void SetIsTesting(bool value) { isTesting = value; }
    // Always true, as this host doesn't restrict sockets.
    bool PrefetchSecurityPolicy(std::string_view host, int32_t port, int32_t timeout) const { return true; }

    void LogInfo(std::string_view message) const override;
    void LogWarning(std::string_view message) const override { LogError(message); }
    void LogError(std::string_view message) const override;
    void LogException(const std::exception_ptr &exception) const override;

private:
    void OnDispose() override { timers.Stop(); }

    DefaultDeviceInfo deviceInfo;
    metrics::NullProfiler profiler;
    bool isTesting = false;
    util::TimerThread timers;
};

}
