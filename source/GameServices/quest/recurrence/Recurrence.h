#pragma once

#include "GameServices/quest/recurrence/RecurrenceEvaluator.h"

namespace gs::quest {

// The interface for recurrence rules: Evaluate gives the occurrences of a pattern, InRecurrence the one that is
// running.
class Recurrence : private RecurrenceEvaluator {
public:
    static constexpr std::string_view Secondly = "SECONDLY";
    static constexpr std::string_view Minutely = "MINUTELY";
    static constexpr std::string_view Hourly = "HOURLY";
    static constexpr std::string_view Daily = "DAILY";
    static constexpr std::string_view Weekly = "WEEKLY";
    static constexpr std::string_view Monthly = "MONTHLY";
    static constexpr std::string_view Yearly = "YEARLY";
    static bool IsFrequency(std::string_view name);

    using RecurrenceEvaluator::Evaluate;

    // The start of the first occurrence that the date lies in, both ends included. All are in UTC.
    static std::optional<DateTime> InRecurrence(const DateTime &date, const std::vector<DateTime> &dates,
                                                const std::optional<Duration> &duration);
    static DateTime AddDuration(const DateTime &start, const std::optional<Duration> &duration);
};

}
