#pragma once

#include "Engine/LiveEvents/IEventModel.h"

// What the animation of the seasonal rewards' popup works on.
namespace Tarrowby {

class IDailySpecialsV2MainQuestModel;

class ISeasonalRewardsMainQuestModel : public virtual Norvex::IQuestModel {
public:
    // The daily tasks that belong to the season; may be none.
    virtual IDailySpecialsV2MainQuestModel *DailyQuestModel() const { return nullptr; }
    virtual int32_t SeasonalQuestItems() const { return 0; }
    // Tiers count from 0, and the goals of those before the first are 0.
    virtual int32_t MaxProgress() const { return 0; }
    virtual int32_t MaxPossibleTier() const { return 0; }
    virtual int32_t GetTierFromProgress(int32_t) const { return 0; }
    virtual int32_t GetGoalFromTier(int32_t) const { return 0; }
};

}
