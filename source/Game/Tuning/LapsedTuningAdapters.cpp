/*
 * Looks up the achievement model anew on each call and asks it for bonus moves, based on the
 * loaded level's difficulty and move count; no bonus and a bonus of 0 both give null.
 */
#include "Game/Tuning/LapsedTuningAdapters.h"

#include "Game/Levels/LevelDataPayload.h"
#include "Game/Tuning/TunedPlayer.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

template <typename Model>
const Model *BonusMovesTuningAdapter<Model>::GetModel() {
    return FindFirstAchievement<Model>();
}

template <typename Model>
std::shared_ptr<MatchGame::TuningData> BonusMovesTuningAdapter<Model>::Apply(int32_t) {
    const Model *model = GetModel();
    const LevelDefinition *level = Norvex::ServiceRef<ILevelDataPayload>()->GetLevelDefinition();
    if (!IsEnabled(model) || !level)
        return nullptr;
    const int32_t bonus = model->TryGetBonusMoves(level->GetModel()->difficulty, level->MoveCount()).value_or(0);
    return bonus != 0 ? std::make_shared<MatchGame::MovesModifierTuningData>(bonus) : nullptr;
}

// The template bodies are in this source file, so each model needs an explicit instantiation here;
// an alias for another model would otherwise fail to link.
template class BonusMovesTuningAdapter<ILapsedPlayerV2AchievementModel>;
template class BonusMovesTuningAdapter<ILapsedUserAchievementModel>;
DESCRIBED_TYPE(TuningAdapterDefinitionOf<LapsedPlayerV2TuningAdapter>, "Tarrowby.LapsedPlayerV2TuningAdapterDefinition")
DESCRIBED_TYPE(TuningAdapterDefinitionOf<LapsedUserTuningAdapter>, "Tarrowby.LapsedUserTuningAdapterDefinition")

}
