/*
 * Supplies the texts of the ranking screens for different ways to earn points, while the counting
 * itself is inherited. Each method picks a translation key, and Worded translates it and fills in
 * the values. The default texts stand wherever a coordinator has none of its own. The
 * special-piece coordinator takes durations and a reward name from its data context, so SetData
 * must come before its texts are read. The streak coordinator works out its message from the
 * current streak and the next tier.
 */
#include "Game/EventKit/Coordinators/LeaderboardProgressCoordinators.h"

#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using Norvex::Services;
using Norvex::TimeFormat;

// The arguments are filled in after the translation, so their order at each call has to suit the
// translated texts.
template <typename... Arguments>
static std::string Worded(std::string_view key, const Arguments &...arguments) {
    return Format(Services::Translation()->Translate(std::string(key)), arguments...);
}

// --- Default texts ---

std::string ILeaderboardEventGemPvpProgressCoordinator::GetStartDescriptionText() const {
    return Worded("lb_start_screen_description");
}
std::string ILeaderboardEventGemPvpProgressCoordinator::GetInfoContainerOneText() const {
    return Worded("lb_info_default_1");
}
std::string ILeaderboardEventGemPvpProgressCoordinator::GetInfoContainerTwoText() const {
    return Worded("lb_info_default_2");
}
std::string ILeaderboardEventGemPvpProgressCoordinator::GetInfoContainerThreeText() const {
    return Worded("lb_info_default_3");
}

std::string ILeaderboardEventGemPvpProgressCoordinator::PrerequisiteWins(int32_t requirement, int32_t scoreDelta,
                                                                         int32_t total, std::string_view oneKey,
                                                                         std::string_view severalKey) {
    // The divisor is at least 1, because a delta of 0 would divide by zero. With a requirement of
    // 5, a delta of 1 and a total of 2, 3 wins remain.
    const int32_t remaining = requirement / std::max(1, scoreDelta) - total;
    // The singular text gets no number. It also serves when the requirement is met or passed: in
    // the same example, totals of 5 and 7 give 0 and -2.
    return remaining <= 1 ? Worded(oneKey) : Worded(severalKey, remaining);
}

// --- Wins ---

using SimpleWins = LeaderboardSimpleLevelWinProgressCoordinator;
std::string SimpleWins::GetStartPrerequisiteDescriptionText(int32_t prerequisiteRequirement) const {
    return PrerequisiteWins(prerequisiteRequirement, DefaultScoreDelta(), Total(),
                            "lb_start_screen_prereq_description_1", "lb_start_screen_prereq_description_x");
}
std::string SimpleWins::GetMepProgressDescriptionText() const { return Worded("sugar_sprint_v2_info_1"); }
void SimpleWins::Describe(TypeDescription<SimpleWins> type) {
    type.Base<SimpleLevelWinProgressCoordinator>().Fields<&SimpleWins::leaderboardEventGemPvpProgressViewData>();
}
DESCRIBED_TYPE(SimpleWins, "Tarrowby.LeaderboardSimpleLevelWinProgressCoordinator")

using AttemptWins = LeaderboardAttemptLevelWinProgressCoordinator;
std::string AttemptWins::GetStartPrerequisiteDescriptionText(int32_t prerequisiteRequirement) const {
    return PrerequisiteWins(prerequisiteRequirement, DefaultScoreDelta(), Total(),
                            "lb_start_screen_prereq_description_firsttimewin_1",
                            "lb_start_screen_prereq_description_firsttimewin_x");
}
std::string AttemptWins::GetMepProgressDescriptionText() const { return Worded("all_winLevels1stTry"); }
void AttemptWins::Describe(TypeDescription<AttemptWins> type) {
    type.Base<AttemptLevelWinProgressCoordinator>().Fields<&AttemptWins::leaderboardEventGemPvpProgressViewData>();
}
DESCRIBED_TYPE(AttemptWins, "Tarrowby.LeaderboardAttemptLevelWinProgressCoordinator")

// This coordinator's texts tell what a win at the first try is worth.
using BonusWins = LeaderboardBonusLevelWinProgressCoordinator;
std::string BonusWins::GetMepProgressDescriptionText() const {
    // The setting "1" holds the points for the first try; if the configuration lacks it, the
    // default delta is shown.
    return Worded("lb_mainscreen_description", GetData<int32_t>("1", DefaultScoreDelta()));
}
std::string BonusWins::GetInfoContainerFourText() const {
    // Reads the same setting with the same fallback as the main popup's text, so both screens name
    // the same number. Change them together.
    return Worded("lb_info_default_4", GetData<int32_t>("1", DefaultScoreDelta()));
}
void BonusWins::Describe(TypeDescription<BonusWins> type) {
    type.Base<BonusLevelWinProgressCoordinator>().Fields<&BonusWins::leaderboardEventGemPvpProgressViewData>();
}
DESCRIBED_TYPE(BonusWins, "Tarrowby.LeaderboardBonusLevelWinProgressCoordinator")

