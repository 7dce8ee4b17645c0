#pragma once

#include "Game/EventKit/Gem/AbstractGemModel.h"
#include "Game/EventKit/Leaderboards/ILeaderboardsServiceEvent.h"
#include "Game/LiveEvents/LastBaker/IBattleLeaderboardModels.h"
#include "Game/Store/IPurchaseContext.h"

#include "Engine/LiveEvents/ILowTimeProvider.h"

namespace Tarrowby {

class BattleLeaderboardGemEliminationComponent;
class BattleLeaderboardGemOrchestratorComponent;
class BattleLeaderboardGemPlayerComponent;
class BattleLeaderboardGemPlayerFacingStateComponent;
class BattleLeaderboardGemRewardsComponent;
class BattleLeaderboardGemScoreComponent;
class MultiplierWinStreakProgressCoordinator;

namespace Detail {

// Two interfaces declare an Id, each with a different type, so each is implemented in a class of its own.
class IdentifiedLeaderboardsServiceEvent : public ILeaderboardsServiceEvent {
public:
    std::optional<std::string> Id() const final { return dynamic_cast<const Norvex::IEventModel &>(*this).Id(); }
};

}

// "The last baker": all players are on one leaderboard. Wins bring points, more of them the longer the streak is. The
// event's time is cut into steps; at the end of each step, players with too low a rank are out. Those who remain in the
// last step are rewarded by their rank.
//
// The leaderboards service keeps the ranking. What the player has seen, earned and lost is in the user event's state.
// The model's components do the work: BattleLeaderboardGemOrchestratorComponent asks for the player's rank, and passes
// it to the others.
class BattleLeaderboardGemModel final : public AbstractGemModel,
                                        public virtual IBattleLeaderboardGemModel,
                                        public Detail::IdentifiedLeaderboardsServiceEvent,
                                        public Norvex::ILowTimeProvider,
                                        public IAlternateSourceID {
public:
    using RewardRecord = BattleLeaderboardGemCustomRewardRecord;
    using PresentationState = BattleLeaderboardGemPresentationState;

    // Actions in the records for analytics.
    static constexpr std::string_view ROUND_START = "round_start";
    static constexpr std::string_view ROUND_END = "round_end";
    static constexpr std::string_view SCORE_UPDATE = "score_update";

    using AbstractGemModel::Id;

    // --- Lifecycle ---

    void Initialize(UserEvent userEvent) override;
    // Starts the event only during the first step of the leaderboard's run. After that step the player would be out at
    // once.
    bool ValidateAndStart(StartSucceeded success, StartFailed fail) override;
    void Activate() override;
    void Refresh() override;
    void Dispose() override;
    // Once the player has scored, neither elimination nor the end of the time makes the event inactive.
    bool IsActive() const override {
        return AbstractGemModel::IsActive() && (SubmittedScore() || (!Eliminated() && TimeLeft() > 0));
    }

    FeaturedEventType IsFeatured() const override { return FeaturedEventType::Badge; }
    std::string AlternateID() const override { return GemUserEvent()->Event ? GemUserEvent()->Event->Id : ""; }
    std::string TranslatedTitle() const override;
    bool IsOnLowTime() const override;

    // --- What designers set ---

    BattleLeaderboardGemCustomData CustomData() const override {
        return GetGemEventData<BattleLeaderboardGemCustomData>();
    }
    // Doesn't read the whole CustomData, since the badge's clock asks for this each second.
    int64_t EliminationStepDurationMs() const { return ConfigData<int64_t>("eliminationStepDurationMs", 0); }
    std::vector<int32_t> EliminationRankThresholds() const { return CustomData().EliminationRankThresholds; }
    std::string ConfigLeaderboardId() const;
    std::optional<std::string> ConfigSegment() const override;

    // --- Steps ---

    const LeaderboardRun &LeaderboardEvent() const override { return leaderboardEvent; }
    void SetLeaderboardEvent(LeaderboardRun run) { leaderboardEvent = std::move(run); }
    // All of these are 0 while the leaderboard's run isn't known.
    int32_t CurrentStep() const override;
    int32_t LastStep() const override;
    // CurrentEliminationStep is the step that ended last, or -1 if none has. LastEliminationStep is the last one that
    // can eliminate players: the one before LastStep.
    int32_t CurrentEliminationStep() const;
    int32_t LastEliminationStep() const;
    bool IsLastStep() const override;
    int64_t CurrentStepTimeLeft() const override;
    int64_t LeaderboardEventTimeLeft() const override;
    int64_t ShownTimeLeft() const override { return IsInStep() ? CurrentStepTimeLeft() : LeaderboardEventTimeLeft(); }

    // --- The player's state ---

    std::string LeaderboardId() const { return GetStateData<std::string>("leaderboardId", ""); }
    std::string LeaderboardEventId() const { return GetStateData<std::string>("leaderboardEventId", ""); }
    bool SubmittedScore() const override { return GetStateData<bool>("submittedScore", false); }
    void SetSubmittedScore(bool value) { SetStateData("submittedScore", value); }
    bool Eliminated() const override { return GetStateData<bool>("eliminated", false); }
    void SetEliminated(bool value) { SetStateData("eliminated", value); }
    int32_t LastEvaluatedEliminationStep() const override {
        return GetStateData<int32_t>("lastEvaluatedEliminationStep", -1);
    }
    void SetLastEvaluatedEliminationStep(int32_t value) { SetStateData("lastEvaluatedEliminationStep", value); }
    bool EliminatedAcknowledged() const override { return GetStateData<bool>("eliminatedAcknowledged", true); }
    void SetEliminatedAcknowledged(bool value) { SetStateData("eliminatedAcknowledged", value); }
    bool SurvivalAcknowledged() const override { return GetStateData<bool>("survivalAcknowledged", true); }
    void SetSurvivalAcknowledged(bool value) { SetStateData("survivalAcknowledged", value); }
    bool FinalRewardsEvaluated() const { return GetStateData<bool>("finalRewardsEvaluated", false); }
    bool FinalAcknowledged() const { return GetStateData<bool>("finalAcknowledged", true); }
    int32_t LastObservedRank() const override { return GetStateData<int32_t>("lastObservedRank", -1); }
    void SetLastObservedRank(int32_t value) { SetStateData("lastObservedRank", value); }
    int32_t LastPresentedRank() const { return GetStateData<int32_t>("lastPresentedRank", -1); }
    void SetLastPresentedRank(int32_t value) { SetStateData("lastPresentedRank", value); }
    int64_t LastObservedScore() const override { return GetStateData<int64_t>("lastObservedScore", 0); }
    void SetLastObservedScore(int64_t value) { SetStateData("lastObservedScore", value); }
    int64_t LastPresentedScore() const { return GetStateData<int64_t>("lastPresentedScore", 0); }
    void SetLastPresentedScore(int64_t value) { SetStateData("lastPresentedScore", value); }
    bool FirstStartPopupSeen() const override { return GetStateData<bool>("firstStartPopupSeen", false); }
    void SetFirstStartPopupSeen(bool value) override { SetStateData("firstStartPopupSeen", value); }
    bool FinalStartPopupSeen() const override { return GetStateData<bool>("finalStartPopupSeen", false); }
    void SetFinalStartPopupSeen(bool value) override { SetStateData("finalStartPopupSeen", value); }
    bool SeenMapBadgeStartedAnim() const { return GetStateData<bool>("seenMapBadgeStartedAnim", false); }
    void SetSeenMapBadgeStartedAnim(bool value) { SetStateData("seenMapBadgeStartedAnim", value); }

    Norvex::PlayerFacingStates CachedPlayerFacingState() const override;
    bool HasUnclaimedRewardsNow() const override;

    // --- End of the event ---

    // Notes that no more rewards will be earned. Neither function does anything before the leaderboard's run is over.
    void TryMarkFinalRewardsEvaluated();
    void TryAcknowledgeFinalPresentation() override;
    bool ShouldForceRewardNow() const;
    void HandleRewarded(bool force) override;

    // --- For developers ---

    const RewardRecord *DebugCustomRewardRecord() const override {
        return debugCustomRewardRecord ? &*debugCustomRewardRecord : nullptr;
    }
    void SetDebugCustomRewardRecord(RewardRecord record) { debugCustomRewardRecord = std::move(record); }
    void ClearDebugCustomRewardRecord() { debugCustomRewardRecord.reset(); }
    PresentationState DebugPresentationState() const override { return debugPresentationState; }
    void SetDebugPresentationState(PresentationState state) { debugPresentationState = state; }
    void ClearDebugPresentationState() { debugPresentationState = PresentationState::Unknown; }
    bool HasDebugPresentationState() const { return debugPresentationState != PresentationState::Unknown; }

    // Components of the event; null if its template lacks them.
    BattleLeaderboardGemOrchestratorComponent *Orchestrator() const;
    MultiplierWinStreakProgressCoordinator *Coordinator() const;

    static void Describe(TypeDescription<BattleLeaderboardGemModel> type);

protected:
    void InitializeComponents() override;

private:
    // The number of whole steps between the run's beginning and 'time'; 0 while the run isn't known.
    int32_t StepsUntil(int64_t time) const;
    bool IsInStep() const;
    void InitializeMultiplierWinStreakProgressCoordinator();
    void OnScoreUpdateCallback(int32_t newTotal);
    void RefreshAndEvaluateThenMaybeCleanup(bool isNews);
    void TrackProgress(int32_t scoreGain, std::string_view action);
    void CleanUpIfDone();
    void ForceRewarded();

    bool initializedComponents = false;
    // Set by ValidateAndStart, for the Activate that follows.
    LeaderboardRun validateAndStartLeaderboardEvent;
    LeaderboardRun leaderboardEvent;
    // The points that the progress coordinator has counted so far. Its new total minus these is a level's gain.
    int32_t coordinatorTotal = 0;
    std::optional<RewardRecord> debugCustomRewardRecord;
    PresentationState debugPresentationState = PresentationState::Unknown;
};

}
