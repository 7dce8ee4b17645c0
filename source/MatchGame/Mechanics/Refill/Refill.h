#pragma once

#include "MatchGame/Mechanics/Mechanic.h"
#include "MatchGame/Mechanics/Refill/PathFinder.h"

namespace MatchGame {

struct RefillSettings : MechanicSettings {
    std::vector<Ref<BlockDefinition>> portalInletDefinitions;
    std::vector<Ref<BlockDefinition>> portalOutletDefinitions;
    Ref<Norvex::AnimatorViewParameter> animSpawn;
    Ref<Norvex::AnimatorViewParameter> animDropStart;
    Ref<Norvex::AnimatorViewParameter> animDropComplete;
    static void Describe(TypeDescription<RefillSettings> type);
};

// Remembers where blocks have come to rest since the board began to settle: a block that comes back to a tile is going
// round in a circle.
class CycleDetection {
public:
    void VisitTile(const Vector2Int &gridKey, const BlockModel &block) {
        visits.emplace_back(GridToHashKey(gridKey), block.key);
    }
    bool CycleDetected(const Vector2Int &gridKey, const BlockModel &block) const {
        return std::find(visits.begin(), visits.end(), std::pair(GridToHashKey(gridKey), block.key)) != visits.end();
    }
    void Reset() { visits.clear(); }

private:
    std::vector<std::pair<int32_t, int32_t>> visits;
};

struct RefillState {
    // The number of steps since the board began to settle; 0 at rest. nextChangeIteration keeps the board's count of
    // changes from when it last came to rest, to tell whether the board has changed since.
    uint32_t iteration = 0;
    uint32_t nextChangeIteration = 0;
    bool dirty = false;
    uint32_t dropDelay = 0;
    CycleDetection cycleDetection;
    // Whether one more move in a circle is allowed. Each use of a portal allows another; as no block uses the same
    // portal twice, the circling must end.
    bool letsCirclePass = true;
    // The indices of the tiles, from the lowest altitude up. Tiles of the same altitude are sorted from right to left
    // in the first list, and from left to right in the second.
    std::array<std::vector<uint16_t>, 2> tileOrders;
};

// The base of Populate and PopulateV2, the two ways of gravity and refill. It sorts the tiles, keeps the routes of
// blocks, and stops blocks that would fall in a circle for ever. If a board has both, the configuration enables one.
class Refill : public MechanicOf<RefillSettings, RefillState>,
               public Mechanic::IDirtyBoardObserver,
               public Mechanic::IGravityChangedObserver {
public:
    void Initialize() override;
    bool Apply(Queue &queue) final;
    void CopyState(const Mechanic &source) override;
    void VisitState(KeptBlocks &kept) override { finder.Visit(kept); }
    void Abandon() override { state.iteration = state.nextChangeIteration = 0; }

    void OnDirtyBoard() override { state.dirty = true; }
    void OnGravityChanged(Queue &) override { state.dirty = true; }

protected:
    using Path = PathFinder::Path;
    // The whole way of a block that may have moved several times.
    struct Route {
        BlockModel *block;
        Vector3Int origin;
        Path path;
    };

    // `finder` is a member of the derived class, so it isn't constructed yet.
    Refill(const RefillSettings &settings, PathFinder &finder) : MechanicOf(settings), finder(finder) {}

    // Lets blocks fall and spawns new ones until nothing moves. Returns whether anything did.
    virtual bool Fill(Queue &queue) = 0;

    // The indices of the tiles in the order for straight falls: the lowest tiles come first.
    const std::vector<uint16_t> &FallOrder() const { return state.tileOrders[leftPriority]; }
    // The tiles in the order for slides: the highest first. Of equally high tiles, those from which a block could go
    // straight down come first.
    template <typename Predicate>
    const std::vector<uint16_t> &SlideOrder(Predicate isAboveSpot) {
        for (TileModel &tile : Board().Tiles())
            tile.diagonalInfo.altitude = tile.altitude + isAboveSpot(tile);
        return SortForSlides();
    }
    size_t IndexOf(const TileModel &tile) const { return &tile - Board().Tiles().data(); }
    const TileModel *TileBelow(const TileModel &tile) const {
        return Board().TryGetTileModel(tile.gridKey + Directions::GetVector(tile.currentGravity));
    }
    BlockModel *MovableBlockOn(const TileModel &tile) const {
        BlockModel *block = Board().GetBlockModel(tile.gridKey, Depth(), true);
        return block && Board().GetBool(*block, Properties::Key::Movable) ? block : nullptr;
    }

    // Moves the block along the path, unless that is empty or closes a circle. Returns whether it did.
    bool Follow(BlockModel &block, const Path &path);
    // Adds the path to the block's route. If the block has none yet, one begins at its cell plus the offset.
    void MergePath(BlockModel &block, const Path &path, const Vector2Int &offset = {});
    void MoveBlock(BlockModel &block, const Path &path);
    // The routes in the order of the blocks' first moves.
    std::span<const Route> Routes() const { return {routes.data(), routeCount}; }
    void ClearRoutes() { routeCount = 0; }

    // Whether blocks on the board may take portals.
    bool usePortals = true;

private:
    void SortTiles();
    const std::vector<uint16_t> &SortForSlides();
    bool RaisePopulateEvent(Queue &queue);
    bool DetectedCycle(const Vector2Int &gridKey, const BlockModel &block);

    PathFinder &finder;
    bool leftPriority = true;
    std::vector<uint16_t> slideOrder;
    // The first routeCount routes are in use; the others keep their memory.
    std::vector<Route> routes;
    size_t routeCount = 0;
};

}
