#pragma once

#include "Game/EventKit/Gem/IGemModel.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemCustomData.h"

#include "CommonSdk/Executor/Future.h"
#include "Engine/LiveEvents/EventLayers.h"
#include "LeaderboardsSdk/Leaderboard.h"

// "The last baker": all players share one leaderboard, and after each step the worst are out. Ranks and steps count
// from 0, scores are whole, times are in milliseconds.
namespace Tarrowby {

// What the event's main popup has to show.
enum class BattleLeaderboardGemPresentationState : int32_t {
    Unknown,
    Locked,
    EliminatedClaimable,
    EliminatedNoClaimable,
    SurvivedClaimable,
    SurvivedNoClaimable,
    FinalFirstPlaceReward,
    FinalClaimable,
    FinalNoClaimable,
    Normal
};

// A reward that the player has earned at the end of a step or by his final rank.
struct BattleLeaderboardGemCustomRewardRecord {
    enum class StepTypes : int32_t { Unknown = -1, Elimination, Final };

    // "elim_step_2" or "final_rank".
    std::string Id;
    // 0 until the reward is earned.
    int64_t EarnedUtcMs = 0;
    std::optional<int64_t> ClaimedUtcMs;
    Norvex::RewardModels EarnedRewards;
    // The player's rank and score when the reward was first earned.
    int32_t Rank = -1;
    int64_t Score = -1;
    StepTypes StepType = StepTypes::Unknown;

    bool IsValid() const {
        return !Id.empty() && EarnedUtcMs >= 1 && Rank >= 0 && Score >= 1 && StepType != StepTypes::Unknown;
    }
    bool IsClaimable() const { return EarnedUtcMs >= 1 && !ClaimedUtcMs && !EarnedRewards.empty(); }

    static void Describe(TypeDescription<BattleLeaderboardGemCustomRewardRecord> type);
};

class IBattleLeaderboardGemModel : public virtual IGemModel {
public:
    using LeaderboardRun = Kelvane::LeaderboardsSdk::LeaderboardEvent;

    // --- Steps ---

    virtual BattleLeaderboardGemCustomData CustomData() const { return {}; }
    // After the end, CurrentStep is greater than LastStep.
    virtual int32_t CurrentStep() const { return 0; }
    virtual int32_t LastStep() const { return 0; }
    virtual bool IsLastStep() const = 0;
    virtual int64_t CurrentStepTimeLeft() const { return 0; }
    // The time left of the whole event; negative once it is over.
    virtual int64_t LeaderboardEventTimeLeft() const { return 0; }
    // The time that clocks show: of the step if the player is in one, else of the whole event.
    virtual int64_t ShownTimeLeft() const { return 0; }
    // The event's run on the leaderboards service, which may not be known yet.
    virtual const LeaderboardRun &LeaderboardEvent() const {
        static const LeaderboardRun none;
        return none;
    }
    // The leaderboard's segment for this event. Each segment has its own ranking; nullopt means "global".
    virtual std::optional<std::string> ConfigSegment() const { return {}; }

    // --- The player's rank and score ---

    virtual Norvex::PlayerFacingStates CachedPlayerFacingState() const { return Norvex::PlayerFacingStates::LOCKED; }
    virtual bool HasUnclaimedRewardsNow() const { return false; }
    virtual bool SubmittedScore() const { return false; }
    virtual bool Eliminated() const = 0;
    // -1 while the rank isn't known.
    virtual int32_t LastObservedRank() const { return -1; }
    virtual int64_t LastObservedScore() const { return 0; }
    virtual int32_t LastEvaluatedEliminationStep() const { return -1; }

    // --- What the player has seen ---

    virtual bool EliminatedAcknowledged() const { return true; }
    virtual bool SurvivalAcknowledged() const { return true; }
    virtual bool FirstStartPopupSeen() const = 0;
    virtual void SetFirstStartPopupSeen(bool) {}
    virtual bool FinalStartPopupSeen() const = 0;
    virtual void SetFinalStartPopupSeen(bool) {}
    // Notes that the player has seen the final result, if the event is over.
    virtual void TryAcknowledgeFinalPresentation() {}
    // Closes the event on the servers once the player has seen its end and claimed everything; with 'force' at once.
    virtual void HandleRewarded(bool force) {}

