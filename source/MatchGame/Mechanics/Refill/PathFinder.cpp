/*
 * Works out where blocks fall on the board and how hard it is to bring them down to a target.
 * Sync() must come first: it sets the board and, when needed, pairs the portals and gives each
 * tile an altitude. GetDropPath() then walks from tile to tile, and turns the walk into waypoints
 * through AddStep() and AddTransit(), while Claim() settles which of several paths gets a tile.
 * GetPathScore() follows the same falls recursively, along with a conveyor. Altitudes, paths and
 * scores share the list `visited`, so none of them may run inside another.
 */
#include "MatchGame/Mechanics/Refill/PathFinder.h"

#include "MatchGame/Board/PortalKey.h"
#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

namespace {

// How much higher a tile is than the next one below it.
constexpr uint32_t altitudeStep = 100;

}

// --- Reading the board ---

bool PathFinder::Sync(BoardModel &newBoard, bool force) {
    // The board is replaced even if nothing else is read again. The portals stay usable because
    // they hold block ids, which are looked up on the current board.
    board = &newBoard;
    if (isSynchronized && !force)
        return false;
    isSynchronized = true;
    SyncPortals();
    SyncAltitudes();
    return true;
}

// The board pointer isn't copied, so Sync() has to be called before the copy searches. As
// isSynchronized is copied, that call keeps the portals and leaves the tiles' altitudes alone
// unless forced.
void PathFinder::CopyFrom(const PathFinder &source) {
    isSynchronized = source.isSynchronized;
    portals = source.portals;
    disabledOutlets = source.disabledOutlets;
}

void PathFinder::Visit(KeptBlocks &kept) {
    for (const Portal &portal : portals) {
        kept.Same(portal.inlet);
        kept.Same(portal.outlet);
    }
}

void PathFinder::SyncPortals() {
    if (portalInletDefinitions.empty() || portalOutletDefinitions.empty())
        return;
    portals.clear();
    // The lists still hold the blocks of the previous call, perhaps from another board, so they
    // must be cleared first.
    auto gather = [&](const std::vector<Ref<BlockDefinition>> &definitions, Blocks &blocks) {
        blocks.clear();
        for (const Ref<BlockDefinition> &definition : definitions) {
            if (definition)
                board->GetBlocksWithName(definition->Id(), blocks);
        }
    };
    // Kept from call to call, which saves allocations when turns are simulated.
    thread_local Blocks inlets, outlets;
    gather(portalInletDefinitions, inlets);
    gather(portalOutletDefinitions, outlets);
    for (const BlockModel *inlet : inlets) {
        const auto outlet =
            std::ranges::find(outlets, PortalKey(*inlet), [](const BlockModel *other) { return PortalKey(*other); });
        // Without an outlet the tile gets no portal, and blocks fall from it by gravity alone. An
        // outlet isn't used up by a match, so several inlets can lead to the same one.
        if (outlet == outlets.end())
            continue;
        // The last inlet on a tile counts.
        std::erase_if(portals, [&](const Portal &portal) { return portal.tile == inlet->GridHashKey(); });
        portals.push_back({inlet->GridHashKey(), inlet->Id(), (*outlet)->Id()});
    }
}

void PathFinder::SyncAltitudes() {
    for (TileModel &tile : board->Tiles())
        tile.altitude = 0;
    // Borrows the list of the searches, under a name that fits its use here.
    std::vector<const TileModel *> &chain = visited;
    chain.clear();
    for (int x = 0; x < board->Size().x; x++) {
        // Starts at the highest row, so one chain often covers a whole column. The tiles further
        // down then have their altitude already and end the inner loop at once.
        for (int y = board->Size().y - 1; y >= 0; y--) {
            uint32_t altitude = 0;
            for (TileModel *tile = &board->GetTileModel({x, y}); tile; tile = GetNextTile(*tile)) {
                // Read before the loop can end, so that a chain that runs into a finished tile
                // continues from its altitude: above a tile with 200, the new ones get 300, 400
                // and so on.
                altitude = tile->altitude;
                // If the tiles form a circle, the tile where it closes counts as the lowest.
                if (altitude != 0 || std::find(chain.begin(), chain.end(), tile) != chain.end())
                    break;
                chain.push_back(tile);
            }
            // Sets the altitudes from the chain's lowest tile up. Above a hole that stops blocks, the nearest portal
            // below counts as altitude 0.
            uint32_t portalAltitude = 0;
            for (; !chain.empty(); chain.pop_back()) {
                TileModel &tile = board->GetTileModel(chain.back()->gridKey);
                altitude += altitudeStep;
                tile.altitude = altitude;
                // For example, a portal at 300 is followed by such a hole at 400. The hole keeps
                // its 400, but the count drops to 100, so the next tile up gets 200. The exchange
                // makes sure that a portal is subtracted only once.
                if (FindPortal(tile))
                    portalAltitude = altitude;
                else if (tile.isEmpty && !tile.canFallThrough)
                    altitude -= std::exchange(portalAltitude, 0);
            }
        }
    }
}

