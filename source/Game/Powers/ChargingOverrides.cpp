/*
 * Scales the charge counts of active pet powers when a board's queue is finalized. The base class
 * finds the powers and applies the factor, while the subclasses supply it from the level's tuning
 * or the live configuration. An empty factor disables the rule and leaves the counts alone.
 */
#include "Game/Powers/ChargingOverrides.h"

#include "BoardPowers/Modules/ChargingModule.h"
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Pets/AvatarSupply.h"
#include "Game/Powers/IPowerManagerService.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void ChargingOverride::Finalize(MatchGame::Queue &queue) {
    // The powers belong to the board that is shown, so the rule does nothing on others.
    const Norvex::ServiceRef<IPowerManagerService> powers;
    const BoardPowers::IPowerManager *manager = queue.IsRecording() && powers ? powers->Manager() : nullptr;
    const std::optional<float> scale = manager ? ChargeScale() : std::nullopt;
    isEnabled = scale.has_value();
    if (!scale)
        return;
    for (const BoardPowers::IActionablePower *power : manager->ActivePowers()) {
        auto *charging = power->Modules().GetModule<BoardPowers::ChargingModule>();
        // Powers that don't charge or don't belong to a pet keep their counts. The cast drops the
        // fraction: a factor of 0.75 turns 10 pieces into 7, not 8.
        if (charging && AvatarSupply::AvatarOf(*power))
            charging->CounterOverride(static_cast<int32_t>(*scale * static_cast<float>(charging->Count())));
    }
}

std::optional<float> DTSCharging::ChargeScale() const {
    const auto *tuning = simulator->GetTuningData<MatchGame::LevelStartDTSTuningData>();
    return tuning ? std::optional(tuning->chargeScale) : std::nullopt;
}

std::optional<float> PetChargingOverride::ChargeScale() const {
    const auto configuration = Norvex::Services::Config();
    const auto *features = configuration ? configuration->Get<SmallFeatureConfig>() : nullptr;
    // Without a configuration the factor is 1, so the rule stays enabled but keeps the counts.
    return features ? features->petChargeScale : 1;
}

DESCRIBED_TYPE(MatchGame::MechanicDefinitionOf<DTSCharging>, "Tarrowby.DTSChargingDefinition")
DESCRIBED_TYPE(MatchGame::MechanicDefinitionOf<PetChargingOverride>, "Tarrowby.PetChargingOverrideDefinition")

}
