/*
 * Turns a recurrence rule given as a dictionary into the typed fields of a RecurrencePattern. The
 * constructor first runs a check over the whole rule for missing parts and wrong types, so the
 * readers after it can take texts, numbers and lists without testing their kinds again. The
 * readers then convert dates, week days and number lists, and log what they can't use. A bad list
 * entry costs only that entry, but an unreadable date clears `valid`. A last check needs the
 * converted values, because it asks whether anything is left that ends the rule.
 */
#include "GameServices/quest/recurrence/RecurrencePattern.h"

#include "Foundation/Text.h"
#include "GameServices/expr/ValueText.h"
#include "GameServices/log/Logger.h"
#include "GameServices/quest/recurrence/Recurrence.h"

namespace gs::quest {

namespace {

log::DefaultLogger RuleLog() { return LoggerFactory::GetLogger("gs.quest.RecurrencePattern"); }

// Ties a rule key to the member that it fills and to the range of its entries. With
// `countsFromEnd`, the range applies to the absolute value, so -1 is allowed wherever 1 is.
struct NumberList {
    std::string_view key;
    std::vector<int32_t> RecurrencePattern::*member;
    int32_t least;
    int32_t most;
    bool countsFromEnd;
};
// Both the type check and the constructor walk this table, so a list added here is checked and
// read with no further code.
constexpr NumberList numberLists[] = {
    {"byWeekNo", &RecurrencePattern::byWeekNo, 1, 53, true},
    {"byYearDay", &RecurrencePattern::byYearDay, 1, 366, true},
    {"byMonthDay", &RecurrencePattern::byMonthDay, 1, 31, true},
    {"byMonth", &RecurrencePattern::byMonth, 1, 12, false},
    {"byHour", &RecurrencePattern::byHour, 0, 23, false},
    {"byMinute", &RecurrencePattern::byMinute, 0, 59, false},
    {"bySecond", &RecurrencePattern::bySecond, 0, 59, false},
    {"bySetPos", &RecurrencePattern::bySetPos, 1, 366, true},
};

constexpr std::string_view lacksEnd =
    "Invalid argument: A recurrence rule MUST contain either a 'count' or 'until' rule part.";

// Returns the first mistake in the rule. Returns an empty text if all parts are there and have the right types.
std::string FirstFaultOf(const Dictionary &rule) {
    if (!rule)
        return "Invalid argument: Pattern is null.";
    // A missing key is no fault here, so required parts such as "start" and "freq" need their own
    // test with Has.
    const auto isNot = [&](std::string_view key, bool (Value::*isKind)() const) {
        return rule.Has(key) && !(rule[key].*isKind)();
    };
    if (!rule.Has("start") || isNot("start", &Value::IsText))
        return "Invalid argument: A recurrence rule MUST contain a 'start' rule part. And 'start' must be String.";
    if (!rule.Has("until") && !rule.Has("count"))
        return std::string(lacksEnd);
    if (isNot("until", &Value::IsText))
        return "Invalid argument: 'until' MUST be a String.";
    if (isNot("count", &Value::IsNumber))
        return "Invalid argument: 'count' MUST be an int.";
    if (isNot("wkst", &Value::IsText))
        return "Invalid argument: 'wkst' MUST be a String.";
    if (isNot("duration", &Value::IsText))
        return "Invalid argument: 'duration' MUST be a String.";
    if (isNot("byDay", &Value::IsList) ||
        std::ranges::any_of(numberLists, [&](const NumberList &list) { return isNot(list.key, &Value::IsList); }))
        return "Invalid argument: 'by' rules MUST be defined as an Array.";
    if (isNot("interval", &Value::IsNumber))
        return "Invalid argument: 'interval' MUST be an int.";
    if (!rule.Has("freq") || isNot("freq", &Value::IsText))
        return "Invalid argument: A recurrence rule MUST contain a 'freq' rule part. And 'freq' must be String";
    // The name is compared in upper case, so "monthly" passes as "MONTHLY". The constructor
    // repeats the conversion when it stores the text.
    if (const std::string freq = ToUpper(rule["freq"].AsText()); !Recurrence::IsFrequency(freq))
        return Format("Invalid FREQ rule part '{0}' in recurrence rule", freq);
    return {};
}

// Halves go to the even neighbour, so 2.5 becomes 2 and 3.5 becomes 4. Numbers outside the range
// of int32_t wrap around.
int32_t NearestInt32(const Value &number) { return Wrap<int32_t>(RoundHalfEven(Convert<double>(number))); }

// A missing date gives DateTime() and leaves `valid` alone; an unreadable one gives the same date
// but clears the flag. The flag is never set to true here, so a later good date can't hide an
// earlier bad one.
DateTime ReadRuleDate(const Value *text, bool &valid) {
    if (!text)
        return {};
    if (const std::optional<DateTime> date = DateTime::TryParse(text->AsText()))
        return date->WithKind(DateTimeKind::Unspecified);
    RuleLog().Warn(
        "Invalid argument: Date string {0} is not formated correctly. Format MUST match 'yyyy/mm/dd hh:mm:ss'",
        text->AsText());
    valid = false;
    return {};
}

std::vector<WeekDay> ReadWeekDays(const Value *entries) {
    std::vector<WeekDay> days;
    for (const Value &entry : entries ? entries->AsList() : List()) {
        // The try block is inside the loop, so an entry that WeekDay rejects is logged and the
        // ones after it are still read.
        try {
            days.emplace_back(entry.AsText());
        } catch (const Error &) {
            RuleLog().Warn("Illegal argument: '{0}' is not a valid week day.", expr::TextOf(entry));
        }
    }
    return days;
}

std::vector<int32_t> ReadNumbers(const Value *entries, const NumberList &list) {
    std::vector<int32_t> numbers;
    for (const Value &entry : entries ? entries->AsList() : List()) {
        // The 64-bit type lets std::abs take the lowest int32_t, whose absolute value doesn't fit
        // into 32 bits.
        const int64_t number = entry.IsNumber() ? NearestInt32(entry) : 0;
        const int64_t size = list.countsFromEnd ? std::abs(number) : number;
        // For "byMonthDay", -1 has the size 1 and is kept as -1, while 0 and 32 are left out. For
        // "byHour", -1 is compared as it is and fails. IsNumber is tested again because the 0 that
        // stands in for other kinds would pass as an hour.
        if (entry.IsNumber() && size >= list.least && size <= list.most)
            numbers.push_back(int32_t(number));
        else
            RuleLog().Warn("Illegal argument: '{0}' is not a valid value in {1} List.", expr::TextOf(entry), list.key);
    }
    return numbers;
}

}

RecurrencePattern::RecurrencePattern(const Dictionary &rule) {
    if (const std::string fault = FirstFaultOf(rule); !fault.empty()) {
        RuleLog().Warn("{0}", fault);
        return;
    }
    // Must come before the dates are read, since ReadRuleDate can clear the flag.
    valid = true;
    start = ReadRuleDate(rule.Find("start"), valid);
    until = ReadRuleDate(rule.Find("until"), valid);
    interval = rule.Has("interval") ? NearestInt32(rule["interval"]) : -1;
    count = rule.Has("count") ? NearestInt32(rule["count"]) : -1;
    // A missing count is also stored as -1, so only Has tells "no count" from an explicit -1. The
    // explicit one becomes the largest int32_t, which keeps it from failing the check for an end
    // below.
    infinite = rule.Has("count") && count == -1;
    if (infinite)
        count = std::numeric_limits<int32_t>::max();
    freq = ToUpper(rule["freq"].AsText());
    if (rule.Has("wkst")) {
        weekStartDay = rule["wkst"].AsText();
        // An unknown code is only logged: the text stays in `weekStartDay`, and the pattern stays
        // valid.
        if (!WeekDay::FromCode(*weekStartDay))
            RuleLog().Warn("Illegal argument: '{0}' is not a valid week start day.", *weekStartDay);
    }
    if (rule.Has("duration"))
        duration.emplace(rule["duration"].AsText());
    byDay = ReadWeekDays(rule.Find("byDay"));
    for (const NumberList &list : numberLists)
        this->*list.member = ReadNumbers(rule.Find(list.key), list);

    // Having the key "until" or "count" was enough for the first check. A rule with a count of -2
    // and no "until" passes that one and is stopped here.
    if (until == DateTime() && count < 0) {
        RuleLog().Warn(lacksEnd);
        valid = false;
    }
}

}
