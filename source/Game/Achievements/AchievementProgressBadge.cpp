#include "Game/Achievements/AchievementProgressBadge.h"

#include "Game/EventKit/IEventTraits.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

bool BaseAchievementProgressBadge::CanShowContextAchievements(IAchievementModel &model) {
    const auto *progress = dynamic_cast<const IProgressModel *>(&model);
    return progress && progress->HasProgressed();
}

bool BaseAchievementProgressBadge::CanShowWinProgress(IAchievementModel &model) {
    const auto *progress = dynamic_cast<const IProgressModel *>(&model);
    return progress && model.IsActive() && progress->CanMakeProgressOnLevelWin();
}

// A lost level costs the progress that a win would bring.
bool BaseAchievementProgressBadge::CanShowLoseProgress(IAchievementModel &model) {
    const auto *gainsAnyway = dynamic_cast<const ICanProgressOnLoss *>(&model);
    return !(gainsAnyway && gainsAnyway->CanProgressOnLoss()) && CanShowWinProgress(model);
}

void BaseAchievementProgressBadge::Describe(TypeDescription<BaseAchievementProgressBadge> type) {
    type.Base<AbstractModelProgressBadge<IAchievementModel>>().Fields<&BaseAchievementProgressBadge::achievementType>();
}
DESCRIBED_TYPE(BaseAchievementProgressBadge, "Tarrowby.BaseAchievementProgressBadge")

}
