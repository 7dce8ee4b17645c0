#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// The class as a whole.
class IPastryClassEventQuestModel : public virtual Norvex::IQuestModel {
public:
    virtual bool SweepstakesActive() const = 0;
    // The player's tickets, with those that came on top.
    virtual int32_t MilestoneRewardCurrency() const = 0;
};

// One of its tasks.
class IPastryClassRecipeQuestModel : public virtual Norvex::IQuestModel {
public:
    // None where it is not there.
    virtual Norvex::IQuestModel *MainQuest() = 0;
};

}
