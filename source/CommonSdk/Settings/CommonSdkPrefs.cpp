/*
 * Ties the fields of the common preferences to names and editor marks, loads and resets them, and
 * turns the stored log levels into categories of the shared log manager. Load reads the main
 * record before the tool records nested in it, and saves once if one of those returns true.
 * SetLoggers is a separate step: loading alone changes no logger, so it has to run after Load, and
 * again for later edits of the levels to reach the manager.
 */
#include "CommonSdk/Settings/CommonSdkPrefs.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "CommonSdk/Settings/ObjectEditor.h"

#include <algorithm>

namespace Kelvane::CommonSdk {

// The texts are listed by hand beside the enumerators, so a new enumerator needs an entry here as
// well as in the enum.
DESCRIBED_ENUM(RuntimeEnvironment, "Kelvane.CommonSdk.Settings.RuntimeEnvironment",
               {"Development", RuntimeEnvironment::Development}, {"Qa1", RuntimeEnvironment::Qa1},
               {"Staging", RuntimeEnvironment::Staging}, {"Production", RuntimeEnvironment::Production})
DESCRIBED_ENUM(LoggingEnvironment, "Kelvane.CommonSdk.Settings.LoggingEnvironment", {"All", LoggingEnvironment::All},
               {"Development", LoggingEnvironment::Development}, {"Qa", LoggingEnvironment::Qa},
               {"Staging", LoggingEnvironment::Staging}, {"Production", LoggingEnvironment::Production})

void CommonSdkPrefs::Describe(TypeDescription<CommonSdkPrefs> type) {
    using Shown = ObjectEditorProperty;
    using enum TimeSpanUnits;
    // A field joins a group when its Group equals the group's Name. Both sides use these
    // constants, so that a misspelt name cannot leave a field without its group.
    constexpr std::string_view HttpGroup = "http", NetworkStateGroup = "networkState", LogServiceGroup = "logService",
                               LoggerGroup = "logger", LoggerGroupControl = "loggerControl";
    // Marks the settings proper. The tool records and the version at the end of the chain go
    // without it.
    constexpr ResourceAttribute resource;
    // These fields are still described like the others; the mark only keeps them out of the
    // editor.
    constexpr Shown hidden{.Hide = true};
    // Each pair is the smallest and the largest unit shown. With minutes, the default cache age of
    // one hour can be shown in minutes or hours, but not in seconds.
    constexpr TimeSpanEditorProperty milliseconds{Milliseconds, Seconds}, seconds{Seconds, Minutes},
        minutes{Minutes, Hours};

    // The first entry gives no Name and so describes the default group, which holds the fields
    // whose mark names no group.
    type.Mark(ObjectEditorGroups{
        {.Info = "The defaults of all client libraries. The game may change them when it starts."},
        {.Name = HttpGroup, .Label = "Http", .Order = 1},
        {.Name = NetworkStateGroup, .Label = "Network State", .Order = 2},
        {.Name = LogServiceGroup, .Label = "Logging Service", .Order = 2},
        {.Name = LoggerGroup, .Order = 4},
        {.Name = LoggerGroupControl, .Order = 1},
    });
    // The quoted names are independent of the members: logCategories is described as "logLevels",
    // so renaming a member leaves its described name alone. In the short form Shown{group, label}
    // the values go by position to the first two members of ObjectEditorProperty, whose order
    // therefore matters here. MinValue and MaxValue are marks for the editor; CommonSettings
    // copies the numbers without checking them against these limits.
    type.Field<&CommonSdkPrefs::logCategories>("logLevels", resource,
                                               Shown{.Group = LoggerGroup, .Order = 2, .CustomRenderer = true})
        .Field<&CommonSdkPrefs::defaultLogLevel>("defaultLogLevel", resource, Shown{.Group = LoggerGroup, .Order = 1})
        .Field<&CommonSdkPrefs::disablePrefsLogConfig>("disablePrefsLogConfig", resource,
                                                       Shown{LoggerGroupControl, "Disable Configuration"})
        .Field<&CommonSdkPrefs::networkStateMaxFailures>(
            "networkStateMaxFailures", resource,
            Shown{.Group = NetworkStateGroup, .Label = "Max Network Failures", .FieldWidth = 50, .MinValue = 1})
        .Field<&CommonSdkPrefs::networkStateFailureWindow>("networkStateFailureWindow", resource,
                                                           Shown{NetworkStateGroup, "Failure Window"}, seconds)
        .Field<&CommonSdkPrefs::networkStateRecheckDelay>("networkStateRecheckDelay", resource,
                                                          Shown{NetworkStateGroup, "Recheck Delay"}, seconds)
        .Field<&CommonSdkPrefs::httpServiceTimeout>("httpServiceTimeout", resource,
                                                    Shown{HttpGroup, "Default Request Timeout"})
        .Field<&CommonSdkPrefs::httpCacheMaxAge>("httpCacheMaxAge", resource, Shown{HttpGroup, "Cache Max Age"},
                                                 minutes)
        .Field<&CommonSdkPrefs::httpCacheMaxSize>(
            "httpCacheMaxSize", resource,
            Shown{.Group = HttpGroup, .Label = "Cache Max Size", .FieldWidth = 100, .MinValue = 0})
        .Field<&CommonSdkPrefs::httpCacheMaxMemoryBytes>(
            "httpCacheMaxMemoryBytes", resource, Shown{.Group = HttpGroup, .Label = "Cache Max Memory", .Hide = true})
        .Field<&CommonSdkPrefs::httpCacheMaxStorageBytes>(
            "httpCacheMaxStorageBytes", resource,
            Shown{.Group = HttpGroup, .Label = "Cache Max Storage", .MinValue = 0})
        .Field<&CommonSdkPrefs::httpCachePruneFrequency>("httpCachePruneFrequency", resource,
                                                         Shown{HttpGroup, "Cache Prune Frequency"}, minutes)
        .Field<&CommonSdkPrefs::logServiceCacheSize>(
            "logServiceCacheSize", resource,
            Shown{.Group = LogServiceGroup, .Label = "Cache Size", .FieldWidth = 75, .MinValue = 0, .MaxValue = 1000})
        .Field<&CommonSdkPrefs::logServiceMinLatency>("logServiceMinLatency", resource,
                                                      Shown{LogServiceGroup, "Minimum Latency"}, milliseconds)
        .Field<&CommonSdkPrefs::logServiceMaxLatency>("logServiceMaxLatency", resource,
                                                      Shown{LogServiceGroup, "Maximum Latency"}, milliseconds)
        .Field<&CommonSdkPrefs::logServiceHttpTimeout>("logServiceHttpTimeout", resource,
                                                       Shown{LogServiceGroup, "HTTP Timeout"}, milliseconds)
        .Field<&CommonSdkPrefs::logServiceRetryBackoff>(
            "logServiceRetryBackoff", resource,
            Shown{.Group = LogServiceGroup, .Label = "Retry Backoff", .FieldWidth = 75}, milliseconds)
        .Field<&CommonSdkPrefs::logServiceMinLogLevel>(
            "logServiceMinLogLevel", resource,
            Shown{.Group = LogServiceGroup, .Label = "Minimum Log Level", .FieldWidth = 75})
        .Field<&CommonSdkPrefs::logServiceHostsideLogs>(
            "logServiceHostsideLogs", resource,
            Shown{.Group = LogServiceGroup, .Label = "Send Hostside Logs", .FieldWidth = 75})
        .Field<&CommonSdkPrefs::logServiceLocalPersistence>("logServiceLocalPersistence", resource,
                                                            Shown{LogServiceGroup, "Local Persistence"})
        .Field<&CommonSdkPrefs::logServiceSamplePercentage>(
            "logServiceSamplePercentage", resource,
            Shown{.Group = LogServiceGroup, .Label = "Log Sample Percentage", .FieldWidth = 75, .Hide = true})
        .Field<&CommonSdkPrefs::packageManager>("packageManager", hidden)
        .Field<&CommonSdkPrefs::settingsDialog>("settingDialog", hidden)
        .Field<&CommonSdkPrefs::packageCatalog>("packageCatalog", hidden)
        .Field<&CommonSdkPrefs::morvidTool>("morvidTool", hidden)
        .Field<&CommonSdkPrefs::version>("version", hidden);
}

// The package catalog decides for itself what a reset means. It gets back the state it had before
// the base class's reset, and its own SetDefaults then works on that state.
void CommonSdkPrefs::SetDefaults() {
    // This must be a copy, taken before the base call, as a reference would show whatever that
    // call leaves behind.
    const PackageCatalogPrefs catalog = packageCatalog;
    AbstractPrefs::SetDefaults();
    packageCatalog = catalog;
    packageCatalog.SetDefaults();
}

void CommonSdkPrefs::Load() {
    // The main record comes first, so that the nested records load on top of what it has read.
    AbstractPrefs::Load();
    // Every Load must be called, so they are not joined by ||.
    const bool changes[] = {packageManager.Load(), settingsDialog.Load(), packageCatalog.Load(), morvidTool.Load()};
    // One true result is enough, and several still lead to a single Save.
    if (std::ranges::count(changes, true) > 0)
        Save();
}

// This does not look at disablePrefsLogConfig. A caller that wants to respect that flag must test
// it before the call.
void CommonSdkPrefs::SetLoggers(RuntimeEnvironment environment) const {
    LoggerManagerImpl &manager = LoggerManager::Instance();
    manager.SetDefaultLogLevel(defaultLogLevel);
    // Without this, categories from an earlier call or from the game would stay beside the new
    // ones.
    manager.ClearCategories();
    // An environment that is missing from the map adds nothing and is no error.
    const auto apply = [&](LoggingEnvironment wanted) {
        if (const auto levels = logCategories.find(wanted); levels != logCategories.end()) {
            for (const auto &[prefix, level] : levels->second)
                manager.AddCategory(prefix, level);
        }
    };
    // The common levels go in first, so those of the given environment are added after them, also
    // where both name the same prefix.
    apply(LoggingEnvironment::All);
    // The two enums cannot be cast into each other, because All shifts the numbers: Staging is 2
    // in RuntimeEnvironment, but 2 in LoggingEnvironment is Qa. A value outside the enum matches
    // no case and leaves just the common levels.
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
