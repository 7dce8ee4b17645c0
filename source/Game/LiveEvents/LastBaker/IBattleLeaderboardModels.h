#pragma once

#include "Game/EventKit/Gem/IGemModel.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemCustomData.h"

#include "CommonSdk/Executor/Future.h"
#include "Engine/LiveEvents/EventLayers.h"
#include "LeaderboardsSdk/Leaderboard.h"

// The elimination: everybody on one leaderboard, and at the end of each step those who stand too low are out. Ranks and
// steps count from 0, scores are whole, times are in milliseconds.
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

// What a step or the end has earned.
struct BattleLeaderboardGemCustomRewardRecord {
    enum class StepTypes : int32_t { Unknown = -1, Elimination, Final };

    // "elim_step_2" or "final_rank".
    std::string Id;
    // 0 until it is earned.
    int64_t EarnedUtcMs = 0;
    std::optional<int64_t> ClaimedUtcMs;
    Norvex::RewardModels EarnedRewards;
    // When it was earned first.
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
    // The one that runs, and the last one. After the end the first is beyond the second.
    virtual int32_t CurrentStep() const { return 0; }
    virtual int32_t LastStep() const { return 0; }
    virtual bool IsLastStep() const = 0;
    virtual int64_t CurrentStepTimeLeft() const { return 0; }
    // Of the whole event; negative once it is over.
    virtual int64_t LeaderboardEventTimeLeft() const { return 0; }
    // What its clocks show: of the step, for whoever is in one, or else of the whole event.
    virtual int64_t ShownTimeLeft() const { return 0; }
    // Its run on the leaderboards service, which may not be known yet.
    virtual const LeaderboardRun &LeaderboardEvent() const {
        static const LeaderboardRun none;
        return none;
    }
    // None for no segment.
    virtual std::optional<std::string> ConfigSegment() const { return {}; }

    // --- How the player stands ---

    virtual Norvex::PlayerFacingStates CachedPlayerFacingState() const { return Norvex::PlayerFacingStates::LOCKED; }
    virtual bool HasUnclaimedRewardsNow() const { return false; }
    virtual bool SubmittedScore() const { return false; }
    virtual bool Eliminated() const = 0;
    // -1 before it is known.
    virtual int32_t LastObservedRank() const { return -1; }
    virtual int64_t LastObservedScore() const { return 0; }
    virtual int32_t LastEvaluatedEliminationStep() const { return -1; }

    // --- What he has seen ---

    virtual bool EliminatedAcknowledged() const { return true; }
    virtual bool SurvivalAcknowledged() const { return true; }
    virtual bool FirstStartPopupSeen() const = 0;
    virtual void SetFirstStartPopupSeen(bool) {}
    virtual bool FinalStartPopupSeen() const = 0;
    virtual void SetFinalStartPopupSeen(bool) {}
    // The final result, if the event is over.
    virtual void TryAcknowledgeFinalPresentation() {}
    // Closes the event on the servers when nothing is left of it, or in any case.
    virtual void HandleRewarded(bool force) {}

    virtual std::string TranslatedTitle() const { return {}; }
    // For developers: shown in place of what is due. Unknown and none mean no such thing.
    virtual BattleLeaderboardGemPresentationState DebugPresentationState() const { return {}; }
    virtual const BattleLeaderboardGemCustomRewardRecord *DebugCustomRewardRecord() const { return nullptr; }
};

// --- Its components ---

// Asks the leaderboard how the player stands, and draws the consequences.
class IBattleLeaderboardGemOrchestrator {
public:
    using Page = Kelvane::CommonSdk::FuturePtr<Kelvane::LeaderboardsSdk::RankLeaderboard>;

    virtual ~IBattleLeaderboardGemOrchestrator() = default;
    // A part of the ranking: around the player, or around a rank.
    virtual Page GetPlayersLeaderboardByPlayerHelper(uint32_t window) = 0;
    virtual Page GetPlayersLeaderboardByRankHelper(uint32_t rank, uint32_t window) = 0;
    virtual void ClaimAllClaimableRewardRecords() = 0;

    // A step has ended, and it is known how; or the run wasn't known before.
    Signal<IBattleLeaderboardGemOrchestrator> RefreshTimerUpdated;
    void RaiseRefreshTimerUpdated() { RefreshTimerUpdated.Raise(); }
};

class IBattleLeaderboardGemElimination {
public:
    virtual ~IBattleLeaderboardGemElimination() = default;
    // The worst rank that goes on: in this step, and in the one before, where INT32_MAX means any. False with -1 where
    // there is none.
    virtual bool TryGetCurrentEliminationThresholdRank(int32_t &rank) const = 0;
    virtual bool TryGetMaxEliminationThresholdRank(int32_t &rank) const = 0;
    // He would be out now. Also gives by how many ranks, as a negative number.
    virtual bool IsAtRiskOfElimination(int32_t &rankQualificationDelta) const = 0;
    virtual void MarkEliminatedAcknowledged() = 0;
    virtual void MarkSurvivalAcknowledged() = 0;
};

// Remembers which changes of rank and score the player has been shown.
class IBattleLeaderboardGemPlayer {
public:
    virtual ~IBattleLeaderboardGemPlayer() = default;
    // From 1; 0 before it is known.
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
    // What this step would pay.
    virtual Norvex::RewardModels GetCurrentPotentialRewardsForScoreAndRank(int64_t score, int32_t rank) const = 0;
};

// By which it tells analytics.
class IBattleLeaderboardTracking {
public:
    virtual ~IBattleLeaderboardTracking() = default;
    // The step that the player is on, of all: "3/5".
    virtual std::string GetEventDay(const IBattleLeaderboardGemModel &model) const = 0;
};

}
