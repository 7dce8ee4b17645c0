/*
 * Holds the preferences with their built-in defaults, and a narrow view of them for outside code.
 * CommonSettings copies most of the values when it is constructed, so a later change here reaches
 * new settings objects but not existing ones. The public view stores nothing and asks the shared
 * instance on each call.
 */
#pragma once

#include "CommonSdk/Logging/LogInfo.h"
#include "CommonSdk/Platform/StorageValue.h"
#include "CommonSdk/Settings/Environments.h"
#include "CommonSdk/Settings/Prefs.h"
#include "CommonSdk/Settings/ToolPrefs.h"
#include "CommonSdk/Utils/JsonConverters.h"

#include <map>

namespace Kelvane::CommonSdk {

// The preferences of the common library, from which its settings take their defaults.
class CommonSdkPrefs : public AbstractPrefs<CommonSdkPrefs> {
public:
    using Duration = Converted<TimeSpanConverter>;
    using Levels = std::map<std::string, LogLevel>;

    static constexpr std::string_view PrefsKey = "commonSdk";
    static void Describe(TypeDescription<CommonSdkPrefs> type);

    // Also loads the nested tool records and may save at once, so a call can write as well as
    // read.
    void Load() override;
    // Applies the log levels for all environments, then those for the given one.
    void SetLoggers(RuntimeEnvironment environment) const;

    // Each environment starts with an empty set of levels, so all of them exist before anything is
    // configured.
    std::map<LoggingEnvironment, Levels> logCategories{{LoggingEnvironment::All, {}},
                                                       {LoggingEnvironment::Development, {}},
                                                       {LoggingEnvironment::Qa, {}},
                                                       {LoggingEnvironment::Staging, {}},
                                                       {LoggingEnvironment::Production, {}}};
    LogLevel defaultLogLevel = LogLevel::Info;
    // Whether the log levels above are ignored at the start.
    bool disablePrefsLogConfig = false;

    // The window and the delay below are durations with their unit in the factory call: 10 and 60
    // seconds.
    int32_t networkStateMaxFailures = 5;
    Duration networkStateFailureWindow = TimeSpan::FromSeconds(10);
    Duration networkStateRecheckDelay = TimeSpan::FromSeconds(60);

    Duration httpServiceTimeout = TimeSpan::FromSeconds(10);
    Duration httpCacheMaxAge = TimeSpan::FromHours(1);
    int32_t httpCacheMaxSize = 10000;
    // The first number is in bytes whatever the unit is. The unit only sets how the value reads:
    // 1'000'000 bytes in MB is 1.0, and the storage limit below is 100.0.
    DecimalStorageValue httpCacheMaxMemoryBytes{1'000'000, DecimalStorageUnits::MB};
    DecimalStorageValue httpCacheMaxStorageBytes{100'000'000, DecimalStorageUnits::MB};
    Duration httpCachePruneFrequency = TimeSpan::FromMinutes(15);

    int32_t logServiceCacheSize = 100;
    // Both latencies are in milliseconds, and the minimum is meant to stay below the maximum.
    // Nothing here enforces that.
    Duration logServiceMinLatency = TimeSpan::FromMilliseconds(100);
    Duration logServiceMaxLatency = TimeSpan::FromMilliseconds(250);
    Duration logServiceHttpTimeout = TimeSpan::FromMilliseconds(5000);
    Duration logServiceRetryBackoff = TimeSpan::FromMilliseconds(30000);
    LogLevel logServiceMinLogLevel = LogLevel::Info;
    bool logServiceHostsideLogs = false;
    bool logServiceLocalPersistence = true;
    int32_t logServiceSamplePercentage = 100;

    PackageManagerPrefs packageManager;
    CommonSettingsDialogPrefs settingsDialog;
    PackageCatalogPrefs packageCatalog;
    MorvidToolPrefs morvidTool;
    std::optional<std::string> version;

protected:
    // Treats packageCatalog apart from the other fields, so a new nested record that must survive
    // a reset needs the same care.
    void SetDefaults() override;
};

// The preferences that code outside the client libraries may read.
class CommonSdkPublicPrefs final : public ISdkPrefs {
public:
    // Makes a new empty object each time. That costs nothing and loses nothing, since the state is
    // in CommonSdkPrefs.
    static CommonSdkPublicPrefs Instance() { return {}; }

    bool DisablePrefsLogConfig() const { return CommonSdkPrefs::Instance().disablePrefsLogConfig; }
    // Gives a reference into the live preferences, not a copy. A caller that needs the levels to
    // stay as they are must copy them.
    const std::map<LoggingEnvironment, CommonSdkPrefs::Levels> &LogCategories() const {
        return CommonSdkPrefs::Instance().logCategories;
    }
    LogLevel DefaultLogLevel() const { return CommonSdkPrefs::Instance().defaultLogLevel; }
    TimeSpan HttpServiceTimeout() const { return CommonSdkPrefs::Instance().httpServiceTimeout; }
    // Saves the whole of the common preferences, not just the values readable here.
    void Save() override { CommonSdkPrefs::Instance().Save(); }
};

}
