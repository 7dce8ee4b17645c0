#pragma once

#include "Game/EventKit/Gem/BaseTBGemModel.h"
#include "Game/LiveEvents/TreasureHunt/ITreasureHuntModels.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntData.h"
#include "Game/Map/Island/MapProgression.h"
#include "Game/Rewards/UnclaimedRewardsService.h"
#include "Game/Store/IPurchaseContext.h"

#include "Foundation/EarlyStart.h"

namespace MatchGame {
struct LevelPreWinEvent;
}

namespace Tarrowby {

// The first treasure hunt. The player starts a window of time, in which he has to win enough new levels for one pip.
// Several pips open a chest; the last chest repeats.
//
//     NotOptedIn -> InProgress -> Win  -> ActionState -> InProgress ...
//                              -> Lose ----------------> InProgress      the pip begins anew, the chest goes on
//
// In ActionState, the player can start the next window. Rewards are claimed at once; the popup only shows them.
class TreasureHuntGEMModel final : public BaseTBGemModel,
                                   public ITreasureHuntGEMModel,
                                   public IOnMapProgression,
                                   public IAlternateSourceID,
                                   public IShowsItsRewards {
public:
    using ItemMap = Kelvane::GemSdk::ItemMap;

    static constexpr std::string_view SCORE_NAME = "levels-cleared";
    static constexpr std::string_view TIER_PREFIX = "tier";
    // The asset bundle with the hunt's pictures.
    static constexpr std::string_view FEATURE_NAME = "TreasureHunt";

    void Refresh() override;
    // True even after the hunt's end, until the last win has been shown.
    bool IsActive() const override;
    std::string AlternateID() const override { return Settings().ConfigID; }
    bool HasProgressed() const override { return true; }
    bool MilestoneReached() const override { return true; }
    float Progress() const override { return 1; }
    bool NextMapShine() const { return true; }

    // --- State ---

    TreasureHuntUserData GetMostRecentDataOrDefault() const;
    // Called very often, so it reads the state without the other data.
    TreasureHuntState State() const { return TreasureHuntState(GetStateData<int32_t>("state", 0)); }
    bool HasWon() const override { return State() == TreasureHuntState::Win; }
    int32_t TotalLevelsCleared() const { return GetMostRecentDataOrDefault().totalLevelsCleared; }
    int32_t CurrentTierIndex() const { return GetMostRecentDataOrDefault().currentChestTierIndex; }
    int32_t OffMapTier() const { return CurrentTierIndex(); }
    int32_t CurrentPipLevelsCleared() const { return GetMostRecentDataOrDefault().currentPipLevelsCleared; }
    int32_t CurrentChestLevelsCleared() const { return GetMostRecentDataOrDefault().currentChestLevelsCleared; }
    int32_t CurrentPipsCleared() const;
    bool InEndlessMode() const { return CurrentTierIndex() + 1 == NumberOfChests(); }
    int64_t GoalWindowSeconds() const { return Settings().ChestTimer; }
    // In seconds; below 0 once the window is over.
    int64_t GetTimeLeftInGoalWindow() const override;

    // --- Chests. An index beyond the last chest means the last one. ---

    int32_t NumberOfChests() const { return Settings().NumberOfChests; }
    bool AutoPopupOnWin() const override { return Settings().AutoPopupOnWin; }
    int32_t NumOfPipsAtTier(int32_t tier) const;
    int32_t NumOfLevelsPerPipAtTier(int32_t tier) const;
    // TierForLevel returns the chest that a future level belongs to, and WonLevelToChestIndex the next chest after this
    // number of wins. Beyond the last chest, both return the number of chests.
    int32_t TierForLevel(int32_t level) const;
    int32_t WonLevelToChestIndex(int32_t wonLevels) const;
    // The chest whose opening waits to be shown.
    int32_t WonChestIndex() const;

    // --- Rewards ---

    // Never null.
    const std::shared_ptr<const TreasureHuntGemEventSequentialRewards> &SequentialRewards() const {
        return gemEventSequentialRewards;
    }
    // Only the rewards for the first step (pip) towards this tier's chest.
    ItemMap GetRewardsForTier(int32_t tier) const;
    ItemMap CurrentRewards() const;
    // Returns the highest goal that the score has reached, but never the last goal; 0 if there is none.
    int32_t RoundScoreDownToNearestGoal(int32_t score) const;

    // --- The map ---

    int32_t GetUserLevel() const;
    // The level that the player plays, or has played last.
    int32_t GetCurrentLevel() const;
    // The player's level when the hunt began.
    int32_t StartingLevel() const { return GetUserLevel() - TotalLevelsCleared(); }
    // The level that the player reaches by winning all levels of the current pip, a step towards the chest. Beyond the
    // main map, it is a level of the rainbow run.
    int32_t GetRewardLevel() const;
    // Whether the level that GetRewardLevel last returned is beyond the main map.
    bool IsRewardInEOC() const { return isRewardInEOC; }
    bool CanShowForLevel(int32_t level, bool includeCurrentLevel) const override;
    bool CanShowForIsland(int32_t island, bool includeCurrentLevel) const;
    bool ShowAllLevelPips() const { return GetMostRecentDataOrDefault().showAllMapPips; }
    bool ShowAllIcons() const override { return ShowAllLevelPips(); }
    Norvex::View *MapView() const override;
    // Empty if there is no picture.
    WeakReference GetCurrentTierMapSprite() const { return GetMapSpriteByTier(CurrentTierIndex(), false); }
    WeakReference GetMapSpriteByTier(int32_t tier, bool clamp) const;
    void RefreshMapProgression();

    // --- What the player does ---

    void StartEvent();
    // Starts the time limit for the levels of one pip, a step towards the chest. Changes 'data' for that, and stores
    // it.
    void StartGoalWindow(TreasureHuntUserData &data);
    // Updates the state after a win, or when the time limit may have run out.
    void SetState();
    // Must be called each time the player has been shown the rewards that he won.
    void OnRewardsReceived();
    // Only changes 'data', which the caller has to store.
    void OnLossAnimationWatched(TreasureHuntUserData &data) const { data.hasSeenLossAnimation = true; }
    // Shows the popup for the hunt's state. If there is none, neither callback is called.
    void ShowUIFlow(const Action &onValidated, Action onComplete);

    // --- For testers ---

    void DebugWinLevel() { CountWin(); }
    void DebugWinPip();
    void DebugLosePip();
    void DebugBeginEndlessMode();

    static void Describe(TypeDescription<TreasureHuntGEMModel> type);

protected:
    void OnGemUserEventSet() override;
    void InitializeServices() override;
    void AddEventListeners() override;

private:
    TreasureHuntConfigData Settings() const { return GetGemEventData<TreasureHuntConfigData>(); }
    void UpdateCustomData(const TreasureHuntUserData &data);
    void OnLevelWon(MatchGame::LevelPreWinEvent &event);
    void CountWin();
    // Whether the player has won all levels of his current goal window. Some may have been won on another device.
    bool IsWindowFull(const TreasureHuntUserData &data) const;
    void WinCurrentGoalWindow(TreasureHuntUserData &data);
    void SettleGoalWindow(TimeSpan ahead);
    int32_t LevelsOfChest(int32_t tier) const { return NumOfPipsAtTier(tier) * NumOfLevelsPerPipAtTier(tier); }
    int32_t ValueOfTier(const Dictionary &values, int32_t tier, int32_t defaultValue) const;

    std::shared_ptr<const TreasureHuntGemEventSequentialRewards> gemEventSequentialRewards;
    Ref<TreasureHuntViewData> viewData;
    mutable bool isRewardInEOC = false;
    EarlyStart windowStart;
    // Empty until a chest is won in this run of the app.
    std::optional<int32_t> wonChestIndex;
};

}
