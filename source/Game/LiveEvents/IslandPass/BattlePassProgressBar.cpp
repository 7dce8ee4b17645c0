/*
 * Fills the pass's progress bar from the model: the next tier's number, the progress as text and
 * the filled share.
 */
#include "Game/LiveEvents/IslandPass/BattlePassProgressBar.h"

#include "Game/LiveEvents/IslandPass/BattlePassMainQuestModel.h"
#include "Game/UI/Controls/ProgressBarWithFillAnimation.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

void BattlePassProgressBar::Setup(const BattlePassMainQuestModel &pass) const {
    const auto [tier, progress, goal] = pass.GetCurrentTier(true);
    // Tier 3 of 30 shows 4; at tier 30 the cap keeps it at 30.
    rankText->SetText(ToText(std::min(tier + 1, pass.MaxPossibleTier())));
    progressText->SetText(Format("{0}/{1}", progress, goal));
    // 30 of 40 fills 0.75. A goal of 0 gives an empty bar instead of a division by zero.
    fillImage->SetFillAmount(goal > 0 ? std::min(float(progress) / float(goal), 1.f) : 0);
}

void BattlePassProgressBar::Describe(TypeDescription<BattlePassProgressBar> type) {
    type.Fields<&BattlePassProgressBar::progressText, &BattlePassProgressBar::fillImage,
                &BattlePassProgressBar::rankText>();
}
DESCRIBED_TYPE(BattlePassProgressBar, "Tarrowby.BattlePassProgressBar")

}
