/*
 * Fetches the campaigns for a client from the server and keeps them together with counts of how
 * often each was seen and completed. init() builds the base URL once the client id is known,
 * getInfo() asks the server, and OnInfo() passes the answer to parseResponse() and then to
 * getFiles(), which has the popups' files fetched ahead. markSeen() and markComplete() count
 * locally first and then tell the server, if the event calls for it. As local counts may be ahead
 * of the server's, answers are merged into them and don't replace them.
 */
#include "GameServices/crm/CustomerRelationshipManagerV2.h"

#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Foundation/Time.h"
#include "Foundation/Uri.h"
#include "GameServices/analytics/Analytics.h"
#include "GameServices/analytics/CRMv2AnalyticsInnerTracker.h"
#include "GameServices/backend/Backend.h"
#include "GameServices/cache/CacheManager.h"
#include "GameServices/configurationv2/ConfigurationV2.h"
#include "GameServices/crm/EventCounters.h"
#include "GameServices/dlc/DLC.h"
#include "GameServices/popup/PopupFactory.h"
#include "GameServices/state/StateManager.h"
#include "GameServices/system/DeviceInfo.h"
#include "GameServices/util/GSSceneObjectFactory.h"
#include "GameServices/util/Utils.h"
#include "Hostside/Web/ServerRoot.h"

