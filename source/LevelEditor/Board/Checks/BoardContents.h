#pragma once

#include "MatchGame/Board/BoardDefinition.h"

namespace LevelEditor {

template <typename List, typename Item>
bool Includes(const List &list, const Item &item) {
    return std::ranges::find(list, item) != std::ranges::end(list);
}

// The start position with all depths: files leave out the empty ones at the end. Throws what is wrong with it; none
// without rules.
std::unique_ptr<MatchGame::BoardModel> CreateWholeBoard(const MatchGame::BoardStateDefinition &state);
// The same with none for whatever is wrong.
std::unique_ptr<MatchGame::BoardModel> TryCreateWholeBoard(const Ref<MatchGame::BoardStateDefinition> &state);

// Something that a factory makes.
struct FactoryBlock {
    const MatchGame::BlockData *block;
    // 1 where the factory doesn't weigh.
    int32_t weight = 1;
};
// What the factory itself makes, not what others make for it.
std::vector<FactoryBlock> BlocksOf(const MatchGame::BlockModelFactoryDefinition &factory, bool withIntervals);
// The factories from which it takes the rest.
std::vector<const MatchGame::BlockModelFactoryDefinition *>
FactoriesOf(const MatchGame::BlockModelFactoryDefinition &factory);
// Whether the source is among these, or among theirs. A factory that takes from itself never ends.
bool TakesFrom(const MatchGame::BlockModelFactoryDefinition &factory,
               const MatchGame::BlockModelFactoryDefinition &source);

}
