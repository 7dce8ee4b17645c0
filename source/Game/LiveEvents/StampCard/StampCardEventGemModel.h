#pragma once

#include "Game/EventKit/Gem/AbstractGemModel.h"
#include "Game/LiveEvents/StampCard/IStampCardEventGemModel.h"
#include "Game/LiveEvents/StampCard/StampCardEventLayoutModel.h"
#include "Game/Store/IPurchaseContext.h"

#include "Foundation/EarlyStart.h"

namespace Tarrowby {

class ProgressCoordinatorSelectorComponent;
class RoundInProgressComponent;

// Saved as a number, so the values mustn't change.
enum class StampCardEventState : int32_t {
    // There is no card; the event waits for a row of lost levels.
    PreGame,
    InGame,
    Complete,
    // Not read from the event's state yet.
    Default
};

class StampCardEventGemRewardSource final : public Norvex::IRewardSource {
public:
    std::optional<std::string> Id() const override { return "stampcard_title"; }
    std::optional<std::string> DisplayName() const override { return "stampcard_title"; }
    std::string Context() const override { return std::string(Norvex::RewardConstants::Context::FREE); }

    static void Describe(TypeDescription<StampCardEventGemRewardSource> type);
};

// Deals a stamp card to a player who has lost some levels in a row. Each won level stamps a spot, some of which carry a
// reward; each lost one breaks a heart. A full card pays its grand prize on the way to the map. A card ends when it is
// full, without hearts, or out of time. This is only checked by the card's screens, on the way to the map, and at the
// next start of the game. After the last card the event ends.
//
// Its components are a StampCardEventLayoutModel, a ProgressCoordinatorSelectorComponent with the coordinators
// "levelWin", "levelLose" and "loseStreak", a RoundInProgressComponent, a StampCardEventStandardizedEventLayer and a
// StampCardEventGemTracking.
class StampCardEventGemModel final : public AbstractGemModel,
                                     public IAlternateSourceID,
                                     public IStampCardEventGemModel {
public:
    // The event whose card is being played, or null.
    static StampCardEventGemModel *InProgress();

    void Initialize(UserEvent userEvent) override;
    void Activate() override;
    void Refresh() override;
    void Dispose() override;
    std::string AlternateID() const override { return GemUserEvent()->Id; }

    // --- The card ---

    StampCardEventState CurrentState() const;
    bool StampCardGameInProgress() const { return CurrentState() == StampCardEventState::InGame; }
    bool ShouldShowStampCardOnPreLevelScreen() const { return StampCardGameInProgress(); }
    // The time left of the card, not of the event; in milliseconds.
    int64_t TimeLeft() const override;
    int32_t StampSpotCount() const { return layoutModel ? layoutModel->SpotCount : 0; }
    int32_t HeartCount() const { return layoutModel ? layoutModel->HeartsCount : 0; }
    int32_t GrandPrice() const { return layoutModel ? layoutModel->GrandPrice : 0; }
    float CachedAverageD7Win() const { return layoutModel ? layoutModel->CachedAverageD7Win : 0; }
    int32_t CachedTotalCentsSpentD30() const { return layoutModel ? layoutModel->CachedTotalCentsSpentD30 : 0; }
    const StampCardEventLayoutModel::Rewards &RewardMap() const;
    // Null for a spot without a reward.
    const Norvex::RewardModel *GetReward(int32_t spotIndex) const;

    // The number of levels that were won with this card.
    int32_t CurrentWinCount() const { return currentWinCount; }
    // Negative if levels were lost after the last heart.
    int32_t CurrentHeartsLeft() const { return HeartCount() - currentLoseCount; }
    bool IsPlayerWorkingOnLastStamp() const { return StampSpotCount() == currentWinCount + 1; }
    bool IsPlayerAtLastHeart() const { return CurrentHeartsLeft() == 1; }
    // Whether the card is near its end, by the definition's limits.
    bool HasLastXHeartsLeft() const;
    bool HasXStampsAwayFromWin() const;
    bool HasGrandPriceRewardFlow() const override;

    // --- The event ---

    // The number of the card; the first one is 1.
    int32_t CurrentRound() const { return currentRound; }
    void SetCurrentRound(int32_t round);
    int32_t CurrentLoseStreak() const;
    // The definition's settings of the progress coordinators, or null.
    Dictionary ProgressCoordinatorConfig() const;
    Norvex::IRewardSource *RewardSource() override;

    // Grants the reward of the spot. Calls 'fail' if the spot has none.
    void ClaimReward(int32_t spotIndex, const Action &success = {}, const Action &fail = {});
    // Ends the card if it is over. A full card stays until its grand prize is claimed.
    void CheckIfEndCurrentStampCardGame();

    // --- For the screens, which animate what is new. All of it is forgotten with the session. ---

    // Returns true once for each card that was dealt.
    bool CanShowFTUEScreen() { return std::exchange(canShowFTUEScreen, false); }
    // Whether the screen is still to be shown. Unlike CanShowFTUEScreen, this doesn't mark it as shown: another popup
    // may come first.
    bool IsFTUEScreenDue() const { return canShowFTUEScreen && StampCardGameInProgress(); }
    bool ShouldShowProgress = false;
    bool CanPlayStampAnimation = false;
    bool CanPlayHeartBreakingAnimation = false;
    // Rises by 1 with each stamp, and falls by 1 with each lost level.
    int32_t CurrentStreak = 0;

    // --- For testers ---

    void DebugRecalculateSpotCount(float averageWins);
    void DebugCalculateHeartCountAndGrandPrice(int32_t centsSpent);

    static void Describe(TypeDescription<StampCardEventGemModel> type);

protected:
    void InitializeComponents() override;

private:
    using ScoreHandler = void (StampCardEventGemModel::*)(int32_t);

    // --- The scores, by the ids of their coordinators ---
    void InitializeProgressCoordinatorSelector();
    void RegisterProgressCoordinator(std::string_view scoreName, ScoreHandler handler);
    int32_t Score(std::string_view scoreName) const;
    void SendScore(std::string_view scoreName, int32_t value);
    void OnLoseStreakUpdated(int32_t streak);
    void OnLevelWinUpdated(int32_t wins);
    void OnLevelLoseUpdated(int32_t losses);

    // --- Interrupted levels ---
    bool CanLoseProgress() const;
    bool CheckProgressLoss();
    void StopWatchingRounds() const;

    // Pays all rewards up to lastSpot that are still unpaid. Usually the screen that stamps a spot has paid its reward.
    void ClaimMissedRewards(int32_t lastSpot);

    void FollowEvent();

    // --- State transitions ---
    void CheckAndTransitionState();
    void SwitchToState(StampCardEventState newState);
    void ResetByOldState();
    void SetStampCardLayoutStateData();
    void SettleStart(TimeSpan ahead);
    bool CheckIfTransitionToPreGame(bool skipsHearts);
    void EndStampCardGameState();
    void TerminateStampCardEvent();

    void Track(std::string_view eventType, const Norvex::RewardModel *reward = nullptr);

    bool initializedComponents = false;
    EarlyStart cardStart;
    mutable StampCardEventState currentState = StampCardEventState::Default;
    ProgressCoordinatorSelectorComponent *progressCoordinatorSelector = nullptr;
    StampCardEventLayoutModel *layoutModel = nullptr;
    RoundInProgressComponent *roundInProgress = nullptr;
    int32_t currentRound = 1;
    int32_t currentLoseCount = 0;
    int32_t currentWinCount = 0;
    bool canShowFTUEScreen = false;
    bool isGrandPriceClaimed = false;
    std::unique_ptr<StampCardEventGemRewardSource> rewardSource;
};

}
