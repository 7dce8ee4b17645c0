#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Time.h"

namespace Tarrowby {

// The event in which tickets from won levels buy prizes.
class IPrizeShopQuestModel : public virtual Norvex::IEventModel {
public:
    virtual bool CanShowProgressPopup() const = 0;
    // The number of the attempt at the level, from 1. GetNumTicketsForAttempt gives the tickets for a win at that
    // attempt.
    virtual int32_t CurrentAttempt() const { return 1; }
    virtual int32_t GetNumTicketsForAttempt(int32_t) const { return 0; }
    virtual bool CanLoseProgress() const { return false; }
    // Whether a win of the level brings tickets, as only some levels do.
    virtual bool WillBringTickets() const { return false; }
    // In local time.
    virtual DateTime GetEndDate() const { return {}; }
};

}
