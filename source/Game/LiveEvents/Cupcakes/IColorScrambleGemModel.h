#pragma once

#include "Engine/LiveEvents/EventLayers.h"

namespace Tarrowby {

class IProgressCoordinatorComponent;
class MultiTimedEventBonusComponent;

class IColorScrambleGemModel : public virtual Norvex::IEventModel, public virtual Norvex::IPlayerFacingStateProvider {
public:
    // Counts the event's score. May be null, as may TimedBonuses.
    virtual const IProgressCoordinatorComponent *ProgressCoordinator() const { return nullptr; }
    virtual const MultiTimedEventBonusComponent *TimedBonuses() const = 0;
    virtual bool CanSurfaceStartPopupInMapIdle() = 0;
};

}
