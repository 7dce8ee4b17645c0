#include "GameServices/quest/recurrence/Recurrence.h"

namespace gs::quest {

bool Recurrence::IsFrequency(std::string_view name) {
    constexpr std::string_view names[] = {Secondly, Minutely, Hourly, Daily, Weekly, Monthly, Yearly};
    return std::ranges::find(names, name) != std::end(names);
}

std::optional<DateTime> Recurrence::InRecurrence(const DateTime &date, const std::vector<DateTime> &dates,
                                                 const std::optional<Duration> &duration) {
    for (const DateTime &start : dates)
        if (start <= date && date <= AddDuration(start, duration))
            return start;
    return std::nullopt;
}

DateTime Recurrence::AddDuration(const DateTime &start, const std::optional<Duration> &duration) {
    if (!duration)
        return start;
    // Every check of the quests comes by here, and most last a few days.
    const bool hasMonths = duration->Year() != 0 || duration->Month() != 0;
    const DateTime inMonths = hasMonths ? start.AddYears(duration->Year()).AddMonths(duration->Month()) : start;
    return inMonths + TimeSpan::FromDays(duration->Day()) + TimeSpan::FromHours(duration->Hour()) +
           TimeSpan::FromMinutes(duration->Minute()) + TimeSpan::FromSeconds(duration->Second());
}

}
