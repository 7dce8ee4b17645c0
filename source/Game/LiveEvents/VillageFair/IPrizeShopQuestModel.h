#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Time.h"

namespace Tarrowby {

// Tickets from won levels buy prizes.
class IPrizeShopQuestModel : public virtual Norvex::IEventModel {
public:
    virtual bool CanShowProgressPopup() const = 0;
    // At the level, from 1, and the tickets that a win would bring then.
    virtual int32_t CurrentAttempt() const { return 1; }
    virtual int32_t GetNumTicketsForAttempt(int32_t) const { return 0; }
    virtual bool CanLoseProgress() const { return false; }
    // Only some levels do.
    virtual bool WillBringTickets() const { return false; }
    // In local time.
    virtual DateTime GetEndDate() const { return {}; }
};

}
