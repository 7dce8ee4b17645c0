#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// Tickets from won levels buy prizes.
class IPrizeShopQuestModel : public virtual Norvex::IEventModel {
public:
    virtual bool CanShowProgressPopup() const = 0;
};

}
