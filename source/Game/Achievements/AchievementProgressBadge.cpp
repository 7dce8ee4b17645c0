/*
 * Decides when an achievement's badge appears, by asking the model which optional progress
 * interfaces it has. A model without IProgressModel gets no badge from these checks.
 */
#include "Game/Achievements/AchievementProgressBadge.h"

#include "Game/EventKit/IEventTraits.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Needs progress already made; unlike the check for a win, it doesn't ask whether the achievement
// is still active.
bool BaseAchievementProgressBadge::CanShowContextAchievements(IAchievementModel &model) {
    const auto *progress = dynamic_cast<const IProgressModel *>(&model);
    return progress && progress->HasProgressed();
}

bool BaseAchievementProgressBadge::CanShowWinProgress(IAchievementModel &model) {
    const auto *progress = dynamic_cast<const IProgressModel *>(&model);
    return progress && model.IsActive() && progress->CanMakeProgressOnLevelWin();
}

// True if a lost level brings no progress although a win would have.
bool BaseAchievementProgressBadge::CanShowLoseProgress(IAchievementModel &model) {
    // A model without ICanProgressOnLoss counts as gaining nothing from a loss. If a win would
    // bring progress, it shows the loss badge; a model that also gains on a loss doesn't.
    const auto *gainsAnyway = dynamic_cast<const ICanProgressOnLoss *>(&model);
    return !(gainsAnyway && gainsAnyway->CanProgressOnLoss()) && CanShowWinProgress(model);
}

void BaseAchievementProgressBadge::Describe(TypeDescription<BaseAchievementProgressBadge> type) {
    type.Base<AbstractModelProgressBadge<IAchievementModel>>().Fields<&BaseAchievementProgressBadge::achievementType>();
}
DESCRIBED_TYPE(BaseAchievementProgressBadge, "Tarrowby.BaseAchievementProgressBadge")

}
