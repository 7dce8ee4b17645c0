#pragma once

#include "MatchGame/Mechanics/Refill/PathFinder.h"

namespace MatchGame {

// Plans falls in steps of one tile. No path enters a tile in the same step as an earlier path.
//
// A path is empty when there is nowhere to go, and is valid until the next search.
class PathFinderV2 final : public PathFinder {
public:
    using PathFinder::PathFinder;

    // Whether paths have a waypoint for each step, not for each straight section.
    bool TrackFullPath() const { return trackFullPath; }
    void SetTrackFullPath(bool tracks) { trackFullPath = tracks; }
    // Forgets the paths that were planned. Call this after Sync, before the first search.
    void ClearStepHistory();

    // Returns the path straight down, through holes and portals. The first move is made at stepStart.
    Path &GetDirectDropPath(const BlockModel *block, const TileModel &tile, bool usePortals, uint32_t stepStart);
    // Returns the path straight down for a new block, which is on the spawner's tile at this step.
    Path &GetDropPathFromSpawner(const TileModel &tile, bool usePortals, uint32_t step);
    // Returns one slide round a corner: to the left, or if that fails to the right, as seen with gravity pointing down.
    Path &GetDiagonalDropPath(const BlockModel &block, const TileModel &tile, uint32_t step);

    // Whether a block can come to rest on the tile, and whether it can only pass.
    bool IsEmptySpot(const TileModel &tile) const;
    bool IsFallThroughSpot(const TileModel &tile) const;
    bool HasEmptySpot() const;

    int32_t GetPathScore(const TileModel &tile, std::span<BlockModel *const> targets, const ITileConveyor *conveyor) {
        return PathFinder::GetPathScore(tile, targets, false, conveyor);
    }

private:
    // Doesn't check the gravity behind the exit, unlike PathFinder.
    TileModel *GetPortalExit(const Portal &portal, const TileModel &tile) const override;
    bool IsStepFree(const TileModel &next) const override { return next.canFallThrough && IsFallThroughSpot(next); }

    void StartSearch(const BlockModel *block);
    void Fall(const BlockModel *block, const TileModel &start, bool usePortals, uint32_t step);
    // Returns the tile, or null if the search can't enter it at this step.
    const TileModel *Enter(const TileModel *tile, uint32_t step) const;
    void AddPortalStep(const Portal &portal, const TileModel &exit, uint32_t step);
    void AddFallStep(const TileModel &tile, Directions::Key direction, uint32_t step);
    DropWaypoint WaypointOn(const TileModel &tile, uint32_t step) const;
    bool IsTaken(const TileModel &tile, uint32_t step) const;
    void Take(const TileModel &tile, uint32_t step);

    bool trackFullPath = false;
    // For each tile, the steps at which a planned path occupies it.
    std::vector<std::vector<uint32_t>> stepHistory;
    // The tiles that the running search has passed, each with its step. They only count if it finds a place to rest
    // further on.
    std::vector<std::pair<size_t, uint32_t>> fallThroughStepHistory;
};

}
