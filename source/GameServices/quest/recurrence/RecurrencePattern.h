#pragma once

#include "Foundation/Value.h"
#include "GameServices/quest/recurrence/Duration.h"
#include "GameServices/quest/recurrence/WeekDay.h"

#include <vector>

namespace gs::quest {

// When something repeats, in the terms of RFC 5545:
//
//     {"start": "2024/01/01 09:00:00", "freq": "MONTHLY", "byDay": ["-1FR"], "count": -1, "duration": "3:0:0:0"}
//
// Its dates are wall-clock times in the rule's zone. A bad rule never throws: bad list entries are left out, most other
// mistakes make the pattern invalid, and the log says why.
struct RecurrencePattern {
    explicit RecurrencePattern(const Dictionary &rule);

    bool valid = false;
    DateTime start;
    // DateTime() if the rule has none.
    DateTime until;
    // One of the names in Recurrence.
    std::string freq;
    std::optional<std::string> weekStartDay;
    // With the freq "MONTHLY", 2 means every second month. Anything below 2 means every month.
    int32_t interval = 1;
    // How many occurrences there are. If it is negative, only `until` ends the rule.
    int32_t count = 0;
    // Whether the rule's "count" is -1.
    bool infinite = false;
    std::vector<WeekDay> byDay;
    std::vector<int32_t> byMonth, byHour, byMinute, bySecond, bySetPos, byWeekNo, byMonthDay, byYearDay;
    std::optional<Duration> duration;
};

}
