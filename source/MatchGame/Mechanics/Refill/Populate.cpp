#include "MatchGame/Mechanics/Refill/Populate.h"

#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

#include <numeric>

namespace MatchGame {

void Populate::Initialize() {
    // The stepped refill works in its place.
    if (simulator->Configuration().gameplay.populateV2)
        isEnabled = false;
    state.dropDelay = simulator->Configuration().gameplay.populateDropDelay;
}

void Populate::CopyState(const Mechanic &source) {
    MechanicOf::CopyState(source);
    pathFinder.CopyFrom(static_cast<const Populate &>(source).pathFinder);
}

bool Populate::Apply(Queue &queue) {
    if (pathFinder.Sync(Board(), state.dirty))
        SortTiles();
    state.dirty = false;
    usePortals = true;
    leftPriority = simulator->IncrementMoveCount() % 2 == 0;
    const bool isSettled = state.nextChangeIteration != 0 && state.nextChangeIteration == Board().NextChangeIteration();
    if (state.iteration == 0 && !isSettled) {
        pathFinder.ResetDisabledOutlets();
        state.cycleDetection.Reset();
    }
    state.iteration++;

    simulator->ClearSpawnedBlocks();
    bool changed = RaisePopulateEvent(queue);
    while (Sweep(queue))
        changed = true;
    if (!changed) {
        state.iteration = 0;
        state.nextChangeIteration = Board().NextChangeIteration();
    }
    return changed;
}

bool Populate::RaisePopulateEvent(Queue &queue) {
    // A queue of its own shows whether an observer has done something.
    Queue &observed = simulator->NewQueue(Queue::Order::Series);
    simulator->InvokeOnPopulateEvent(observed);
    if (observed.IsEmpty())
        return false;
    queue.Enqueue(observed, InSeries);
    return queue.IsWanted();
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

// The order of tiles

void Populate::SortTiles() {
    const std::span<TileModel> tiles = Board().Tiles();
    for (const bool left : {false, true}) {
        std::vector<uint16_t> &order = state.tileOrders[left];
        order.resize(tiles.size());
        std::iota(order.begin(), order.end(), uint16_t(0));
        std::sort(order.begin(), order.end(), [&](uint16_t first, uint16_t second) {
            const TileModel &a = tiles[first], &b = tiles[second];
            if (a.altitude != b.altitude)
                return a.altitude < b.altitude;
            if (a.gridKey.x != b.gridKey.x)
                return (a.gridKey.x < b.gridKey.x) == left;
            return a.gridKey.y < b.gridKey.y;
        });
    }
}

void Populate::SortForSlides() {
    const std::span<TileModel> tiles = Board().Tiles();
    isNearSpot.assign(tiles.size(), pathFinder.HasPortals());
    for (const TileModel &tile : tiles) {
        if (pathFinder.IsSpot(tile))
            MarkAround(tile.gridKey);
    }
    const bool hasPriorities = Board().GetProperties().HasProperty(Properties::Key::DiagonalPriority);
    for (TileModel &tile : tiles) {
        const TileModel *next = isNearSpot[IndexOf(tile)]
                                    ? Board().TryGetTileModel(tile.gridKey + Directions::GetVector(tile.currentGravity))
                                    : nullptr;
        BlockModel *block = hasPriorities ? Board().GetBlockModel(tile.gridKey, Depth()) : nullptr;
        tile.diagonalInfo.altitude = tile.altitude + (next && pathFinder.IsSpot(*next));
        tile.diagonalInfo.priority = block ? Board().GetInt(*block, Properties::Key::DiagonalPriority) : 0;
    }
    auto isBefore = [&](const TileModel &a, const TileModel &b) {
        if (a.diagonalInfo.altitude != b.diagonalInfo.altitude)
            return a.diagonalInfo.altitude > b.diagonalInfo.altitude;
        if (a.diagonalInfo.priority != b.diagonalInfo.priority)
            return a.diagonalInfo.priority > b.diagonalInfo.priority;
        if (a.gridKey.x != b.gridKey.x)
            return (a.gridKey.x < b.gridKey.x) == leftPriority;
        return a.gridKey.y < b.gridKey.y;
    };
    if (slideOrder.size() != tiles.size())
        slideOrder.assign(state.tileOrders[leftPriority].rbegin(), state.tileOrders[leftPriority].rend());
    // Little changes from one sweep to the next, so each tile is near its place.
    for (size_t i = 1; i < slideOrder.size(); i++) {
        const uint16_t place = slideOrder[i];
        size_t to = i;
        for (; to > 0 && isBefore(tiles[place], tiles[slideOrder[to - 1]]); to--)
            slideOrder[to] = slideOrder[to - 1];
        slideOrder[to] = place;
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

// Falling

bool Populate::MergeStraight(Queue &queue) {
    routeCount = 0;
    for (uint16_t place : state.tileOrders[leftPriority])
        TryMove(Board().Tiles()[place], Pass::Straight, 0);
    return DropMovedBlocks(queue);
}

bool Populate::MergeDiagonal(Queue &queue) {
    routeCount = 0;
    pathFinder.ResetFootprint();
    bool moved;
    do {
        moved = false;
        SortForSlides();
        uint32_t position = 0;
        for (uint16_t place : slideOrder) {
            position++;
            const TileModel &tile = Board().Tiles()[place];
            if (!isNearSpot[place] || !TryMove(tile, Pass::Diagonal, position))
                continue;
            MarkAround(tile.gridKey);
            moved = true;
        }
    } while (moved);
    return DropMovedBlocks(queue);
}

bool Populate::TryMove(const TileModel &tile, Pass pass, uint32_t position) {
    BlockModel *block = Board().GetBlockModel(tile.gridKey, Depth(), true);
    if (!block || !Board().GetBool(*block, Properties::Key::Movable))
        return false;
    const Path &path = pathFinder.GetDropPath(block, tile, pass, position, usePortals);
    if (path.empty() || DetectedCycle(path.back().gridKey, *block))
        return false;
    MergePath(*block, path);
    MoveBlock(*block, path);
    return true;
}

bool Populate::DetectedCycle(const Vector2Int &gridKey, const BlockModel &block) {
    if (!state.cycleDetection.CycleDetected(gridKey, block))
        return false;
    if (!usePortals)
        return true;
    // Most circles lead through portals: try without them first.
    state.cycleDetection.Reset();
    usePortals = false;
    return false;
}

void Populate::MergePath(BlockModel &block, const Path &path) {
    for (size_t i = 0; i < routeCount; i++) {
        if (routes[i].block == &block) {
            routes[i].path.insert(routes[i].path.end(), path.begin(), path.end());
            return;
        }
    }
    if (routeCount == routes.size())
        routes.emplace_back();
    routes[routeCount].block = &block;
    routes[routeCount++].path = path;
}

void Populate::MoveBlock(BlockModel &block, const Path &path) {
    const Vector2Int &gridKey = path.back().gridKey;
    if (gridKey == block.GridKey())
        return;
    Board().SetBlockModel(Vector3Int(gridKey, Depth()), &block);
    state.cycleDetection.VisitTile(gridKey, block);
    for (const DropWaypoint &waypoint : path) {
        if (waypoint.inlet)
            pathFinder.DisableOutlet(waypoint.gridKey, block);
    }
}

bool Populate::DropMovedBlocks(Queue &queue) {
    for (size_t i = 0; i < routeCount; i++)
        queue.Enqueue<DropBlock>(InSeries, *routes[i].block, routes[i].path, state.dropDelay,
                                 settings.animDropStart.Get(), settings.animDropComplete.Get(),
                                 simulator->Configuration().blocks.bounceBlockAnimSpeed, false);
    return routeCount > 0;
}

// Spawning

bool Populate::Spawn(Pass pass, Queue &queue) {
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
    Queue &spawnQueue = simulator->NewQueue(Queue::Order::Parallel, spawner.spawned * settings.delayPerSpawn);
    // What stands in a hole is only passed by.
    BlockModel *passed = Board().GetBlockModel(tile.gridKey, Depth());
    BlockModel *block = path.empty() ? nullptr
                                     : simulator->TrySpawnBlock(*spawner.tile, static_cast<int>(path.size()), Depth(),
                                                                1, settings.animSpawn.Get(), spawnQueue);
    if (!block) {
        spawner.isDisabled = true;
        return false;
    }
    if (spawner.spawned > 0 && settings.delayPerSpawn == 0) {
        const Vector2Int behind = Directions::GetVector(tile.spawnerDirection) * -static_cast<int>(spawner.spawned + 1);
        path.insert(path.begin(),
                    {.gridKey = path.front().gridKey, .offset = behind, .z = block->Depth(), .hold = true});
    }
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
    type.Base<MechanicSettings>()
        .Field<&PopulateSettings::portalInletDefinitions>("portalInletDefinitions")
        .Field<&PopulateSettings::portalOutletDefinitions>("portalOutletDefinitions")
        .Field<&PopulateSettings::delayPerSpawn>("delayPerSpawn")
        .Field<&PopulateSettings::spawnBreadthFirst>("spawnBreadthFirst")
        .Field<&PopulateSettings::animSpawn>("animSpawn")
        .Field<&PopulateSettings::animSpawnDropStart>("animSpawnDropStart")
        .Field<&PopulateSettings::animSpawnDropComplete>("animSpawnDropComplete")
        .Field<&PopulateSettings::animDropStart>("animDropStart")
        .Field<&PopulateSettings::animDropComplete>("animDropComplete");
}
DESCRIBED_TYPE(MechanicDefinitionOf<Populate>, "MatchGame.PopulateDefinition")

}