// --- Special pieces ---

using Breakers = LeaderboardBreakerEffectProgressCoordinator;

// The base gets the context whatever its type. The extra values exist only in the leaderboard
// subclass of the context; for any other type the cast gives null and the four fields keep what
// they had.
void Breakers::SetData(const BaseProgressCoordinatorDataContext &context) {
    LeaderboardCoordinator::SetData(context);
    if (const auto *lent = dynamic_cast<const LeaderboardBreakerEffectProgressCoordinatorDataContext *>(&context)) {
        leaderboardDurationSeconds = lent->LeaderboardDurationSeconds;
        startRewardName = lent->StartRewardName;
        startRewardKey = lent->StartRewardKey;
        startRewardDurationSeconds = lent->StartRewardDurationSeconds;
    }
}

std::string Breakers::GetStartDescriptionText() const {
    // The formatter is given a 32-bit number of seconds, which is enough for about 68 years.
    return Worded(START_POPUP_DESCRIPTION,
                  TimeFormat::SecondsToHoursAndMinutesHumanReadable(int32_t(leaderboardDurationSeconds)));
}
std::string Breakers::GetMepProgressDescriptionText() const { return Worded(MAIN_POPUP_DESCRIPTION); }
std::string Breakers::GetInfoContainerOneText() const { return Worded(INFO_POPUP_ONE); }
std::string Breakers::GetInfoContainerTwoText() const { return Worded(INFO_POPUP_TWO); }
std::string Breakers::GetInfoContainerThreeText() const { return Worded(INFO_POPUP_THREE); }
std::string Breakers::GetInfoContainerFourText() const {
    // The duration comes first and the reward's name second; the translated text relies on this
    // order.
    return Worded(INFO_POPUP_FOUR,
                  TimeFormat::SecondsToHoursAndMinutesHumanReadable(int32_t(startRewardDurationSeconds)),
                  startRewardName);
}
void Breakers::Describe(TypeDescription<Breakers> type) {
    type.Base<BreakerEffectProgressCoordinator>().Fields<&Breakers::leaderboardEventGemPvpProgressViewData>();
}
DESCRIBED_TYPE(Breakers, "Tarrowby.LeaderboardBreakerEffectProgressCoordinator")

// --- Wins in a row ---

using Streaks = LeaderboardMultiplierWinStreakProgressCoordinator;

std::string Streaks::GetMepProgressDescriptionText() const {
    static constexpr std::string_view numberColor = "#DD5BDC";
    const MultiplierWinStreakData *tiers = GetMultiplierWinStreakData();
    const int32_t streak = CurrentWinStreak();
    // With a streak of 3 and the next tier at 5, 2 wins remain. If there is no higher tier,
    // value_or gives back the streak itself and the result is 0. Missing tier data gives 0 as
    // well, so both cases end in the text for the highest multiplier.
    const int32_t remaining = tiers ? tiers->TryGetNextWinStreakKeyInt(streak).value_or(streak) - streak : 0;
    if (remaining < 1)
        return Worded("lbm_multiplier_max");
    // The colour is the first argument of both texts. Only the plural one also gets the count, so
    // the singular text has to express the single win by itself.
    return remaining == 1 ? Worded("lbm_standard_msg_single", numberColor)
                          : Worded("lbm_standard_msg_plural", numberColor, remaining);
}
std::string Streaks::GetInfoContainerTwoText() const { return Worded("lbm_infoscreen_win"); }
std::string Streaks::GetInfoContainerFourText() const { return Worded("lbm_infoscreen_lose"); }
void Streaks::Describe(TypeDescription<Streaks> type) {
    // Only the view data belongs to this class; the tiers are read through
    // GetMultiplierWinStreakData() and aren't a field here.
    type.Base<MultiplierWinStreakProgressCoordinator>().Fields<&Streaks::leaderboardEventGemPvpProgressViewData>();
}
DESCRIBED_TYPE(Streaks, "Tarrowby.LeaderboardMultiplierWinStreakProgressCoordinator")

}
