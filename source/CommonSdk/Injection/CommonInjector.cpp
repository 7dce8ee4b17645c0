#include "CommonSdk/Injection/CommonInjector.h"

#include "CommonSdk/Caches/FileSystemCache.h"
#include "CommonSdk/Collections/StorageDictionary.h"
#include "CommonSdk/Executor/Hostside/HostsideCommonAppBehavior.h"
#include "CommonSdk/Executor/MainThread.h"
#include "CommonSdk/Executor/NativeExecutor.h"
#include "CommonSdk/Http/Decorators/CachedHttpService.h"
#include "CommonSdk/Http/Transports/HostsideWebRequestHttpService.h"
#include "CommonSdk/Injection/CommonService.h"
#include "CommonSdk/Logging/LoggerManager.h"
#include "CommonSdk/Logging/ServiceLoggerWriter.h"
#include "CommonSdk/Platform/AppStateMonitor.h"
#include "CommonSdk/Platform/CountryCodeProvider.h"
#include "CommonSdk/Platform/NetworkState.h"
#include "CommonSdk/Platform/PlatformIdentifiers.h"
#include "CommonSdk/Platform/Storage.h"
#include "CommonSdk/Settings/CommonSdkPrefs.h"
#include "CommonSdk/Settings/CommonSettings.h"
#include "CommonSdk/Utils/BackOff.h"
#include "CommonSdk/Utils/BuildInfo.h"
#include "Hostside/Device/Device.h"

