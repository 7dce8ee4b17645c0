/*
 * Plans where a block falls or slides, as waypoints with step numbers, and records which tiles are
 * occupied at which step. Each path search begins with StartSearch, walks tile by tile and books
 * its tiles through Take, so that later searches can avoid the same tile at the same step. All
 * searches share one path, so a caller must use or copy the result before the next search.
 * ClearStepHistory has to run first, as it sizes the record.
 */
#include "MatchGame/Mechanics/Refill/PathFinderV2.h"

namespace MatchGame {

// --- Tiles ---

bool PathFinderV2::IsEmptySpot(const TileModel &tile) const {
    return !tile.isEmpty && !board->HasBlockModel(Vector3Int(tile.gridKey, depth)) &&
           !tile.FindProperty(Properties::Key::IsTileBlocked, depth);
}

// A path may cross a hole or a block with PassThrough, but it never ends on one.
bool PathFinderV2::IsFallThroughSpot(const TileModel &tile) const {
    if (tile.isEmpty && tile.canFallThrough)
        return true;
    BlockModel *block = board->GetBlockModel(tile.gridKey, depth);
    return block && board->GetBool(*block, Properties::Key::PassThrough);
}

bool PathFinderV2::HasEmptySpot() const {
    return std::ranges::any_of(board->Tiles(), [&](const TileModel &tile) { return IsEmptySpot(tile); });
}

TileModel *PathFinderV2::GetPortalExit(const Portal &portal, const TileModel &tile) const {
    const bool leadsDown = DirectionOf(portal.inlet) == tile.currentGravity;
    return leadsDown ? board->TryGetTileModel(board->Find(portal.outlet)->GridKey()) : nullptr;
}

// --- Taken tiles per step ---

void PathFinderV2::ClearStepHistory() {
    stepHistory.resize(board->Tiles().size());
    for (std::vector<uint32_t> &steps : stepHistory)
        steps.clear();
}

bool PathFinderV2::IsTaken(const TileModel &tile, uint32_t step) const {
    const std::vector<uint32_t> &steps = stepHistory[IndexOf(tile)];
    return std::ranges::find(steps, step) != steps.end();
}

void PathFinderV2::Take(const TileModel &tile, uint32_t step) {
    // Tiles wait here until the search reaches one where a block can rest. With a hole at step 3
    // and an empty spot at step 4, the first call books nothing and the second books both. If no
    // such spot follows, the next search drops them, so the hole stays open to other blocks.
    fallThroughStepHistory.emplace_back(IndexOf(tile), step);
    if (IsFallThroughSpot(tile))
        return;
    for (const auto &[place, passed] : fallThroughStepHistory)
        stepHistory[place].push_back(passed);
    fallThroughStepHistory.clear();
}

// --- Paths ---

PathFinder::Path &PathFinderV2::GetDirectDropPath(const BlockModel *block, const TileModel &tile, bool usePortals,
                                                  uint32_t stepStart) {
    StartSearch(block);
    Fall(block, tile, usePortals, stepStart);
    return path;
}

PathFinder::Path &PathFinderV2::GetDropPathFromSpawner(const TileModel &tile, bool usePortals, uint32_t step) {
    StartSearch(nullptr);
    if (!tile.HasActiveSpawner() || tile.IsBlockedByDirection(Directions::GetOpposite(tile.spawnerDirection)) ||
        !(IsEmptySpot(tile) || IsFallThroughSpot(tile)))
        return path;
    path.push_back(WaypointOn(tile, step));
    Take(tile, step);
    // A block placed at step 2 enters the next tile at step 3. If the spawner's tile is a hole
    // with no resting place beyond it, Fall removes its waypoint too and the path comes back
    // empty.
    Fall(nullptr, tile, usePortals, step + 1);
    return path;
}

PathFinder::Path &PathFinderV2::GetDiagonalDropPath(const BlockModel &block, const TileModel &tile, uint32_t step) {
    StartSearch(&block);
    const Vector2Int down = Directions::GetVector(tile.currentGravity);
    const TileModel *below = board->TryGetTileModel(tile.gridKey + down);
    if (!Directions::IsSide(tile.currentGravity) || !below || IsWalled(tile, *below))
        return path;
    // With gravity at (0, -1) the sides are (-1, 0) and (1, 0), in that order.
    for (const Vector2Int &toSide : {Vector2Int(down.y, -down.x), Vector2Int(-down.y, down.x)}) {
        const TileModel *target = board->TryGetTileModel(below->gridKey + toSide);
        if (!target || !IsEmptySpot(*target) || !target->canFallThrough ||
            target->currentGravity != tile.currentGravity || IsTaken(*target, step))
            continue;
        // There are two ways round the corner, and it is enough if one of them has no wall.
        if (IsWalled(tile, board->GetTileModel(tile.gridKey + toSide)) && IsWalled(*below, *target))
            continue;
        path.push_back(WaypointOn(*target, step));
        Take(*target, step);
        break;
    }
    return path;
}

void PathFinderV2::StartSearch(const BlockModel *block) {
    path.clear();
    visited.clear();
    fallThroughStepHistory.clear();
    lastDirection = Directions::Key::None;
    z = block ? block->Depth() : depth;
}

void PathFinderV2::Fall(const BlockModel *block, const TileModel &start, bool usePortals, uint32_t step) {
    // Portals can lead in a circle. The loop still ends, since Enter refuses tiles that this
    // search has visited.
    for (const TileModel *tile = &start;; step++) {
        // A portal goes before the tile below, which is tried only if there is no exit that can be
        // entered at this step.
        const Portal *portal = usePortals && !OutletDisabled(*tile, block) ? FindPortal(*tile) : nullptr;
        const TileModel *next = portal ? Enter(GetPortalExit(*portal, *tile), step) : nullptr;
        if (next) {
            AddPortalStep(*portal, *next, step);
        } else {
            next = Enter(GetNextTileDown(*tile), step);
            if (!next || IsWalled(*tile, *next))
                break;
            AddFallStep(*next, tile->currentGravity, step);
        }
        visited.push_back(next);
        Take(*next, step);
        tile = next;
    }
    // Cuts the path back to the last tile where the block can rest, which may leave nothing.
    while (!path.empty() && path.back().fallThrough)
        path.pop_back();
}

const TileModel *PathFinderV2::Enter(const TileModel *tile, uint32_t step) const {
    const bool isOpen = tile && (IsEmptySpot(*tile) || IsFallThroughSpot(*tile));
    return isOpen && !IsTaken(*tile, step) && !HasVisited(*tile) ? tile : nullptr;
}

void PathFinderV2::AddPortalStep(const Portal &portal, const TileModel &exit, uint32_t step) {
    // Marks where the crossing begins, so that all its waypoints get the flag and the step of the
    // exit. If the exit is a hole and no resting place follows, Fall then removes the whole
    // crossing.
    const size_t first = path.size();
    AddTransit({&portal, &exit});
    path.push_back({.gridKey = exit.gridKey, .z = z, .outlet = true});
    for (DropWaypoint &waypoint : std::span(path).subspan(first)) {
        waypoint.fallThrough = IsFallThroughSpot(exit);
        waypoint.step = step;
    }
    // Makes the next step add a waypoint of its own, instead of replacing the last one.
    lastDirection = Directions::Key::Any;
}

void PathFinderV2::AddFallStep(const TileModel &tile, Directions::Key direction, uint32_t step) {
    const DropWaypoint waypoint = WaypointOn(tile, step);
    // Three resting tiles in a row give one waypoint, on the third and with its step. A hole never
    // replaces a resting tile, as Fall must find that one again when it cuts the path back.
    if (!trackFullPath && direction == lastDirection && path.back().fallThrough == waypoint.fallThrough)
        path.back() = waypoint;
    else
        path.push_back(waypoint);
    lastDirection = direction;
}

DropWaypoint PathFinderV2::WaypointOn(const TileModel &tile, uint32_t step) const {
    return {.gridKey = tile.gridKey, .z = z, .fallThrough = IsFallThroughSpot(tile), .step = step};
}

}
