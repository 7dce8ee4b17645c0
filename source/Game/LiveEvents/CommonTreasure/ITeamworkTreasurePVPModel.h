#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// The treasure that a team digs for together.
class ITeamworkTreasurePVPModel : public virtual Norvex::IEventModel {
public:
    virtual int32_t EventProgress() const = 0;
    virtual int32_t EventProgressTotal() const = 0;
};

}
