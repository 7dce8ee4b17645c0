#pragma once

#include "Engine/LiveEvents/EventLayers.h"

namespace Norvex {

// The state of a competition as it is shown to the player.
class IPvpStandardizedEventLayer : public IStandardizedEventLayer {
public:
    virtual bool HasFinalRewardPendingClaim() const = 0;
    // Pays the final reward. Returns false if there is none to take.
    virtual bool ClaimFinalReward() = 0;
    // Remembers that the player knows the competition, and needs no invitation.
    virtual void MarkAsKnown() {}
};

}
