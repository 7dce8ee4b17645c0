/*
 * Lets popup rules query the event's bonuses and start popup without depending on the class that
 * implements them.
 */
#pragma once

#include "Engine/LiveEvents/EventLayers.h"

namespace Tarrowby {

class MultiTimedEventBonusComponent;

class IColorScrambleGemModel : public virtual Norvex::IEventModel, public virtual Norvex::IPlayerFacingStateProvider {
public:
    // May be none.
    virtual const MultiTimedEventBonusComponent *TimedBonuses() const = 0;
    virtual bool CanSurfaceStartPopupInMapIdle() = 0;
};

}
