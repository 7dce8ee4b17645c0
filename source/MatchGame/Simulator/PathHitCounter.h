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
    // Adds up the steps from all these cells. A cell that is listed twice counts twice.
    int32_t CountSteps(BoardModel &board, std::span<const Vector2Int> places) const;
};

// Also counts blocks that haven't appeared yet, each with the steps from the cell where the level's first such block
// stood.
class CollectiblePathHitCounter : public PathHitCounter {
public:
    Ref<BlockDefinition> collectibleBlockDefinition;

    Start Initialize(BoardModel &board) const override;
    int32_t GetHitCount(const BlockDefinition &block, BoardModel &board, int32_t blockCount,
                        const Start &start) const override;
    static void Describe(TypeDescription<CollectiblePathHitCounter> type);
};

}
