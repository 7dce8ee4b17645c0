/*
 * Fills the badge from the streak's snapshot, not from its live count. A model that isn't a win
 * streak leaves the text as it was and never shows lost progress.
 */
#include "Game/LiveEvents/WinStreak/BaseWinStreakEventProgressBadge.h"

#include "Game/LiveEvents/WinStreak/IBaseWinStreakQuestModel.h"

#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

void BaseWinStreakEventProgressBadge::OnStart() {
    if (boostersView)
        boostersView->ShowView();
}

void BaseWinStreakEventProgressBadge::Refresh() {
    const auto *streak = dynamic_cast<const IBaseWinStreakQuestModel *>(Model());
    // With a snapshot of 3 wins the badge reads 4; with none it reads 1.
    if (progressText && streak)
        progressText->SetText(ToText(streak->SnapshotWinCount() + 1));
}

bool BaseWinStreakEventProgressBadge::CanShowLoseProgress(IEventModel &model) {
    const auto *streak = dynamic_cast<const IBaseWinStreakQuestModel *>(&model);
    // At tier 0 no tier has been reached yet that a loss could take away.
    return streak && streak->CanLoseProgress() && streak->SnapshotTier() > 0;
}

void BaseWinStreakEventProgressBadge::Describe(TypeDescription<BaseWinStreakEventProgressBadge> type) {
    type.Base<BaseEventProgressBadge>()
        .Fields<&BaseWinStreakEventProgressBadge::boostersView, &BaseWinStreakEventProgressBadge::progressText>();
}
DESCRIBED_TYPE(BaseWinStreakEventProgressBadge, "Tarrowby.BaseWinStreakEventProgressBadge")

}
