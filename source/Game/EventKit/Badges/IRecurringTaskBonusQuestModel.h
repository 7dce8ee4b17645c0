#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// An event with a task that comes again and again.
class IRecurringTaskBonusQuestModel : public virtual Norvex::IEventModel {
public:
    virtual bool HasProgressedThisLevel() const = 0;
};

}