namespace gs::crm {

using analytics::CRMv2Event;
using data::Data;

namespace {

// In milliseconds.
constexpr int64_t pauseBetweenChecks = 60000;
constexpr int32_t checkTimeout = 30000;

// In a link, the text between this mark and the next slash is added to the parameters of a check.
constexpr std::string_view resetMark = "CRM/RESET/";

}

CustomerRelationshipManagerV2::CustomerRelationshipManagerV2(
    environment::Environment &env, system::SystemServices &sys, backend::Backend &backend, net::Network &network,
    state::StateManager &stateManager, analytics::Analytics &analytics, cache::CacheManager &cacheManager,
    util::GSSceneObjectFactory &sceneObjectFactory, dlc::DLC &dlc, configurationv2::ConfigurationV2 &configuration,
    analytics::AnalyticsInnerTracker &analyticsInnerTracker)
    : env(env), sys(sys), backend(backend), network(network), stateManager(stateManager), analytics(analytics),
      cacheManager(cacheManager), sceneObjectFactory(sceneObjectFactory), dlc(dlc), configuration(configuration),
      analyticsHelper(std::make_unique<analytics::CRMv2AnalyticsHelper>(analyticsInnerTracker, sys)) {}

void CustomerRelationshipManagerV2::OnConstructed() {
    analyticsCd = Data::OptPath<std::string>(env.StartupInfo(), "", "analytics", "id");
    // Must be set before the first answer arrives, because getFiles() uses it.
    popupFactory = &sceneObjectFactory.GetPopupFactory()->init(sys, cacheManager, dlc, network);
}

void CustomerRelationshipManagerV2::OnStartup() {
    // Does the work at once if the client id is known already; otherwise the call does nothing,
    // and the handler added below makes up for it.
    init();
    backend.OnClientIdChange.Add(Delegate(this, &CustomerRelationshipManagerV2::init));
}

void CustomerRelationshipManagerV2::init() {
    const OptionalText clientId = backend.ClientId();
    if (!clientId)
        return;
    const Dictionary own = DictionaryAt(env.StartupInfo(), "crm");
    config = own ? own : Dictionary();
    // The client id is a part of the URL, so this has to be done again whenever the id changes.
    // The URL ends with a slash, and the paths "check", "seen" and "completed" are simply
    // appended.
    baseUrl =
        Format("{0}/crm/v{1}/{2}/{3}/", ServerRoot::Fill(Data::Opt<std::string>(config, "url", std::string(BASE_URL))),
               VERSION, Data::Opt<std::string>(env.StartupInfo(), "gameId", ""), *clientId);
    // init() runs again with every change of the client id, but the handlers may be added only
    // once, or each signal would be handled several times.
    if (!std::exchange(foregroundSet, true)) {
        sys.OnForeground.Add(Delegate(this, &CustomerRelationshipManagerV2::OnForeground));
        sys.OnDeeplink.Add(Delegate(this, &CustomerRelationshipManagerV2::OnDeeplink));
        stateManager.OnSocialConnect.Add(Delegate(this, &CustomerRelationshipManagerV2::FetchAnew));
        stateManager.OnSocialDisconnect.Add(Delegate(this, &CustomerRelationshipManagerV2::FetchAnew));
        sys.OnChangeGameLocale.Add(Delegate(this, &CustomerRelationshipManagerV2::FetchAnew));
    }
    // Not forced, so it is subject to the pause between checks.
    sys.DelayedExecution(0, {this, [this] { getInfo(false); }});
}

// --- Fetching ---

void CustomerRelationshipManagerV2::getInfo(bool forced, const std::string &extraUrlParams) {
    const int64_t now = sys.EpochMilliseconds();
    // After a check at 100000, a call at 160000 is still dropped and one at 160001 goes through. A
    // dropped call isn't made up for later.
    if (!forced && now - lastFetchCall <= pauseBetweenChecks)
        return;
    // Set at the sending and not at the answer, so a failed check starts the pause too, and so
    // does a forced one.
    lastFetchCall = now;
    const system::DeviceInfo &device = sys.DeviceInfo();
    std::string url =
        Format("{0}check?ts={1}&v={2}&l={3}&height={4}&width={5}", baseUrl, now, sys.AppVersion().value_or(""),
               device.GameLocale().value_or(""), device.ScreenHeight(), device.ScreenWidth());
    // Appended as it is, so the caller must have escaped it.
    if (!extraUrlParams.empty())
        url += "&" + extraUrlParams;
    if (const Dictionary overrides = DictionaryAt(config, "check_call_url_overrides")) {
        // The pairs are added at the end and take nothing out: a key that the URL has already
        // appears twice.
        for (const auto &[key, value] : overrides)
            url = Format("{0}&{1}={2}", url, key, Convert<std::string>(value));
    }
    // The time of the call goes along with the request, as OnInfo() tells by it which of several
    // answers is the newest.
    const auto onAnswer = [this, now](const net::NetworkResponse &response) { OnInfo(now, response); };
    network.Load(net::NetworkRequest({.url = url, .timeout = checkTimeout, .callback = {this, onAnswer}}));
}

void CustomerRelationshipManagerV2::OnInfo(int64_t calledAt, const net::NetworkResponse &response) {
    // After a failure the campaigns of the last good answer stay in use.
    if (response.Result != net::NetworkResult::Success)
        return logger.Info("Error while fetching CRM info: {0} - {1}", int32_t(response.Result), response.ErrorMessage);
    if (response.Status != 200)
        return logger.Info("Error while fetching CRM info: {0} - {1}", response.Status, response.GetStringBody());
    // A later request has been answered already, so this answer is out of date.
    if (calledAt < lastFetchComplete)
        return;
    // If the checks made at 1000 and 2000 are answered in reverse order, the answer to 2000 sets
    // this to 2000, and the one to 1000 is then dropped.
    lastFetchComplete = calledAt;
    parseResponse(response.GetJSONBody());
    // Comes after the parsing, since it goes through the events just stored.
    getFiles();
}

// Writes into `local` the values of `received` that are new or greater. {"a": 3} merged with {"a":
// 2, "b": 1} becomes {"a": 3, "b": 1}, so an answer that doesn't include the latest showing can't
// lower a count. Keys that are only in `local` stay.
template <typename T>
void CustomerRelationshipManagerV2::mergeAndTakeMax(const Dictionary &local, const Dictionary &received) {
    for (const auto &[key, value] : received) {
        const Value old = ValueAt(local, key);
        try {
            if (old.IsNull() || util::Utils::CompareObjects(old, value) < 0)
                local.Set(key, Convert<T>(value));
        } catch (...) {
            logger.Warn("Error during mergeAndTakeMax. Type: {0}, Old: {1}, New: {2}\n{3}",
                        Kelvane::CommonSdk::TypeNameOf(Value(T())), old, value, std::current_exception());
            // A value that can't be compared or converted is removed, so the next answer is taken
            // as if the key were new.
            local.Remove(key);
        }
    }
}

void CustomerRelationshipManagerV2::parseResponse(const Value &answer) {
    // An exception ends the reading where it occurs: what was taken over before stays, and the
    // rest keeps its former values.
    try {
        const auto user = Data::Get<Dictionary>(answer, "user");
        mergeAndTakeMax<int32_t>(userTotal, Data::Get<Dictionary>(user, "total"));
        mergeAndTakeMax<int64_t>(userCooldowns, Data::Get<Dictionary>(user, "cooldowns"));
        mergeAndTakeMax<int32_t>(userCompletes, Data::Get<Dictionary>(user, "completes"));
        // Replaced and not merged, unlike the counts above, so campaigns that the server no longer
        // sends disappear.
        events = Data::Get<Dictionary>(answer, "events");
        triggers = Data::Get<Dictionary>(answer, "triggers");
        analyticsHelper->BaseAppAnalyticsData = Data::Opt<Dictionary>(answer, "analytics", Dictionary());
        analyticsHelper->TrackABTest(Data::As(answer));
    } catch (...) {
        logger.Info("Error extracting CRM response", std::current_exception());
    }
}

void CustomerRelationshipManagerV2::getFiles() {
    std::vector<std::string> files;
    for (const auto &[id, event] : events ? events : Dictionary()) {
        // Caught for each event by itself, so that one faulty event doesn't keep the files of the
        // others from being fetched.
        try {
            for (std::string &file : popupFactory->getFilesForEvent(Data::As(event)))
                files.push_back(std::move(file));
        } catch (...) {
            logger.Info("Error while fetching CRM popup files", std::current_exception());
        }
    }
    try {
        // Gets the files of all events in a single call, after the loop, and not event by event.
        popupFactory->updateFileCache(files);
    } catch (...) {
        logger.Info("Error while fetching CRM popup files", std::current_exception());
    }
}

void CustomerRelationshipManagerV2::FetchAnew() {
    // Emptied before the request, so no campaign for the former account or language is offered in
    // the meantime. If the check fails, there are none until a later one succeeds. The player's
    // counts are kept.
    events = Dictionary();
    triggers = Dictionary();
    getInfo(true);
}

void CustomerRelationshipManagerV2::OnDeeplink(const std::string &link) {
    try {
        if (const size_t mark = link.find(resetMark); mark != std::string::npos) {
            const std::string rest = link.substr(mark + resetMark.size());
            // From "CRM/RESET/a=1&b=2/x" this takes "a=1&b=2"; without a further slash it takes
            // everything up to the end. If nothing is left, the link is treated like other CRM
            // links below, as the mark itself contains "CRM".
            if (const std::string params = rest.substr(0, rest.find('/')); !params.empty())
                // Anybody can make a link that leads here, so its parameters are escaped: they may add to the URL, but
                // not change the rest of it.
                return getInfo(true, Uri::EscapeUriString(Uri::UnescapeDataString(params)));
        }
        if (link.find("CRM") == std::string::npos)
            return;
        const Dictionary query = util::Utils::ParseQueryString(link);
        analytics.TrackEvent("CRM_PROMO_REENGAGE",
                             {{"campaign_id", ValueAt(query, "eventId")},
                              {"promo_type", ValueAt(query, "type")},
                              {"trigger_type", ValueAt(query, "trigger")},
                              {"source_application_cd", ValueAt(query, "sourceId")},
                              {"click_id", ValueAt(query, "clickId")}},
                             true);
    } catch (...) {
        // Caught here so that an odd link doesn't disturb whoever raised the signal.
        logger.Error("Error from OnDeepLink({0})", link, std::current_exception());
    }
}

// --- Seen and completed events ---

void CustomerRelationshipManagerV2::markSeen(const std::string &trigger, const std::string &eventId,
                                             const Dictionary &analytics) {
    // May be null if the campaigns were fetched anew while the popup was open. The showing is
    // still tracked and counted then, but not reported to the server.
    const Dictionary event = DictionaryAt(events, eventId);
    analyticsHelper->TrackEvent(CRMv2Event::PROMO_SEEN, trigger, eventId, event, analytics);
    const int64_t now = ServersTime::Now().UnixMilliseconds();
    // Stores when the event was last seen, not when its cooldown ends. The time comes from the
    // server's clock and not from the device's.
    userCooldowns.Set(eventId, now);
    CountOneMore(userTotal, eventId);
    CountOneMore(userSession, eventId);
    // The counts by trigger are nested, so the inner dictionary has to exist before the counting.
    if (!DictionaryAt(userTriggers, trigger))
        userTriggers.Set(trigger, Dictionary());
    CountOneMore(DictionaryAt(userTriggers, trigger), eventId);

    if (!event)
        return;
    const Dictionary limits = DictionaryAt(event, "limits");
    const auto isLimited = [&](std::string_view key) { return limits && limits.Has(key); };
    const Dictionary ofTriggers = DictionaryAt(limits, "triggers");
    // The server hears only of showings that matter for a timer, a cooldown or a limit. If an
    // event's sole limit is {"triggers": {"shop": 2}}, a showing at "shop" is reported and one at
    // "map" isn't.
    if (!event.Has("ts") && !event.Has("cooldown") && !isLimited("total") && !isLimited("session") &&
        !(ofTriggers && ofTriggers.Has(trigger)))
        return;
    const Dictionary report{{"ts", now}, {"trigger", trigger}, {"id", eventId}};
    if (event.Has("ts"))
        report.Set("hasTimer", true);
    fireAndForget("seen", report);
}

void CustomerRelationshipManagerV2::markComplete(const std::string &trigger, const std::string &eventId,
                                                 const Dictionary &analytics, const Value &actionIds) {
    const Dictionary event = DictionaryAt(events, eventId);
    analyticsHelper->TrackEvent(CRMv2Event::PROMO_COMPLETED, trigger, eventId, event, analytics);
    CountOneMore(userCompletes, eventId);
    // Leaves before the action ids are read, so they are recorded only for an event that is still
    // known and has one of these keys.
    if (!event || (!event.Has("completes") && !event.Has("actionIds")))
        return;
    const Dictionary report{{"trigger", trigger}, {"id", eventId}};
    std::vector<std::string> ids;
    // Anything but a list counts as an empty one.
    for (const Value &given : actionIds.IsList() ? actionIds.AsList() : List()) {
        const auto id = TryConvert<int32_t>(given);
        // Ids that aren't numbers are skipped. [7, "x", 9] records 7 and 9 as completed and
        // reports "7,9".
        if (!id)
            continue;
        userCompletedActions.Add(*id);
        ids.push_back(ToText(*id));
    }
    if (!ids.empty())
        report.Set("actionIds", Join(",", ids));
    fireAndForget("completed", report);
}

void CustomerRelationshipManagerV2::fireAndForget(std::string_view path, const Dictionary &body) {
    // Has no callback, so a failure goes unnoticed and nothing is sent again. The local counts
    // have been raised before and are kept by mergeAndTakeMax().
    network.Load(net::NetworkRequest({.url = baseUrl + std::string(path),
                                      .method = net::NetworkRequestMethod::Post,
                                      .contentType = std::string(net::NetworkRequest::ContentTypeJson),
                                      .body = body}));
}

// --- Functions of the newer campaigns ---

constexpr const char *notImplemented = "Not implemented for CRM V2";

const CustomerRelationshipManager::PendingPurchaseMap &CustomerRelationshipManagerV2::PendingPurchases() const {
    // There is no empty map to fall back on: callers must know which of the managers they have
    // before using these functions.
    throw NotImplementedError(notImplemented);
}

void CustomerRelationshipManagerV2::CheckForActions(const std::string &,
                                                    Delegate<void(const v3::actions::CustomerRelationshipActions &)>,
                                                    Delegate<void(const APIError &)>) {
    throw NotImplementedError(notImplemented);
}

// Throws as well instead of returning false, so it can't serve to find out which manager is in
// use.
bool CustomerRelationshipManagerV2::IsInitialized() const { throw NotImplementedError(notImplemented); }

void CustomerRelationshipManagerV2::Describe(TypeDescription<CustomerRelationshipManagerV2> type) {
    type.Constructor<environment::Environment &, system::SystemServices &, backend::Backend &, net::Network &,
                     state::StateManager &, analytics::Analytics &, cache::CacheManager &, util::GSSceneObjectFactory &,
                     dlc::DLC &, configurationv2::ConfigurationV2 &, analytics::AnalyticsInnerTracker &>();
}
DESCRIBED_TYPE(CustomerRelationshipManagerV2, "gs.crm.CustomerRelationshipManagerV2")

}
