#pragma once

#include "Game/Daily/IDailyRewardService.h"

namespace Tarrowby {

// When the days of the daily reward begin, by the backend's clock: Unix seconds.
class DailyRewardTimeControl {
public:
    static constexpr int64_t secondsPerDay = 86400;

    // Only shown by the developers' tools: it has no effect on the time.
    int64_t DebugTimeOffsetInSeconds = 0;

    int64_t TimeNowInSeconds() const;
    // Whether the backend has told its time.
    bool IsTimeValid() const;
    DailyRewardServiceState GetServiceState() const;

    // When the daily reward resets: seconds after midnight, in UTC.
    int32_t GetCurrentConfigResetTimeOfDayUtcSeconds() const;
    // When today, tomorrow and yesterday begin, in Unix seconds. A day begins at the reset.
    int64_t TodayBaseTimeInSeconds() const;
    int64_t TomorrowBaseTimeInSeconds() const { return TodayBaseTimeInSeconds() + secondsPerDay; }
    int64_t YesterdayBaseTimeInSeconds() const { return TodayBaseTimeInSeconds() - secondsPerDay; }
    bool IsLocalDaylightSavingTimeActive() const;
};

}
