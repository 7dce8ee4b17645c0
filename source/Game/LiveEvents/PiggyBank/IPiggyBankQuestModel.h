#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

class IPiggyBankQuestModel : public virtual Norvex::IEventModel {
public:
    virtual bool CanSurfaceOnMapEntry() = 0;
    // Those that the level which is played puts into it.
    virtual int32_t CoinsForCurrentLevel() const = 0;
};

}
