#pragma once

#include "CommonSdk/Logging/LogInfo.h"
#include "CommonSdk/Settings/Environments.h"
#include "CommonSdk/Utils/JsonConverters.h"
#include "Foundation/Uri.h"

#include <map>

namespace Kelvane::CommonSdk {

enum class AnalyticsMarket : int32_t { Apple, Google, Facebook, Samsung, Amazon, Flexion };
enum class BuildPlatform : int32_t {
    Unknown,
    IOs,
    AndroidGoogle,
    AndroidSamsung,
    AndroidAmazon,
    AndroidFlexion,
    FacebookCloud,
    FacebookCanvas,
    Windows,
    MacOs,
    Linux
};

// The base class of the settings of every client library.
class IServiceSettings {
public:
    virtual ~IServiceSettings() = default;
};

// The settings of the game and the device that all client libraries share. The game makes them once with a
// CommonSettingsBuilder; all other code has them as const. Their defaults come from the engine layer and
// CommonSdkPrefs.
class CommonSettings : public IServiceSettings {
public:
    using Duration = Converted<TimeSpanConverter>;
    using Text = std::optional<std::string>;

    static constexpr std::string_view GameLocalePref = "gameLocalePreference";
    static constexpr bool InHostside = true;
    static constexpr CommonSdk::BuildPlatform BuildPlatform = CommonSdk::BuildPlatform::AndroidGoogle;

    // Also sets the default log level to that of the preferences.
    CommonSettings();
    static void Describe(TypeDescription<CommonSettings> type);

    // The locale set by the game, else the player's, else the device's, else the default one. Fixed at the first call.
    const std::string &ApplicationLocale() const;
    // The address set by the game, else the root of the game's servers. Fixed at the first call.
    const Uri &LogServiceEndpoint() const;

    // These functions read and change the settings of the log manager.
    static LogLevel DefaultLogLevel();
    static void SetDefaultLogLevel(LogLevel level);
    static void SetLogCategories(const std::map<std::string, LogLevel> &levels);

    std::string ToString() const;

    std::string gsGameId;
    RuntimeEnvironment runtimeEnvironment = RuntimeEnvironment::Production;
    // The common root of all services' addresses: see ServiceSettings. If it is empty, each service has a host of its
    // own.
    Uri serviceUrlRoot;
    // Replaces the code of the runtime environment ("prd" or "stg") in the names of the services' hosts. Has no effect
    // with a serviceUrlRoot.
    Text serviceUrlEnvironment;

    Text facebookId;
    Text facebookInstantId;
    Text analyticsGameName;
    std::optional<AnalyticsMarket> analyticsMarket = AnalyticsMarket::Google;

    std::string applicationVersion;
    std::string applicationDataPath;
    std::string applicationCachePath;
    std::string defaultLocale = "en-US";
    Duration timezoneOffset;
    Text deviceModel;
    Text deviceFamily;
    Text osVersion;
    int32_t framesPerThreadCheck = 1;

    int32_t networkStateMaxFailures;
    Duration networkStateFailureWindow;
    Duration networkStateRecheckDelay;

    Duration httpServiceTimeout;
    Duration httpCacheMaxAge;
    int32_t httpCacheMaxSize;
    uint64_t httpCacheMaxMemoryBytes;
    uint64_t httpCacheMaxStorageBytes;
    Duration httpCachePruneFrequency;

    bool logServiceEnabled = false;
    bool logServiceLocalPersistence;
    Duration logServiceMinLatency;
    Duration logServiceMaxLatency;
    int32_t logServiceCacheSize;
    Duration logServiceHttpTimeout;
    LogLevel logServiceMinLogLevel;
    bool logServiceHostsideLogs;
    Duration logServiceRetryBackoff;
    int32_t logServiceSamplePercentage;

    // Kept for older callers; nothing reads them.
    bool deferLogWrites = false;
    bool httpCacheCompress = false;

private:
    friend class AbstractCommonSettingsBuilder;

    void TakePreferences();

    mutable std::string applicationLocale;
    mutable Uri logServiceEndpoint;
};

// Makes the common settings:
//
//     CommonSettingsBuilder::Create("tarrowby").LogServiceEnable(true).Build()
//
// Calls after Build still change the settings that it returned.
class AbstractCommonSettingsBuilder {
public:
    using Self = AbstractCommonSettingsBuilder;

    // An empty id is an ArgumentError.
    static Self Create(std::string gsGameId);
    std::shared_ptr<const CommonSettings> Build() const { return settings; }

