#include "Game/Notifications/Kinds/Reminder.h"

#include "Game/Achievements/IAchievementModel.h"
#include "Game/Configuration/GameConfig.h"
#include "Game/RainbowRun/IRainbowRunTrackerModel.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Utilities/DateTimeUtil.h"

namespace Tarrowby {

// Comes when the next new levels open, and tells the player that his run has ended close to the high score.
REMINDER(RainbowRunTrackerNotification) {
    const auto *run = FindFirstAchievement<IRainbowRunTrackerModel>();
    if (!run || !run->IsActive() || run->CurrentHighScore() == 0)
        return std::nullopt;
    const float percent = float(run->CurrentScore()) / float(run->CurrentHighScore()) * 100;
    if (percent <= float(100 - run->NotifThreshold()) || percent >= 100)
        return std::nullopt;
    const auto *game = FindConfig<GameConfig>();
    const int32_t unlock = game ? game->NextUnlockEpisodeTimestamp() : 0;
    const bool isAhead = unlock != 0 && unlock != std::numeric_limits<int32_t>::max();
    return isAhead ? unlock - Norvex::DateTimeUtil::GetUnixTime() : 0;
}

}
