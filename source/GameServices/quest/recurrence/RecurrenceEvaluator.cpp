/*
 * Expands a rule in its own local time and converts the dates found to UTC at the end. Expand
 * walks from period to period; for each, GetCandidates starts with the period's date and lets one
 * list of the rule after another multiply, move or filter it. Keep then takes over the candidates
 * that lie within the rule's start, end and count. An evaluator serves a single evaluation, and
 * all its periods draw on one budget of candidates.
 */
#include "GameServices/quest/recurrence/RecurrenceEvaluator.h"

#include "GameServices/quest/recurrence/CalendarUtils.h"
#include "GameServices/quest/recurrence/DateTimeError.h"
#include "GameServices/quest/recurrence/Recurrence.h"

namespace gs::quest {

namespace {

// Fixed lengths work because the evaluator calculates in local time: a daily rule keeps its time
// of day when the clocks change.
constexpr std::pair<std::string_view, int64_t> secondsOfPeriod[] = {
    {Recurrence::Secondly, 1},   {Recurrence::Minutely, 60},       {Recurrence::Hourly, 3600},
    {Recurrence::Daily, 86'400}, {Recurrence::Weekly, 7 * 86'400},
};

// Returns the date at this position: 1 is the first, -1 the last.
std::optional<DateTime> AtPosition(const std::vector<DateTime> &dates, int64_t position) {
    // Of five dates, -1 gives index 4 and -6 gives -1, which is no date. Position 0 gives the
    // index just past the end, so it finds nothing either.
    const int64_t index = position > 0 ? position - 1 : std::ssize(dates) + position;
    return index >= 0 && index < std::ssize(dates) ? std::optional(dates[size_t(index)]) : std::nullopt;
}

// Returns all days with this weekday in the period: the month or year of `date`. dayOfPeriod says which of its days
// `date` is, counted from 1.
std::vector<DateTime> WeekDaysOfPeriod(const DateTime &date, int dayOfPeriod, int periodDays, DayOfWeek weekDay) {
    // The first such weekday on or after the date, which may lie beyond the period. If the 15th is
    // a Wednesday and Mondays are wanted, this is 20; the loop goes back to (20 - 1) % 7 + 1 = 6
    // and gives 6, 13, 20 and 27.
    const int someDay = dayOfPeriod + CalendarUtils::DaysBetween(date.DayOfWeek(), weekDay);
    std::vector<DateTime> days;
    for (int day = (someDay - 1) % 7 + 1; day <= periodDays; day += 7)
        days.push_back(date.AddDays(day - dayOfPeriod));
    return days;
}

}

RecurrenceEvaluator::Results RecurrenceEvaluator::Evaluate(const RecurrencePattern &pattern,
                                                           std::string_view timeZoneId,
                                                           std::optional<DateTime> currentDate) {
    return EvaluateCore(pattern, TimeZone::Find(timeZoneId).value_or(TimeZone()), {}, currentDate);
}

RecurrenceEvaluator::Results RecurrenceEvaluator::Evaluate(const RecurrencePattern &pattern, int32_t offsetMinutes,
                                                           std::optional<DateTime> currentDate) {
    return EvaluateCore(pattern, TimeZone(), TimeSpan::FromMinutes(offsetMinutes), currentDate);
}

RecurrenceEvaluator::Results RecurrenceEvaluator::Evaluate(const RecurrencePattern &pattern) {
    return EvaluateCore(pattern, Clock::Current().Zone(), {}, std::nullopt);
}

RecurrenceEvaluator::Results RecurrenceEvaluator::EvaluateCore(const RecurrencePattern &pattern, const TimeZone &zone,
                                                               TimeSpan shift, std::optional<DateTime> currentDate) {
    if (!pattern.valid)
        return {};
    // A Local date has to become UTC first, as the rule's zone is applied to UTC. The shift is
    // added after the zone here, and so is taken off before it below.
    if (currentDate)
        currentDate =
            zone.ToLocal(currentDate->Kind() == DateTimeKind::Local ? currentDate->ToUtc() : *currentDate) + shift;
    RecurrenceEvaluator evaluator(pattern, currentDate);
    evaluator.Expand();
    // The dates of one period can lie among those of another, for instance when a week number
    // moves them, so sorting each period is not enough.
    std::ranges::sort(evaluator.results.dates);
    for (DateTime &date : evaluator.results.dates)
        date = zone.ToUtc(date - shift);
    return std::move(evaluator.results);
}

// Keeps only a reference to the pattern, which must outlive the evaluator.
RecurrenceEvaluator::RecurrenceEvaluator(const RecurrencePattern &pattern, std::optional<DateTime> now)
    : pattern(pattern), now(now),
      weekStart(WeekDay::FromCode(pattern.weekStartDay.value_or("")).value_or(calendarWeekStartDay)) {}

void RecurrenceEvaluator::Expand() {
    const DateTime first = pattern.infinite ? SkipPastPeriods() : pattern.start;
    int32_t emptyPeriods = 0;
    for (std::optional period = first; period && !IsCountReached(); period = Increment(*period)) {
        // A period exactly seven days after the first still counts, so a weekly rule expands two
        // periods and a daily one eight.
        if (pattern.infinite && *period - first > TimeSpan::FromDays(maxDaysForInfinitePattern))
            return;
        Dates candidates = GetCandidates(*period);
        if (candidates.empty()) {
            if (++emptyPeriods > maxIncrementCount)
                return;
            continue;
        }
        emptyPeriods = 0;
        // Keep stops at the first candidate that is too late, and the check after it takes the
        // last one for the latest. Both need ascending order.
        std::ranges::sort(candidates);
        Keep(candidates);
        if (IsPastUntil(candidates.back()))
            return;
    }
}

DateTime RecurrenceEvaluator::SkipPastPeriods() {
    DateTime current = pattern.start;
    if (!now || *now <= current)
        return current;
    if (const std::optional<TimeSpan> length = PeriodLength()) {
        // The 1 taken off makes a period that begins right now the next one, not the current one.
        // For a daily rule that began exactly 10 days ago, this skips 9 periods and not 10.
        const int64_t skipped = ((*now - current).Ticks() - 1) / length->Ticks();
        results.recurrenceCount = int32_t(std::min<int64_t>(skipped, pattern.count - maxCandidates));
        return current + TimeSpan::FromTicks(skipped * length->Ticks());
    }
    // Months and years have to be walked one by one. The loop ends at the last period that began
    // before now, or at the end of the calendar.
    for (std::optional<DateTime> next; (next = Increment(current)) && *next < *now; current = *next)
        ++results.recurrenceCount;
    return current;
}

void RecurrenceEvaluator::Keep(const Dates &candidates) {
    for (const DateTime &candidate : candidates) {
        if (IsPastUntil(candidate) || IsCountReached())
            return;
        // The first period can hold dates before the rule's start: a weekly rule that starts on a
        // Wednesday may also name Monday.
        if (candidate < pattern.start)
            continue;
        results.dates.push_back(candidate);
        results.recurrenceCount += now && candidate < *now;
    }
}

std::optional<TimeSpan> RecurrenceEvaluator::PeriodLength() const {
    constexpr int64_t wholeCalendar = DateTime::MaxTicks / TimeSpan::TicksPerSecond + 1;
    // An interval below 1 counts as 1, or the expansion would never advance. The cap is longer
    // than the whole calendar, so a huge interval cannot overflow, and Increment finds no next
    // period.
    for (const auto &[frequency, seconds] : secondsOfPeriod)
        if (pattern.freq == frequency)
            return TimeSpan::FromSeconds(std::min(seconds * std::max(pattern.interval, 1), wholeCalendar));
    return std::nullopt;
}

std::optional<DateTime> RecurrenceEvaluator::Increment(const DateTime &date) const {
    if (const std::optional<TimeSpan> length = PeriodLength())
        return *length <= DateTime::MaxValue() - date ? std::optional(date + *length) : std::nullopt;
    const int64_t months = int64_t(std::max(pattern.interval, 1)) * (pattern.freq == Recurrence::Yearly ? 12 : 1);
    // The months up to December of the calendar's last year: 14 from October of the year before
    // it. Checking first keeps AddMonths within the calendar.
    const int monthsLeft = (DateTime::MaxValue().Year() - date.Year()) * 12 + 12 - date.Month();
    return months <= monthsLeft ? std::optional(date.AddMonths(int(months))) : std::nullopt;
}

RecurrenceEvaluator::Dates RecurrenceEvaluator::GetCandidates(const DateTime &period) {
    using namespace CalendarUtils;
    // Charges the period itself, so a rule without any lists uses up the budget too.
    Spend(1);
    Dates dates{period};
    // Each entry moves the date that the entry before it has moved. So a 31st that February has cut to the 28th stays
    // the 28th in later months.
    Vary(dates, pattern.byMonth,
         [](DateTime &date, int month, Dates &out) { out.push_back(date = SetMonth(date, month)); });
    Vary(dates, pattern.byWeekNo, [&](DateTime &date, int week, Dates &out) {
        out.push_back(date = SetWeekNo(date, GetAbsWeekNo(date, week, weekStart), weekStart));
    });
    Vary(dates, pattern.byYearDay,
         [](const DateTime &date, int day, Dates &out) { out.push_back(SetYearDay(date, GetAbsYearDay(date, day))); });
    Vary(dates, pattern.byMonthDay, [](const DateTime &date, int entry, Dates &out) {
        // Drops days that the month lacks: in April both 31 and -31, which resolves to 0.
        if (const int day = GetAbsMonthDay(date, entry); day >= 1 && day <= Monthdays[size_t(date.Month() - 1)])
            out.push_back(date.AddDays(day - date.Day()));
    });
    Vary(dates, pattern.byDay, [&](const DateTime &date, const WeekDay &weekDay, Dates &out) {
        // Without a list of days, weekdays add dates; with one, they only filter. Day 13 together
        // with Friday leaves just the Fridays that are a 13th.
        if (pattern.byYearDay.empty() && pattern.byMonthDay.empty())
            std::ranges::copy(GetAbsWeekDays(date, weekDay), std::back_inserter(out));
        else if (weekDay == WeekDay::getWeekDay(date))
            out.push_back(date);
    });
    Vary(dates, pattern.byHour,
         [](const DateTime &date, int hour, Dates &out) { out.push_back(date.AddHours(hour - date.Hour())); });
    Vary(dates, pattern.byMinute,
         [](const DateTime &date, int minute, Dates &out) { out.push_back(date.AddMinutes(minute - date.Minute())); });
    Vary(dates, pattern.bySecond,
         [](const DateTime &date, int second, Dates &out) { out.push_back(date.AddSeconds(second - date.Second())); });
    if (pattern.bySetPos.empty())
        return dates;

    // Positions count in order of time, but the lists may name their entries in any order. With
    // Monday to Friday in a monthly rule, position -1 then picks the month's last working day.
    std::ranges::sort(dates);
    Spend(pattern.bySetPos.size());
    Dates chosen;
    for (const int32_t position : pattern.bySetPos)
        if (const std::optional<DateTime> date = AtPosition(dates, position))
            chosen.push_back(*date);
    return chosen;
}

template <typename Entry, typename AddVariants>
void RecurrenceEvaluator::Vary(Dates &dates, const std::vector<Entry> &entries, AddVariants addVariants) {
    if (entries.empty())
        return;
    Dates variants;
    for (DateTime &date : dates) {
        for (const Entry &entry : entries) {
            const size_t before = variants.size();
            addVariants(date, entry, variants);
            // An entry that adds nothing still costs 1, so a rule whose filters reject everything
            // cannot run on for free.
            Spend(std::max<size_t>(variants.size() - before, 1));
        }
    }
    dates = std::move(variants);
}

RecurrenceEvaluator::Dates RecurrenceEvaluator::GetAbsWeekDays(const DateTime &date, const WeekDay &weekDay) const {
    using CalendarUtils::DaysBetween;
    const auto day = DayOfWeek(WeekDay::GetCalendarDay(weekDay));
    Dates days;
    if (pattern.freq == Recurrence::Daily) {
        if (date.DayOfWeek() == day)
            days = {date};
    } else if (pattern.freq == Recurrence::Weekly || !pattern.byWeekNo.empty()) {
        // Measures both days from the start of the week, to stay within it. From a Thursday to
        // Sunday is 6 - 3 = 3 days ahead if weeks start on Monday, but 0 - 4 = 4 days back if they
        // start on Sunday.
        days = {date.AddDays(DaysBetween(weekStart, day) - DaysBetween(weekStart, date.DayOfWeek()))};
    } else if (pattern.freq == Recurrence::Monthly || !pattern.byMonth.empty()) {
        days = WeekDaysOfPeriod(date, date.Day(), DateTime::DaysInMonth(date.Year(), date.Month()), day);
    } else if (pattern.freq == Recurrence::Yearly) {
        days = WeekDaysOfPeriod(date, date.DayOfYear(), CalendarUtils::isLeapYear(date.Year()) ? 366 : 365, day);
    }
    if (weekDay.GetOffset() == 0)
        return days;
    // In a monthly rule, offset 2 is the second such weekday and -1 the last. A month without a
    // fifth one gives no date for 5.
    const std::optional<DateTime> chosen = AtPosition(days, weekDay.GetOffset());
    return chosen ? Dates{*chosen} : Dates();
}

// The exception leaves Evaluate without any results, even if earlier periods had given dates.
void RecurrenceEvaluator::Spend(size_t candidates) {
    if ((candidatesLeft -= int64_t(candidates)) < 0)
        throw DateTimeError("The recurrence rule has too many dates");
}

}
