#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// Levels that earn an airship.
class IAirShipChallengeQuestModel : public virtual Norvex::IEventModel {
public:
    virtual std::string AirShipId() const = 0;
    // The levels that it takes.
    virtual int32_t Amount() const { return 0; }
};

}
