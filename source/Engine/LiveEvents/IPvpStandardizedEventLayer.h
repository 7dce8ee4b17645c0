#pragma once

#include "Engine/LiveEvents/EventLayers.h"

namespace Norvex {

// The layer of a competition.
class IPvpStandardizedEventLayer : public IStandardizedEventLayer {
public:
    // The player has won something that he hasn't taken yet.
    virtual bool HasFinalRewardPendingClaim() const = 0;
    // Pays it. False where there is nothing to take.
    virtual bool ClaimFinalReward() = 0;
    // The player knows of it, and needs no invitation.
    virtual void MarkAsKnown() {}
};

}
