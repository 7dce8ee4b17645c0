/*
 * Connects the general progress badge to achievements: the chosen kind says which model the badge
 * is for, and the three checks decide whether it shows.
 */
#pragma once

#include "Game/Achievements/IAchievementModel.h"
#include "Game/Levels/Badges/ProgressBadges.h"

namespace Tarrowby {

// The base of the achievements' badges in the popups before and after a level.
class BaseAchievementProgressBadge : public AbstractModelProgressBadge<IAchievementModel> {
public:
    const Norvex::ModelKind &ModelType() const override { return achievementType; }
    IAchievementModel *AchievementModel() const { return Model(); }

    static void Describe(TypeDescription<BaseAchievementProgressBadge> type);

protected:
    bool CanShowContextAchievements(IAchievementModel &model) override;
    bool CanShowWinProgress(IAchievementModel &model) override;
    bool CanShowLoseProgress(IAchievementModel &model) override;

private:
    // Listed as a field in Describe, so each badge's data can choose its own kind.
    Norvex::ModelKind achievementType;
};

}
