/*
 * Chooses the character's pose and translated phrase from the state of the daily reward. Once the
 * current period is claimed, only the time of day matters. Before that, FirstLogin tests the
 * streak's cases in order of priority and the first match wins. The flags set by ContinuedStreak
 * and EndedStreak are not cleared again, so they hold for the life of the object.
 */
#include "Game/Daily/DailyRewardJuniorExpression.h"

#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Text.h"
#include "Foundation/Time.h"

namespace Tarrowby {

using namespace Norvex;

static constexpr int64_t specialStreakDays[] = {100, 200, 365, 500, 730, 1000, 2000, 3650};

static std::string Say(const std::string &key) { return Services::Translation()->Translate(key); }

std::pair<DailyRewardJuniorExpression::Pose, std::string>
DailyRewardJuniorExpression::GetJuniorExpression(bool purchasedDailyDouble) {
    theme->TryLoadAndAssignWhenLoaded();
    const ServiceRef<IDailyRewardService> reward;
    if (reward->DidRewardForCurrentPeriod())
        return {Pose::Idle, Say(AlreadyCollectedKey())};
    return FirstLogin(*reward, purchasedDailyDouble);
}

std::string DailyRewardJuniorExpression::AlreadyCollectedKey() {
    const double now = DateTime::Now().TimeOfDay().TotalSeconds();
    // Night wraps round midnight, hence the "or": 3600 (01:00) and 79200 (22:00) both match. Upper
    // bounds are inclusive, so exactly 75600 still gets the evening greeting.
    if (now <= SecondsToday2Am || now > SecondsToday9Pm)
        return theme->GetThemedJuniorGoodNightKey("junior_good_night");
    if (now <= SecondsToday6Am)
        return TossCoin() ? theme->GetThemedJuniorWakeEarlyKey("junior_wake_early")
                          : theme->GetThemedJuniorWakeLateKey("junior_wake_late");
    if (now <= SecondsToday12Pm)
        return theme->GetThemedJuniorGoodMorningKey("junior_good_morning");
    return now <= SecondsToday4Pm ? theme->GetThemedJuniorGoodAfternoonKey("junior_good_afternoon")
                                  : theme->GetThemedJuniorGoodEveningKey("junior_good_evening");
}

std::pair<DailyRewardJuniorExpression::Pose, std::string>
DailyRewardJuniorExpression::FirstLogin(const IDailyRewardService &reward, bool purchasedDailyDouble) {
    const bool tellsOfDouble = purchasedDailyDouble && reward.IsDailyDoubleRunning();
    const auto tip = [&] {
        return Services::Translation()->Translate("daily_double_junior_tip", reward.GetDailyDoubleEndDayIndex());
    };
    if (reward.HasMissedADay())
        return {Pose::Sad, Say(theme->GetThemedJuniorMissedDayKey("junior_missed_day"))};
    if (endedStreak)
        return {Pose::Mixing, Say(theme->GetThemedJuniorStartAgainKey("junior_start_again"))};
    // Only exact counts match: 100 gets the phrase, 101 does not. Coming before the kept streak,
    // it also wins when a streak of 200 has just been continued.
    if (const int64_t days = reward.StreakCount(); std::ranges::count(specialStreakDays, days) > 0) {
        const std::string phrase = Say(theme->GetThemedJuniorSpecialStreakCongratsKey("junior_congrats_streak"));
        return {Pose::Celebrating, Replace(phrase, "[x]", ToText(days))};
    }
    if (continuedStreak)
        return {Pose::Celebrating,
                tellsOfDouble ? tip() : Say(theme->GetThemedJuniorKeptStreakKey("junior_kept_streak"))};
    if (reward.IsLastRewardOfTheWeek())
        return {Pose::Celebrating, Say(theme->GetThemedJuniorCongratsKey("junior_congrats"))};
    // Reached only when no streak case applied, so the tip replaces just the two ordinary phrases
    // below.
    if (tellsOfDouble)
        return {Pose::Idle, tip()};
    return {Pose::Idle, Say(TossCoin() ? theme->GetThemedJuniorCollected2Key("junior_collected_2")
                                       : theme->GetThemedJuniorCollected1Key("junior_collected_1"))};
}

}
