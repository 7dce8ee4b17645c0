#pragma once

#include "MatchGame/Board/BoardDefinition.h"

namespace LevelEditor {

template <typename List, typename Item>
bool Includes(const List &list, const Item &item) {
    return std::ranges::find(list, item) != std::ranges::end(list);
}

// Creates the board of a start position, including the empty last layers that files leave out. Throws an error if the
// position is wrong; returns null without a board definition.
std::unique_ptr<MatchGame::BoardModel> CreateWholeBoard(const MatchGame::BoardStateDefinition &state);
// Like CreateWholeBoard, but returns null instead of throwing an error.
std::unique_ptr<MatchGame::BoardModel> TryCreateWholeBoard(const Ref<MatchGame::BoardStateDefinition> &state);

struct FactoryBlock {
    const MatchGame::BlockData *block;
    // 1 if the factory has no weights.
    int32_t weight = 1;
};
// The factory's own blocks, without those of other factories that it uses.
std::vector<FactoryBlock> BlocksOf(const MatchGame::BlockModelFactoryDefinition &factory, bool withIntervals);
// The other factories from which this factory takes blocks.
std::vector<const MatchGame::BlockModelFactoryDefinition *>
FactoriesOf(const MatchGame::BlockModelFactoryDefinition &factory);
// Whether the factory takes blocks from the source, even through others. A factory that takes blocks from itself would
// never end.
bool TakesFrom(const MatchGame::BlockModelFactoryDefinition &factory,
               const MatchGame::BlockModelFactoryDefinition &source);

}
