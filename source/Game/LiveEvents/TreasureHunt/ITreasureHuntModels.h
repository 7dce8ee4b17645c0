#pragma once

#include "Engine/LiveEvents/EventLayers.h"

namespace Tarrowby {

class ITreasureHuntGEMModel : public virtual Norvex::IEventModel {
public:
    // Its state is "Win".
    virtual bool HasWon() const = 0;
    virtual int64_t GetTimeLeftInGoalWindow() const = 0;
    virtual bool AutoPopupOnWin() const = 0;
};

class ITreasureHuntV2GemModel : public virtual Norvex::IEventModel, public virtual Norvex::IPlayerFacingStateProvider {
public:
    virtual bool ShowClaimPopup() const = 0;
    // The flag "eventWasStarted" of its state.
    virtual bool EventWasStarted() const = 0;
};

}
