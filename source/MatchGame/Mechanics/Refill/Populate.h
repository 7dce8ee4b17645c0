#pragma once

#include "MatchGame/Mechanics/Mechanic.h"
#include "MatchGame/Mechanics/Refill/PathFinder.h"

namespace MatchGame {

struct PopulateSettings : MechanicSettings {
    std::vector<Ref<BlockDefinition>> portalInletDefinitions;
    std::vector<Ref<BlockDefinition>> portalOutletDefinitions;
    // Milliseconds between the blocks that a spawner feeds at once. With 0 they start one behind the other instead.
    uint32_t delayPerSpawn = 150;
    // The spawners take turns, a block each. Otherwise one is done before the next begins.
    bool spawnBreadthFirst = false;
    Ref<Norvex::AnimatorViewParameter> animSpawn;
    Ref<Norvex::AnimatorViewParameter> animSpawnDropStart;
    Ref<Norvex::AnimatorViewParameter> animSpawnDropComplete;
    Ref<Norvex::AnimatorViewParameter> animDropStart;
    Ref<Norvex::AnimatorViewParameter> animDropComplete;
    static void Describe(TypeDescription<PopulateSettings> type);
};

// Which blocks have come to rest where since the board began to settle: a block that comes back is going round in a
// circle.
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

struct PopulateState {
    // How often it was applied since the board began to settle, and the board's change counter when it had settled
    // last.
    uint32_t iteration = 0;
    uint32_t nextChangeIteration = 0;
    bool dirty = false;
    uint32_t dropDelay = 0;
    CycleDetection cycleDetection;
    // The places of the tiles from the lowest altitude up, with ties going east, and going west.
    std::array<std::vector<uint16_t>, 2> tileOrders;
};

// Gravity and refill: blocks fall into empty cells, and spawners feed new ones, until nothing can move any more.
//
// Straight falls come first. Blocks slide off sideways only when nothing falls straight and nothing is fed.
class Populate final : public MechanicOf<PopulateSettings, PopulateState>,
                       public Mechanic::IDirtyBoardObserver,
                       public Mechanic::IGravityChangedObserver {
public:
    explicit Populate(const Settings &settings)
        : MechanicOf(settings), pathFinder(Depth(), settings.portalInletDefinitions, settings.portalOutletDefinitions) {
    }

    void Initialize() override;
    bool Apply(Queue &queue) override;
    void CopyState(const Mechanic &source) override;
    void VisitState(KeptBlocks &kept) override { pathFinder.Visit(kept); }
    void Abandon() override { state.iteration = state.nextChangeIteration = 0; }
    void OnDirtyBoard() override { state.dirty = true; }
    void OnGravityChanged(Queue &) override { state.dirty = true; }

private:
    using Path = PathFinder::Path;
    using Pass = PathFinder::Pass;
    // The whole way of a block that may have moved several times.
    struct Route {
        BlockModel *block;
        Path path;
    };
    struct Spawner {
        TileModel *tile;
        uint32_t spawned;
        bool isDisabled;
    };

    void SortTiles();
    void SortForSlides();
    void MarkAround(const Vector2Int &gridKey);
    size_t IndexOf(const TileModel &tile) const { return &tile - Board().Tiles().data(); }
    bool RaisePopulateEvent(Queue &queue);
    bool Sweep(Queue &queue);
    bool MergeStraight(Queue &queue);
    bool MergeDiagonal(Queue &queue);
    bool TryMove(const TileModel &tile, Pass pass, uint32_t position);
    bool DetectedCycle(const Vector2Int &gridKey, const BlockModel &block);
    void MergePath(BlockModel &block, const Path &path);
    void MoveBlock(BlockModel &block, const Path &path);
    bool DropMovedBlocks(Queue &queue);
    bool Spawn(Pass pass, Queue &queue);
    bool SpawnFrom(Spawner &spawner, Pass pass, Queue &queue);

    PathFinder pathFinder;
    // Whether blocks on the board may take portals.
    bool usePortals = true;
    bool leftPriority = true;
    std::vector<uint16_t> slideOrder;
    // By tile: nothing else can slide.
    std::vector<uint8_t> isNearSpot;
    // The first ones are in use, the others keep their memory.
    std::vector<Route> routes;
    size_t routeCount = 0;
    std::vector<Spawner> spawners;
};

}