namespace Kelvane::CommonSdk {

namespace {

constinit ProcessWide<CommonInjector::SettingsPtr> defaultSettings([] {
    return std::make_unique<CommonInjector::SettingsPtr>(std::make_shared<CommonSettings>());
});

int32_t ToMilliseconds(TimeSpan span) { return int32_t(span.TotalMilliseconds()); }

// An app behaviour with a scene object of its own, which it destroys at its end.
class HostedAppBehavior : public HostsideCommonAppBehavior {
public:
    explicit HostedAppBehavior(SceneObject &host) : HostsideCommonAppBehavior(host), host(&host) {}
    ~HostedAppBehavior() override { Destroy(host); }

private:
    const Ref<SceneObject> host;
};

// A main thread that keeps its app behaviour alive, since actions run only in that behaviour's updates.
class DrivenMainThread : public MainThread {
public:
    DrivenMainThread(std::shared_ptr<ICommonAppBehavior> app, std::shared_ptr<const ITimeFunctions> time, int frames)
        : MainThread(*app, std::move(time), frames), app(std::move(app)) {}

private:
    const std::shared_ptr<ICommonAppBehavior> app;
};

// The client libraries see this machine as an Android phone without an advertising id.
class HostsidePlatformIdentifiersNative : public UnknownPlatformIdentifiersNative {
public:
    CommonSdk::DeviceId DeviceId() override {
        return CommonSdk::DeviceId::Create(DeviceIdType::AndroidId, Device::UniqueId());
    }
};

std::shared_ptr<const CommonSettings> CreateCommonSettings(const CommonInjector::SettingsPtr &given) {
    const CommonInjector::SettingsPtr settings = given ? given : defaultSettings.Get();
    if (const CommonSdkPrefs &prefs = CommonSdkPrefs::Instance(); !prefs.disablePrefsLogConfig)
        prefs.SetLoggers(settings->runtimeEnvironment);
    return settings;
}

std::shared_ptr<IExecutor> CreateExecutor(const CommonHolders &the) {
    const auto thread = std::make_shared<DrivenMainThread>(the.commonAppBehavior.Value(), the.timeFunctions.Value(),
                                                           the.commonSettings->framesPerThreadCheck);
    return std::make_shared<MainThreadExecutor>(the.timeFunctions.Value(), thread);
}

std::shared_ptr<INetworkState> CreateNetworkState(const CommonHolders &the) {
    const CommonSettings &settings = *the.commonSettings.Value();
    // Servers on this machine can be reached without any network.
    const auto isReachable = settings.serviceUrlRoot.IsLoopback() ? +[] { return true; } : &NetworkState::IsReachable;
    return std::make_shared<NetworkState>(settings.networkStateMaxFailures, settings.networkStateFailureWindow,
                                          settings.networkStateRecheckDelay, the.timeFunctions.Value(), isReachable);
}

std::shared_ptr<IHttpGlobals> CreateHttpGlobals(const CommonHolders &the) {
    const auto globals = std::make_shared<HttpGlobals>();
    globals->SetTimeout(ToMilliseconds(the.commonSettings->httpServiceTimeout));
    return globals;
}

std::shared_ptr<IHttpService> CreateRawHttpService(const CommonHolders &the) {
    return std::make_shared<HostsideWebRequestHttpService>(the.executor.Value(), the.httpGlobals.Value(),
                                                           the.networkState.Value());
}

std::shared_ptr<IHttpService> CreateHttpService(const CommonHolders &the) {
    const CommonSettings &settings = *the.commonSettings.Value();
    const auto cache = std::make_shared<FileSystemCache<Uri, HttpCacheEntryPtr>>(
        std::filesystem::path(settings.applicationCachePath) / "http-cache", std::make_shared<HttpCachePersister>(),
        the.executor.Value());
    cache->SetMaxAge(*settings.httpCacheMaxAge);
    cache->SetMaxSize(settings.httpCacheMaxSize);
    cache->SetMaxUnsignedBytes(settings.httpCacheMaxStorageBytes);
    cache->SetPruneFrequency(settings.httpCachePruneFrequency);
    cache->SetUseLastAccessTime(true);
    return std::make_shared<CachedHttpService>(the.rawHttpService.Value(), the.executor.Value(), cache,
                                               the.timeFunctions.Value());
}

std::filesystem::path DataPathOf(const CommonHolders &the) { return the.commonSettings->applicationDataPath; }

// Each holder's function captures only copies of the holders set before it, so there are no reference cycles.
CommonHolders MakeHolders(const CommonInjector::SettingsPtr &settings, const std::string &sceneObjectName) {
    CommonHolders the;
    the.commonSettings = [=] { return CreateCommonSettings(settings); };
    the.commonAppBehavior = [=] { return std::make_shared<HostedAppBehavior>(*SceneObject::New(sceneObjectName)); };
    the.timeFunctions = [=] { return std::make_shared<TimeFunctions>(*the.commonSettings->timezoneOffset); };
    the.executor = [=] { return CreateExecutor(the); };
    the.timerTaskFactory = [=] { return std::make_shared<SystemTimerTaskFactory>(the.executor.Value()); };
    the.nativeExecutor = [=] {
        return std::make_shared<NativeBridgeExecutor>(the.executor.Value(), *the.commonAppBehavior.Value());
    };
    the.appStateMonitor = [=] { return std::make_shared<AppStateMonitor>(*the.commonAppBehavior.Value()); };
    the.networkState = [=] { return CreateNetworkState(the); };
    the.countryCodeProvider = [] { return std::make_shared<CountryCodeProvider>(); };
    the.platformIdentifiersFactory = [=] {
        return std::make_shared<PlatformIdentifiersFactory>(std::make_shared<HostsidePlatformIdentifiersNative>(),
                                                            the.executor.Value());
    };
    the.storage = [=] { return std::make_shared<Storage>(DataPathOf(the), the.executor.Value()); };
    the.storageDictionaryFactory = [=] {
        return std::make_shared<FileSystemStorageDictionaryFactory>(DataPathOf(the) / "LocalDictionary");
    };
    the.httpGlobals = [=] { return CreateHttpGlobals(the); };
    the.rawHttpService = [=] { return CreateRawHttpService(the); };
    the.httpService = [=] { return CreateHttpService(the); };
    the.libraryBuildInfo = [=] {
        return std::make_shared<LibraryBuildInfo>(the.commonSettings->applicationVersion, DataPathOf(the));
    };
    the.commonContext = [=] {
        return std::make_shared<CommonContext>(*the.commonSettings.Value(), *the.platformIdentifiersFactory.Value(),
                                               the.executor.Value());
    };
    the.commonService = [=] { return std::make_shared<CommonService>(the, the.commonSettings.Value()); };
    return the;
}

}

std::shared_ptr<ICommonInjector> CommonInjector::Create(const ScopePtr &scope) { return Create(SettingsPtr(), scope); }

std::shared_ptr<ICommonInjector> CommonInjector::Create(const SettingsPtr &settings, const ScopePtr &scope,
                                                        std::optional<LogLevel> bootstrapLogLevel) {
    return InjectorScope::GetInjector<ICommonInjector>(
        scope, [&] { return std::make_shared<CommonInjector>(settings, "Kelvane.CommonSdk", bootstrapLogLevel); });
}

CommonInjector::CommonInjector(SettingsPtr settings, std::string sceneObjectName,
                               std::optional<LogLevel> bootstrapLogLevel)
    : bootstrapLogLevel(bootstrapLogLevel), hasDefaultSettings(!settings),
      holders(MakeHolders(settings, sceneObjectName)) {}

void CommonInjector::PostInit() {
    if (bootstrapLogLevel)
        LoggerManager::Instance().SetDefaultLogLevel(*bootstrapLogLevel);
    if (CommonSettings()->logServiceEnabled)
        AddServiceLoggerWriter();
    // Makes the executor now, since that needs a scene object and thus the main thread. Later any thread may ask for
    // the executor.
    Executor().Value();
    LogSetUp();
}

void CommonInjector::AddServiceLoggerWriter() const {
    const CommonSdk::CommonSettings &settings = *CommonSettings().Value();
    const ServiceLoggerWriter::Options options{
        .endpoint = settings.LogServiceEndpoint(),
        .retryBackoff = std::make_shared<FixedBackoff>(ToMilliseconds(settings.logServiceRetryBackoff)),
        .httpTimeout = ToMilliseconds(settings.logServiceHttpTimeout),
        .minLatency = ToMilliseconds(settings.logServiceMinLatency),
        .maxLatency = ToMilliseconds(settings.logServiceMaxLatency),
        .maxQueueSize = settings.logServiceCacheSize,
        .cacheDir = settings.logServiceLocalPersistence ? DataPathOf(holders) / "Logger" : "",
        .minLogLevel = settings.logServiceMinLogLevel,
        .hostsideLogging = settings.logServiceHostsideLogs};
    LoggerManager::Instance().AddWriter(std::make_shared<ServiceLoggerWriter>(
        options, HttpService().Value(), Executor().Value(), CommonContext().Value(), *CommonAppBehavior().Value()));
}

void CommonInjector::LogSetUp() const {
    Logger &log = LoggerManager::GetLogger("Kelvane.CommonSdk.CommonInjector");
    const CallSite site("PostInit", std::source_location::current());
    const auto write = [&](LogLevel level, const LogMessage &text) {
        log.Log(level, nullptr, text, StackTrace::Omit, site);
    };
    if (hasDefaultSettings)
        write(LogLevel::Warn,
              "You should initialize the CommonSettings by call HostCommonService.Init() before initializing any other "
              "SDKs. This will be required for some SDKs to function properly in the future.");
    if (!CommonSettings()->analyticsMarket)
        write(LogLevel::Error, "You must specify the AnalyticsMarket Id in the CommonSettings!");
    if (!log.IsInfoEnabled(site.method))
        return;
    std::vector<std::string> levels;
    for (const auto &[category, level] : LoggerManager::Instance().Categories())
        levels.push_back(category + ": " + NameOf(level));
    write(LogLevel::Info, Format("Log Levels:\nDefault: {0}\n{1}", NameOf(LoggerManager::Instance().DefaultLogLevel()),
                                 Join("\n", levels)));
    write(LogLevel::Info, "Using CommonSettings:\n" + CommonSettings()->ToString());
}

}
