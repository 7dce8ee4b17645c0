#include "CommonSdk/Settings/CommonSdkPrefs.h"

#include "CommonSdk/Logging/LoggerManager.h"

namespace Kelvane::CommonSdk {

DESCRIBED_ENUM(RuntimeEnvironment, "Kelvane.CommonSdk.Settings.RuntimeEnvironment",
               {"Development", RuntimeEnvironment::Development}, {"Qa1", RuntimeEnvironment::Qa1},
               {"Staging", RuntimeEnvironment::Staging}, {"Production", RuntimeEnvironment::Production})
DESCRIBED_ENUM(LoggingEnvironment, "Kelvane.CommonSdk.Settings.LoggingEnvironment", {"All", LoggingEnvironment::All},
               {"Development", LoggingEnvironment::Development}, {"Qa", LoggingEnvironment::Qa},
               {"Staging", LoggingEnvironment::Staging}, {"Production", LoggingEnvironment::Production})

void CommonSdkPrefs::Describe(TypeDescription<CommonSdkPrefs> type) {
    type.Field<&CommonSdkPrefs::logCategories>("logLevels")
        .Field<&CommonSdkPrefs::defaultLogLevel>("defaultLogLevel")
        .Field<&CommonSdkPrefs::disablePrefsLogConfig>("disablePrefsLogConfig")
        .Field<&CommonSdkPrefs::networkStateMaxFailures>("networkStateMaxFailures")
        .Field<&CommonSdkPrefs::networkStateFailureWindow>("networkStateFailureWindow")
        .Field<&CommonSdkPrefs::networkStateRecheckDelay>("networkStateRecheckDelay")
        .Field<&CommonSdkPrefs::httpServiceTimeout>("httpServiceTimeout")
        .Field<&CommonSdkPrefs::httpCacheMaxAge>("httpCacheMaxAge")
        .Field<&CommonSdkPrefs::httpCacheMaxSize>("httpCacheMaxSize")
        .Field<&CommonSdkPrefs::httpCacheMaxMemoryBytes>("httpCacheMaxMemoryBytes")
        .Field<&CommonSdkPrefs::httpCacheMaxStorageBytes>("httpCacheMaxStorageBytes")
        .Field<&CommonSdkPrefs::httpCachePruneFrequency>("httpCachePruneFrequency")
        .Field<&CommonSdkPrefs::logServiceCacheSize>("logServiceCacheSize")
        .Field<&CommonSdkPrefs::logServiceMinLatency>("logServiceMinLatency")
        .Field<&CommonSdkPrefs::logServiceMaxLatency>("logServiceMaxLatency")
        .Field<&CommonSdkPrefs::logServiceHttpTimeout>("logServiceHttpTimeout")
        .Field<&CommonSdkPrefs::logServiceRetryBackoff>("logServiceRetryBackoff")
        .Field<&CommonSdkPrefs::logServiceMinLogLevel>("logServiceMinLogLevel")
        .Field<&CommonSdkPrefs::logServiceHostsideLogs>("logServiceHostsideLogs")
        .Field<&CommonSdkPrefs::logServiceLocalPersistence>("logServiceLocalPersistence")
        .Field<&CommonSdkPrefs::logServiceSamplePercentage>("logServiceSamplePercentage");
}

void CommonSdkPrefs::SetLoggers(RuntimeEnvironment environment) const {
    LoggerManagerImpl &manager = LoggerManager::Instance();
    manager.SetDefaultLogLevel(defaultLogLevel);
    manager.ClearCategories();
    const auto apply = [&](LoggingEnvironment wanted) {
        if (const auto levels = logCategories.find(wanted); levels != logCategories.end()) {
            for (const auto &[prefix, level] : levels->second)
                manager.AddCategory(prefix, level);
        }
    };
    apply(LoggingEnvironment::All);
    switch (environment) {
    case RuntimeEnvironment::Development:
        return apply(LoggingEnvironment::Development);
    case RuntimeEnvironment::Qa1:
        return apply(LoggingEnvironment::Qa);
    case RuntimeEnvironment::Staging:
        return apply(LoggingEnvironment::Staging);
    case RuntimeEnvironment::Production:
        return apply(LoggingEnvironment::Production);
    }
}

}
