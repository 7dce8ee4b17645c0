#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// The Sugar Rush: wins in a row bring boosters into the next level.
class ISugarStreakQuestModel : public virtual Norvex::IEventModel {
public:
    virtual int32_t WinCount() const = 0;
    virtual int32_t MaxWinCount() const = 0;
};

}
