/*
 * Writes progress directly into the models and the user data that hold it, without a
 * RewardGrantedEvent. The base classes' Apply passes either a count or the whole model to
 * SetProgress, which each strategy implements. Win streaks, unlocked levels and the daily streak
 * are only raised, so a smaller value leaves them as they are, while scores are passed on without
 * a comparison.
 */
#include "Game/Rewards/Strategies/ProgressRewards.h"

#include "Game/Achievements/IAchievementModel.h"
#include "Game/Daily/IDailyRewardService.h"
#include "Game/Events/PlayerEvents.h"
#include "Game/LiveEvents/WinStreak/IWinStreakEventModel.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Records/DailyRecords.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/RainbowRun/IRainbowRunTrackerModel.h"
#include "Game/Rewards/Strategies/ClientRewardStrategy.h"
#include "Game/UI/PlainPopupConfigs.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

using namespace Norvex;

void WinStreakProgressReward::SetProgress(int32_t wins) const {
    const ServiceRef<IQuestModelManager> quests;
    // Without the manager, the list is empty and nothing happens. A streak of 3 with 5 wins to
    // reach is incremented by 2, and a streak of 7 is left alone.
    for (IWinStreakEventModel *streak :
         quests ? quests->GetByType<IWinStreakEventModel>() : std::vector<IWinStreakEventModel *>())
        if (streak->IsActive() && streak->WinCount() < wins)
            streak->IncrementWinCount(wins - streak->WinCount());
}

void RainbowRunTrackerCurrentScoreReward::SetProgress(int32_t score) const {
    // Passes the score on even if it is lower than the current one. Without a tracker, the reward
    // has no effect.
    if (IRainbowRunTrackerModel *tracker = FindFirstAchievement<IRainbowRunTrackerModel>())
        tracker->SetCurrentScore(score);
}

void RainbowRunTrackerHighScoreReward::SetProgress(int32_t score) const {
    IRainbowRunTrackerModel *tracker = FindFirstAchievement<IRainbowRunTrackerModel>();
    if (!tracker)
        return;
    tracker->SetAllTimeHighScore(score);
    tracker->CSForceWeeklyHighScore(score);
}

// The count is ignored, since continuing the streak needs no number.
void DailyRewardKeepStreakReward::SetProgress(int32_t) const {
    if (const ServiceRef<IDailyRewardService> daily; daily)
        daily->ContinueStreak();
}

void RestoreProgressReward::SetProgress(const RewardModel &model) const {
    const ServiceRef<ILevelProgressionManager> levels;
    // A type that is missing or can't be read as a number means the default world.
    const int32_t type = Lenient<int32_t>(model.Data, "type").value_or(WorldType::DEFAULT);
    // The switch must come first, because the unlocked level and episode below are those of the
    // current world.
    if (levels->Type() != type)
        levels->SwitchModel(type, false, true);
    // Keeps progress that is further on: with level 40 unlocked, a quantity of 25 changes nothing.
    levels->SetUnlockedLevel(std::max(levels->UnlockedLevel(), model.Quantity));
    RequestJumpToEpisode jump;
    // Read after the level is set, so that the jump leads to the episode just unlocked.
    jump.episodeId = levels->UnlockedEpisode();
    Services::Event()->Dispatch(jump);
}

void DailyRewardAdminSetStreakValueReward::SetProgress(const RewardModel &model) const {
    const auto &calendar = *ServiceRef<BaseUser>()->GetComponent<BiscaneCalendarUserData>();
    // The larger number wins: a quantity of 7 raises a count of 4 to 7, but leaves 10. The type is
    // given because the quantity has only 32 bits.
    calendar.SetConsecutiveRewardCount(std::max<int64_t>(calendar.ConsecutiveRewardCount(), model.Quantity));
    calendar.SetHasFreeContinue(true);
    // The streak is saved even without the service. Only the popup depends on it.
    if (Services::Container().HasService<IDailyRewardService>())
        Services::Popup()->SetNextPopup(std::make_shared<DailyRewardPopupConfig>());
}

void PetTokenProgressReward::SetProgress(const RewardModel &model) const {
    const std::string rarity = Lenient<std::string>(model.Data, "rarityId").value_or("");
    // A missing rarity becomes an empty text, which matches no entry, so nothing is added. The
    // same holds for an unknown rarity.
    const auto *variant = std::ranges::find(rarityToVariant, rarity, [](const auto &entry) { return entry.first; });
    if (variant == std::end(rarityToVariant) || model.Quantity <= 0)
        return;
    const Dictionary board = ServiceRef<BaseUser>()->GetComponent<Stats>()->Board();
    // The count is set right in this part of the player's board, and nothing is written back
    // afterwards.
    const Dictionary tokens = UntypedDictionaryHelper::GetSubDictionary(board, PetTokens::USER_STATS_BOARD_KEY, true);
    // A missing count starts at 0. For "rare" with a quantity of 2, "RareV2" goes from 3 to 5.
    tokens.Set(variant->second, Lenient<int32_t>(tokens, variant->second).value_or(0) + model.Quantity);
}

void ProgressReward::Describe(TypeDescription<ProgressReward> type) { type.Base<RewardStrategy>(); }
void ProgressModelReward::Describe(TypeDescription<ProgressModelReward> type) { type.Base<RewardStrategy>(); }
DESCRIBED_STRATEGY(WinStreakProgressReward, ProgressReward)
DESCRIBED_STRATEGY(RainbowRunTrackerCurrentScoreReward, ProgressReward)
DESCRIBED_STRATEGY(RainbowRunTrackerHighScoreReward, ProgressReward)
DESCRIBED_STRATEGY(DailyRewardKeepStreakReward, ProgressReward)
DESCRIBED_STRATEGY(RestoreProgressReward, ProgressModelReward)
DESCRIBED_STRATEGY(DailyRewardAdminSetStreakValueReward, ProgressModelReward)
DESCRIBED_STRATEGY(PetTokenProgressReward, ProgressModelReward)

}
