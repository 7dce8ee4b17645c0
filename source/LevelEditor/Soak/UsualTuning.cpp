#include "LevelEditor/Soak/UsualTuning.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "Game/Configuration/Tuning/CascadesGeneratorConfig.h"
#include "Game/Configuration/Tuning/LevelDeltasConfig.h"

namespace LevelEditor {

using MatchGame::ILevelTuningManager;
using Norvex::ServiceRef;
using Norvex::Services;
using Colors = Tarrowby::DynamicColorWeightsTuningAdapter;
using Moves = Tarrowby::EveryoneHardDeltaTuningAdapter;

// Null while no game runs.
template <typename Root>
static Root *RunningConfig() {
    const auto config = Services::Config();
    return config ? config->Get<Root>() : nullptr;
}

UsualTuning::UsualTuning(const MatchGame::AbstractLevelDefinition &level) {
    const ServiceRef<ILevelTuningManager> tuning;
    if (const Colors *const adapter = tuning ? tuning->GetAdapter<Colors>() : nullptr)
        colors = adapter->overrides;
    if (const Moves *const adapter = tuning ? tuning->GetAdapter<Moves>() : nullptr)
        moves = adapter->overrides;
    const auto *const deltas = RunningConfig<Tarrowby::LevelDeltasConfig>();
    if (deltas && !deltas->DefaultProgressionLevelDeltas.contains(level.Identifier()))
        unchangedLevel = level.Identifier();
    if (const auto *const config = RunningConfig<Tarrowby::CascadesGeneratorConfig>()) {
        for (const Tarrowby::CascadesGeneratorEntry &entry : config->configSet)
            cascades.emplace_back(entry.id, entry.enabled);
    }
}

void UsualTuning::Keep(const MatchGame::ILevelTuningAdapter &adapter) {
    // Calls the base class's Enabled(), which returns just the adapter's switch. An override may also depend on the
    // configuration, which can change.
    using Base = MatchGame::AbstractLevelTuningAdapter;
    const auto *const own = dynamic_cast<const Base *>(&adapter);
    switches.emplace_back(&typeid(adapter), own ? own->Base::Enabled() : adapter.Enabled());
}

// Restores the tuning. The game may have ended in the meantime, or have another configuration.
UsualTuning::~UsualTuning() {
    const ServiceRef<ILevelTuningManager> tuning;
    if (!tuning)
        return;
    for (const auto &[type, isOn] : switches) {
        if (MatchGame::ILevelTuningAdapter *const adapter = tuning->GetAdapter(*type))
            adapter->SetEnabled(isOn);
    }
    if (Colors *const adapter = tuning->GetAdapter<Colors>(); adapter && colors)
        adapter->overrides = *colors;
    if (Moves *const adapter = tuning->GetAdapter<Moves>(); adapter && moves)
        adapter->overrides = *moves;
    if (auto *const deltas = RunningConfig<Tarrowby::LevelDeltasConfig>())
        deltas->DefaultProgressionLevelDeltas.erase(unchangedLevel);
    auto *const config = RunningConfig<Tarrowby::CascadesGeneratorConfig>();
    for (size_t i = 0; config && i < std::min(cascades.size(), config->configSet.size()); ++i) {
        if (config->configSet[i].id == cascades[i].first)
            config->configSet[i].enabled = cascades[i].second;
    }
}

}
