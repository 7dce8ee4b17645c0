/*
 * Fills the board in sweeps, each working on what the last one left, until a sweep changes
 * nothing. In a sweep, blocks fall straight and spawners feed straight down; blocks slide only if
 * neither happened, while spawners try the diagonal pass in either case. A move changes the board
 * at once, but its animation is kept as a route until the phase ends and becomes a DropBlock
 * command there. Spawned blocks get their command directly. The straight commands are queued
 * before the diagonal ones.
 */
#include "MatchGame/Mechanics/Refill/Populate.h"

#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void Populate::Initialize() {
    // PopulateV2 does the work instead.
    if (simulator->Configuration().gameplay.populateV2)
        isEnabled = false;
    Refill::Initialize();
}

bool Populate::Fill(Queue &queue) {
    bool changed = false;
    while (Sweep(queue))
        changed = true;
    return changed;
}

bool Populate::Sweep(Queue &queue) {
    if (!pathFinder.HasSpot())
        return false;
    Queue &straight = simulator->NewQueue(Queue::Order::Parallel);
    Queue &diagonal = simulator->NewQueue(Queue::Order::Parallel);
    bool changed = MergeStraight(straight);
    changed |= Spawn(Pass::Straight, straight);
    if (!changed)
        changed = MergeDiagonal(diagonal);
    changed |= Spawn(Pass::Diagonal, diagonal);
    for (Queue *written : {&straight, &diagonal}) {
        if (!written->IsEmpty())
            queue.Enqueue(*written, InSeries);
    }
    return changed;
}

void Populate::MarkAroundSpots() {
    // With portals every tile counts as near, since a spot behind a portal can be far from the
    // tile that leads to it.
    isNearSpot.assign(Board().Tiles().size(), pathFinder.HasPortals());
    for (const TileModel &tile : Board().Tiles()) {
        if (pathFinder.IsSpot(tile))
            MarkAround(tile.gridKey);
    }
}

void Populate::MarkAround(const Vector2Int &gridKey) {
    for (int x = gridKey.x - 1; x <= gridKey.x + 1; x++) {
        for (int y = gridKey.y - 1; y <= gridKey.y + 1; y++) {
            if (const TileModel *tile = Board().TryGetTileModel({x, y}))
                isNearSpot[IndexOf(*tile)] = true;
        }
    }
}

// --- Falling ---

bool Populate::MergeStraight(Queue &queue) {
    ClearRoutes();
    // A quick check that saves most calls of TryMove, since most blocks lie on others.
    const auto mayFall = [&](const TileModel &tile) {
        const TileModel *next = pathFinder.GetNextTileDown(tile);
        return next && (pathFinder.IsSpot(*next) || pathFinder.IsEmpty(*next));
    };
    for (uint16_t place : FallOrder()) {
        const TileModel &tile = Board().Tiles()[place];
        // The quick check looks only at the next tile down and would miss a fall through a portal,
        // so with portals each tile is tried.
        if (pathFinder.HasPortals() || mayFall(tile))
            TryMove(tile, Pass::Straight, 0);
    }
    return DropMovedBlocks(queue);
}

bool Populate::MergeDiagonal(Queue &queue) {
    ClearRoutes();
    pathFinder.ResetFootprint();
    const auto isAboveSpot = [&](const TileModel &tile) {
        const TileModel *next = isNearSpot[IndexOf(tile)] ? TileBelow(tile) : nullptr;
        return next && pathFinder.IsSpot(*next);
    };
    bool moved;
    do {
        moved = false;
        MarkAroundSpots();
        uint32_t position = 0;
        for (uint16_t place : SlideOrder(isAboveSpot)) {
            // Counts the skipped tiles too, so the position passed on is the tile's place in the
            // slide order, from 1.
            position++;
            const TileModel &tile = Board().Tiles()[place];
            if (!isNearSpot[place] || !TryMove(tile, Pass::Diagonal, position))
                continue;
            // The tile that the block has left may be a spot now, so its neighbours can slide
            // later in this round. Leaving (3, 4) marks x from 2 to 4 and y from 3 to 5. Marks
            // that no longer hold go away when the next round starts.
            MarkAround(tile.gridKey);
            moved = true;
        }
    } while (moved);
    return DropMovedBlocks(queue);
}

