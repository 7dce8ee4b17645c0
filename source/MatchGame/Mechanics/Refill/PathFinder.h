#pragma once

#include "MatchGame/Board/BoardModel.h"
#include "MatchGame/Board/DropWaypoint.h"

namespace MatchGame {

class KeptBlocks;

// Something that carries blocks from tile to tile beside gravity, such as a belt.
class ITileConveyor {
public:
    // Where a block on this tile is carried next; none where it stays.
    virtual const TileModel *GetConveyorTarget(const TileModel &tile) const = 0;

protected:
    ~ITileConveyor() = default;
};

// Finds where blocks come to rest when they fall, and the way there: down along the gravity of each tile, through
// holes, through portals, and sideways past what is in the way.
//
// A portal leads from the tile of an inlet block to that of the outlet block of the same colour and portal id.
class PathFinder {
public:
    using Path = std::vector<DropWaypoint>;
    // Straight falls pass through holes. Diagonal ones don't; they slide off at the sides of obstacles.
    enum class Pass { Straight, Diagonal };

    // The lists must outlive the finder.
    PathFinder(int depth, const std::vector<Ref<BlockDefinition>> &portalInlets,
               const std::vector<Ref<BlockDefinition>> &portalOutlets)
        : depth(depth), portalInletDefinitions(portalInlets), portalOutletDefinitions(portalOutlets) {}
    virtual ~PathFinder() = default;

    // Chooses the board for all that follows. Portals and altitudes are looked up the first time and when forced:
    // whether they were.
    bool Sync(BoardModel &newBoard, bool force);
    // The same knowledge, on a copy of the board.
    void CopyFrom(const PathFinder &source);
    // For the state of a mechanic that keeps it.
    void Visit(KeptBlocks &kept);

    // The way of a block that stands on the tile, or, without one, of a block that the tile's spawner would bring:
    // empty when it has nowhere to go. It lasts until the next search.
    //
    // With a position above 0 the path claims its tiles. One that reaches a tile claimed by a lower position is given
    // up, and one that meets itself ends there.
    Path &GetDropPath(const BlockModel *block, const TileModel &start, Pass pass, uint32_t position, bool usePortals);
    void ResetFootprint() { footprint.assign(board->Tiles().size(), 0); }

    // What it takes to get a block from the tile down to one of the targets: a step for each tile, or else what it
    // takes to clear the blocks in between. 0 when it is there, or can't get there.
    int32_t GetPathScore(const TileModel &tile, std::span<BlockModel *const> targets, bool flatScore,
                         const ITileConveyor *conveyor);

    // Blocks that may not enter a portal again.
    void ResetDisabledOutlets() { disabledOutlets.clear(); }
    void DisableOutlet(const Vector2Int &inlet, const BlockModel &block) {
        disabledOutlets.emplace_back(GridToHashKey(inlet), block.key);
    }

    // A place where a falling block can come to rest.
    bool IsSpot(const TileModel &tile) const {
        return !tile.isEmpty && !tile.isBlockedCanFallthrough &&
               !board->HasBlockModel(Vector3Int(tile.gridKey, depth)) &&
               (tile.properties.empty() || !tile.FindProperty(Properties::Key::IsTileBlocked, depth));
    }
    // Without one nothing can fall.
    bool HasSpot() const;
    bool HasPortals() const { return !portals.empty(); }
    // Nothing that stands there is in the way.
    bool IsEmpty(const TileModel &tile) const;
    // The tile to which blocks fall from this one, or in reverse the one above; none at the end of the fall.
    TileModel *GetNextTileDown(const TileModel &tile, bool reverse = false) const;

protected:
    struct Portal {
        int32_t tile;
        BlockId inlet;
        BlockId outlet;
    };
    struct Transit {
        const Portal *portal;
        const TileModel *outletTile;
    };

    void SyncPortals();
    void SyncAltitudes();
    const Portal *FindPortal(const TileModel &tile) const;
    Directions::Key DirectionOf(BlockId portalBlock) const;
    virtual TileModel *GetPortalExit(const Portal &portal, const TileModel &tile) const;
    // The next tile for whatever may take portals.
    TileModel *GetNextTile(const TileModel &tile) const;
    bool OutletDisabled(const TileModel &tile, const BlockModel *block) const;
    bool IsWalled(const TileModel &from, const TileModel &to) const;
    bool HasVisited(const TileModel &tile) const {
        return std::find(visited.begin(), visited.end(), &tile) != visited.end();
    }
    TileModel *FindSlide(const TileModel &obstacle) const;
    bool IsUsableSide(const TileModel &obstacle, const TileModel &side) const;
    bool StartAtSpawner(const TileModel &tile);
    bool Claim(const TileModel &tile, uint32_t position);
    void AddStep(const TileModel &tile, Directions::Key direction);
    // Into the inlet, and out of the outlet.
    void AddTransit(const Transit &transit);
    int32_t ScoreFrom(const TileModel &tile, int32_t score);
    int32_t ScoreOfStep(const TileModel &next) const;
    virtual bool IsStepFree(const TileModel &next) const { return next.canFallThrough && IsEmpty(next); }
    size_t IndexOf(const TileModel &tile) const { return &tile - board->Tiles().data(); }

    int depth;
    const std::vector<Ref<BlockDefinition>> &portalInletDefinitions;
    const std::vector<Ref<BlockDefinition>> &portalOutletDefinitions;
    BoardModel *board = nullptr;

    bool isSynchronized = false;
    std::vector<Portal> portals;
    // Tile and block key.
    std::vector<std::pair<int32_t, int32_t>> disabledOutlets;

    // The search that is running.
    Path path;
    int32_t z = 0;
    Directions::Key lastDirection = Directions::Key::None;
    std::vector<const TileModel *> visited;
    std::vector<Transit> transits;
    // A hole that feeds blocks: it is part of the way once something lies behind it.
    const TileModel *spawnerHole = nullptr;
    // By tile, the position that claimed it.
    std::vector<uint32_t> footprint;

    struct {
        std::span<BlockModel *const> targets;
        bool flatScore = false;
        const ITileConveyor *conveyor = nullptr;
    } scoring;
};

}
