/*
 * Yields zero seconds for players below the daily reward's minimum level, and nothing otherwise or
 * without that configuration.
 */
#include "Game/Notifications/Kinds/Reminder.h"

#include "Game/Daily/DailyRewardConfig.h"
#include "Game/UI/Validators/ValidatorRules.h"

namespace Tarrowby {

REMINDER(NuxTwoDaysReminderNotification) {
    const auto *dailyReward = FindConfig<DailyRewardConfig>();
    return dailyReward && PlayersUnlockedLevel() < dailyReward->MinimumLevel ? Seconds(0) : std::nullopt;
}

}
