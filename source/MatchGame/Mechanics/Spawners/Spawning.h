#pragma once

#include "MatchGame/Board/BoardModel.h"

// Functions for the mechanics whose blocks release other blocks, or collect them.
namespace MatchGame {

class BlockDetector;
class GoalContainerConfigDefinition;

// Returns the level's factory that the block's FactoryId names, or else the board's colour factory; null if there is
// neither.
BlockModelFactory *FactoryOf(BoardModel &board, const BlockModel &spawner);

// If the spawned block is a spawner, too, sets its spawn zone to the first spawner's NextSpawnZone.
void HandOnSpawnZone(const BlockModel &spawner, BlockModel &spawned);

// Returns the detector that the block's GoalContainerId names; null for an unknown one.
const BlockDetector *DetectorOf(const GoalContainerConfigDefinition *config, const BlockModel &container);

// Adds the blocks of the kinds to the list, kind by kind.
void GatherKinds(const BoardModel &board, const std::vector<Ref<BlockDefinition>> &kinds, Blocks &list);

}
