/*
 * Finds the running occurrence among sorted starts: one search cuts off those after the date, a
 * second skips those whose end, from AddDuration, has passed.
 */
#include "GameServices/quest/recurrence/Recurrence.h"

#include <algorithm>
#include <ranges>

namespace gs::quest {

bool Recurrence::IsFrequency(std::string_view name) {
    constexpr std::string_view names[] = {Secondly, Minutely, Hourly, Daily, Weekly, Monthly, Yearly};
    return std::ranges::find(names, name) != std::end(names);
}

std::optional<DateTime> Recurrence::InRecurrence(const DateTime &date, const std::vector<DateTime> &dates,
                                                 const std::optional<Duration> &duration) {
    // Binary searches, as every check of the quests calls this. The dates ascend, and so do the ends.
    const auto begun = std::ranges::subrange(dates.begin(), std::ranges::upper_bound(dates, date));
    // An end equal to the date is not over yet. Without a duration, an occurrence runs only at the
    // very instant of its start.
    const auto isOver = [&](const DateTime &start) { return AddDuration(start, duration) < date; };
    const auto first = std::ranges::partition_point(begun, isOver);
    return first == begun.end() ? std::nullopt : std::optional(*first);
}

DateTime Recurrence::AddDuration(const DateTime &start, const std::optional<Duration> &duration) {
    if (!duration)
        return start;
    // Years and months go first, as their length depends on the date: 31 January plus one month
    // and one day is 1 March in a common year.
    return start.AddYears(duration->Year()).AddMonths(duration->Month()) + TimeSpan::FromDays(duration->Day()) +
           TimeSpan::FromHours(duration->Hour()) + TimeSpan::FromMinutes(duration->Minute()) +
           TimeSpan::FromSeconds(duration->Second());
}

}
