#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

#include <optional>

// Rules that change, at the start of a level, how many pieces charge the pet. If a board has both rules, the later one
// scales the result of the earlier one.
namespace Tarrowby {

class ChargingOverride : public MatchGame::MechanicOf<> {
public:
    using MechanicOf::MechanicOf;
    void Finalize(MatchGame::Queue &queue) override;
    bool Apply(MatchGame::Queue &) override { return false; }

protected:
    // The factor on the number of pieces; empty if the rule doesn't apply.
    virtual std::optional<float> ChargeScale() const = 0;
};

// Multiplies the number of pieces by a factor from the level's tuning.
class DTSCharging final : public ChargingOverride {
public:
    using ChargingOverride::ChargingOverride;
    std::string TuningDetails() const override { return "CSG: "; }

private:
    std::optional<float> ChargeScale() const override;
};

// Multiplies the number of pieces by a factor from the live configuration.
class PetChargingOverride final : public ChargingOverride {
public:
    using ChargingOverride::ChargingOverride;

private:
    std::optional<float> ChargeScale() const override;
};

}
