#pragma once

#include "MatchGame/Board/BoardModel.h"

// What the mechanics share whose blocks hand out other blocks, or take them in.
namespace MatchGame {

class BlockDetector;
class GoalContainerConfigDefinition;

// The factory that the block's FactoryId names among those of the level; else the board's colours. None without both.
BlockModelFactory *FactoryOf(BoardModel &board, const BlockModel &spawner);

// A spawned block that spawns in its turn aims at the NextSpawnZone of the one that it came from.
void HandOnSpawnZone(const BlockModel &spawner, BlockModel &spawned);

// The detector that the block's GoalContainerId names; none for an unknown one.
const BlockDetector *DetectorOf(const GoalContainerConfigDefinition *config, const BlockModel &container);

// Adds the blocks of the kinds to the list, kind by kind.
void GatherKinds(const BoardModel &board, const std::vector<Ref<BlockDefinition>> &kinds, Blocks &list);

}
