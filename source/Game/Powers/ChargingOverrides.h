#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

#include <optional>

// Two rules that scale, at the start of a level, how many pieces it takes to charge the pet. If a board has both, both
// factors apply.
namespace Tarrowby {

class ChargingOverride : public MatchGame::MechanicOf<> {
public:
    using MechanicOf::MechanicOf;
    void Finalize(MatchGame::Queue &queue) override;
    bool Apply(MatchGame::Queue &) override { return false; }

protected:
    // The factor on how many pieces it takes to charge the pet; empty if the rule doesn't apply.
    virtual std::optional<float> ChargeScale() const = 0;
};

// Changes how many pieces it takes to charge the pet, by a factor from the level's tuning.
class DTSCharging final : public ChargingOverride {
public:
    using ChargingOverride::ChargingOverride;
    std::string TuningDetails() const override { return "CSG: "; }

private:
    std::optional<float> ChargeScale() const override;
};

// Changes how many pieces it takes to charge the pet, by a factor from the live configuration.
class PetChargingOverride final : public ChargingOverride {
public:
    using ChargingOverride::ChargingOverride;

private:
    std::optional<float> ChargeScale() const override;
};

}
