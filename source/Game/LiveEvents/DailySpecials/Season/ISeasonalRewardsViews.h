#pragma once

#include "Engine/LiveEvents/IEventModel.h"

// The interfaces that the animation of the seasonal rewards' popup uses.
namespace Tarrowby {

class IDailySpecialsV2MainQuestModel;

class ISeasonalRewardsMainQuestModel : public virtual Norvex::IQuestModel {
public:
    // The daily tasks that belong to the season; may be null.
    virtual IDailySpecialsV2MainQuestModel *DailyQuestModel() const { return nullptr; }
    virtual int32_t SeasonalQuestItems() const { return 0; }
    // The progress that completes the last tier, and that tier's number, from 0. GetTierFromProgress returns the tier
    // that the player is working towards. GetGoalFromTier(-1) is 0.
    virtual int32_t MaxProgress() const { return 0; }
    virtual int32_t MaxPossibleTier() const { return 0; }
    virtual int32_t GetTierFromProgress(int32_t) const { return 0; }
    virtual int32_t GetGoalFromTier(int32_t) const { return 0; }
};

}
