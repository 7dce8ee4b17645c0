/*
 * Works out when the reward's day begins, from the backend's clock and the configured time of the
 * reset. Both TomorrowBaseTimeInSeconds() and YesterdayBaseTimeInSeconds() rest on
 * TodayBaseTimeInSeconds().
 */
#include "Game/Daily/DailyRewardTimeControl.h"

#include "Game/Accounts/ServerTimeService.h"
#include "Game/Daily/DailyRewardConfig.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

int64_t DailyRewardTimeControl::TimeNowInSeconds() const {
    return ServiceRef<ServerTimeService>()->GetServerTimestamp();
}

bool DailyRewardTimeControl::IsTimeValid() const { return ServiceRef<ServerTimeService>()->Initialized(); }

DailyRewardServiceState DailyRewardTimeControl::GetServiceState() const {
    return IsTimeValid() ? DailyRewardServiceState::Healthy : DailyRewardServiceState::BlockedDueConnectionIssues;
}

bool DailyRewardTimeControl::IsLocalDaylightSavingTimeActive() const {
    return Clock::Current().Zone().IsDaylightSaving(DateTime::FromUnixSeconds(TimeNowInSeconds()));
}

int32_t DailyRewardTimeControl::GetCurrentConfigResetTimeOfDayUtcSeconds() const {
    const DailyRewardConfig &config = *Services::Config()->Get<DailyRewardConfig>();
    const int32_t reset = config.ResetTimeOfDayUtcSeconds;
    if (!config.DayLightSavingAdjustment || !IsLocalDaylightSavingTimeActive())
        return reset;
    // An hour earlier in summer time. Adding a day before % keeps the result from going negative:
    // 1800 (00:30) becomes 84600 (23:30), and 36000 becomes 32400.
    return int32_t((reset - 3600 + secondsPerDay) % secondsPerDay);
}

int64_t DailyRewardTimeControl::TodayBaseTimeInSeconds() const {
    const int64_t now = TimeNowInSeconds();
    // Today's midnight in UTC plus the reset. With now = 867600 and a reset of 36000 this is
    // 900000, still ahead, so the day began at 813600.
    const int64_t reset = now - now % secondsPerDay + GetCurrentConfigResetTimeOfDayUtcSeconds();
    return reset <= now ? reset : reset - secondsPerDay;
}

}
