#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// The event in which won levels stamp a card.
class IStampCardEventGemModel : public virtual Norvex::IEventModel {
public:
    virtual bool StampCardGameInProgress() const = 0;
    // The card is full, and its prize is still to be shown.
    virtual bool HasGrandPriceRewardFlow() const = 0;
};

}
