/*
 * Builds the settings that the client libraries share, in layers: the constructor takes values
 * from the device and the app, then from the preferences, and the builder's calls overwrite them.
 * The locale and the log service's address are left empty and worked out at the first request, so
 * that the builder can still set them before that. Log levels are not kept here but passed to the
 * shared LoggerManager, so they affect the whole process.
 */
#include "CommonSdk/Settings/CommonSettings.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "CommonSdk/Settings/CommonSdkPrefs.h"
#include "Foundation/Culture.h"
#include "Foundation/Files.h"
#include "Foundation/Preferences.h"
#include "Hostside/Device/AppVersion.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Web/ServerRoot.h"

namespace Kelvane::CommonSdk {

DESCRIBED_ENUM(AnalyticsMarket, "Kelvane.CommonSdk.Settings.AnalyticsMarket", {"Apple", AnalyticsMarket::Apple},
               {"Google", AnalyticsMarket::Google}, {"Facebook", AnalyticsMarket::Facebook},
               {"Samsung", AnalyticsMarket::Samsung}, {"Amazon", AnalyticsMarket::Amazon},
               {"Flexion", AnalyticsMarket::Flexion})

static constexpr std::string_view sdkFolderName = "com.kelvane.gs";

// The time zone offset is the one in force at construction. If the clocks change while the app
// runs, for example from +1 to +2 hours, the stored offset stays at +1 unless the builder sets it.
CommonSettings::CommonSettings()
    : serviceUrlRoot(ServerRoot::Address()), applicationVersion(AppVersion::Current()),
      applicationDataPath(ToCanonicalPath(Folders::PersistentData() / sdkFolderName)),
      applicationCachePath(ToCanonicalPath(Folders::Cache() / sdkFolderName)),
      timezoneOffset(Clock::Current().Zone().OffsetAt(DateTime::UtcNow())), deviceModel(Device::Model()),
      deviceFamily("Handheld"), osVersion(Device::OperatingSystem()) {
    // Several numbers and flags, such as httpCacheMaxSize, have no initial value in the class.
    // They get their first one here, so nothing may read them earlier.
    TakePreferences();
}

// A new setting that is declared without an initial value and has a preference needs a line here.
void CommonSettings::TakePreferences() {
    const CommonSdkPrefs &prefs = CommonSdkPrefs::Instance();
    // This goes to the shared log manager, not to a field. Constructing another settings object
    // therefore replaces a default level that was set in the meantime.
    SetDefaultLogLevel(prefs.defaultLogLevel);
    networkStateMaxFailures = prefs.networkStateMaxFailures;
    networkStateFailureWindow = prefs.networkStateFailureWindow;
    networkStateRecheckDelay = prefs.networkStateRecheckDelay;
    httpServiceTimeout = prefs.httpServiceTimeout;
    httpCacheMaxAge = prefs.httpCacheMaxAge;
    httpCacheMaxSize = prefs.httpCacheMaxSize;
    // The settings keep plain bytes and drop the unit: a preference of 1 MB arrives as 1'000'000.
    httpCacheMaxMemoryBytes = prefs.httpCacheMaxMemoryBytes.UnsignedBytes();
    httpCacheMaxStorageBytes = prefs.httpCacheMaxStorageBytes.UnsignedBytes();
    httpCachePruneFrequency = prefs.httpCachePruneFrequency;
    logServiceLocalPersistence = prefs.logServiceLocalPersistence;
    logServiceMinLatency = prefs.logServiceMinLatency;
    logServiceMaxLatency = prefs.logServiceMaxLatency;
    logServiceCacheSize = prefs.logServiceCacheSize;
    logServiceHttpTimeout = prefs.logServiceHttpTimeout;
    logServiceMinLogLevel = prefs.logServiceMinLogLevel;
    logServiceHostsideLogs = prefs.logServiceHostsideLogs;
    logServiceRetryBackoff = prefs.logServiceRetryBackoff;
    logServiceSamplePercentage = prefs.logServiceSamplePercentage;
}

// The result is kept in a mutable field, so even this const function writes until a locale is
// found. After that, a new player preference or default locale no longer changes the answer.
const std::string &CommonSettings::ApplicationLocale() const {
    if (!applicationLocale.empty())
        return applicationLocale;
    // Reached only if neither the builder nor an earlier call has filled the field.
    applicationLocale = Preferences::Current().GetText(GameLocalePref);
    // A stored text that is no known culture counts as not set. If the device reports no locale
    // either, the result is defaultLocale, which is "en-US" unless the builder changed it.
    if (applicationLocale.empty() || !IsKnownCulture(applicationLocale))
        applicationLocale = Device::ChosenLocale().value_or(defaultLocale);
    return applicationLocale;
}

// The fallback asks ServerRoot directly, so a different serviceUrlRoot set through the builder
// does not move the log service. That takes a call of LogServiceEndpoint on the builder.
const Uri &CommonSettings::LogServiceEndpoint() const {
    if (!logServiceEndpoint)
        logServiceEndpoint = Uri(ServerRoot::Address());
    return logServiceEndpoint;
}

// As the level belongs to the manager, it is not among the described fields and does not appear in
// ToString.
LogLevel CommonSettings::DefaultLogLevel() { return LoggerManager::Instance().DefaultLogLevel(); }

void CommonSettings::SetDefaultLogLevel(LogLevel level) { LoggerManager::Instance().SetDefaultLogLevel(level); }

// Adds to the categories that the manager already has. Unlike CommonSdkPrefs::SetLoggers, it does
// not clear them first.
void CommonSettings::SetLogCategories(const std::map<std::string, LogLevel> &levels) {
    for (const auto &[category, level] : levels)
        LoggerManager::Instance().AddCategory(category, level);
}

// Because of this, printing the settings has a lasting effect: a DefaultLocale set on the builder
// afterwards comes too late for ApplicationLocale.
std::string CommonSettings::ToString() const {
    // Fills the fields for the locale and the log service's address, which are empty until the first call of these
    // functions.
    ApplicationLocale();
    LogServiceEndpoint();
    return ToFullJsonString(*this);
}

// The names are written out and do not follow the members, so a new field stays undescribed until
// it is added here. As a member, this function can also reach the two private fields.
void CommonSettings::Describe(TypeDescription<CommonSettings> type) {
    type.Field<&CommonSettings::gsGameId>("GsGameId")
        .Field<&CommonSettings::runtimeEnvironment>("RuntimeEnvironment")
        .Field<&CommonSettings::serviceUrlRoot>("ServiceUrlRoot")
        .Field<&CommonSettings::serviceUrlEnvironment>("ServiceUrlEnvironment")
        .Field<&CommonSettings::facebookId>("FacebookId")
        .Field<&CommonSettings::facebookInstantId>("FacebookInstantId")
        .Field<&CommonSettings::analyticsGameName>("AnalyticsGameName")
        .Field<&CommonSettings::analyticsMarket>("AnalyticsMarket")
        .Field<&CommonSettings::applicationVersion>("ApplicationVersion")
        .Field<&CommonSettings::applicationDataPath>("ApplicationDataPath")
        .Field<&CommonSettings::applicationCachePath>("ApplicationCachePath")
        .Field<&CommonSettings::applicationLocale>("ApplicationLocale")
        .Field<&CommonSettings::defaultLocale>("DefaultLocale")
        .Field<&CommonSettings::timezoneOffset>("TimezoneOffset")
        .Field<&CommonSettings::deviceModel>("DeviceModel")
        .Field<&CommonSettings::deviceFamily>("DeviceFamily")
        .Field<&CommonSettings::osVersion>("OsVersion")
        .Field<&CommonSettings::framesPerThreadCheck>("FramesPerThreadCheck")
        .Field<&CommonSettings::networkStateMaxFailures>("NetworkStateMaxFailures")
        .Field<&CommonSettings::networkStateFailureWindow>("NetworkStateFailureWindow")
        .Field<&CommonSettings::networkStateRecheckDelay>("NetworkStateRecheckDelay")
        .Field<&CommonSettings::httpServiceTimeout>("HttpServiceTimeout")
        .Field<&CommonSettings::httpCacheMaxAge>("HttpCacheMaxAge")
        .Field<&CommonSettings::httpCacheMaxSize>("HttpCacheMaxSize")
        .Field<&CommonSettings::httpCacheMaxMemoryBytes>("HttpCacheMaxMemoryBytes")
        .Field<&CommonSettings::httpCacheMaxStorageBytes>("HttpCacheMaxStorageBytes")
        .Field<&CommonSettings::httpCachePruneFrequency>("HttpCachePruneFrequency")
        .Field<&CommonSettings::logServiceEnabled>("LogServiceEnabled")
        .Field<&CommonSettings::logServiceEndpoint>("LogServiceEndpoint")
        .Field<&CommonSettings::logServiceLocalPersistence>("LogServiceLocalPersistence")
        .Field<&CommonSettings::logServiceMinLatency>("LogServiceMinLatency")
        .Field<&CommonSettings::logServiceMaxLatency>("LogServiceMaxLatency")
        .Field<&CommonSettings::logServiceCacheSize>("LogServiceCacheSize")
        .Field<&CommonSettings::logServiceHttpTimeout>("LogServiceHttpTimeout")
        .Field<&CommonSettings::logServiceMinLogLevel>("LogServiceMinLogLevel")
        .Field<&CommonSettings::logServiceHostsideLogs>("LogServiceHostsideLogs")
        .Field<&CommonSettings::logServiceRetryBackoff>("LogServiceRetryBackoff")
        .Field<&CommonSettings::logServiceSamplePercentage>("LogServiceSamplePercentage")
        .Field<&CommonSettings::deferLogWrites>("DeferLogWrites")
        .Field<&CommonSettings::httpCacheCompress>("HttpCacheCompress");
}

CommonSettingsBuilder CommonSettingsBuilder::Create(std::string gsGameId) {
    // Checked before the builder exists, because making one constructs the settings and so sets
    // the default log level. An empty id leaves that level untouched.
    if (gsGameId.empty())
        throw ArgumentError("A valid gsGameId must be specified!");
    Self builder;
    // Set returns a reference to the local builder, and the return copies it. The copy shares the
    // same settings object through its shared_ptr, so the id is kept. For the same reason, any two
    // copies of a builder change the same settings.
    return builder.Set(builder.settings->gsGameId, gsGameId);
}

CommonSettingsBuilder &CommonSettingsBuilder::AnalyticsMarket(std::optional<CommonSdk::AnalyticsMarket> market) {
    // An empty market compares unequal to Facebook, so it clears the market and leaves the device
    // family alone.
    if (market == CommonSdk::AnalyticsMarket::Facebook)
        settings->deviceFamily = "facebook-cloud-vm";
    return Set(settings->analyticsMarket, market);
}

// The given path replaces the default completely. The library's own folder name, which the
// constructor appends, is not added to it.
CommonSettingsBuilder &CommonSettingsBuilder::ApplicationDataPath(const std::filesystem::path &path) {
    return Set(settings->applicationDataPath, ToCanonicalPath(path).string());
}

// Independent of the data path: changing one does not move the other.
CommonSettingsBuilder &CommonSettingsBuilder::ApplicationCachePath(const std::filesystem::path &path) {
    return Set(settings->applicationCachePath, ToCanonicalPath(path).string());
}

// Returns its argument, so that the check can stand inside the call of Set. It throws before Set
// runs, and the old locale then stays in place.
static std::string_view KnownLocale(std::string_view locale) {
    if (!IsKnownCulture(locale))
        throw ArgumentError("Unknown locale: " + std::string(locale));
    return locale;
}

// Writes the same field in which the getter keeps its result. It thus wins over the player's
// preference, and it works even after the locale was first asked for.
CommonSettingsBuilder &CommonSettingsBuilder::ApplicationLocale(std::string_view locale) {
    return Set(settings->applicationLocale, KnownLocale(locale));
}

// Matters only as the last resort, and only if it is set before the locale is first worked out.
CommonSettingsBuilder &CommonSettingsBuilder::DefaultLocale(std::string_view locale) {
    return Set(settings->defaultLocale, KnownLocale(locale));
}

}
