#include "GameServices/crm/CustomerRelationshipEvents.h"
#include "GameServices/crm/CustomerRelationshipManagerV2.h"

#include "Foundation/Text.h"
#include "Foundation/Time.h"
#include "Foundation/TimeLeft.h"
#include "Foundation/Uri.h"
#include "GameServices/backend/Backend.h"
#include "GameServices/configurationv2/ConfigurationV2.h"
#include "GameServices/crm/EventCounters.h"
#include "GameServices/expr/ExpressionEvaluator.h"
#include "GameServices/expr/ValueText.h"
#include "GameServices/expr/pattern/Evaluator.h"
#include "GameServices/state/StateManager.h"
#include "GameServices/system/DeviceInfo.h"

#include <algorithm>

// Which campaign of CustomerRelationshipManagerV2 comes at a trigger. The trigger says how to choose among its events:
//
//     {"type": "rand", "events": [{"id": "spring", "weight": 3}, ...]}   by chance
//     {"type": "seq", "events": ["spring", ...]}                         in turn
//     {"type": "wat", "events": ["spring", ...]}                         all of them, one after the other
//
// An event says when it is valid; each key may be missing, and times are in milliseconds since 1970:
//
//     "startTime"                     the beginning
//     "endTime", "ts"                 the end, whichever comes first
//     "runTime"                       how many milliseconds after it was first chosen the event ends: that time becomes
//                                     its "ts". If "assignmentEndtime" is true, its "endTime" is then removed
//     "actionIds"                     not once the player has done any of these
//     "completes"                     how often he can complete it; 0 for always
//     "cooldown"                      milliseconds between two showings
//     "limits"                        how often it is shown: {"total": 3, "session": 1, "triggers": {"map_entry": 2}}
//     "delay"                         {"map_entry": 2}: not before the third time at that trigger
//     "clientLimitations"             conditions, such as "state.unlockedLevel >= 30": see HoldsClientLimitations()
//     "linkedTrigger"                 only while there is an event at that other trigger
//
// and what it shows:
//
//     "overrides"                     changes for one trigger: {"map_entry": [[["data", "link"], "..."]]}
//     "data"                          its "link" may have templates, such as {{clientId}}: see FillLink(). If an app
//                                     for its "appScheme" is installed, its "deeplink" is the link
namespace gs::crm {

using data::Data;

// How many triggers may depend on each other in a chain, by "linkedTrigger". An event isn't valid if its chain is
// longer or leads back to itself.
static constexpr size_t maxTriggersInCheck = 4;

static std::optional<int64_t> NumberAt(const Dictionary &event, std::string_view key) {
    const Value value = ValueAt(event, key);
    return value.IsNull() ? std::nullopt : std::optional(Convert<int64_t>(value));
}

CustomerRelationshipManagerV2::Event CustomerRelationshipManagerV2::checkForEvent(const std::string &trigger) {
    return innerCheckForEvent(trigger, false);
}

bool CustomerRelationshipManagerV2::isEventAvailable(const std::string &trigger) {
    return innerCheckForEvent(trigger, true) != nullptr;
}

std::vector<std::string> CustomerRelationshipManagerV2::GetAvailableTriggers() {
    std::vector<std::string> names;
    for (const auto &[trigger, entry] : triggers ? triggers : Dictionary())
        names.emplace_back(trigger);
    return names;
}

CustomerRelationshipManagerV2::Event CustomerRelationshipManagerV2::innerCheckForEvent(const std::string &trigger,
                                                                                       bool validation) {
    const Dictionary entry = DictionaryAt(triggers, trigger);
    if (!entry)
        return nullptr;
    triggersInCheck.push_back(trigger);
    Event selected;
    try {
        const auto type = Data::Opt<std::string>(entry, "type", "");
        const auto candidates = Data::Get<List>(entry, "events");
        if (type == "rand")
            selected = SelectAtRandom(trigger, candidates);
        else if (type == "seq")
            selected = SelectInTurn(trigger, candidates);
        else if (type == "wat")
            selected = SelectAll(trigger, candidates);
        if (!validation)
            CountOneMore(triggerCounts, trigger);
    } catch (...) {
        logger.Warn("Error during checkForEvent({0})", trigger, std::current_exception());
        selected = nullptr;
    }
    triggersInCheck.pop_back();
    return selected;
}

// --- Choosing ---

CustomerRelationshipManagerV2::Event CustomerRelationshipManagerV2::SelectAtRandom(const std::string &trigger,
                                                                                   const List &candidates) {
    std::vector<std::pair<std::string, int32_t>> kept;
    int64_t total = 0;
    for (const Value &candidate : candidates) {
        const auto id = Data::Get<std::string>(candidate, "id");
        if (!IsCandidate(id, trigger))
            continue;
        kept.emplace_back(id, Data::Opt<int32_t>(candidate, "weight", 0));
        total += kept.back().second;
    }
    if (total < 1)
        return nullptr;
    int64_t draw = sys.RandomInt(0, int32_t(std::min<int64_t>(total, INT32_MAX)));
    for (const auto &[id, weight] : kept) {
        draw -= weight;
        if (draw < 0)
            return buildDefaultCustomerRelationshipEvent(trigger, id);
    }
    return nullptr;
}

CustomerRelationshipManagerV2::Event CustomerRelationshipManagerV2::SelectInTurn(const std::string &trigger,
                                                                                 const List &candidates) {
    for (size_t left = candidates.Count(); left > 0; --left) {
        const Value first = candidates[0];
        candidates.RemoveAt(0);
        candidates.Add(first);
        const auto id = Convert<std::string>(first);
        if (IsCandidate(id, trigger))
            return buildDefaultCustomerRelationshipEvent(trigger, id);
    }
    return nullptr;
}

CustomerRelationshipManagerV2::Event CustomerRelationshipManagerV2::SelectAll(const std::string &trigger,
                                                                              const List &candidates) {
    std::deque<Dictionary> prepared;
    for (const Value &candidate : candidates) {
        const auto id = Convert<std::string>(candidate);
        if (!IsCandidate(id, trigger))
            continue;
        try {
            prepared.push_back(prepareEvent(id, trigger));
            prepared.back().Set("__id", id);
        } catch (...) {
            Drop(id);
        }
    }
    if (prepared.empty())
        return nullptr;
    return std::make_shared<WaterfallCustomerRelationshipEvent>(*this, sys, trigger, std::move(prepared),
                                                                *popupFactory);
}

CustomerRelationshipManagerV2::Event
CustomerRelationshipManagerV2::buildDefaultCustomerRelationshipEvent(const std::string &trigger,
                                                                     const std::string &eventId) {
    try {
        const Dictionary prepared = prepareEvent(eventId, trigger);
        if (!popupFactory->filesValid(popupFactory->getFilesForEvent(prepared)))
            return nullptr;
        return std::make_shared<HostsideCustomerRelationshipEvent>(*this, sys, trigger, eventId, prepared,
                                                                   *popupFactory);
    } catch (...) {
        Drop(eventId);
        return nullptr;
    }
}

// Removes the event, and logs the current exception: must be called in a catch block.
void CustomerRelationshipManagerV2::Drop(const std::string &eventId) {
    logger.Warn("Error loading promo {0}", eventId, std::current_exception());
    events.Remove(eventId);
}

// --- Validity ---

bool CustomerRelationshipManagerV2::IsCandidate(const std::string &eventId, const std::string &trigger) {
    try {
        // Also checks the event's pictures, which may still be loading.
        return isEventValid(eventId, trigger) &&
               popupFactory->filesValid(popupFactory->getFilesForEvent(DictionaryAt(events, eventId)));
    } catch (...) {
        Drop(eventId);
    }
    return false;
}

bool CustomerRelationshipManagerV2::isEventValid(const std::string &eventId, const std::string &trigger) {
    const Dictionary event = DictionaryAt(events, eventId);
    if (!event)
        return false;
    const int64_t now = ServersTime::Now().UnixMilliseconds();
    if (now < NumberAt(event, "startTime").value_or(now) || NumberAt(event, "endTime").value_or(now) < now ||
        NumberAt(event, "ts").value_or(now) < now)
        return false;
    return IsWithinLimits(eventId, trigger, event) && HoldsClientLimitations(event) && HoldsLinkedTrigger(event);
}

bool CustomerRelationshipManagerV2::IsWithinLimits(const std::string &eventId, const std::string &trigger,
                                                   const Dictionary &event) const {
    const List actionIds = Data::Opt<List>(event, "actionIds", nullptr);
    for (const Value &actionId : actionIds ? actionIds : List()) {
        const Value id = Convert<int32_t>(actionId);
        if (std::ranges::count(userCompletedActions.Items(), id) > 0)
            return false;
    }
    const int64_t completes = NumberAt(event, "completes").value_or(0);
    if (completes > 0 && CountOf(userCompletes, eventId) >= completes)
        return false;
    if (const auto cooldown = NumberAt(event, "cooldown");
        cooldown && TimeSince(CountOf(userCooldowns, eventId), ServersTime::Now().UnixMilliseconds()) < *cooldown)
        return false;

    const auto isReached = [&](const Dictionary &limits, std::string_view name, const Dictionary &counters) {
        const auto limit = NumberAt(limits, name);
        return limit && CountOf(counters, eventId) >= *limit;
    };
    const Dictionary limits = DictionaryAt(event, "limits");
    if (isReached(limits, "total", userTotal) || isReached(limits, "session", userSession) ||
        isReached(DictionaryAt(limits, "triggers"), trigger, DictionaryAt(userTriggers, trigger)))
        return false;
    return CountOf(triggerCounts, trigger) >= NumberAt(DictionaryAt(event, "delay"), trigger).value_or(0);
}

bool CustomerRelationshipManagerV2::HoldsClientLimitations(const Dictionary &event) const {
    const List limitations = Data::Opt<List>(event, "clientLimitations", nullptr);
    if (!limitations)
        return true;
    const Dictionary context{
        {"cooldowns", userCooldowns},
        {"promosCompleted", userCompletes},
        {"promosSeen", Dictionary{{"session", userSession}, {"total", userTotal}, {"triggers", userTriggers}}},
        {"state", stateManager.UserState()},
        {"currentTime", ServersTime::Now().UnixMilliseconds()},
        {"triggersSeen", triggerCounts},
        {"usedActionIds", userCompletedActions}};
    return std::ranges::all_of(limitations.Items(), [&](const Value &limitation) {
        try {
            return expr::pattern::DefaultEvaluator(Convert<std::string>(limitation), context).evaluateBoolean();
        } catch (...) {
            logger.Error("Error evaluating clientLimitation {0}", limitation, std::current_exception());
            return false;
        }
    });
}

bool CustomerRelationshipManagerV2::HoldsLinkedTrigger(const Dictionary &event) {
    const Value linked = ValueAt(event, "linkedTrigger");
    if (linked.IsNull())
        return true;
    const auto trigger = Convert<std::string>(linked);
    return triggersInCheck.size() < maxTriggersInCheck && std::ranges::count(triggersInCheck, trigger) == 0 &&
           isEventAvailable(trigger);
}

// --- Preparing events ---

Dictionary CustomerRelationshipManagerV2::prepareEvent(const std::string &eventId, const std::string &trigger) {
    const Dictionary stored = DictionaryAt(events, eventId);
    // The event's time begins now, even if the player doesn't see it yet.
    if (const auto runTime = NumberAt(stored, "runTime")) {
        stored.Set("ts", ServersTime::Now().UnixMilliseconds() + *runTime);
        stored.Remove("runTime");
        if (Data::Opt<bool>(stored, "assignmentEndtime", false))
            stored.Remove("endTime");
    }
    const Dictionary event = Data::Clone(stored);
    if (event.Has("overrides")) {
        const Value ofTrigger = ValueAt(DictionaryAt(event, "overrides"), trigger);
        if (ofTrigger.IsList())
            Data::ApplyDeltaInPlace(event, ofTrigger.AsList());
        event.Remove("overrides");
    }
    const Dictionary data = DictionaryAt(event, "data");
    if (!data)
        return event;
    const auto scheme = Lenient<std::string>(data, "appScheme");
    if (scheme && data.Has("deeplink") && sys.AppInstalled(*scheme))
        data.Set("link", data["deeplink"]);
    if (const auto link = Lenient<std::string>(data, "link"))
        data.Set("link", FillLink(*link, event, eventId, trigger));
    return event;
}

// The first "{{path.to.a.value}}" in the text: where it begins, and its length.
static std::optional<std::pair<size_t, size_t>> FindTemplate(std::string_view text, size_t from) {
    const auto belongs = [](char c) {
        return c == '_' || c == '.' || std::isalnum(uint8_t(c)) || std::isspace(uint8_t(c));
    };
    for (size_t begin = text.find("{{", from); begin != std::string_view::npos; begin = text.find("{{", begin + 1)) {
        size_t end = begin + 2;
        while (end < text.size() && belongs(text[end]))
            ++end;
        if (end > begin + 2 && text.substr(end, 2) == "}}")
            return std::pair(begin, end + 2 - begin);
    }
    return std::nullopt;
}

// Replaces the link's templates by their values. These are escaped, so that no new templates come in with them.
std::string CustomerRelationshipManagerV2::FillLink(std::string link, const Dictionary &event,
                                                    const std::string &eventId, const std::string &trigger) const {
    if (!FindTemplate(link, 0))
        return link;
    const system::DeviceInfo &device = sys.DeviceInfo();
    const Dictionary context{{"eventId", eventId},
                             {"clientId", ToValue(backend.ClientId())},
                             {"deviceId", ToValue(device.DeviceIdentifier())},
                             {"socialId", ToValue(stateManager.SocialId())},
                             {"currentTime", ServersTime::Now().UnixMilliseconds()},
                             {"appVersion", ToValue(sys.AppVersion())},
                             {"osVersion", ToValue(device.OsVersion())},
                             {"deviceModel", ToValue(device.DeviceModel())},
                             {"locale", ToValue(device.GameLocale())},
                             {"store", ToValue(device.Store())},
                             {"state", stateManager.UserState()},
                             {"config", configuration.Gs()},
                             {"event", event},
                             {"trigger", trigger},
                             {"analyticsCd", analyticsCd}};
    // A template within another is filled in first, and its value becomes a part of the outer one.
    while (FindTemplate(link, 0)) {
        for (auto found = FindTemplate(link, 0); found;) {
            const auto [begin, length] = *found;
            expr::ExpressionEvaluator expression(std::string_view(link).substr(begin + 2, length - 4));
            const Value value = expression.evaluate(nullptr, context);
            const std::string text = Uri::EscapeUriString(expr::TextOf(value));
            link.replace(begin, length, text);
            found = FindTemplate(link, begin + text.size());
        }
    }
    return link;
}

}
