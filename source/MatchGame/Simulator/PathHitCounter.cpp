/*
 * Estimates how many steps a goal's blocks still have to travel by adding up the path scores from
 * their cells to the target blocks. Both counters gather cells by block name and pass them to
 * CountSteps, which scores them with one PathFinder. The collectible counter also adds an estimate
 * for blocks that aren't on the board yet, from the cells that Initialize returned. The counters
 * don't keep those cells: the caller holds them and passes them back as `start`.
 */
#include "MatchGame/Simulator/PathHitCounter.h"

#include "Foundation/Describe.h"
#include "MatchGame/Mechanics/Refill/PathFinder.h"

namespace MatchGame {

namespace {

std::vector<Vector2Int> PlacesOf(const BlockDefinition &block, const BoardModel &board) {
    std::vector<Vector2Int> places;
    for (const BlockModel *found : board.GetBlocksWithName(block.Id()))
        places.push_back(found->GridKey());
    return places;
}

}

int32_t PathHitCounter::CountSteps(BoardModel &board, std::span<const Vector2Int> places) const {
    if (places.empty() || !targetBlockDefinition)
        return 0;
    const Blocks targets = board.GetBlocksWithName(targetBlockDefinition->Id());
    PathFinder pathFinder(DepthOf(depthId), portalInletDefinitions, portalOutletDefinitions);
    // The path finder has to know this board before it can score a cell, so it is synced once,
    // ahead of the loop.
    pathFinder.Sync(board, true);
    int32_t steps = 0;
    for (const Vector2Int &place : places)
        steps += pathFinder.GetPathScore(board.GetTileModel(place), targets, true, nullptr);
    return steps;
}

int32_t PathHitCounter::GetHitCount(const BlockDefinition &block, BoardModel &board, int32_t, const Start &) const {
    return CountSteps(board, PlacesOf(block, board));
}

HitCounter::Start CollectiblePathHitCounter::Initialize(BoardModel &board) const {
    return collectibleBlockDefinition ? PlacesOf(*collectibleBlockDefinition, board) : Start();
}

int32_t CollectiblePathHitCounter::GetHitCount(const BlockDefinition &block, BoardModel &board, int32_t blockCount,
                                               const Start &start) const {
    std::vector<Vector2Int> places = PlacesOf(block, board);
    // Signed, because the board can hold more of these blocks than the goal still needs.
    const auto missing = static_cast<int64_t>(blockCount) - static_cast<int64_t>(places.size());
    const int32_t steps = CountSteps(board, places);
    if (missing <= 0 || start.empty())
        return steps;
    // With blockCount 5 and 3 blocks found, 2 are missing; if the first start cell is 4 steps
    // away, they add 8. The path is scored on the present board, not on the one from the start.
    return steps + static_cast<int32_t>(missing) * CountSteps(board, {start.data(), 1});
}

void PathHitCounter::Describe(TypeDescription<PathHitCounter> type) {
    type.Base<HitCounter>()
        .Fields<&PathHitCounter::targetBlockDefinition, &PathHitCounter::depthId,
                &PathHitCounter::portalInletDefinitions, &PathHitCounter::portalOutletDefinitions>();
}
DESCRIBED_TYPE(PathHitCounter, "MatchGame.PathHitCounter")

void CollectiblePathHitCounter::Describe(TypeDescription<CollectiblePathHitCounter> type) {
    type.Base<PathHitCounter>().Fields<&CollectiblePathHitCounter::collectibleBlockDefinition>();
}
DESCRIBED_TYPE(CollectiblePathHitCounter, "MatchGame.CollectiblePathHitCounter")

}
