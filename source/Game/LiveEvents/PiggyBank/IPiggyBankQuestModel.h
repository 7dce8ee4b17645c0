#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

class IPiggyBankQuestModel : public virtual Norvex::IEventModel {
public:
    virtual bool CanSurfaceOnMapEntry() = 0;
};

}
