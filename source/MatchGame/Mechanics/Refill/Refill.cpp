/*
 * Runs one pass of a refill and supplies what its kinds share: tile orders, moves with cycle
 * checks, and routes. Apply brings the finder and the orders up to date, raises the populate event
 * and calls Fill. A pass that changes nothing ends the refill, and the next Apply starts a new one
 * if the board has changed since. Fill can move a block through Follow, which checks for a cycle,
 * then records the route, then changes the board.
 */
#include "MatchGame/Mechanics/Refill/Refill.h"

#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

#include <numeric>

namespace MatchGame {

void Refill::Initialize() { state.dropDelay = simulator->Configuration().gameplay.populateDropDelay; }

void Refill::CopyState(const Mechanic &source) {
    MechanicOf::CopyState(source);
    finder.CopyFrom(static_cast<const Refill &>(source).finder);
}

bool Refill::Apply(Queue &queue) {
    // The orders hold indexes into the board's tiles, so they must be current before Fill uses
    // them.
    if (finder.Sync(Board(), state.dirty))
        SortTiles();
    state.dirty = false;
    usePortals = true;
    leftPriority = simulator->IncrementMoveCount() % 2 == 0;
    // When a refill ends, the board's change counter is kept. If it is still the same, nothing has
    // changed since, and the disabled outlets and the cycle detection keep their state. The value
    // 0 means that none has been kept.
    const bool isSettled = state.nextChangeIteration != 0 && state.nextChangeIteration == Board().NextChangeIteration();
    if (state.iteration == 0 && !isSettled) {
        finder.ResetDisabledOutlets();
        state.cycleDetection.Reset();
        state.letsCirclePass = true;
    }
    state.iteration++;

    simulator->ClearSpawnedBlocks();
    bool changed = RaisePopulateEvent(queue);
    // Fill runs even if the observers changed something, since |= doesn't skip its right side.
    changed |= Fill(queue);
    if (!changed) {
        state.iteration = 0;
        state.nextChangeIteration = Board().NextChangeIteration();
    }
    return changed;
}

bool Refill::RaisePopulateEvent(Queue &queue) {
    // The observers get a queue of their own. If it isn't empty afterwards, one of them has done something.
    Queue &observed = simulator->NewQueue(Queue::Order::Series);
    simulator->InvokeOnPopulateEvent(observed);
    if (observed.IsEmpty())
        return false;
    queue.Enqueue(observed, InSeries);
    return queue.IsWanted();
}

// --- The order of tiles ---

void Refill::SortTiles() {
    const std::span<TileModel> tiles = Board().Tiles();
    // Lower altitudes come first in both orders. Of two tiles at one altitude in columns 2 and 5,
    // the left order has 2 first and the other has 5.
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

const std::vector<uint16_t> &Refill::SortForSlides() {
    const std::span<TileModel> tiles = Board().Tiles();
    const bool hasPriorities = Board().GetProperties().HasProperty(Properties::Key::DiagonalPriority);
    // The priority belongs to the block and not to the tile, so it is read again on each call.
    for (TileModel &tile : tiles) {
        BlockModel *block = hasPriorities ? Board().GetBlockModel(tile.gridKey, Depth()) : nullptr;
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
    // The reversed order has the highest tiles first, which gives the sort below a good start.
    if (slideOrder.size() != tiles.size())
        slideOrder.assign(state.tileOrders[leftPriority].rbegin(), state.tileOrders[leftPriority].rend());
    // An insertion sort: little changes from one sweep to the next, so each tile is near its place.
    for (size_t i = 1; i < slideOrder.size(); i++) {
        const uint16_t place = slideOrder[i];
        // If the order is 4, 7, 2 and tile 2 belongs first, then 7 and 4 move back one place each
        // and 2 fills the gap.
        size_t to = i;
        for (; to > 0 && isBefore(tiles[place], tiles[slideOrder[to - 1]]); to--)
            slideOrder[to] = slideOrder[to - 1];
        slideOrder[to] = place;
    }
    return slideOrder;
}

// --- Moving blocks ---

bool Refill::Follow(BlockModel &block, const Path &path) {
    if (path.empty() || DetectedCycle(path.back().gridKey, block))
        return false;
    // The route comes before the board, as a new route takes its origin from the cell where the
    // block still stands.
    MergePath(block, path);
    MoveBlock(block, path);
    return true;
}

bool Refill::DetectedCycle(const Vector2Int &gridKey, const BlockModel &block) {
    if (!state.cycleDetection.CycleDetected(gridKey, block))
        return false;
    // A block that slides in a circle is stopped, as it could go on for ever. But most circles lead through a portal,
    // so the first time, the block goes on with portals switched off.
    if (!usePortals || !std::exchange(state.letsCirclePass, false))
        return true;
    state.cycleDetection.Reset();
    usePortals = false;
    return false;
}

void Refill::MergePath(BlockModel &block, const Path &path, const Vector2Int &offset) {
    // Only the first routeCount entries are in use. Those after them are kept, so that their
    // memory can serve again.
    for (size_t i = 0; i < routeCount; i++) {
        if (routes[i].block == &block) {
            // The origin stays that of the first move. A fall to (2, 3) and then a slide to (3, 2)
            // make one route with both waypoints.
            routes[i].path.insert(routes[i].path.end(), path.begin(), path.end());
            return;
        }
    }
    if (routeCount == routes.size())
        routes.emplace_back();
    routes[routeCount].block = &block;
    routes[routeCount].origin = block.cubeKey + Vector3Int(offset);
    // Has to be a copy, since the finder overwrites its path in the next search.
    routes[routeCount++].path = path;
}

void Refill::MoveBlock(BlockModel &block, const Path &path) {
    const Vector2Int &gridKey = path.back().gridKey;
    // A path can end where the block already is, as when a new block stays on its spawner's tile.
    if (gridKey == block.GridKey())
        return;
    Board().SetBlockModel(Vector3Int(gridKey, Depth()), &block);
    state.cycleDetection.VisitTile(gridKey, block);
    for (const DropWaypoint &waypoint : path) {
        if (waypoint.inlet) {
            finder.DisableOutlet(waypoint.gridKey, block);
            state.letsCirclePass = true;
        }
    }
}

void RefillSettings::Describe(TypeDescription<RefillSettings> type) {
    type.Base<MechanicSettings>()
        .Fields<&RefillSettings::portalInletDefinitions, &RefillSettings::portalOutletDefinitions,
                &RefillSettings::animSpawn, &RefillSettings::animDropStart, &RefillSettings::animDropComplete>();
}

}
