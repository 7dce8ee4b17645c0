#pragma once

#include "Game/EventKit/Gem/AbstractGemModel.h"
#include "Game/LiveEvents/StampCard/IStampCardEventGemModel.h"
#include "Game/LiveEvents/StampCard/StampCardEventLayoutModel.h"
#include "Game/Store/IPurchaseContext.h"

#include "Foundation/EarlyStart.h"

namespace Tarrowby {

class ProgressCoordinatorSelectorComponent;
class RoundInProgressComponent;

// As it is saved.
enum class StampCardEventState : int32_t {
    // There is no card; it waits for a row of lost levels.
    PreGame,
    InGame,
    Complete,
    // Not read yet.
    Default
};

// Who gives what the card pays.
class StampCardEventGemRewardSource final : public Norvex::IRewardSource {
public:
    std::optional<std::string> Id() const override { return "stampcard_title"; }
    std::optional<std::string> DisplayName() const override { return "stampcard_title"; }
    std::string Context() const override { return std::string(Norvex::RewardConstants::Context::FREE); }

    static void Describe(TypeDescription<StampCardEventGemRewardSource> type);
};

// The stamp card, for players who lose: after some lost levels in a row it deals a card. Each won level stamps a spot,
// some of which carry a reward; each lost one breaks a heart. A full card pays its grand prize on the way to the map.
// A card ends when it is full, without hearts, or out of time, but only when somebody asks: a screen, the map, or the
// next start of the game. Then the event waits for the next one, until all its cards have been played.
//
// Its components are a StampCardEventLayoutModel, a ProgressCoordinatorSelectorComponent with the coordinators
// "levelWin", "levelLose" and "loseStreak", a RoundInProgressComponent, a StampCardEventStandardizedEventLayer and a
// StampCardEventGemTracking.
class StampCardEventGemModel final : public AbstractGemModel,
                                     public IAlternateSourceID,
                                     public IStampCardEventGemModel {
public:
    // The card that is being played, or none.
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
    // Of the card, not of the event; in milliseconds.
    int64_t TimeLeft() const override;
    int32_t StampSpotCount() const { return layoutModel ? layoutModel->SpotCount : 0; }
    int32_t HeartCount() const { return layoutModel ? layoutModel->HeartsCount : 0; }
    int32_t GrandPrice() const { return layoutModel ? layoutModel->GrandPrice : 0; }
    float CachedAverageD7Win() const { return layoutModel ? layoutModel->CachedAverageD7Win : 0; }
    int32_t CachedTotalCentsSpentD30() const { return layoutModel ? layoutModel->CachedTotalCentsSpentD30 : 0; }
    const StampCardEventLayoutModel::Rewards &RewardMap() const;
    // None for a spot that carries nothing.
    const Norvex::RewardModel *GetReward(int32_t spotIndex) const;

    // Levels that were won on it.
    int32_t CurrentWinCount() const { return currentWinCount; }
    // Below 0 where levels were lost after the last heart.
    int32_t CurrentHeartsLeft() const { return HeartCount() - currentLoseCount; }
    bool IsPlayerWorkingOnLastStamp() const { return StampSpotCount() == currentWinCount + 1; }
    bool IsPlayerAtLastHeart() const { return CurrentHeartsLeft() == 1; }
    // It is near its end, as the definition sees it.
    bool HasLastXHeartsLeft() const;
    bool HasXStampsAwayFromWin() const;
    bool HasGrandPriceRewardFlow() const override;

    // --- The event ---

    // The number of the card, from 1 on.
    int32_t CurrentRound() const { return currentRound; }
    void SetCurrentRound(int32_t round);
    int32_t CurrentLoseStreak() const;
    // Or none.
    Dictionary ProgressCoordinatorConfig() const;
    Norvex::IRewardSource *RewardSource() override;

    // Grants what the spot carries. One that carries nothing fails.
    void ClaimReward(int32_t spotIndex, const Action &success = {}, const Action &fail = {});
    // Ends the card if it is over. One that is full stays until its grand prize is claimed.
    void CheckIfEndCurrentStampCardGame();

    // --- For the screens, which animate what is new. All of it is forgotten with the session. ---

    // Once for each card that was dealt.
    bool CanShowFTUEScreen() { return std::exchange(canShowFTUEScreen, false); }
    // Only asks: another popup may come first.
    bool IsFTUEScreenDue() const { return canShowFTUEScreen && StampCardGameInProgress(); }
    bool ShouldShowProgress = false;
    bool CanPlayStampAnimation = false;
    bool CanPlayHeartBreakingAnimation = false;
    // One more for each stamp, one less for each lost level.
    int32_t CurrentStreak = 0;

    // --- For testers ---

    void DebugRecalculateSpotCount(float averageWins);
    void DebugCalculateHeartCountAndGrandPrice(int32_t centsSpent);

    static void Describe(TypeDescription<StampCardEventGemModel> type);

protected:
    void InitializeComponents() override;

private:
    using ScoreHandler = void (StampCardEventGemModel::*)(int32_t);

    // The scores, by the ids of their coordinators
    void InitializeProgressCoordinatorSelector();
    void RegisterProgressCoordinator(std::string_view scoreName, ScoreHandler handler);
    int32_t Score(std::string_view scoreName) const;
    void SendScore(std::string_view scoreName, int32_t value);
    void OnLoseStreakUpdated(int32_t streak);
    void OnLevelWinUpdated(int32_t wins);
    void OnLevelLoseUpdated(int32_t losses);

    // A level that never came to its end
    bool CanLoseProgress() const;
    bool CheckProgressLoss();
    void StopWatchingRounds() const;

    // The screen that stamps a spot pays what it carries. Up to this spot, none may be left unpaid.
    void ClaimMissedRewards(int32_t lastSpot);

    void FollowEvent();

    // From card to card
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
