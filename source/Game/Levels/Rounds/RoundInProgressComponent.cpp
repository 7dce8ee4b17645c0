/*
 * Keeps a flag in the event's saved state while a level with progress at stake is played. Loading
 * a level asks the subscriber's check and sets the flag if it says yes; a win, a loss or quitting
 * clears it. If the app ends in between, the flag survives, and CheckProgressLoss finds it later.
 * That call belongs before the next level is loaded, since the flag also stands during a level
 * that is still going on.
 */
#include "Game/Levels/Rounds/RoundInProgressComponent.h"

#include "Game/Levels/Rounds/LevelLifeCycleManager.h"
#include "Game/Player/AtStake.h"

#include "Engine/Services/Services.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

std::string_view RoundInProgressComponent::RoundInProgressKey() const {
    // The result is a view, which may point into the override key, so it must not be kept beyond a
    // change of that key.
    return roundInProgressOverrideKey.empty() ? DEFAULT_ROUND_IN_PROGRESS_KEY : roundInProgressOverrideKey;
}

bool RoundInProgressComponent::RoundInProgress() const {
    // The cast also gives null when no event model has been set, which counts as no round in
    // progress.
    const auto *state = dynamic_cast<const IHasStateData *>(eventModel);
    return state && AtStake::Get<bool>(*state, RoundInProgressKey(), false);
}

void RoundInProgressComponent::SetRoundInProgress(bool isInProgress) {
    if (auto *state = dynamic_cast<IHasStateData *>(eventModel))
        AtStake::SetPlayed(*state, RoundInProgressKey(), isInProgress);
}

void RoundInProgressComponent::SubscribeToProgressLoss(const Delegate<bool()> &checkCanLoseProgress) {
    if (!checkCanLoseProgress)
        return;
    CheckCanLoseProgress = checkCanLoseProgress;
    LevelLifeCycleManager &levels = *Norvex::ServiceRef<LevelLifeCycleManager>();
    levels.OnLevelLoaded.Add({this, &RoundInProgressComponent::OnLevelLoaded});
    levels.OnLevelWin.Add({this, &RoundInProgressComponent::OnLevelWinOrLose});
    levels.OnLevelLose.Add({this, &RoundInProgressComponent::OnLevelWinOrLose});
}

// Leaves the saved flag as it is: a round that was under way can still be found by
// CheckProgressLoss.
void RoundInProgressComponent::UnsubscribeToProgressLoss() {
    CheckCanLoseProgress = {};
    canLoseProgress = false;
    const Norvex::ServiceRef<LevelLifeCycleManager> levels;
    if (!levels)
        return;
    levels->OnLevelLoaded.Remove({this, &RoundInProgressComponent::OnLevelLoaded});
    levels->OnLevelWin.Remove({this, &RoundInProgressComponent::OnLevelWinOrLose});
    levels->OnLevelLose.Remove({this, &RoundInProgressComponent::OnLevelWinOrLose});
}

bool RoundInProgressComponent::CheckProgressLoss(const Action &progressLossCallBack) {
    if (!RoundInProgress())
        return false;
    // Cleared before the callback, so that another check from within it doesn't report the same
    // loss twice.
    SetRoundInProgress(false);
    progressLossCallBack();
    return true;
}

void RoundInProgressComponent::OnLevelLoaded() {
    canLoseProgress = CheckCanLoseProgress();
    if (canLoseProgress)
        SetRoundInProgress(true);
}

void RoundInProgressComponent::OnLevelWinOrLose() {
    // Clears only a flag that this level has set. One left by an earlier round stays until
    // CheckProgressLoss handles it, even if a level without risk is played first.
    if (std::exchange(canLoseProgress, false))
        SetRoundInProgress(false);
}

void RoundInProgressComponent::Describe(TypeDescription<RoundInProgressComponent> type) {
    type.Base<DataAsset>().Fields<&RoundInProgressComponent::roundInProgressOverrideKey>();
}
DESCRIBED_TYPE(RoundInProgressComponent, "Tarrowby.RoundInProgressComponent")

}