    Self &RuntimeEnvironment(CommonSdk::RuntimeEnvironment env) { return Set(settings->runtimeEnvironment, env); }
    Self &ServiceUrlRoot(const Uri &root) { return Set(settings->serviceUrlRoot, root); }
    Self &ServiceUrlEnvironment(const CommonSettings::Text &id) { return Set(settings->serviceUrlEnvironment, id); }

    Self &FacebookId(const CommonSettings::Text &id) { return Set(settings->facebookId, id); }
    Self &FacebookInstantId(const CommonSettings::Text &id) { return Set(settings->facebookInstantId, id); }
    Self &AnalyticsGameName(const CommonSettings::Text &name) { return Set(settings->analyticsGameName, name); }
    // If the market is Facebook, this also sets the device family. Setting another market later leaves that as it is.
    Self &AnalyticsMarket(std::optional<CommonSdk::AnalyticsMarket> market);

    Self &ApplicationVersion(const std::string &version) { return Set(settings->applicationVersion, version); }
    Self &ApplicationDataPath(const std::filesystem::path &path);
    Self &ApplicationCachePath(const std::filesystem::path &path);
    // An unknown locale is an ArgumentError.
    Self &ApplicationLocale(std::string_view locale);
    Self &DefaultLocale(std::string_view locale);
    Self &TimezoneOffset(TimeSpan offset) { return Set(settings->timezoneOffset, offset); }
    Self &FramesPerThreadCheck(int32_t frames) { return Set(settings->framesPerThreadCheck, frames); }

    Self &NetworkStateMaxFailures(int32_t maxFailures) { return Set(settings->networkStateMaxFailures, maxFailures); }
    Self &NetworkStateFailureWindow(TimeSpan window) { return Set(settings->networkStateFailureWindow, window); }
    Self &NetworkStateRecheckDelay(TimeSpan delay) { return Set(settings->networkStateRecheckDelay, delay); }

    Self &HttpServiceTimeout(TimeSpan timeout) { return Set(settings->httpServiceTimeout, timeout); }
    Self &HttpCacheMaxAge(TimeSpan age) { return Set(settings->httpCacheMaxAge, age); }
    Self &HttpCacheMaxSize(int32_t size) { return Set(settings->httpCacheMaxSize, size); }
    Self &HttpCacheMaxMemoryBytes(uint64_t size) { return Set(settings->httpCacheMaxMemoryBytes, size); }
    Self &HttpCacheMaxStorageBytes(uint64_t size) { return Set(settings->httpCacheMaxStorageBytes, size); }
    Self &HttpCachePruneFrequency(TimeSpan frequency) { return Set(settings->httpCachePruneFrequency, frequency); }

    Self &LogServiceEnable(bool enable) { return Set(settings->logServiceEnabled, enable); }
    Self &LogServiceEndpoint(const Uri &uri) { return Set(settings->logServiceEndpoint, uri); }
    Self &LogServiceLocalPersistence(bool enable) { return Set(settings->logServiceLocalPersistence, enable); }
    Self &LogServiceMinLatency(TimeSpan latency) { return Set(settings->logServiceMinLatency, latency); }
    Self &LogServiceMaxLatency(TimeSpan latency) { return Set(settings->logServiceMaxLatency, latency); }
    Self &LogServiceMaxCache(int32_t entries) { return Set(settings->logServiceCacheSize, entries); }
    Self &LogServiceHttpTimeout(TimeSpan timeout) { return Set(settings->logServiceHttpTimeout, timeout); }
    Self &LogServiceMinLogLevel(LogLevel level) { return Set(settings->logServiceMinLogLevel, level); }
    Self &LogServiceHostsideLogs(bool enable) { return Set(settings->logServiceHostsideLogs, enable); }

    // No longer has any effect.
    Self &DeferLogWrites(bool) { return *this; }
    // Has no effect in this version, but may have one again in a later version.
    Self &HttpCacheCompress(bool compress) { return Set(settings->httpCacheCompress, compress); }

private:
    AbstractCommonSettingsBuilder() = default;

    Self &Set(auto &member, const auto &value) {
        member = value;
        return *this;
    }

    std::shared_ptr<CommonSettings> settings = std::make_shared<CommonSettings>();
};
using CommonSettingsBuilder = AbstractCommonSettingsBuilder;

// The old names, for older callers.
using IServiceConfig = IServiceSettings;
using CommonConfig = CommonSettings;
using CommonConfigBuilder = CommonSettingsBuilder;

}
