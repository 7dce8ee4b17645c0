#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

class IPiggyBankQuestModel : public virtual Norvex::IEventModel {
public:
    virtual bool CanSurfaceOnMapEntry() = 0;
    virtual bool HasMetMaxCoins() const { return false; }
    // The coins that a win of the current level puts into the bank.
    virtual int32_t CoinsForCurrentLevel() const = 0;
};

}
