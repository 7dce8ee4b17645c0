/*
 * Finds a level's changes in two steps, so that the source of the changes can be exchanged.
 * LevelDeltaTuningAdapter asks the command manager for an adapter of the abstract type and passes
 * it the player's world and the level. LevelDeltaGameCommandAdapter answers from the
 * configuration.
 */
#include "Game/Tuning/LevelDeltaTuningAdapter.h"

#include "Game/Configuration/Tuning/LevelDeltasConfig.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Tuning/TunedPlayer.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Inside the class this method's name hides the type of the same name, hence the qualified
// Tarrowby::LevelDeltasConfig.
LevelDeltasConfig *LevelDeltaGameCommandAdapter::LevelDeltasConfig() {
    return Services::Config()->Get<Tarrowby::LevelDeltasConfig>();
}

std::shared_ptr<MatchGame::Tuning::LevelDelta> LevelDeltaGameCommandAdapter::GetTuningData(int32_t worldType,
                                                                                           int32_t levelId) {
    auto *config = LevelDeltasConfig();
    const auto delta = config ? config->GetDelta(worldType, levelId) : std::nullopt;
    // Copies the delta into a record of its own, so a caller that changes it doesn't affect later
    // calls.
    return delta ? std::make_shared<MatchGame::Tuning::LevelDelta>(*delta) : nullptr;
}

std::shared_ptr<MatchGame::Tuning::LevelDelta> LevelDeltaTuningAdapter::GetTuningData(int32_t levelId) {
    const auto *commands = Services::Container().ResolveOpt<IGameCommandManager>();
    // A missing manager or adapter means the same as a level without changes: null.
    auto *deltas = commands ? commands->GetAdapter<AbstractLevelDeltaGameCommandAdapter>() : nullptr;
    return deltas ? deltas->GetTuningData(TunedPlayer().progression.Type(), levelId) : nullptr;
}

void AbstractLevelDeltaGameCommandAdapter::Describe(TypeDescription<AbstractLevelDeltaGameCommandAdapter> type) {
    type.Base<AbstractGameCommandAdapter>().Abstract();
}
void LevelDeltaGameCommandAdapter::Describe(TypeDescription<LevelDeltaGameCommandAdapter> type) {
    type.Base<AbstractLevelDeltaGameCommandAdapter>();
}
DESCRIBED_TYPE(AbstractLevelDeltaGameCommandAdapter, "Tarrowby.AbstractLevelDeltaGameCommandAdapter")
DESCRIBED_TYPE(LevelDeltaGameCommandAdapter, "Tarrowby.LevelDeltaGameCommandAdapter")
DESCRIBED_TYPE(TuningAdapterDefinitionOf<LevelDeltaTuningAdapter>, "Tarrowby.LevelDeltaTuningAdapterDefinition")

}
