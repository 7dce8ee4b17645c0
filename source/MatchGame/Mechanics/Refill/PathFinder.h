#pragma once

#include "MatchGame/Board/BoardModel.h"
#include "MatchGame/Board/DropWaypoint.h"

namespace MatchGame {

class KeptBlocks;

// Something that carries blocks from tile to tile beside gravity, such as a belt.
class ITileConveyor {
public:
    // Returns the tile to which a block is carried next from this one; null if it stays.
    virtual const TileModel *GetConveyorTarget(const TileModel &tile) const = 0;

protected:
    ~ITileConveyor() = default;
};

// Finds where falling blocks come to rest, and the way there: down along the gravity of each tile, through holes and
// portals, and sideways past obstacles.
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

    // Sets the board for the next searches. Looks up portals and altitudes at the first call, or if force is true, and
    // returns whether it did.
    bool Sync(BoardModel &newBoard, bool force);
    // Copies the portals and the disabled outlets. To be called by CopyState() of the mechanic.
    void CopyFrom(const PathFinder &source);
    // Must be called by VisitState() of the mechanic that has this path finder.
    void Visit(KeptBlocks &kept);

    // Returns the path on which the block falls from `start`; empty if it has nowhere to go. A null block stands for a
    // new one from the tile's spawner. The path is valid until the next search.
    //
    // Blocks with a lower `position` go first: a path is empty if it meets one of theirs, and ends before one with the
    // same position. With 0, it ignores all others.
    Path &GetDropPath(const BlockModel *block, const TileModel &start, Pass pass, uint32_t position, bool usePortals);
    void ResetFootprint() { footprint.assign(board->Tiles().size(), 0); }

    // Returns the effort to get a block from the tile down to one of the targets; 0 if it is there already, or can't
    // get there. Each tile on the way, the target's included, counts 1 if flatScore is true, otherwise as much as it
    // takes to clear its block. Tiles that blocks only fall through don't count.
    int32_t GetPathScore(const TileModel &tile, std::span<BlockModel *const> targets, bool flatScore,
                         const ITileConveyor *conveyor);

    // Enables all outlets again. A block can't enter a portal whose outlet is disabled for that block.
    void ResetDisabledOutlets() { disabledOutlets.clear(); }
    void DisableOutlet(const Vector2Int &inlet, const BlockModel &block) {
        disabledOutlets.emplace_back(GridToHashKey(inlet), block.key);
    }

    // Whether a falling block can come to rest on the tile.
    bool IsSpot(const TileModel &tile) const {
        return !tile.isEmpty && !tile.isBlockedCanFallthrough &&
               !board->HasBlockModel(Vector3Int(tile.gridKey, depth)) &&
               (tile.properties.empty() || !tile.FindProperty(Properties::Key::IsTileBlocked, depth));
    }
    // Whether blocks can come to rest anywhere. If not, nothing can fall.
    bool HasSpot() const;
    bool HasPortals() const { return !portals.empty(); }
    // Whether falling blocks can pass the tile.
    bool IsEmpty(const TileModel &tile) const;
    // Returns the tile to which blocks fall from this one, or with reverse the one above; null at the end of the fall.
    TileModel *GetNextTileDown(const TileModel &tile, bool reverse = false) const;
    // Returns the next tile down, also through a portal; null at the end of the fall.
    TileModel *GetNextTile(const TileModel &tile) const;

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
    // Adds the way through a portal: into its inlet, and out of its outlet.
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
    // Each entry disables a portal for one block: the key of the inlet's tile, and the block's key.
    std::vector<std::pair<int32_t, int32_t>> disabledOutlets;

    // The state of the search that is running.
    Path path;
    int32_t z = 0;
    Directions::Key lastDirection = Directions::Key::None;
    std::vector<const TileModel *> visited;
    std::vector<Transit> transits;
    // A hole with a spawner that the search has reached. It only becomes part of the path if the path goes on behind
    // it.
    const TileModel *spawnerHole = nullptr;
    // For each tile the `position` of the path that has claimed it (see GetDropPath); 0 for none.
    std::vector<uint32_t> footprint;

    struct {
        std::span<BlockModel *const> targets;
        bool flatScore = false;
        const ITileConveyor *conveyor = nullptr;
    } scoring;
};

}
