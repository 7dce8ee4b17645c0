/*
 * Plans a whole refill on the board first and queues the falls afterwards. Fill lets spawners feed
 * and blocks fall straight, allows slides only in a round where neither happened, and starts over
 * as long as something moves. All moves of a block are joined into one route, whose steps go on
 * from where it last stopped, so blocks can follow each other closely through the same tiles. The
 * spawners come from Finalize or CopyState; until one of them has run, nothing is fed.
 */
#include "MatchGame/Mechanics/Refill/PopulateV2.h"

#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void PopulateV2::Initialize() {
    Refill::Initialize();
    const Norvex::GameplayConfig &gameplay = simulator->Configuration().gameplay;
    if (!gameplay.populateV2)
        isEnabled = false;
    pathFinderV2.SetTrackFullPath(gameplay.enableTileBasePopulate);
}

void PopulateV2::Finalize(Queue &) {
    spawners.clear();
    for (const TileModel &tile : Board().Tiles()) {
        // Includes spawners that aren't active now, as a liquid may turn gravity later.
        if (tile.spawnerFactory)
            spawners.push_back({tile.gridKey});
    }
    std::ranges::stable_sort(spawners, {}, [](const Spawner &spawner) { return spawner.gridKey.y; });
}

void PopulateV2::CopyState(const Mechanic &source) {
    Refill::CopyState(source);
    const auto &other = static_cast<const PopulateV2 &>(source);
    // The step history isn't copied, as Fill clears it before it plans anything.
    pathFinderV2.SetTrackFullPath(other.pathFinderV2.TrackFullPath());
    spawners = other.spawners;
}

bool PopulateV2::Fill(Queue &queue) {
    if (!pathFinderV2.HasEmptySpot())
        return false;
    ClearRoutes();
    pathFinderV2.ClearStepHistory();
    // The count is also the step at which the spawner's next block enters, so it goes back to 0
    // together with the step history.
    for (Spawner &spawner : spawners)
        spawner.spawned = 0;

    Queue &together = simulator->NewQueue(Queue::Order::Parallel);
    for (bool moved = true; moved;) {
        moved = Spawn(together);
        moved |= Merge();
        moved = moved || DiagonalMerge();
    }
    // The falls are queued last because a route can still grow in any round of the loop. Spawned
    // blocks have routes as well, so their falls are queued here too.
    for (const Route &route : Routes()) {
        if (pathFinderV2.TrackFullPath())
            DropTileByTile(route, together);
        else
            DropAtOnce(route, together);
    }
    if (!together.IsEmpty())
        queue.Enqueue(together, InSeries);
    return !Routes().empty();
}

// --- Spawning ---

bool PopulateV2::Spawn(Queue &queue) {
    bool hasSpawned = false;
    for (bool spawned = true; spawned; hasSpawned |= spawned) {
        spawned = false;
        for (Spawner &spawner : spawners)
            spawned |= DoSpawn(spawner, queue);
    }
    return hasSpawned;
}

bool PopulateV2::DoSpawn(Spawner &spawner, Queue &queue) {
    TileModel &tile = Board().GetTileModel(spawner.gridKey);
    if (!tile.HasActiveSpawner())
        return false;
    Path &path = pathFinderV2.GetDropPathFromSpawner(tile, true, spawner.spawned);
    if (path.empty())
        return false;
    // The new block only passes the spawner's tile, so a block that already stands there is put back afterwards.
    BlockModel *passed = Board().GetBlockModel(tile.gridKey, Depth());
    // Leads to the cell behind the spawner, where the block's route begins. For a spawner at (2,
    // 8) with direction (0, -1) it is (0, 1), which gives (2, 9).
    const Vector2Int behind = Directions::GetVector(tile.spawnerDirection) * -1;
    Queue &batch = simulator->NewQueue(Queue::Order::Parallel);
    batch.MarkAsBatch(CommandBatchManager::BatchType::SPAWN, {CubeToHashKey({tile.gridKey + behind, Depth()})});
    queue.Enqueue(batch, InSeries);
    BlockModel *block =
        simulator->TrySpawnBlock(tile, static_cast<int>(path.size()), Depth(), 1, settings.animSpawn.Get(), batch);
    if (!block)
        return false;

    // The count goes up only after a block was spawned, so a failed attempt uses up no step.
    WaitInSpawner(path, behind, spawner.spawned++);
    MergePath(*block, path, behind);
    MoveBlock(*block, path);
    if (passed)
        Board().SetBlockModel(Vector3Int(passed->GridKey(), Depth()), passed);
    return true;
}

void PopulateV2::WaitInSpawner(Path &path, const Vector2Int &behind, uint32_t place) const {
    // With place 3, the full path gets three waypoints with depths 3, 2 and 1, one for each step
    // of waiting. Otherwise a single one with depth 3 stands for the whole wait. Place 0 gets
    // none. The path must not be empty, since its front is read.
    const uint32_t count = pathFinderV2.TrackFullPath() ? place : std::min(place, 1u);
    const DropWaypoint waiting{
        .gridKey = path.front().gridKey, .offset = behind, .z = Depth(), .hold = true, .inSpawner = true};
    path.insert(path.begin(), count, waiting);
    for (uint32_t i = 0; i < count; i++)
        path[i].inSpawnerDepth = place - i;
}

