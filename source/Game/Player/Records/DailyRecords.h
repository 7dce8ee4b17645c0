#pragma once

#include "Game/Player/StateComponent.h"

// What the daily reward and the wheels remember. Times are Unix seconds.
namespace Tarrowby {

class BiscaneCalendarUserData final : public StateComponent {
public:
    BiscaneCalendarUserData() : StateComponent("biscaneCalendar") {}

    // Both hold the time of the last claim. Only LastRewardTimestamp changes with the streak: to 0 when it ends, and to
    // a time of yesterday when the player buys it back.
    STORED_KEY(LastRewardTimestamp, "lastRewardTimestamp", int64_t, 0, WriteBack);
    STORED_KEY(LastReward, "lastBiscaneCalendarReward", int64_t, 0, WriteBack);
    STORED_KEY(NextClaimAvailableTimeUtcSeconds, "nextClaimAvailableTimeUtcSeconds", int64_t, 0, WriteBack);
    // The daily reward's reset as it was last configured, in seconds after midnight.
    STORED_KEY(ResetTimeOfDayUtcSeconds, "resetTimeOfDayUtcSeconds", int32_t, 0, WriteBack);

    STORED_KEY(ConsecutiveRewardCount, "consecutiveRewardCount", int64_t, 0, WriteBack);
    // Whether the next claim goes on with the streak although a day was missed.
    STORED_KEY(HasFreeContinue, "free_continue", bool, true, WriteBack);
    STORED_KEY(HasFreeContinueBiscaneBiscaneCalendar, "free_continue_bc", bool, false, WriteBack);
    STORED_KEY(RepeatLoginFailures, "repeatLoginFailures", int64_t, 0, WriteBack);
    STORED_KEY(BonusDay, "bonusDay", int64_t, 0, WriteBack);
};

class DailySpinnerData final : public StateComponent {
public:
    DailySpinnerData() : StateComponent("dailySpinner") {}

    STORED_KEY(ExtraSpinsPurchased, "ExtraSpinsPurchased", int32_t, 0, WriteBack);
};

class DailySpinnerV2Data final : public StateComponent {
public:
    DailySpinnerV2Data() : StateComponent("dailySpinnerV2") {}

    STORED_KEY(LastFreeSpinTimestampS, "lastFreeSpinTimestamp", int64_t, 0, LeaveMissing);
    STORED_KEY(RespinCount, "respinCount", int32_t, 0, LeaveMissing);
    // The JSON of a reward that was won and not yet granted.
    STORED_KEY(SavedReward, "savedReward", std::string, "", LeaveMissing);
    STORED_KEY(SpinID, "spinId", int32_t, 0, LeaveMissing);
};

}
