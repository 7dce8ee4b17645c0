/*
 * Turns a quest's recurrence rule into dates and finds the one that the current time falls in. The
 * rule is expanded in its own time zone, and the dates are cached by quest for up to a day. The
 * start found is handed to the quest's expressions as a local value.
 */
#include "Foundation/LastHeardTime.h"
#include "Foundation/Lenient.h"
#include "GameServices/quest/DefaultQuestManager.h"
#include "GameServices/quest/QuestConstants.h"
#include "GameServices/quest/recurrence/CalendarUtils.h"
#include "GameServices/quest/recurrence/Recurrence.h"
#include "GameServices/system/SystemServices.h"

namespace gs::quest {

static RecurrenceEvaluator::Results ExpandInItsZone(const RecurrencePattern &pattern, const Dictionary &rule,
                                                    const DateTime &now) {
    // A named zone wins over an offset.
    if (const std::string zone = Lenient<std::string>(rule, "timeZone").value_or(""); !zone.empty())
        return Recurrence::Evaluate(pattern, zone, now);
    Dictionary offset = DictionaryAt(rule, "timeZoneOffset");
    if (!offset)
        offset = {{"baseMin", -480}, {"DST", "US"}};
    // The offset is worked out for `now` and serves for all dates of this expansion.
    return Recurrence::Evaluate(pattern, DefaultQuestManager::ParseTimezoneOffset(offset, now), now);
}

std::optional<DateTime> DefaultQuestManager::CheckRecurrence(const std::string &id, const Dictionary &rule) {
    const int64_t now = LastHeardTime::Now();
    auto cached = questRecurrenceCache.find(id);
    // The cached dates are also replaced if the time has gone back, as it may with the first answer of the servers.
    if (cached == questRecurrenceCache.end() || now < cached->second.cachedAt ||
        now > cached->second.cachedAt + CalendarUtils::MS_PER_DAY) {
        const RecurrencePattern pattern(rule);
        auto [dates, count] = ExpandInItsZone(pattern, rule, CalendarUtils::UTCDateTimeFromUnixTimestamp(now));
        cached = questRecurrenceCache.insert_or_assign(id, Occurrences{std::move(dates), pattern.duration, now}).first;
        // Written only when the rule is expanded, so EvalLocals has to carry it over when it
        // replaces the variables.
        if (const Dictionary record = GetQuestState(id))
            variablesOf(record).Set(QuestConstants::RecurrenceCount, count);
    }
    return Recurrence::InRecurrence(CalendarUtils::UTCDateTimeFromUnixTimestamp(now), cached->second.dates,
                                    cached->second.duration);
}

Dictionary DefaultQuestManager::GetLocalDataForRecurrence(const Dictionary &definition, const std::string &id) {
    const Dictionary rule = DictionaryAt(definition, QuestConstants::Recurrence);
    const std::optional<DateTime> start = rule ? CheckRecurrence(id, rule) : std::nullopt;
    if (!start)
        return nullptr;
    return {{QuestConstants::RecurrenceStart, start->UnixMilliseconds()}};
}

int32_t DefaultQuestManager::ParseTimezoneOffset(const Dictionary &timeZoneOffset, const DateTime &date) {
    const auto shiftOn = [&](int month, int sunday) {
        return GetNthDayOfMonth(date.Year(), month, DayOfWeek::Sunday, sunday).AddHours(2);
    };
    // For 2024 the bounds are 10 March and 3 November, both at 02:00, so a date in July turns -480
    // into -420.
    const bool isSummer =
        Lenient<std::string>(timeZoneOffset, "DST") == "US" && shiftOn(3, 2) < date && date < shiftOn(11, 1);
    return Lenient<int32_t>(timeZoneOffset, "baseMin").value_or(0) + (isSummer ? 60 : 0);
}

DateTime DefaultQuestManager::GetNthDayOfMonth(int year, int month, DayOfWeek weekday, int n) {
    const DateTime first(year, month, 1);
    // March 2024 begins on a Friday: 2 days lead to the first Sunday, the 3rd, and n = 2 adds 7
    // for the 10th.
    return n <= 0 ? first : first.AddDays(CalendarUtils::DaysBetween(first.DayOfWeek(), weekday) + (n - 1) * 7);
}

}