bool Populate::TryMove(const TileModel &tile, Pass pass, uint32_t position) {
    BlockModel *block = MovableBlockOn(tile);
    return block && Follow(*block, pathFinder.GetDropPath(block, tile, pass, position, usePortals));
}

bool Populate::DropMovedBlocks(Queue &queue) {
    // A block that moved several times has one route with all its waypoints, so it gets one
    // command and not one for each move.
    for (const Route &route : Routes())
        queue.Enqueue<DropBlock>(InSeries, *route.block, route.path, state.dropDelay, settings.animDropStart.Get(),
                                 settings.animDropComplete.Get(),
                                 simulator->Configuration().blocks.bounceBlockAnimSpeed, false);
    return !Routes().empty();
}

// --- Spawning ---

bool Populate::Spawn(Pass pass, Queue &queue) {
    // The list is rebuilt for each pass, so a spawner that the straight pass disabled gets another
    // chance in the diagonal one, and its delays count from 0 again.
    spawners.clear();
    for (int y = 0; y < Board().Size().y; y++) {
        for (int x = 0; x < Board().Size().x; x++) {
            TileModel &tile = Board().GetTileModel({x, y});
            if (tile.HasActiveSpawner())
                spawners.push_back({&tile, 0, false});
        }
    }
    bool hasSpawned = false;
    bool spawned;
    do {
        spawned = false;
        for (Spawner &spawner : spawners) {
            while (!spawner.isDisabled && SpawnFrom(spawner, pass, queue)) {
                spawned = true;
                // The next spawner has its turn now. The outer loop comes back to this one until
                // it is disabled.
                if (settings.spawnBreadthFirst)
                    break;
            }
        }
        hasSpawned |= spawned;
    } while (spawned);
    return hasSpawned;
}

bool Populate::SpawnFrom(Spawner &spawner, Pass pass, Queue &queue) {
    const TileModel &tile = *spawner.tile;
    Path &path = pathFinder.GetDropPath(nullptr, tile, pass, 0, true);
    if (path.empty()) {
        spawner.isDisabled = true;
        return false;
    }
    // With a delay of 150, the first three blocks of a spawner start after 0, 150 and 300
    // milliseconds.
    Queue &spawnQueue = simulator->NewQueue(Queue::Order::Parallel, spawner.spawned * settings.delayPerSpawn);
    // A block may already stand in the spawner's hole. The new block only passes the hole, so the old one is put back.
    BlockModel *passed = Board().GetBlockModel(tile.gridKey, Depth());
    BlockModel *block = simulator->TrySpawnBlock(*spawner.tile, static_cast<int>(path.size()), Depth(), 1,
                                                 settings.animSpawn.Get(), spawnQueue);
    if (!block) {
        spawner.isDisabled = true;
        return false;
    }
    if (spawner.spawned > 0 && settings.delayPerSpawn == 0) {
        // With a spawner direction of (0, -1), the second block starts at offset (0, 2) and the
        // third at (0, 3). The first gets no such waypoint.
        const Vector2Int behind = Directions::GetVector(tile.spawnerDirection) * -static_cast<int>(spawner.spawned + 1);
        path.insert(path.begin(),
                    {.gridKey = path.front().gridKey, .offset = behind, .z = block->Depth(), .hold = true});
    }
    // The board has to change before the next search, so that the spawner's next block finds this
    // tile occupied.
    MoveBlock(*block, path);
    spawnQueue.Enqueue<DropBlock>(InSeries, *block, path, state.dropDelay, settings.animSpawnDropStart.Get(),
                                  settings.animSpawnDropComplete.Get(),
                                  simulator->Configuration().blocks.bounceBlockAnimSpeed, false);
    if (passed)
        Board().SetBlockModel(Vector3Int(passed->GridKey(), Depth()), passed);
    queue.Enqueue(spawnQueue, InSeries);
    spawner.spawned++;
    return true;
}

void PopulateSettings::Describe(TypeDescription<PopulateSettings> type) {
    type.Base<RefillSettings>()
        .Fields<&PopulateSettings::delayPerSpawn, &PopulateSettings::spawnBreadthFirst,
                &PopulateSettings::animSpawnDropStart, &PopulateSettings::animSpawnDropComplete>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<Populate>, "MatchGame.PopulateDefinition")

}
