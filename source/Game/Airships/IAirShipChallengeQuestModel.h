#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// A challenge: winning a number of levels earns an airship.
class IAirShipChallengeQuestModel : public virtual Norvex::IEventModel {
public:
    virtual std::string AirShipId() const = 0;
    // The number of levels to win.
    virtual int32_t Amount() const { return 0; }
};

}
