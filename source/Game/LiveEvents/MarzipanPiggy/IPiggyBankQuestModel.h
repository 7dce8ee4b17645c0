#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

class IPiggyBankQuestModel : public virtual Norvex::IEventModel {
public:
    virtual bool CanSurfaceOnMapEntry() = 0;
    // It is full.
    virtual bool HasMetMaxCoins() const { return false; }
    // Those that the level which is played puts into it.
    virtual int32_t CoinsForCurrentLevel() const = 0;
};

}
