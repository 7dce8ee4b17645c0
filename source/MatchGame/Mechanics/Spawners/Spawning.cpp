/*
 * Resolves the ids in the data fields of spawner and container blocks to factories and detectors,
 * passes spawn zones on, and collects blocks by kind. Ids are indexes into lists of the level's
 * config, and are checked against the list's size before use.
 */
#include "MatchGame/Mechanics/Spawners/Spawning.h"

#include "MatchGame/Effects/GoalTargetRules.h"
#include "MatchGame/Mechanics/MechanicConfigs.h"

namespace MatchGame {

BlockModelFactory *FactoryOf(BoardModel &board, const BlockModel &spawner) {
    const auto *config = board.TryGetDefinitionOfType<FactoriesConfigDefinition>();
    const int32_t index = spawner.GetDataField(BlockDataField::Key::FactoryId, true);
    // A missing config, an index outside the list and an empty entry all lead to the colour
    // factory.
    const bool isListed =
        config && IsInside(index, static_cast<int>(config->factories.size())) && config->factories[index];
    return board.GetBlockModelFactory(isListed ? config->factories[index].Get() : board.ColorFactoryDefinition(),
                                      {FactoryOwner::Kind::Block, spawner.key});
}

void HandOnSpawnZone(const BlockModel &spawner, BlockModel &spawned) {
    const Variant *variant = spawner.TryGetPrimaryVariant();
    const auto *next = variant ? FindDataField(variant->dataFields, BlockDataField::Key::NextSpawnZone) : nullptr;
    // Only a block that already has a SpawnZone gets the new value; others don't gain the field.
    if (next && spawned.HasDataField(BlockDataField::Key::SpawnZone))
        spawned.AddDataField(BlockDataField::Key::SpawnZone, next->value);
}

const BlockDetector *DetectorOf(const GoalContainerConfigDefinition *config, const BlockModel &container) {
    const int32_t id = container.GetDataField(BlockDataField::Key::GoalContainerId, true);
    // An entry within the list may be empty as well, so callers must expect null even for a valid
    // id.
    const bool isKnown = config && IsInside(id, static_cast<int>(config->goalDetectors.size()));
    return isKnown ? config->goalDetectors[id].Get() : nullptr;
}

void GatherKinds(const BoardModel &board, const std::vector<Ref<BlockDefinition>> &kinds, Blocks &list) {
    for (const Ref<BlockDefinition> &kind : kinds)
        board.GetBlocksWithName(IdOf(kind), list);
}

}
