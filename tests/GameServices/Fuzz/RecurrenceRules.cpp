/*
 * Turns the fuzzer's bytes into a recurrence rule and a current date, evaluates the one at the
 * other and aborts if the dates break a promise. The bytes are taken in a fixed order, the rule
 * first and then the date, so an input gives the same case on each run. Errors are accepted from
 * the evaluation but not from the reading of the rule, which happens outside the try block.
 */
#include "Foundation/Fuzzing.h"
#include "GameServices/log/LogManager.h"
#include "GameServices/quest/recurrence/Recurrence.h"

#include <algorithm>
#include <cstdlib>

using namespace gs::quest;

static DateTime TakeDate(FuzzedBytes &bytes) { return DateTime(bytes.NumberFrom<int64_t>(0, DateTime::MaxTicks)); }

static Dictionary TakeRule(FuzzedBytes &bytes) {
    // The shift by 0 to 63 bits makes small intervals as likely as huge ones: a shift by 56 leaves
    // -128 to 127.
    const Dictionary rule{
        {"start", ToText(TakeDate(bytes), "s")},
        {"freq", bytes.OneOf({"SECONDLY", "MINUTELY", "HOURLY", "DAILY", "WEEKLY", "MONTHLY", "YEARLY"})},
        {"count", bytes.Number<int8_t>()},
        {"interval", bytes.Number<int64_t>() >> bytes.NumberFrom(0, 63)},
        {"wkst", bytes.OneOf({"SU", "MO", "?"})},
        {"duration", bytes.Text(20)}};
    if (bytes.Flag())
        rule.Set("until", ToText(TakeDate(bytes), "s"));
    for (const std::string_view key :
         {"byDay", "byMonth", "byMonthDay", "byYearDay", "byWeekNo", "byHour", "byMinute", "bySecond", "bySetPos"}) {
        const List entries;
        for (int left = bytes.NumberFrom(0, 3); left > 0; --left) {
            const int8_t number = bytes.Number<int8_t>();
            // Dividing by 16 keeps the ordinal of a weekday between -8 and 7. For example, 37
            // gives "2SU" or "2FR", and 5 gives an ordinal of zero.
            entries.Add(key == "byDay" ? Value(ToText(number / 16) + bytes.OneOf({"SU", "FR"})) : number);
        }
        rule.Set(key, entries);
    }
    return rule;
}

// Reading a rule never throws. Evaluating it never hangs: it throws an Error, or gives sorted dates, none before the
// rule's start and no more than its count.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t *data, size_t size) {
    static const ManualClock clock;
    gs::log::LogManager::SetCurrent(std::make_shared<gs::log::NullLogManager>());
    FuzzedBytes bytes(data, size);
    const RecurrencePattern pattern(TakeRule(bytes));
    const DateTime now = TakeDate(bytes);
    try {
        const std::vector<DateTime> dates = Recurrence::Evaluate(pattern, 0, now).dates;
        // A negative count sets no limit here, so the number of dates is compared only from zero
        // upwards.
        if (!std::ranges::is_sorted(dates) || (!dates.empty() && dates.front() < pattern.start) ||
            (pattern.count >= 0 && std::ssize(dates) > pattern.count))
            std::abort();
        Recurrence::InRecurrence(now, dates, pattern.duration);
    } catch (const Error &) {
    }
    return 0;
}
