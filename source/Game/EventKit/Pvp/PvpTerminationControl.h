#pragma once

#include "Game/EventKit/Pvp/BasicPVPModel.h"
#include "Game/EventKit/TerminationControl.h"
#include "Game/Player/Records/PvpStates.h"

namespace Tarrowby {

// The TerminationControl of competitions. A competition is over for the player once its time is up and his prize has
// been worked out.
class PvpTerminationControl final : public TerminationControl {
public:
    PvpTerminationControl(const BasicPVPModel &model, const IStandardizedEventConfig &config,
                          StandardizedBasePvpState &state, Norvex::IStandardizedEventLayer *layer)
        : TerminationControl(model, config, state, layer), model(model), state(state) {}

private:
    bool IsExpired() const override { return model.PvpEvent() && model.PvpEvent()->IsExpired(); }
    int64_t GetEndTime() const override { return model.PvpEvent() ? model.PvpEvent()->EndTime() : 0; }
    bool CanGetEndTime() const override { return model.PvpEvent() != nullptr; }
    bool IsEventOnDeactivatedState() const override {
        return TerminationControl::IsEventOnDeactivatedState() && state.HasCalledClaimOnceAfterExpire();
    }

    const BasicPVPModel &model;
    const StandardizedBasePvpState &state;
};

}
