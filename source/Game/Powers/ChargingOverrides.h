#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

#include <optional>

// Rules that change, at the start of a level, how many pieces charge the pet. Where a board has both, the second scales
// what the first has set.
namespace Tarrowby {

class ChargingOverride : public MatchGame::MechanicOf<> {
public:
    using MechanicOf::MechanicOf;
    void Finalize(MatchGame::Queue &queue) override;
    bool Apply(MatchGame::Queue &) override { return false; }

protected:
    // None where there is nothing to go by.
    virtual std::optional<float> ChargeScale() const = 0;
};

// By the level's tuning.
class DTSCharging final : public ChargingOverride {
public:
    using ChargingOverride::ChargingOverride;
    std::string TuningDetails() const override { return "CSG: "; }

private:
    std::optional<float> ChargeScale() const override;
};

// By the live configuration.
class PetChargingOverride final : public ChargingOverride {
public:
    using ChargingOverride::ChargingOverride;

private:
    std::optional<float> ChargeScale() const override;
};

}