// --- Falling ---

bool PopulateV2::Merge() {
    bool hasMoved = false;
    // A fall can make room for a block that was tried earlier in the pass, so passes are repeated
    // until one moves nothing.
    for (bool moved = true; moved; hasMoved |= moved) {
        moved = false;
        for (uint16_t place : FallOrder()) {
            BlockModel *block = MovableBlockOn(Board().Tiles()[place]);
            if (!block || !Fall(*block))
                continue;
            moved = true;
            // Portals are switched off once a block has fallen in a circle. Blocks that wait for it to pass could wait
            // for ever, so they fall now.
            if (!usePortals)
                LetInWhatHasWaited();
        }
    }
    return hasMoved;
}

bool PopulateV2::Fall(BlockModel &block) {
    const TileModel &tile = Board().GetTileModel(block);
    return Follow(block, pathFinderV2.GetDirectDropPath(&block, tile, usePortals, NextStepOf(block)));
}

void PopulateV2::LetInWhatHasWaited() {
    // With the history empty, these blocks only have to avoid the falls that are planned from here
    // on.
    pathFinderV2.ClearStepHistory();
    for (uint16_t place : FallOrder()) {
        BlockModel *block = MovableBlockOn(Board().Tiles()[place]);
        if (block && NextStepOf(*block) == 0)
            Fall(*block);
    }
}

bool PopulateV2::DiagonalMerge() {
    const auto isAboveSpot = [&](const TileModel &tile) {
        const TileModel *next = TileBelow(tile);
        return next && pathFinderV2.IsEmptySpot(*next);
    };
    // Only blocks of one altitude slide at a time. Before others slide, all blocks that can fall straight down do so.
    std::optional<uint32_t> altitude;
    for (uint16_t place : SlideOrder(isAboveSpot)) {
        const TileModel &tile = Board().Tiles()[place];
        // The first slide sets the altitude, not the first tile. If nothing slides at 5 but a
        // block does at 4, the other tiles at 4 still get their turn and the loop stops after
        // them.
        if (altitude && tile.altitude != *altitude)
            break;
        BlockModel *block = MovableBlockOn(tile);
        if (block && Follow(*block, pathFinderV2.GetDiagonalDropPath(*block, tile, NextStepOf(*block))))
            altitude = tile.altitude;
    }
    return altitude.has_value();
}

uint32_t PopulateV2::NextStepOf(const BlockModel &block) const {
    const std::span<const Route> moved = Routes();
    const auto route = std::ranges::find(moved, &block, &Route::block);
    // A route that ends at step 4 goes on at 5. LetInWhatHasWaited relies on 0 meaning that the
    // block has no route yet.
    return route != moved.end() ? route->path.back().step + 1 : 0;
}

// --- Commands ---

void PopulateV2::DropAtOnce(const Route &route, Queue &queue) {
    Queue &batch = simulator->NewQueue(Queue::Order::Parallel);
    // The block already stands at its destination, so the keys name the start and the end of the
    // whole route.
    batch.MarkAsBatch(CommandBatchManager::BatchType::DROP, {CubeToHashKey(route.origin), route.block->CubeHashKey()});
    queue.Enqueue(batch, InSeries);
    Drop(*route.block, route.path, batch);
}

void PopulateV2::DropTileByTile(const Route &route, Queue &queue) {
    int32_t from = CubeToHashKey(route.origin);
    for (const DropWaypoint &waypoint : route.path) {
        singleStep.assign(1, waypoint);
        DropBlock *drop = Drop(*route.block, singleStep, queue);
        if (!drop)
            return;
        const int32_t to = CubeToHashKey({waypoint.gridKey, route.block->Depth()});
        drop->commandBatch = true;
        drop->batchType = CommandBatchManager::BatchType::DROP;
        // Each command starts at the cell where the one before ended: a route from A over B to C
        // gives the keys A, B and then B, C. A waypoint that stays on its cell gives that cell
        // twice.
        drop->dependencyKeys.assign({std::exchange(from, to), to});
        simulator->BatchManager().Add(*drop);
    }
}

DropBlock *PopulateV2::Drop(const BlockModel &block, const Path &path, Queue &queue) const {
    return queue.Enqueue<DropBlock>(
        InSeries, block, path, state.dropDelay, settings.animDropStart.Get(), settings.animDropComplete.Get(),
        simulator->Configuration().blocks.bounceBlockAnimSpeed, pathFinderV2.TrackFullPath());
}

DESCRIBED_TYPE(MechanicDefinitionOf<PopulateV2>, "MatchGame.PopulateV2Definition")

}
