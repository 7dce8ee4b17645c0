#pragma once

#include "GameServices/log/Logger.h"
#include "GameServices/system/AbstractSystemServices.h"
#include "GameServices/system/FrameTimers.h"
#include "Hostside/Scene/SceneObject.h"

namespace gs::system {

class HostsideSystemServices;

// Describes this machine, as it was when the client was created.
class HostsideDeviceInfo : public DeviceInfo, public Target {
public:
    HostsideDeviceInfo(const environment::Environment &env, SystemAdapter &adapter, OptionalText timezone,
                       OptionalText gameLocale, OptionalText country, OptionalText ostrel);

    void UpdateAdvertisingIdentifier() override;

private:
    const environment::Environment &env;
    SystemAdapter &adapter;
};

// Passes the frames, pauses and end of the app on to the system services. The native side sends it the message
// DeeplinkCalled.
class HostsideSystemServicesComponent : public Component {
public:
    const Ref<HostsideSystemServices> &Services() const { return services; }
    void SetServices(HostsideSystemServices *owner) { services = owner; }
    void DeeplinkCalled(const std::string &deeplink);

    static void Describe(TypeDescription<HostsideSystemServicesComponent> type);

protected:
    void OnApplicationPause(bool isPaused) override;
    void OnApplicationQuit() override;

private:
    void OnUpdate() override;

    Ref<HostsideSystemServices> services;
};

// Raises OnFixedUpdate at each fixed step of the engine.
class FixedUpdateDispatcher : public Component {
public:
    Signal<FixedUpdateDispatcher, const FixedUpdateEventArgs &> OnFixedUpdate;

private:
    void OnFixedStep() override;
};

// The system services on the engine layer. Timers run in game time, on the main thread.
class HostsideSystemServices : public AbstractSystemServices, public di::Lifecycle {
public:
    // The StartupInfo of `env` must have "appVersion", "locale" and "store".
    HostsideSystemServices(const environment::Environment &env, SystemAdapter &adapter);
    ~HostsideSystemServices() override { Dispose(); }
    static void Describe(TypeDescription<HostsideSystemServices> type);

    void OnConstructed() override;
    // From now on, the app's events are raised. Earlier ones never are.
    void OnStartup() override { initialized = true; }
    void OnDeeplinkCalled(const std::string &deeplink) { AddDeeplink(deeplink, initialized); }

    Action DelayedExecution(int64_t delay, Action action) override;
    int64_t RuntimeInMilliseconds() const override;
    // Also stores the locale for the next run.
    void SetGameLocale(const std::string &locale) override;

    bool CanStoreFiles() const override { return adapter.CanStoreFiles(); }
    std::filesystem::path PersistentDataPath() const override { return persistentDataPath; }
    std::vector<std::filesystem::path> AlternativePersistentDataPaths() const override { return alternativePaths; }
    std::filesystem::path StreamingAssetsPath() const override { return streamingAssetsPath; }
    std::filesystem::path GetUniqueTempPath() const override;
    // Throws a FileError if the file is missing.
    int64_t GetFileInfoLength(const std::filesystem::path &fileName) const override;

    OptionalText BundleId() const override { return adapter.GetBundleId(); }
    system::DeviceInfo &DeviceInfo() override { return *deviceInfo; }
    std::string DeviceModel() const;
    metrics::Profiler &Profiler() override { return adapter.GetProfiler(); }
    bool IsMobilePlatform() const override { return adapter.IsMobilePlatform(); }
    bool IsEditor() const override;
    bool IsTesting() const override { return false; }

    void LogInfo(std::string_view message) const override;
    void LogWarning(std::string_view message) const override;
    void LogError(std::string_view message) const override;
    void LogException(const std::exception_ptr &exception) const override;

private:
    friend HostsideSystemServicesComponent;

    void OnDispose() override;
    void FindFolders();
    void Announce(const Signal<SystemServices> &event) const;

    const log::DefaultLogger logger = LoggerFactory::GetLogger<HostsideSystemServices>();
    const TimeSpan builtAt = Clock::Current().Monotonic();
    Ref<SceneObject> host;
    Ref<SceneObject> fixedUpdateHost;
    FrameTimers timers;
    std::optional<HostsideDeviceInfo> deviceInfo;
    std::filesystem::path persistentDataPath;
    std::vector<std::filesystem::path> alternativePaths;
    std::filesystem::path streamingAssetsPath;
    bool initialized = false;
};

}
