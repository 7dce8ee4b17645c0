#include "Game/Notifications/Kinds/Reminder.h"

#include "Game/Achievements/IAchievementModel.h"
#include "Game/Retention/IRetentionModels.h"
#include "Game/UI/Validators/ValidatorRules.h"

namespace Tarrowby {

static ILapsedPlayerV2AchievementModel *ReturningPlayersGifts() {
    const auto *achievements = FindService<IAchievementModelManager>();
    return achievements ? achievements->GetFirst<ILapsedPlayerV2AchievementModel>() : nullptr;
}

REMINDER(LapsedPlayerV2EventReadyNotification) {
    const auto *gifts = ReturningPlayersGifts();
    const int64_t seconds = gifts && !gifts->IsActive() ? gifts->TimeUntilNextSequenceEligibleSeconds() : 0;
    return seconds > 0 ? Seconds(seconds) : std::nullopt;
}
REMINDER(LapsedPlayerV2GiftReadyNotification) {
    const auto *gifts = ReturningPlayersGifts();
    return gifts && gifts->IsActive() ? Seconds(gifts->TimeUntilNextGiftSeconds()) : std::nullopt;
}

}
