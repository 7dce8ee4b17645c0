#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// Any of the events in which wins in a row earn boosters.
class IWinStreakQuestModel : public virtual Norvex::IEventModel {
public:
    virtual int32_t CurrentTier() const = 0;
};

}
