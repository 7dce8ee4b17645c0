#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// Those who play against each other.
class IPVPGroup {
public:
    virtual ~IPVPGroup() = default;
    // This player is among them.
    virtual bool HasUser() const = 0;
};

// A competition in groups.
class IPVPGroupModel : public virtual Norvex::IEventModel {
public:
    // May be none.
    virtual const IPVPGroup *PvpGroup() const = 0;
};

}
