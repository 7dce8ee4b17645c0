#pragma once

#include "MatchGame/Simulator/BlockGoalHitCounter.h"

namespace MatchGame {

// For blocks that have to come down to others, such as a way out: each counts for the steps that it has left.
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
    // From each of the places, as often as it is listed.
    int32_t CountSteps(BoardModel &board, std::span<const Vector2Int> places) const;
};

// Blocks that are still to come count for the way from where the level's first one stood.
class CollectiblePathHitCounter : public PathHitCounter {
public:
    Ref<BlockDefinition> collectibleBlockDefinition;

    Start Initialize(BoardModel &board) const override;
    int32_t GetHitCount(const BlockDefinition &block, BoardModel &board, int32_t blockCount,
                        const Start &start) const override;
    static void Describe(TypeDescription<CollectiblePathHitCounter> type);
};

}
