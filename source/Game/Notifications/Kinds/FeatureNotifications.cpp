/*
 * Decides for features that bring the player back whether a reminder is queued, and how far ahead
 * its moment lies. CanQueue in the base class calls SecondsFromNow and keeps the answer, which
 * GetInitialQueueTime then adds to the configured delay. Nullopt therefore means no reminder,
 * while 0 leaves the timing to the delay. The reminders keep no state of their own but read it
 * afresh from the services, and a null result of FindService counts as nothing to remind of.
 */
#include "Game/Notifications/Kinds/Reminder.h"

#include "Game/Achievements/IAchievementModel.h"
#include "Game/Configuration/Constants/TimeboxNames.h"
#include "Game/Configuration/GameConfig.h"
#include "Game/DailySpinner/IDailySpinnerManager.h"
#include "Game/DailySpinner/IDailySpinnerV2Manager.h"
#include "Game/FomoBox/IFomoBoxService.h"
#include "Game/LiveEvents/HappyHour/IHappyHourHelper.h"
#include "Game/RainbowRun/IRainbowRunTrackerModel.h"
#include "Game/Retention/IRetentionModels.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Utilities/DateTimeUtil.h"

// Reminders of the features that bring the player back.
namespace Tarrowby {

using Seconds = std::optional<int64_t>;

// While the timer runs.
static Seconds SecondsLeftOf(std::string_view timebox) {
    const auto timer = Norvex::ServiceRef<Norvex::ITimeboxService>()->GetEvent(timebox);
    // The time left is read only while the timer is active. An inactive one yields nullopt rather
    // than 0, since 0 would ask for a reminder.
    return timer->IsActive() ? Seconds(timer->TimeLeft()) : std::nullopt;
}

// --- Boxes ---

REMINDER(FomoBoxChooseNotification) {
    auto *boxes = FindService<IFomoBoxService>();
    return boxes && boxes->CanQueueChooseNotification() ? Seconds(boxes->ChooseNotificationDelay()) : std::nullopt;
}
REMINDER(FomoBoxReadyNotification) {
    const auto *boxes = FindService<IFomoBoxService>();
    return boxes && boxes->CanQueueReadyNotification() ? Seconds(boxes->ReadyNotificationDelay()) : std::nullopt;
}

// --- Wheels ---

REMINDER(DailySpinnerAvailableNotification) { return SecondsLeftOf(TimeboxEventType::DAILY_SPINNER_COOLDOWN); }
REMINDER(DailySpinnerForgotNotification) {
    const auto *wheel = FindService<IDailySpinnerManager>();
    // The cooldown must be over here, while DailySpinnerAvailableNotification needs it running, so
    // the two don't apply at the same moment.
    const bool isForgotten =
        wheel && wheel->SpinnerEnabled() && !SecondsLeftOf(TimeboxEventType::DAILY_SPINNER_COOLDOWN);
    return isForgotten ? Seconds(0) : std::nullopt;
}

REMINDER(DailySpinnerV2AvailableNotification) {
    const auto *wheel = FindService<IDailySpinnerV2Manager>();
    const bool isAwaited = wheel && wheel->Enabled() && !wheel->FreeSpinAvailable();
    // The free spin splits the pair: while it is missing, this reminder waits for it, and once it
    // is there, DailySpinnerV2ForgotNotification takes over with 0.
    return isAwaited ? Seconds(wheel->SecondsUntilNextFreeSpin()) : std::nullopt;
}
REMINDER(DailySpinnerV2ForgotNotification) {
    const auto *wheel = FindService<IDailySpinnerV2Manager>();
    return wheel && wheel->Enabled() && wheel->FreeSpinAvailable() ? Seconds(0) : std::nullopt;
}

// --- The happy hour, and others that run for a time ---

REMINDER(HappyHourNotification) {
    const Seconds left = SecondsLeftOf(TimeboxEventType::HAPPY_HOUR);
    const auto *happyHour = FindService<IHappyHourHelper>();
    const bool isUnused = happyHour && happyHour->IsHappyHourActive() && !happyHour->PurchasedHHBoostersThisSession;
    // The reminder comes after delayInSeconds, which must fall within the happy hour. With a delay
    // of 600, 900 seconds left will do, but 600 are too few.
    return left && isUnused && delayInSeconds < *left ? Seconds(0) : std::nullopt;
}

// Comes timeInSeconds before the timebox ends. With 7200 seconds left and timeInSeconds at 3600,
// the wait is 3600 seconds, to which the base class adds its delay. If exactly 3600 or fewer are
// left, that moment has passed and nothing is queued.
class TimeboxBeforeEndNotification final : public RuledNotification {
public:
    static void Describe(TypeDescription<TimeboxBeforeEndNotification> type) {
        type.Base<RuledNotification>()
            .Field<&TimeboxBeforeEndNotification::timeInSeconds>("timeInSeconds")
            .Field<&TimeboxBeforeEndNotification::timeboxEventType>("timeboxEventType");
    }

private:
    Seconds SecondsFromNow() override {
        const Seconds left = SecondsLeftOf(timeboxEventType);
        return left && timeInSeconds < *left ? Seconds(*left - timeInSeconds) : std::nullopt;
    }

    int64_t timeInSeconds = 0;
    std::string timeboxEventType;
};
DESCRIBED_TYPE(TimeboxBeforeEndNotification, "Tarrowby.TimeboxBeforeEndNotification")

// --- Gifts for returning players, and the rainbow run ---

template <typename T>
static T *FirstAchievement() {
    const auto *achievements = FindService<IAchievementModelManager>();
    return achievements ? achievements->GetFirst<T>() : nullptr;
}

REMINDER(LapsedPlayerV2EventReadyNotification) {
    const auto *gifts = FirstAchievement<ILapsedPlayerV2AchievementModel>();
    // A missing model and an active sequence both become 0 here, so that the check below turns
    // them into nullopt together with a time that isn't ahead.
    const int64_t seconds = gifts && !gifts->IsActive() ? gifts->TimeUntilNextSequenceEligibleSeconds() : 0;
    return seconds > 0 ? Seconds(seconds) : std::nullopt;
}
REMINDER(LapsedPlayerV2GiftReadyNotification) {
    const auto *gifts = FirstAchievement<ILapsedPlayerV2AchievementModel>();
    return gifts && gifts->IsActive() ? Seconds(gifts->TimeUntilNextGiftSeconds()) : std::nullopt;
}

// The player has come close to the high score. It comes with the next new levels, since these end the run.
REMINDER(RainbowRunTrackerNotification) {
    const auto *run = FirstAchievement<IRainbowRunTrackerModel>();
    // A high score of 0 must be ruled out before the division below.
    if (!run || !run->IsActive() || run->CurrentHighScore() == 0)
        return std::nullopt;
    const float percent = float(run->CurrentScore()) / float(run->CurrentHighScore()) * 100;
    // With a threshold of 10 and a high score of 200, the score must lie strictly between 180 and
    // 200: 190 gives 95 percent and passes, while 180 is still too far off and 200 has already
    // reached the record.
    if (percent <= float(100 - run->NotifThreshold()) || percent >= 100)
        return std::nullopt;
    const auto *game = FindConfig<GameConfig>();
    const int32_t unlock = game ? game->NextUnlockEpisodeTimestamp() : 0;
    // Both 0 and the largest int32_t count as no known unlock time. The result is then 0 and not
    // nullopt, so the reminder still comes, after the delay alone.
    const bool isAhead = unlock != 0 && unlock != std::numeric_limits<int32_t>::max();
    return isAhead ? unlock - Norvex::DateTimeUtil::GetUnixTime() : 0;
}

}