// --- Tiles ---

bool PathFinder::IsEmpty(const TileModel &tile) const {
    // An ordinary tile without a block gives false here: blocks don't pass it but can stop on it,
    // which is what IsSpot() tells.
    if (tile.isEmpty || tile.isBlockedCanFallthrough)
        return true;
    BlockModel *block = board->GetBlockModel(tile.gridKey, depth);
    return block && board->GetBool(*block, Properties::Key::PassThrough);
}

bool PathFinder::HasSpot() const {
    const std::span<TileModel> tiles = board->Tiles();
    return std::any_of(tiles.begin(), tiles.end(), [&](const TileModel &tile) { return IsSpot(tile); });
}

// Both directions go by the gravity of the given tile. A neighbour with the opposite gravity is
// refused, since two such tiles would pass a block back and forth. With reverse, the neighbour's
// own gravity may still point sideways.
TileModel *PathFinder::GetNextTileDown(const TileModel &tile, bool reverse) const {
    const Directions::Key gravity = tile.currentGravity;
    if (!Directions::IsSide(gravity))
        return nullptr;
    const Vector2Int step = Directions::GetVector(gravity);
    TileModel *next = board->TryGetTileModel(reverse ? tile.gridKey - step : tile.gridKey + step);
    return next && next->currentGravity != Directions::GetOpposite(gravity) ? next : nullptr;
}

// SyncPortals() leaves at most one portal per tile, so the first match is the only one. The
// pointer is valid until the portals are read or copied again.
const PathFinder::Portal *PathFinder::FindPortal(const TileModel &tile) const {
    for (const Portal &portal : portals) {
        if (portal.tile == tile.GridHashKey())
            return &portal;
    }
    return nullptr;
}

Directions::Key PathFinder::DirectionOf(BlockId portalBlock) const {
    const int32_t direction = board->GetInt(*board->Find(portalBlock), Properties::Key::Direction);
    return IsInside(direction, static_cast<int>(Directions::End) + 1) ? Directions::Key(direction)
                                                                      : Directions::Key::None;
}

// Where gravity points south, the inlet has to face south and the outlet north, which means that
// blocks sink into the one and drop out from the other.
TileModel *PathFinder::GetPortalExit(const Portal &portal, const TileModel &tile) const {
    if (DirectionOf(portal.inlet) != tile.currentGravity)
        return nullptr;
    TileModel *exit = board->TryGetTileModel(board->Find(portal.outlet)->GridKey());
    return exit && exit->currentGravity == Directions::GetOpposite(DirectionOf(portal.outlet)) ? exit : nullptr;
}

// A tile with a portal leads only through it. If the portal has no usable exit the fall ends here,
// whereas GetDropPath() goes on by gravity when the inlet doesn't face along it.
TileModel *PathFinder::GetNextTile(const TileModel &tile) const {
    const Portal *portal = FindPortal(tile);
    return portal ? GetPortalExit(*portal, tile) : GetNextTileDown(tile);
}

bool PathFinder::OutletDisabled(const TileModel &tile, const BlockModel *block) const {
    return block && std::find(disabledOutlets.begin(), disabledOutlets.end(),
                              std::pair(tile.GridHashKey(), block->key)) != disabledOutlets.end();
}

// A wall may be recorded on either of the two tiles, so both sides of their border are checked.
bool PathFinder::IsWalled(const TileModel &from, const TileModel &to) const {
    const Directions::Key direction = Directions::Between(from.gridKey, to.gridKey);
    return from.IsBlockedByDirection(direction) || to.IsBlockedByDirection(Directions::GetOpposite(direction));
}

// --- Paths ---

