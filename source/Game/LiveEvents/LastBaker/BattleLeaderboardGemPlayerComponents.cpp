/*
 * Keeps the player's rank and score in step with the leaderboard's snapshots and derives the state
 * in which the event is shown to him. A snapshot's values go into the model first, then into the
 * component's own fields, and listeners are told last. What has been presented is kept in the
 * model as well, so the checks for animations compare two stored values. The player-facing state
 * is worked out from the model and cached, and its listeners are told when a refresh finds a
 * different one.
 */
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemPlayerComponents.h"

#include "Game/EventKit/Leaderboards/LeaderboardsServiceUtil.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemModel.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

// --- Rank and score ---

void BattleLeaderboardGemPlayerComponent::SetEventModel(IEventModel *newModel) {
    // The cast also yields null for a null pointer, so neither null nor another kind of model
    // replaces the current one.
    if (!dynamic_cast<BattleLeaderboardGemModel *>(newModel))
        return;
    BattleLeaderboardGemComponent::SetEventModel(newModel);
    Initialize();
}

void BattleLeaderboardGemPlayerComponent::Initialize() {
    if (!model)
        return;
    // Previous and current start out equal, so a newly set model doesn't look like a change. The
    // version counters keep their values.
    previousRank = currentRank = model->LastObservedRank();
    previousScore = currentScore = model->LastObservedScore();
}

void BattleLeaderboardGemPlayerComponent::ApplySnapshot(const LeaderboardEventPlayerSnapshot &snapshot) {
    if (!model || !snapshot.HasCurrent)
        return;
    // The old value comes from the model and must be read before it is overwritten. If the rank
    // goes from 7 to 4, previousRank becomes 7, currentRank 4 and rankVersion grows by one; the
    // same snapshot again changes nothing.
    const int32_t oldRank = model->LastObservedRank();
    if (oldRank != snapshot.Rank) {
        model->SetLastObservedRank(snapshot.Rank);
        previousRank = oldRank;
        currentRank = snapshot.Rank;
        ++rankVersion;
        // Raised before the score is handled, so a listener that reads the score here still gets
        // the old one.
        RaiseRankChanged(oldRank, snapshot.Rank);
    }
    const int64_t oldScore = model->LastObservedScore();
    if (oldScore != snapshot.Score) {
        model->SetLastObservedScore(snapshot.Score);
        previousScore = oldScore;
        currentScore = snapshot.Score;
        ++scoreVersion;
        RaiseScoreChanged(oldScore, snapshot.Score);
    }
}

bool BattleLeaderboardGemPlayerComponent::ShouldAnimateRankChange() const {
    // Compares with the rank presented last, not with previousRank. Several changes thus become
    // one animation, and none is due if the rank is back where it was: presented 9, then observed
    // 7 and 9 again, gives false.
    return model && model->LastPresentedRank() != model->LastObservedRank();
}
void BattleLeaderboardGemPlayerComponent::MarkRankPresented() {
    if (model)
        model->SetLastPresentedRank(model->LastObservedRank());
}
bool BattleLeaderboardGemPlayerComponent::ShouldAnimateScoreChange() const {
    return model && model->LastPresentedScore() != model->LastObservedScore();
}
void BattleLeaderboardGemPlayerComponent::MarkScorePresented() {
    if (model)
        model->SetLastPresentedScore(model->LastObservedScore());
}

void BattleLeaderboardGemPlayerComponent::Describe(TypeDescription<BattleLeaderboardGemPlayerComponent> type) {
    type.Base<BattleLeaderboardGemComponent>();
}
DESCRIBED_TYPE(BattleLeaderboardGemPlayerComponent, "Tarrowby.BattleLeaderboardGemPlayerComponent")

// --- State ---

void BattleLeaderboardGemPlayerFacingStateComponent::SetEventModel(IEventModel *newModel) {
    if (!dynamic_cast<BattleLeaderboardGemModel *>(newModel))
        return;
    BattleLeaderboardGemComponent::SetEventModel(newModel);
    Initialize();
}

PlayerFacingStates BattleLeaderboardGemPlayerFacingStateComponent::CalculatePlayerFacingState() const {
    using enum PlayerFacingStates;
    using Kelvane::LeaderboardsSdk::LeaderboardState;
    // Relies on the order of the enum's values: whatever comes before InProgress is locked.
    if (!model || model->GemUserEvent()->State < GemUserEventState::InProgress)
        return LOCKED;

    // The state once the event is over for the player. A player without a score has no result to see.
    const PlayerFacingStates over = model->SubmittedScore() ? END : LOCKED;
    const GemUserEventState state = model->GemUserEvent()->State;
    if (state == GemUserEventState::Rewarded)
        return over;

    const auto &run = model->LeaderboardEvent();
    // Guards the reads of run.State, which is dereferenced only when the run is valid.
    const bool isKnown = LeaderboardsServiceUtil::IsValid(run);
    const bool isFinished = isKnown && *run.State == LeaderboardState::Finished;
    const bool isRunning = isKnown && *run.State == LeaderboardState::InProgress;
    // A player who is still in sees END even without a score; one who was eliminated without a
    // score gets LOCKED.
    const PlayerFacingStates ended = model->Eliminated() ? over : END;
    const bool isClaimable = model->HasUnclaimedRewardsNow();

    if (!isKnown || (isFinished && state == GemUserEventState::Completed))
        return isClaimable ? CLAIM : ended;
    if (isFinished)
        return ended;
    if (isRunning && state == GemUserEventState::InProgress) {
        // Checked before the elimination, so that a player who is out can still claim what he
        // earned earlier.
        if (isClaimable)
            return CLAIM;
        return model->Eliminated() ? over : model->SubmittedScore() ? PROGRESS : START;
    }
    // An invalid run has returned above, so State can be read here. A running leaderboard gets
    // this far if the user event is past InProgress but not Rewarded.
    if (isRunning || *run.State == LeaderboardState::Upcoming)
        Services::GetLogger<BattleLeaderboardGemPlayerFacingStateComponent>().Error(
            "BattleLeaderboardGemPlayerFacingStateComponent CalculatePlayerFacingState unexpected state: in {0} {1} "
            "with  leaderboardEvent: {2} {3} {4} {5} {6}",
            model->Id(), NameOf(state), run.Id, run.EventId, run.StartDate, run.EndDate, NameOf(*run.State));
    return LOCKED;
}

void BattleLeaderboardGemPlayerFacingStateComponent::RefreshPlayerFacingStateNow() {
    const PlayerFacingStates state = CalculatePlayerFacingState();
    // The new state is stored before listeners are told, so CurrentState already returns it to
    // them. Initialize sets the state without telling anyone.
    if (std::exchange(internalPlayerFacingState, state) != state)
        RaiseStateChanged();
}

void BattleLeaderboardGemPlayerFacingStateComponent::Describe(
    TypeDescription<BattleLeaderboardGemPlayerFacingStateComponent> type) {
    type.Base<BattleLeaderboardGemComponent>();
}
DESCRIBED_TYPE(BattleLeaderboardGemPlayerFacingStateComponent,
               "Tarrowby.BattleLeaderboardGemPlayerFacingStateComponent")

}
