#pragma once

#include "MatchGame/Simulator/BlockGoalHitCounter.h"

namespace MatchGame {

// For blocks that have to move down to a target block, such as an exit: counts the steps that all of them have left.
class PathHitCounter : public HitCounter {
public:
    Ref<BlockDefinition> targetBlockDefinition;
    Ref<BoardDepthId> depthId;
    std::vector<Ref<BlockDefinition>> portalInletDefinitions;
    std::vector<Ref<BlockDefinition>> portalOutletDefinitions;

    int32_t GetHitCount(const BlockDefinition &block, BoardModel &board, int32_t blockCount,
                        const Start &start) const override;
    static void Describe(TypeDescription<PathHitCounter> type);

protected:
    // Returns how many steps are left from these cells to a target block, all added up. A cell that is listed twice
    // counts twice.
    int32_t CountSteps(BoardModel &board, std::span<const Vector2Int> places) const;
};

// Also counts the steps to the target for blocks that are still to appear. It assumes that each appears where the first
// `collectibleBlockDefinition` stood at the start of the level.
class CollectiblePathHitCounter : public PathHitCounter {
public:
    Ref<BlockDefinition> collectibleBlockDefinition;

    Start Initialize(BoardModel &board) const override;
    int32_t GetHitCount(const BlockDefinition &block, BoardModel &board, int32_t blockCount,
                        const Start &start) const override;
    static void Describe(TypeDescription<CollectiblePathHitCounter> type);
};

}