PathFinder::Path &PathFinder::GetDropPath(const BlockModel *block, const TileModel &start, Pass pass, uint32_t position,
                                          bool usePortals) {
    path.clear();
    visited.clear();
    transits.clear();
    spawnerHole = nullptr;
    lastDirection = Directions::Key::None;
    z = block ? block->Depth() : depth;
    if (!block && start.HasActiveSpawner() && !StartAtSpawner(start))
        return path;

    const TileModel *tile = &start;
    while (true) {
        const TileModel &from = *tile;
        const Portal *portal = usePortals ? FindPortal(from) : nullptr;
        Directions::Key direction;
        if (portal && DirectionOf(portal->inlet) == from.currentGravity) {
            // A block that can't get through stops in front of the portal; it doesn't fall on to
            // the tile below.
            tile = OutletDisabled(from, block) ? nullptr : GetPortalExit(*portal, from);
            if (!tile || HasVisited(*tile))
                break;
            direction = from.currentGravity;
            // Only noted for now. The portal becomes part of the path once a spot is found behind
            // it; otherwise the path ends before the inlet.
            transits.push_back({portal, tile});
        } else {
            tile = GetNextTileDown(from);
            if (!tile || HasVisited(*tile) || IsWalled(from, *tile))
                break;
            direction = from.currentGravity;
        }

        if (!IsSpot(*tile)) {
            if (pass == Pass::Straight && tile->canFallThrough && IsEmpty(*tile)) {
                // Holes can lie in a circle, so none may be passed twice.
                visited.push_back(tile);
                continue;
            }
            // Sliding needs a tile to slide from, so it is ruled out while the block would still
            // be inside a portal or in the spawner's hole.
            if (pass == Pass::Straight || !transits.empty() || spawnerHole)
                break;
            const TileModel &obstacle = *tile;
            tile = FindSlide(obstacle);
            if (!tile)
                break;
            // The sideways direction differs from gravity, so a slide after a fall gets a waypoint
            // of its own. From (2, 5) past an obstacle at (2, 4) to (1, 4), that is one diagonal
            // move. Further slides to the same side extend it.
            direction = Directions::Between(obstacle.gridKey, tile->gridKey);
        }
        if (position > 0 && !Claim(*tile, position))
            break;
        visited.push_back(tile);
        AddStep(*tile, direction);
    }
    return path;
}

// A spot becomes the first waypoint. A hole is only remembered, and AddStep() adds it when the
// path goes on. On any other tile, or behind a wall on the spawner's side, no block can appear.
bool PathFinder::StartAtSpawner(const TileModel &tile) {
    if (tile.IsBlockedByDirection(Directions::GetOpposite(tile.spawnerDirection)))
        return false;
    if (IsSpot(tile))
        path.push_back({.gridKey = tile.gridKey, .z = z});
    else if (IsEmpty(tile))
        spawnerHole = &tile;
    else
        return false;
    return true;
}

TileModel *PathFinder::FindSlide(const TileModel &obstacle) const {
    // The left side comes first, as seen with gravity pointing down.
    const Vector2Int down = Directions::GetVector(obstacle.currentGravity);
    // With gravity (0, -1) this gives (-1, 0) and then (1, 0). Without gravity both are zero, and
    // there is no side to slide to.
    for (const Vector2Int &toSide : {Vector2Int(down.y, -down.x), Vector2Int(-down.y, down.x)}) {
        TileModel *side = toSide == Vector2Int::Zero ? nullptr : board->TryGetTileModel(obstacle.gridKey + toSide);
        if (side && IsUsableSide(obstacle, *side))
            return side;
    }
    return nullptr;
}

bool PathFinder::IsUsableSide(const TileModel &obstacle, const TileModel &side) const {
    if (!side.canFallThrough || side.currentGravity != obstacle.currentGravity || !IsSpot(side) || HasVisited(side) ||
        IsWalled(obstacle, side))
        return false;
    // A block that can fall into the spot from above comes first.
    const TileModel *above = GetNextTileDown(side, true);
    // A movable block above the spot keeps it for itself, unless a wall lies between them.
    BlockModel *block = above && !IsWalled(*above, side) ? board->GetBlockModel(above->gridKey, depth) : nullptr;
    return !block || !board->GetBool(*block, Properties::Key::Movable);
}

// ResetFootprint() must have sized the list before. On a tile claimed by 3, position 5 loses its
// whole path, position 3 just stops, and position 2 takes the tile over. Tiles that a path claimed
// before it was cleared stay claimed.
bool PathFinder::Claim(const TileModel &tile, uint32_t position) {
    uint32_t &claimed = footprint[IndexOf(tile)];
    if (claimed > 0 && claimed < position)
        path.clear();
    if (claimed > 0 && claimed <= position)
        return false;
    claimed = position;
    return true;
}

