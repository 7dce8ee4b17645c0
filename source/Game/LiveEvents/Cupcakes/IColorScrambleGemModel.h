#pragma once

#include "Engine/LiveEvents/EventLayers.h"

namespace Tarrowby {

class IProgressCoordinatorComponent;
class MultiTimedEventBonusComponent;

class IColorScrambleGemModel : public virtual Norvex::IEventModel, public virtual Norvex::IPlayerFacingStateProvider {
public:
    // The component that counts the event's score. It may be null, and so may TimedBonuses.
    virtual const IProgressCoordinatorComponent *ProgressCoordinator() const { return nullptr; }
    virtual const MultiTimedEventBonusComponent *TimedBonuses() const = 0;
    virtual bool CanSurfaceStartPopupInMapIdle() = 0;
};

}
