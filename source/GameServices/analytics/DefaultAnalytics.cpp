/*
 * Keeps the session, the settings and the event queue. OnConstructed has to run before sessions
 * and events, as it makes serverUrl and platformHelper. StartSession names the session in
 * startSessionDate, and until then CanTrack turns events away. TrackEvent stamps an event and
 * queues it, and a queue that is long enough goes to Flush; purchases leave through platformHelper
 * instead. Going to the background flushes the queue, ends the session and sends at once, and a
 * long enough absence starts a new session.
 */
#include "GameServices/analytics/DefaultAnalytics.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "Foundation/Time.h"
#include "GameServices/analytics/Overlay.h"
#include "GameServices/configuration/Configuration.h"
#include "GameServices/configurationv2/ConfigurationV2.h"
#include "GameServices/connection/checker/ConnectionChecker.h"
#include "GameServices/data/Data.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/net/Network.h"
#include "GameServices/services/ClientInformation.h"
#include "GameServices/state/StateManager.h"
#include "GameServices/system/DeviceInfo.h"
#include "GameServices/system/SystemServices.h"

// Starts and ends sessions, and queues events. AnalyticsRequests.cpp sends the events.

namespace gs::analytics {

using connection::checker::ConnectionStatusEventArgs;
using data::Data;

// Keeps references without using the services yet. serverUrl and platformHelper are filled in
// OnConstructed.
DefaultAnalytics::DefaultAnalytics(const environment::Environment &env, system::SystemServices &system,
                                   net::Network &network, persist::Persistence &persistence,
                                   state::StateManager &stateManager, const services::ClientInformation &info,
                                   configuration::Configuration &configuration,
                                   configurationv2::ConfigurationV2 &configurationV2,
                                   connection::checker::ConnectionChecker &connectionChecker)
    : env(env), system(system), network(network), persistence(persistence), stateManager(stateManager), info(info),
      configuration(configuration), configurationV2(configurationV2), connectionChecker(connectionChecker),
      nextLeaving(system), nextResending(system) {}

void DefaultAnalytics::OnConstructed() {
    system.OnForeground.Add(Delegate(this, &DefaultAnalytics::OnForeground));
    system.OnBackground.Add(Delegate(this, &DefaultAnalytics::OnBackground));
    // Quitting is treated like going to the background. If the app is there already, OnBackground
    // returns early and the session isn't ended twice.
    system.OnQuit.Add(Delegate(this, &DefaultAnalytics::OnBackground));
    handle = persistence.Register(*this);

    if (system.DeviceInfo().Platform() == system::Platform::Web) {
        connectionAvailable = true;
    } else {
        // The checker may have raised its event before this service was made.
        connectionAvailable = connectionChecker.HasConnectivity();
        connectionChecker.OnConnectionStatusChange.Add({this, [this](const ConnectionStatusEventArgs &args) {
                                                            ConnectionStatusChanged(args.ConnectionAvailable);
                                                        }});
    }

    appId = Data::Get<std::string>(env.StartupInfo(), "appId");
    // Must come before ReadConfiguration, which may change the address.
    serverUrl.emplace(system.DeviceInfo().Platform(), DefaultServer);
    ReadConfiguration();
    configurationV2.ConfigChanged.Add(
        {this, [this](const configurationv2::ConfigurationV2::ChangeArgs &) { OnConfigurationV2Changed(); }});
    configuration.OnLabelsChange.Add({this, [this] {
                                          if (trackAB)
                                              trackABGroups(configuration.Labels());
                                      }});
    configuration.OnConfigFingerprintChange.Add(Delegate(this, &DefaultAnalytics::TrackConfigFingerprint));
    // Catches a fingerprint that was there before the handler was added.
    TrackConfigFingerprint();

    appVersion = system.AppVersion().value_or("1.0");
    bundleId = system.BundleId().value_or("");
    platformHelper = PlatformHelperFactory::CreatePlatformHelper(env, system, stateManager, network, info, persistence);
    // ReadConfiguration ran before the helper existed and so couldn't pass the setting on.
    platformHelper->CompressRequests = compressRequests;
    ostrel = system.DeviceInfo().Ostrel().value_or("");
}

// --- The configuration ---

void DefaultAnalytics::ReadConfiguration() {
    // Reads the settings as a whole, so a key that has gone from the configuration returns to its
    // default. The endpoint differs: without one, the address in use stays.
    const Dictionary settings = DictionaryAt(configurationV2.Gs(), "analytics");
    const auto read = [&]<typename T>(std::string_view key, T defaultValue) {
        return Lenient<T>(settings, key).value_or(defaultValue);
    };
    maxEvents = read("batchSize", DefaultMaxEvents);
    maxOfflineRequests = read("maxOfflineRequests", DefaultMaxOfflineRequests);
    sessionTimeOut = read("sessionTimeOut", DefaultSessionTimeOut);
    sampling = DictionaryAt(settings, "sampling");
    trackAB = read("trackAB", true);
    trackABV2 = read("trackABV2", true);
    ignoreConnectivityStatus = read("ignoreConnectivityStatus", false);
    compressRequests = read("compressRequests", false);
    useVantrelCollector = read("useVantrelCollector", false);
    if (const auto endpoint = Lenient<std::string>(settings, "endpoint"))
        serverUrl->ChangeUrl(*endpoint);
    if (platformHelper)
        platformHelper->CompressRequests = compressRequests;
}

void DefaultAnalytics::OnConfigurationV2Changed() {
    // Read first, so that the new trackABV2 decides whether the new labels are reported.
    ReadConfiguration();
    if (trackABV2)
        trackABGroups(configurationV2.Labels());
}

std::string DefaultAnalytics::ConfigFingerprint() const {
    return configuration.ConfigSourceReady() ? configuration.ConfigFingerprint().value_or("") : "";
}

void DefaultAnalytics::TrackConfigFingerprint() {
    if (const std::string fingerprint = ConfigFingerprint(); !fingerprint.empty())
        PushGlobalParameter(CONFIG_FINGERPRINT_KEY, fingerprint);
}

void DefaultAnalytics::trackABGroups(const std::vector<std::string> &labels) {
    // Labels aren't reported if there is a fingerprint, which stands for the same test groups.
    if (labels.empty() || !ConfigFingerprint().empty())
        return;
    // The label "12:3" is reported with the group_id "12" and the test_id "3"; "12" and "1:2:3"
    // are skipped. The events are queued without a flush check, and the single check after the
    // loop keeps them from being split over several requests.
    for (const std::string &label : labels) {
        const std::vector<std::string> parts = Split(label, ':');
        if (parts.size() == 2)
            TrackEvent("ABTEST_GROUP", {{"group_id", parts[0]}, {"test_id", parts[1]}}, false);
        else
            logger.Debug("Not a valid AB group: {0}", label);
    }
    CheckFlush();
}

// --- Sessions ---

double DefaultAnalytics::TimeStamp() const { return std::floor(double(system.EpochMilliseconds()) / 1000); }

// Goes through an integer, so the text has no fraction: 1700000000999 milliseconds give
// "1700000000".
std::string DefaultAnalytics::TimeStampText() const { return ToText(int64_t(TimeStamp())); }

Dictionary DefaultAnalytics::UserData() const {
    const Dictionary values = platformHelper->GetAllAtributes();
    // The user ids win over attributes of the same name.
    Overlay(values, platformHelper->GetAllUserId());
    return values;
}

Dictionary DefaultAnalytics::SessionAttributes() const {
    // Later values replace earlier ones, so the order matters: a global parameter named
    // "appVersion" is sent instead of the app's own.
    const Dictionary attributes = UserData();
    attributes.Set("orig_id", ToValue(platformHelper->GetRealUserId()));
    attributes.Set("appVersion", appVersion);
    attributes.Set("library_cd", ANLTCS_LIB_VERSION);
    if (!bundleId.empty())
        attributes.Set("bundle_id", bundleId);
    // Hours may have a fraction: an offset of five and a half hours is sent as 5.5.
    attributes.Set("timezone", Clock::Current().Zone().BaseOffset().TotalHours());
    if (const std::string source = platformHelper->GetSource().value_or(""); !source.empty())
        attributes.Set("source", source);
    Overlay(attributes, Data::Clone(globalParameters));
    return attributes;
}

// Returns a name that differs from the last session's, even after a quick restart. Each run counts its events from 0,
// so with the same name they would pass for those of the last session.
std::string DefaultAnalytics::NameOfNextSession() {
    const auto now = int64_t(TimeStamp());
    // With a last session at 1000, a start at 1000 or at 998 gives 1001, and a start at 1005 gives
    // 1005. With a last session at 1060, a start at 1000 is 60 seconds behind and gives 1000.
    const int64_t ahead = lastSession - now;
    // If the last session's time isn't past yet, the new one is a second later. But a time that lies a minute or more
    // ahead came from a wrong clock, and is ignored.
    lastSession = ahead >= 0 && ahead < 60 ? lastSession + 1 : now;
    return ToText(lastSession);
}

void DefaultAnalytics::StartSession() {
    try {
        logger.Debug("StartSession()");
        // Set before anything is sent, since the body's key uses the name and CanTrack refuses
        // events without it.
        startSessionDate = NameOfNextSession();
        const Dictionary attributes = SessionAttributes();
        const Dictionary body;
        body.Set(Format("sessions[{0}]", startSessionDate), Dictionary{{"json_val", attributes}});
        // Put in line before the events below, so the collector is sent the session ahead of them.
        SendTrack(QueueAddress(), body);
        TrackEvent("USER_DATA", UserData(), true);
        logger.Debug("DefaultAnalytics has been initialized. Session: {0}, json_value: {1}", startSessionDate,
                     attributes);
        if (trackAB)
            trackABGroups(configuration.Labels());
        if (trackABV2)
            trackABGroups(configurationV2.Labels());
        // Raised last, so that a listener can track events in the new session.
        RaiseSessionStarted();
    } catch (...) {
        logger.Error("Error during DefaultAnalytics.startSession", std::current_exception());
    }
}

void DefaultAnalytics::EndSession() {
    try {
        logger.Debug("EndSession()");
        if (!startSessionDate)
            return;
        // Read once, so the key in the body and event_unix_tm can't differ by a second.
        const std::string endDate = TimeStampText();
        const Dictionary attributes{{"event_unix_tm", endDate}, {"sessionType", "end"}, {"appVersion", appVersion}};
        Overlay(attributes, Data::Clone(globalParameters));
        const Dictionary body;
        // Uses the same key as the session's start, with the end time as an additional entry.
        // startSessionDate stays set, so a return within the time-out goes on under the same name.
        body.Set(Format("sessions[{0}]", startSessionDate), Dictionary{{endDate, ""}, {"json_val", attributes}});
        SendTrack(QueueAddress(), body);
    } catch (...) {
        logger.Error("Error during DefaultAnalytics.endSession", std::current_exception());
    }
}

void DefaultAnalytics::OnBackground() {
    if (isInBackground || adPlayingBeforeBackground)
        return;
    isInBackground = true;
    onBackgroundTime = TimeStamp();
    // Flushed before the session ends, so the last events are sent ahead of the end of their
    // session.
    Flush();
    EndSession();
    // Sends everything now, since there may be no further frame.
    SendAllNow();
}

void DefaultAnalytics::OnForeground() {
    if (!std::exchange(isInBackground, false) || std::exchange(adPlayingBeforeBackground, false))
        return;
    // Both times are in seconds. With a time-out of 30, an absence of 30 seconds continues the
    // session and one of 31 starts a new one.
    if (onBackgroundTime >= 0 && TimeStamp() - onBackgroundTime > sessionTimeOut)
        StartSession();
}

// --- Events ---

bool DefaultAnalytics::CanTrack(std::string_view id) const {
    if (!startSessionDate) {
        logger.Debug("The session is not initialized, {0} is ignored", id);
        return false;
    }
    // A null view differs from an empty one here. TrackMTX passes null for a purchase without a
    // product id and leaves the verdict to IsValid; TrackEvent and TrackCumulativeEvent reject
    // null themselves.
    if (!id.data())
        return true;
    if (id.empty()) {
        logger.Error("Event name is empty");
        return false;
    }
    return IsSampled(id);
}

bool DefaultAnalytics::IsSampled(std::string_view id) const {
    const Value ratio = ValueAt(sampling, id);
    // An event without a ratio is kept, so sampling has to be configured for each event that
    // should be thinned out.
    if (!ratio.IsNumber())
        return true;
    const auto kept = Convert<double>(ratio);
    // Written as a negation so that NaN, for which both comparisons are false, is caught too.
    if (!(kept >= 0 && kept <= 1)) {
        logger.Error("Wrong sampling configuration for {0} ({1}), value must be between 0 and 1", id, kept);
        return true;
    }
    // Drawn anew for each event, not once for a player. With a ratio of 0.25 a draw of 24 keeps
    // the event and a draw of 25 drops it; a ratio of 0 keeps none.
    if (kept * 100 > system.RandomInt(0, 100))
        return true;
    logger.Error("Denied hook: {0}", id);
    return false;
}

void DefaultAnalytics::TrackEvent(std::string_view id, const Dictionary &values, bool checkFlush) {
    try {
        if (logger.IsDebugEnabled())
            logger.Debug("TrackEvent() id={0} val={1}", id, values);
        if (!CanTrack(id))
            return;
        if (!id.data())
            return logger.Error("Event name is null");
        // Shares its content with the passed dictionary, so the fields set below also appear in
        // the caller's.
        const Dictionary fields = values ? values : Dictionary();
        fields.Set("event_unix_tm", TimeStampText());
        fields.Set("appVersion", appVersion);
        // Purchases don't enter the queue. They branch off before the global parameters are added,
        // because TrackMTX adds those to the record itself.
        if (id == "MTX_TXT" || id == "MTX_TXN")
            return TrackPurchaseEvent(fields);
        Overlay(fields, globalParameters);
        // Queues a copy, as the game may go on changing the values that it has passed.
        eventsTracked.Add(Dictionary{{KeyEventId, id}, {KeyEventData, Data::Clone(fields)}});
        // Stores the event while it waits in the queue, so that a later run can still send it.
        Save();
        if (checkFlush)
            CheckFlush();
    } catch (...) {
        logger.Error("Error during DefaultAnalytics.trackEvent", std::current_exception());
    }
}

void DefaultAnalytics::TrackPurchaseEvent(const Dictionary &values) {
    const int32_t quantity = Lenient<int32_t>(values, "quantity").value_or(0);
    if (quantity < 1)
        values.Set("quantity", "1");
    MTXTrackingData record(Lenient<std::string>(values, "product_id"));
    // The record already has the product id from its constructor, and would otherwise carry it
    // among the extra values too.
    values.Remove("product_id");
    record.AddExtraValues(values);
    // These are among the extra values already, but the request takes them from the record's fields, even if those are
    // empty.
    record.SetQuantity(quantity);
    record.ResponseCode = Lenient<std::string>(values, "response");
    record.StoreTransactionId = Lenient<std::string>(values, "store_transaction_id");
    record.MarketId = Lenient<std::string>(values, "market_id");
    record.LoccountryCd = Lenient<std::string>(values, "loccountry_cd").value_or("");
    record.LoccurrCd = Lenient<std::string>(values, "loccurr_cd").value_or("");
    record.LoccurrVal = Lenient<std::string>(values, "loccurr_val").value_or("");
    // TrackMTX checks again, this time with the product id, so a purchase that comes through
    // TrackEvent can be sampled by its event name and by its product.
    TrackMTX(record, nullptr);
}

void DefaultAnalytics::TrackMTX(const MTXTrackingData &trackingData, Callback callback) {
    const OptionalText &productId = trackingData.ProductId();
    // A purchase that is turned away here returns without calling the callback.
    if (!CanTrack(productId ? std::string_view(*productId) : std::string_view()) || !trackingData.IsValid())
        return;
    // Works on a copy, so the session and user data don't end up in the caller's record.
    MTXTrackingData record = trackingData.Copy();
    record.AppId = appId;
    record.SessionId = startSessionDate;
    record.UserDttm = TimeStamp();
    if (!ostrel.empty())
        record.Ostrel = ostrel;
    if (const std::string advertisingId = platformHelper->GetAdvertisingId().value_or(""); !advertisingId.empty())
        record.AddExtraValues({{"advertising_id", advertisingId}});
    record.AddJsonValues(globalParameters);
    record.AddJsonValues({{"appVersion", appVersion}});
    record.CustomAnalyticsHeaders = CollectorHeader();
    platformHelper->RecordTransaction(serverCallsCounter, record, std::move(callback));
    // Purchases take their numbers from the same series as SendTrack, so the number just used must
    // not be given out again.
    ++serverCallsCounter;
}

// --- Cumulative events ---

static bool AreEqual(const Value *a, const Value *b) {
    // Stored numbers may come back as another type, so numbers are compared by their values.
    return a && b && (*a == *b || (a->IsNumber() && b->IsNumber() && Convert<double>(*a) == Convert<double>(*b)));
}

// Returns the queued event's own data, not a copy, so that Accumulate can change it in place. If
// several events match, the first is taken.
Dictionary DefaultAnalytics::FindQueued(std::string_view id, const Dictionary &values,
                                        const std::vector<std::string> &keys) const {
    for (const Value &item : eventsTracked) {
        const Dictionary event = item.AsDictionary();
        const Dictionary queued = event[KeyEventData].AsDictionary();
        // A key that is missing on either side counts as a difference. With no keys at all, the
        // first queued event with the same id matches.
        const auto agrees = [&](const std::string &key) { return AreEqual(queued.Find(key), values.Find(key)); };
        if (event[KeyEventId] == Value(id) && std::ranges::all_of(keys, agrees))
            return queued;
    }
    return nullptr;
}

// Returns null for types that can't be added. `queued` may be of a wider type than `added`, since storing widens
// numbers. A sum that is too large for its type wraps around.
static Value Sum(const Value &queued, const Value &added) {
    // Adds as unsigned, since signed overflow is undefined in C++: 2147483647 + 1 becomes
    // -2147483648.
    if (queued.Is<int32_t>() && added.Is<int32_t>())
        return int32_t(uint32_t(queued.Get<int32_t>()) + uint32_t(added.Get<int32_t>()));
    // Covers an int32 that came back from storage as int64 and now meets a new int32. The sum
    // stays int64.
    if (queued.Is<int64_t>() && (added.Is<int64_t>() || added.Is<int32_t>()))
        return int64_t(uint64_t(queued.Get<int64_t>()) + uint64_t(Convert<int64_t>(added)));
    // A float that came back as double is added as double, and the sum is narrowed to float again.
    if ((queued.Is<float>() || queued.Is<double>()) && added.Is<float>())
        return float(Convert<double>(queued) + added.Get<float>());
    // Also reached if either value is missing, or if an int64 is to be added to an int32.
    return nullptr;
}

void DefaultAnalytics::Accumulate(const Dictionary &target, const Dictionary &values,
                                  const std::vector<std::string> &keys) const {
    for (const std::string &key : keys) {
        const Value sum = Sum(ValueAt(target, key), ValueAt(values, key));
        // The queued value stays as it was, and the remaining keys are still added up.
        if (sum.IsNull())
            logger.Warn("Type to accumulate for key={0} not supported. Ignored", key);
        else
            target.Set(key, sum);
    }
}

void DefaultAnalytics::TrackCumulativeEvent(std::string_view id, const Dictionary &values,
                                            const std::vector<std::string> &keysToValidate,
                                            const std::vector<std::string> &keysToAccumulate) {
    try {
        if (logger.IsDebugEnabled())
            logger.Debug("TrackCumulativeEvent() id={0} val={1}", id, values);
        if (!CanTrack(id))
            return;
        if (!id.data())
            return logger.Error("Event name is null");
        const Dictionary fields = values ? values : Dictionary();
        // With "level" to validate and "coins" to accumulate, a queued {level 3, coins 10} and a
        // new {level 3, coins 5} leave one event with 15 coins. With level 4, the new values are
        // queued as an event of their own.
        const Dictionary queued = FindQueued(id, fields, keysToValidate);
        if (!queued)
            return TrackEvent(id, fields, true);
        // The queued event keeps its time and its other fields; of the new values, just the
        // accumulated keys are used. After a flush there is nothing to add to, and the next call
        // queues a new event.
        Accumulate(queued, fields, keysToAccumulate);
        Save();
        CheckFlush();
    } catch (...) {
        logger.Error("Error during DefaultAnalytics.TrackCumulativeEvent", std::current_exception());
    }
}

void DefaultAnalytics::PushGlobalParameter(const Dictionary &parameters) {
    globalParameters = Data::MergeData(globalParameters, parameters);
}

void DefaultAnalytics::Describe(TypeDescription<DefaultAnalytics> type) {
    // Lists the constructor's parameter types in order, and has to be changed along with the
    // constructor.
    type.Constructor<const environment::Environment &, system::SystemServices &, net::Network &, persist::Persistence &,
                     state::StateManager &, const services::ClientInformation &, configuration::Configuration &,
                     configurationv2::ConfigurationV2 &, connection::checker::ConnectionChecker &>();
}
DESCRIBED_TYPE(DefaultAnalytics, "gs.analytics.DefaultAnalytics")

}
