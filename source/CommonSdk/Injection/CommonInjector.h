#pragma once

#include "CommonSdk/Injection/Scope.h"
#include "CommonSdk/Logging/LogInfo.h"

namespace Kelvane::CommonSdk {

class CommonSettings;
class IAppStateMonitor;
class ICommonAppBehavior;
class ICommonContext;
class ICommonService;
class ICountryCodeProvider;
class IExecutor;
class IHttpGlobals;
class IHttpService;
class INativeExecutor;
class INetworkState;
class IPlatformIdentifiersFactory;
class IStorage;
class IStorageDictionaryFactory;
class ITimeFunctions;
class ITimerTaskFactory;
class LibraryBuildInfo;

// The objects that all client libraries of a scope share. Each library's injector has a copy of these holders.
struct CommonHolders {
    Holder<ICommonService> commonService;
    Holder<ICommonContext> commonContext;
    Holder<IPlatformIdentifiersFactory> platformIdentifiersFactory;
    Holder<IExecutor> executor;
    Holder<IHttpService> httpService;
    Holder<IHttpService> rawHttpService;
    Holder<IHttpGlobals> httpGlobals;
    Holder<const ITimeFunctions> timeFunctions;
    Holder<LibraryBuildInfo> libraryBuildInfo;
    Holder<IStorage> storage;
    Holder<const CommonSettings> commonSettings;
    Holder<IStorageDictionaryFactory> storageDictionaryFactory;
    Holder<INativeExecutor> nativeExecutor;
    Holder<ICommonAppBehavior> commonAppBehavior;
    Holder<INetworkState> networkState;
    Holder<ICountryCodeProvider> countryCodeProvider;
    Holder<ITimerTaskFactory> timerTaskFactory;
    Holder<IAppStateMonitor> appStateMonitor;
};

class ICommonInjector : public virtual IInjector {
public:
    virtual const CommonHolders &Holders() const = 0;

    const auto &CommonService() const { return Holders().commonService; }
    const auto &CommonContext() const { return Holders().commonContext; }
    const auto &PlatformIdentifiersFactory() const { return Holders().platformIdentifiersFactory; }
    const auto &Executor() const { return Holders().executor; }
    const auto &HttpService() const { return Holders().httpService; }
    const auto &RawHttpService() const { return Holders().rawHttpService; }
    const auto &HttpGlobals() const { return Holders().httpGlobals; }
    const auto &TimeFunctions() const { return Holders().timeFunctions; }
    const auto &LibraryBuildInfo() const { return Holders().libraryBuildInfo; }
    const auto &Storage() const { return Holders().storage; }
    const auto &CommonSettings() const { return Holders().commonSettings; }
    const auto &StorageDictionaryFactory() const { return Holders().storageDictionaryFactory; }
    const auto &NativeExecutor() const { return Holders().nativeExecutor; }
    const auto &CommonAppBehavior() const { return Holders().commonAppBehavior; }
    const auto &NetworkState() const { return Holders().networkState; }
    const auto &CountryCodeProvider() const { return Holders().countryCodeProvider; }

    // For older callers. New code uses the executor, the app behaviour and the common settings.
    const auto &TimerTaskFactory() const { return Holders().timerTaskFactory; }
    const auto &AppStateMonitor() const { return Holders().appStateMonitor; }
    const auto &CommonConfig() const { return Holders().commonSettings; }
};

// Makes the shared objects, each at its first use, and sets up logging. The objects live as long as anybody holds them,
// even beyond the end of the scope.
class CommonInjector : public AbstractInjector, public ICommonInjector {
public:
    using SettingsPtr = std::shared_ptr<const CommonSdk::CommonSettings>;

    // Returns the common injector of the given scope, or of the current scope if it is null. If there is none yet, one
    // is made with these settings. Without settings, it uses the defaults and logs a warning. bootstrapLogLevel is the
    // default log level until the settings are read.
    static std::shared_ptr<ICommonInjector> Create(const ScopePtr &scope = nullptr);
    static std::shared_ptr<ICommonInjector> Create(const SettingsPtr &settings, const ScopePtr &scope = nullptr,
                                                   std::optional<LogLevel> bootstrapLogLevel = std::nullopt);

    // For older callers; the time-out is not used.
    static std::shared_ptr<ICommonInjector> Create(int32_t httpTimeout) { return Create(); }
    static std::shared_ptr<ICommonInjector> Create(const ScopePtr &scope, int32_t httpTimeout) { return Create(scope); }
    static std::shared_ptr<ICommonInjector> Create(const SettingsPtr &settings, int32_t httpTimeout) {
        return Create(settings);
    }
    static std::shared_ptr<ICommonInjector> Create(const SettingsPtr &settings, const ScopePtr &scope,
                                                   int32_t httpTimeout) {
        return Create(settings, scope);
    }

    CommonInjector(SettingsPtr settings, std::string sceneObjectName, std::optional<LogLevel> bootstrapLogLevel);

    const CommonHolders &Holders() const override { return holders; }

private:
    void PostInit() override;
    void AddServiceLoggerWriter() const;
    void LogSetUp() const;

    const std::optional<LogLevel> bootstrapLogLevel;
    const bool hasDefaultSettings;
    CommonHolders holders;
};
// The old name, for older callers.
using HostsideCommonInjector = CommonInjector;

}
