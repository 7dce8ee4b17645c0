#pragma once

#include "Engine/LiveEvents/EventLayers.h"

namespace Tarrowby {

class ITimedBonuses {
public:
    virtual ~ITimedBonuses() = default;
    virtual bool CanActivateBonuses() const = 0;
};

class IColorScrambleGemModel : public virtual Norvex::IEventModel, public virtual Norvex::IPlayerFacingStateProvider {
public:
    // May be none.
    virtual const ITimedBonuses *TimedBonuses() const = 0;
    virtual bool CanSurfaceStartPopupInMapIdle() = 0;
};

}