void PathFinder::AddStep(const TileModel &tile, Directions::Key direction) {
    if (spawnerHole)
        path.push_back({.gridKey = std::exchange(spawnerHole, nullptr)->gridKey, .z = z});
    if (transits.empty()) {
        // Steps in one direction share a waypoint, which moves along: a fall over three tiles
        // leaves only the last. The first step can't get here with an empty path, because
        // lastDirection starts as None.
        if (direction == lastDirection)
            path.back() = {.gridKey = tile.gridKey, .z = z};
        else
            path.push_back({.gridKey = tile.gridKey, .z = z});
        lastDirection = direction;
        return;
    }
    for (const Transit &transit : transits)
        AddTransit(transit);
    transits.clear();
    path.push_back({.gridKey = tile.gridKey, .z = z, .outlet = true});
    // Makes the next step add a waypoint of its own, instead of replacing the last one.
    lastDirection = Directions::Key::Any;
}

// With an inlet facing south at (3, 2) and an outlet facing north at (5, 8), the block moves to
// (3, 2), sinks to (3, 1), snaps to (5, 9) and comes down to (5, 8). The exit is taken from the
// transit and not from the outlet block, as GetPortalExit() can be overridden.
void PathFinder::AddTransit(const Transit &transit) {
    const auto &[portal, outletTile] = transit;
    const BlockModel &inlet = *board->Find(portal->inlet);
    const BlockModel &outlet = *board->Find(portal->outlet);
    path.push_back(
        {.gridKey = inlet.GridKey(), .z = z, .inlet = true, .portalInlet = inlet.key, .portalOutlet = outlet.key});
    path.push_back({.gridKey = inlet.GridKey(), .offset = Directions::GetVector(DirectionOf(portal->inlet)), .z = z});
    path.push_back({.gridKey = outletTile->gridKey,
                    .offset = Directions::GetVector(DirectionOf(portal->outlet)),
                    .z = z,
                    .snap = true});
    path.push_back({.gridKey = outletTile->gridKey, .z = z});
}

// --- Path scores ---

int32_t PathFinder::GetPathScore(const TileModel &tile, std::span<BlockModel *const> targets, bool flatScore,
                                 const ITileConveyor *conveyor) {
    // ScoreFrom() reads the first target, so there must be one.
    if (targets.empty())
        return 0;
    scoring = {targets, flatScore, conveyor};
    visited.clear();
    return ScoreFrom(tile, 0);
}

int32_t PathFinder::ScoreFrom(const TileModel &tile, int32_t score) {
    // Looks only at the depth of the first target, so the targets should share it. This check
    // comes before the one for visited tiles, which lets both ways reach the same target.
    const BlockModel *block = board->GetBlockModel(tile.gridKey, scoring.targets.front()->Depth());
    if (block && std::find(scoring.targets.begin(), scoring.targets.end(), block) != scoring.targets.end())
        return score;
    if (HasVisited(tile))
        return 0;
    // Stays marked when the recursion returns, which ends circles. It also means that the way by
    // conveyor, tried first, can use up tiles that the fall would need.
    visited.push_back(&tile);

    const TileModel *carriedTo = scoring.conveyor ? scoring.conveyor->GetConveyorTarget(tile) : nullptr;
    const int32_t carried = carriedTo ? ScoreFrom(*carriedTo, score + 1) : 0;
    const TileModel *next = GetNextTile(tile);
    const int32_t fallen = next ? ScoreFrom(*next, score + ScoreOfStep(*next)) : 0;
    // 0 stands for no way, so the smaller score counts only if both ways have one: 3 and 5 give 3,
    // and so do 3 and 0.
    return carried != 0 && fallen != 0 ? std::min(carried, fallen) : std::max(carried, fallen);
}

int32_t PathFinder::ScoreOfStep(const TileModel &next) const {
    if (IsStepFree(next))
        return 0;
    if (scoring.flatScore)
        return 1;
    const BlockModel *block = board->GetBlockModel(next.gridKey, depth);
    if (!block)
        return 0;
    // A block with goals takes as many steps as it still lacks: 5 goals with 2 reached count 3.
    // Without goals, its hit points count.
    const int32_t goals = block->GetDataField(BlockDataField::Key::GoalCount, true);
    return goals < 1 ? block->GetHp(true) : goals - block->GetDataField(BlockDataField::Key::CurrentGoalCount, true);
}

}
