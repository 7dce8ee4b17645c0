/*
 * Compares the player's rank with the threshold of each elimination step, and keeps the outcome in
 * the event model. ApplySnapshot moves the judgement forward and clears an acknowledgement, which
 * the Mark methods set again once the player has seen the result. The other methods only read the
 * model, to tell which rank is needed now or was needed last.
 */
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemEliminationComponent.h"

#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

std::vector<BattleLeaderboardGemEliminationData>
BattleLeaderboardGemEliminationComponent::ApplySnapshot(const LeaderboardEventPlayerSnapshot &snapshot) {
    if (!model || model->Eliminated())
        return {};
    const int32_t lastEnded = model->CurrentEliminationStep(), lastJudged = model->LastEvaluatedEliminationStep();
    const std::vector<int32_t> thresholds = model->EliminationRankThresholds();
    if (lastJudged >= lastEnded || thresholds.empty())
        return {};

    std::vector<BattleLeaderboardGemEliminationData> judged;
    // The last bound keeps thresholds[step] inside the list.
    const int32_t end = std::min({lastEnded, model->LastEliminationStep(), int32_t(thresholds.size()) - 1});
    // Begins with the step judged last, so that it is returned too. With thresholds 49, 24 and 9,
    // step 0 judged and step 2 ended, rank 30 passes step 0 and fails step 1, so steps 0 and 1 are
    // returned. Rank 5 passes them all.
    for (int32_t step = std::max(0, lastJudged); step <= end; ++step) {
        judged.push_back({step, snapshot.Score, snapshot.Rank});
        // A player without a current entry is out, whatever the rank says. A rank equal to the
        // threshold stays in.
        const bool isOut = !snapshot.HasCurrent || snapshot.Rank > thresholds[step];
        // A step that the player has survived can't eliminate him later.
        if (isOut && step != lastJudged) {
            model->SetEliminated(true);
            model->SetLastEvaluatedEliminationStep(step);
            model->SetEliminatedAcknowledged(false);
            return judged;
        }
        model->SetLastEvaluatedEliminationStep(step);
    }
    // Until this is acknowledged, the badge shows the end text instead of the time left.
    model->SetSurvivalAcknowledged(false);
    return judged;
}

bool BattleLeaderboardGemEliminationComponent::TryGetCurrentEliminationThresholdRank(int32_t &rank) const {
    rank = -1;
    const std::vector<int32_t> thresholds = model ? model->EliminationRankThresholds() : std::vector<int32_t>();
    const int32_t step = model ? model->CurrentStep() : -1;
    // A step without a threshold, such as the final one, eliminates nobody.
    if (step < 0 || step >= int32_t(thresholds.size()))
        return false;
    rank = thresholds[step];
    return true;
}

bool BattleLeaderboardGemEliminationComponent::TryGetMaxEliminationThresholdRank(int32_t &rank) const {
    rank = -1;
    const std::vector<int32_t> thresholds = model ? model->EliminationRankThresholds() : std::vector<int32_t>();
    // Also covers a missing model, which gives an empty list, so the model can be used below.
    if (thresholds.empty())
        return false;
    const int32_t lastEnded = std::min(model->CurrentStep() - 1, int32_t(thresholds.size()) - 1);
    // Before any step has ended, no rank is too bad. With thresholds 49, 24 and 9, step 1 gives
    // 49, step 2 gives 24, and step 3 or later gives 9.
    rank = lastEnded < 0 ? INT32_MAX : thresholds[lastEnded];
    return true;
}

bool BattleLeaderboardGemEliminationComponent::IsAtRiskOfElimination(int32_t &rankQualificationDelta) const {
    int32_t threshold = -1;
    rankQualificationDelta = -1;
    if (!TryGetCurrentEliminationThresholdRank(threshold) || threshold >= model->LastObservedRank())
        return false;
    // Negative whenever the method returns true: threshold 24 and rank 30 give -6. Rank 25 gives
    // -1, the same as the default, so only the return value tells whether there is a risk.
    rankQualificationDelta = threshold - model->LastObservedRank();
    return true;
}

void BattleLeaderboardGemEliminationComponent::MarkEliminatedAcknowledged() {
    // A debug presentation must not change the player's real progress.
    if (model && !model->HasDebugPresentationState())
        model->SetEliminatedAcknowledged(true);
}
void BattleLeaderboardGemEliminationComponent::MarkSurvivalAcknowledged() {
    if (model && !model->HasDebugPresentationState())
        model->SetSurvivalAcknowledged(true);
}

void BattleLeaderboardGemEliminationComponent::Describe(
    TypeDescription<BattleLeaderboardGemEliminationComponent> type) {
    type.Base<BattleLeaderboardGemComponent>();
}
DESCRIBED_TYPE(BattleLeaderboardGemEliminationComponent, "Tarrowby.BattleLeaderboardGemEliminationComponent")

}
