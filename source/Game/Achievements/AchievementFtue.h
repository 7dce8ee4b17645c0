#pragma once

#include "Foundation/Asset.h"

namespace Tarrowby {

class AbstractAchievementModel;

// Says how often the guide to an achievement may be shown, and counts it in the achievement's record.
class AchievementFtue : public DataAsset {
public:
    virtual bool ShouldShow(AbstractAchievementModel &model, bool incrementIfTrue) const;
    virtual void IncrementShown(AbstractAchievementModel &model) const;

    int32_t MaxShowCount(const AbstractAchievementModel &model) const;
    int32_t GetShownCount(const AbstractAchievementModel &model) const;
    void SetShownCount(AbstractAchievementModel &model, int32_t count) const;
    void ResetState(AbstractAchievementModel &model) const { SetShownCount(model, 0); }

    static void Describe(TypeDescription<AchievementFtue> type);

private:
    std::string stateDataId = "ftue_shown";
    // The key under which an achievement's configuration can give a limit of its own, in place of showCount.
    std::string showCountConfigOverride = "ftue_show_count";
    int32_t showCount = 1;
    int32_t defaultShownCount = 0;
};

}