    virtual std::string TranslatedTitle() const { return {}; }
    // For developers: a state and a record that are shown instead of the real ones. Unknown and null show the real
    // ones.
    virtual BattleLeaderboardGemPresentationState DebugPresentationState() const { return {}; }
    virtual const BattleLeaderboardGemCustomRewardRecord *DebugCustomRewardRecord() const { return nullptr; }
};

// --- Components ---

// Asks the leaderboard for the ranking, and updates the event's other components.
class IBattleLeaderboardGemOrchestrator {
public:
    using Page = Kelvane::CommonSdk::FuturePtr<Kelvane::LeaderboardsSdk::RankLeaderboard>;

    virtual ~IBattleLeaderboardGemOrchestrator() = default;
    // A part of the ranking: around the player, or around a rank.
    virtual Page GetPlayersLeaderboardByPlayerHelper(uint32_t window) = 0;
    virtual Page GetPlayersLeaderboardByRankHelper(uint32_t rank, uint32_t window) = 0;
    virtual void ClaimAllClaimableRewardRecords() = 0;

    // Raised when views have to refresh: the result of the event's latest step, or its leaderboard, has become known.
    Signal<IBattleLeaderboardGemOrchestrator> RefreshTimerUpdated;
    void RaiseRefreshTimerUpdated() { RefreshTimerUpdated.Raise(); }
};

class IBattleLeaderboardGemElimination {
public:
    virtual ~IBattleLeaderboardGemElimination() = default;
    // The worst rank that survives the current step. TryGetMaxEliminationThresholdRank gives the same for the previous
    // step, and INT32_MAX during the first step. Both return false and set -1 if there is no such rank.
    virtual bool TryGetCurrentEliminationThresholdRank(int32_t &rank) const = 0;
    virtual bool TryGetMaxEliminationThresholdRank(int32_t &rank) const = 0;
    // Whether the player's current rank would put him out. rankQualificationDelta then tells how many ranks he is too
    // low, as a negative number.
    virtual bool IsAtRiskOfElimination(int32_t &rankQualificationDelta) const = 0;
    virtual void MarkEliminatedAcknowledged() = 0;
    virtual void MarkSurvivalAcknowledged() = 0;
};

// Remembers which changes of rank and score the player has been shown.
class IBattleLeaderboardGemPlayer {
public:
    virtual ~IBattleLeaderboardGemPlayer() = default;
    // Counts from 1; 0 while it isn't known.
    virtual int32_t PreviousRankOrdinal() const = 0;
    virtual int32_t CurrentRankOrdinal() const = 0;
    virtual int64_t PreviousScore() const = 0;
    virtual int64_t CurrentScore() const = 0;
    virtual bool ShouldAnimateRankChange() const = 0;
    virtual void MarkRankPresented() = 0;
    virtual bool ShouldAnimateScoreChange() const = 0;
    virtual void MarkScorePresented() = 0;

    Signal<IBattleLeaderboardGemPlayer, int32_t, int32_t> OnRankChanged;
    Signal<IBattleLeaderboardGemPlayer, int64_t, int64_t> OnScoreChanged;

protected:
    void RaiseRankChanged(int32_t previous, int32_t current) { OnRankChanged.Raise(previous, current); }
    void RaiseScoreChanged(int64_t previous, int64_t current) { OnScoreChanged.Raise(previous, current); }
};

class IBattleLeaderboardGemRewards {
public:
    virtual ~IBattleLeaderboardGemRewards() = default;
    virtual std::vector<BattleLeaderboardGemCustomRewardRecord> GetAllClaimableRewardRecords() const = 0;
    // The rewards that this score and rank would bring at the end of the current step.
    virtual Norvex::RewardModels GetCurrentPotentialRewardsForScoreAndRank(int64_t score, int32_t rank) const = 0;
};

// Reports the event to analytics.
class IBattleLeaderboardTracking {
public:
    virtual ~IBattleLeaderboardTracking() = default;
    // The current step, and the event's final step: "3/5".
    virtual std::string GetEventDay(const IBattleLeaderboardGemModel &model) const = 0;
};

}
