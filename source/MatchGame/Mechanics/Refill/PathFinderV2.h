#pragma once

#include "MatchGame/Mechanics/Refill/PathFinder.h"

namespace MatchGame {

// Plans falls on a time line: a move of one tile is one step, and no way enters a tile at a step at which an earlier
// one stands there. Portals and altitudes are those of the plain path finder.
//
// A way is empty when there is nowhere to go, and lasts until the next search.
class PathFinderV2 final : public PathFinder {
public:
    using PathFinder::PathFinder;

    // A waypoint for each step, not only for each straight piece.
    bool TrackFullPath() const { return trackFullPath; }
    void SetTrackFullPath(bool tracks) { trackFullPath = tracks; }
    // Forgets the ways that were planned. Call it after Sync, before the first search.
    void ClearStepHistory();

    // Straight down, through holes and portals. The first move is made at the given step.
    Path &GetDirectDropPath(const BlockModel *block, const TileModel &tile, bool usePortals, uint32_t stepStart);
    // The same for a new block, which is on the spawner's tile at the step.
    Path &GetDropPathFromSpawner(const TileModel &tile, bool usePortals, uint32_t step);
    // One slide round a corner: to the left, as seen by who falls, or else to the right.
    Path &GetDiagonalDropPath(const BlockModel &block, const TileModel &tile, uint32_t step);

    // Where a block can come to rest, and what it can only pass.
    bool IsEmptySpot(const TileModel &tile) const;
    bool IsFallThroughSpot(const TileModel &tile) const;
    bool HasEmptySpot() const;

    int32_t GetPathScore(const TileModel &tile, std::span<BlockModel *const> targets, const ITileConveyor *conveyor) {
        return PathFinder::GetPathScore(tile, targets, false, conveyor);
    }

private:
    // Whatever the gravity behind it is.
    TileModel *GetPortalExit(const Portal &portal, const TileModel &tile) const override;
    bool IsStepFree(const TileModel &next) const override { return next.canFallThrough && IsFallThroughSpot(next); }

    void StartSearch(const BlockModel *block);
    void Fall(const BlockModel *block, const TileModel &start, bool usePortals, uint32_t step);
    // The tile, if the search may go there.
    const TileModel *Enter(const TileModel *tile, uint32_t step) const;
    void AddPortalStep(const Portal &portal, const TileModel &exit, uint32_t step);
    void AddFallStep(const TileModel &tile, Directions::Key direction, uint32_t step);
    DropWaypoint WaypointOn(const TileModel &tile, uint32_t step) const;
    bool IsTaken(const TileModel &tile, uint32_t step) const;
    void Take(const TileModel &tile, uint32_t step);

    bool trackFullPath = false;
    // By tile, the steps at which some way stands there.
    std::vector<std::vector<uint32_t>> stepHistory;
    // Tile and step, for what the running search has passed: they count once it has found a spot behind them.
    std::vector<std::pair<size_t, uint32_t>> fallThroughStepHistory;
};

}
