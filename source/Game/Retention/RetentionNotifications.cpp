/*
 * Works out when to remind a player about the gifts for returning players. Both reminders read the
 * first matching achievement model and give no time if there is none.
 */
#include "Game/Notifications/Kinds/Reminder.h"

#include "Game/Achievements/IAchievementModel.h"
#include "Game/Retention/IRetentionModels.h"

namespace Tarrowby {

static ILapsedPlayerV2AchievementModel *ReturningPlayersGifts() {
    return FindFirstAchievement<ILapsedPlayerV2AchievementModel>();
}

REMINDER(LapsedPlayerV2EventReadyNotification) {
    const auto *gifts = ReturningPlayersGifts();
    // An active event counts as 0 here, and 0 or less yields no reminder. The two reminders
    // therefore exclude each other: this one needs an inactive event, the next one an active
    // event.
    const int64_t seconds = gifts && !gifts->IsActive() ? gifts->TimeUntilNextSequenceEligibleSeconds() : 0;
    return seconds > 0 ? Seconds(seconds) : std::nullopt;
}
REMINDER(LapsedPlayerV2GiftReadyNotification) {
    const auto *gifts = ReturningPlayersGifts();
    return gifts && gifts->IsActive() ? Seconds(gifts->TimeUntilNextGiftSeconds()) : std::nullopt;
}

}
