/*
 * Cuts groups of blocks linked by colour into matches and records what follows from each one.
 * MakeMatches lets matchFilter rule out boards and cells first, collects each remaining group with
 * matchMaker, splits it into shapes through FindMatches and hands the results to Break. Break
 * removes no matched block itself: it fills breakList, spawnList and madeMatches, and moves the
 * match id and score multiplier in state on to the next match. Lists are reused between calls, so
 * each is emptied before it is filled again.
 */
#include "MatchGame/Mechanics/Matching/Match.h"

#include "MatchGame/Simulator/Simulator.h"

// How matches are found, broken and scored.
namespace MatchGame {

using Key = Properties::Key;

void Match::MakeMatches(Queue &queue) {
    // Emptied before the early return, so that a board without matches doesn't keep the matches of
    // the last call.
    madeMatches.count = 0;
    if (!matchFilter.Look(Board(), Depth(), *state.shapes))
        return;
    // Forgets the blocks found by earlier searches. Otherwise WasFound would skip them here and
    // their matches would be missed.
    matchMaker.StartSearch(Board());
    // One grid serves all groups of this call, because a cell that was found for one group isn't
    // visited for another.
    ResetGrid(nextShapes, Board().GridSize());
    const int32_t minSize = state.shapes->MinShapeSize();
    for (const Vector2Int &cell : GridCells(Board().GridSize())) {
        BlockModel *block = matchFilter.MayMatch(cell) ? Board().GetBlockModel(cell, Depth()) : nullptr;
        if (!block || !Board().GetBool(*block, Key::Matchable) || matchMaker.WasFound(*block))
            continue;
        // The group belongs to matchMaker: FindMatches shrinks it, and the next call of
        // GetConnectedObjects overwrites it.
        BlockGroup &group = matchMaker.GetConnectedObjects(Board(), *block);
        if (group.Count() < minSize)
            continue;
        FindMatches(group);
        for (const Found &found : foundMatches.Used())
            Break(found, block->VariantIndex(), queue);
    }
}

// Takes the best fitting shape out of the group until none fits. With a row of five listed before
// a row of three, a row of eight can give a five and then a three. The loop ends because each
// found shape removes at least its own blocks.
void Match::FindMatches(BlockGroup &group) {
    foundMatches.count = 0;
    Vector2Int cell;
    while (const Shape *shape = FindBestFit(group, cell)) {
        Found &found = foundMatches.Add();
        found.shape = shape;
        found.cell = cell;
        found.blocks.clear();
        matchMaker.GetMatchedBlocks(*shape, group, cell, found.blocks, settings.breakMatchExtensions, *state.shapes);
        for (const BlockModel *block : found.blocks)
            group.Remove(*block);
    }
    // Stragglers wait until all shapes are found. Taken earlier, one could be a block that another
    // shape still needs.
    for (Found &found : foundMatches.Used()) {
        if (SpawnEffectOf(*found.shape).breakStraggler)
            AddStraggler(found, group);
    }
}

// Returns the first shape of the list that fits anywhere, and the first cell where it does. A group only ever loses
// blocks, so a shape that hasn't fitted at a cell isn't tried there again.
const Shape *Match::FindBestFit(const BlockGroup &group, Vector2Int &cell) {
    const std::vector<Shape> &shapes = state.shapes->shapes;
    const auto count = static_cast<int32_t>(shapes.size());
    int32_t best = count;
    for (const BlockGroup::Member &member : group.Members()) {
        // A reference, so the progress at this cell is kept for the next call. It stops on the
        // shape that fitted, which is tested again once blocks are gone.
        int32_t &next = nextShapes[member.cell];
        auto fits = [&](const Shape &shape) {
            // A shape of size zero would fit without taking any block out of the group, and the
            // loop in FindMatches would never end.
            return shape.Size() > 0 && shape.Size() <= group.Count() &&
                   shape.shapeModel.Fits(member.cell, [&](const Vector2Int &root) { return group.Find(root); });
        };
        while (next < count && !fits(shapes[next]))
            next++;
        // A lower index wins, and on a tie the member found earlier. If the first member fits
        // shape 2 and the third fits shape 0, the result is shape 0 at the third member's cell.
        if (next < best) {
            best = next;
            cell = member.cell;
        }
    }
    return best < count ? &shapes[best] : nullptr;
}

// Adds at most one leftover neighbour to the match. It is also removed from the group, so that no
// other match can take it too.
void Match::AddStraggler(Found &found, BlockGroup &group) {
    for (const BlockModel *block : found.blocks) {
        for (const Vector2Int &side : {Vector2Int::Right, Vector2Int::Left, Vector2Int::Up, Vector2Int::Down}) {
            if (BlockModel *straggler = group.Find(block->GridKey() + side)) {
                found.blocks.push_back(straggler);
                group.Remove(*straggler);
                // Leaves at once, as push_back may have invalidated the iterators of the loop over
                // the same list.
                return;
            }
        }
    }
}

// The weakest block sets the damage for the whole match: hp of 3, 1 and 2 give 1. An empty list
// gives 0.
int32_t Match::DamageFor(const Blocks &blocks) const {
    int32_t damage = 0;
    for (const BlockModel *block : blocks) {
        const int32_t hp = block->GetHp(true);
        if (damage == 0 || hp < damage)
            damage = hp;
    }
    return damage;
}

BreakContext Match::ContextFor(const Found &found, const BlockSpawnEffect &effect) const {
    BreakContext context;
    context.propertyCheck = Key::Breakable;
    context.type = BreakContext::Type::Match;
    context.damage = DamageFor(found.blocks);
    context.matchId = state.matchId;
    // True when the matched blocks themselves move to the combine target, rather than copies of
    // the spawned block.
    const bool fliesItself = effect.combineBlocks && !effect.useSpawnedBlockForCombining;
    context.disableBreakEffector = fliesItself && !settings.allowEffectorsWithCombine;
    context.showEffectView = !effect.combineBlocks;
    // The break waits for the blocks to arrive. A tween of 0.5 seconds at a combineSpeed of 2
    // gives 250 milliseconds, to which the user or cascade delay is added below.
    if (fliesItself && settings.combineTweenDefinition) {
        const float seconds = simulator->Services().DurationOf(*settings.combineTweenDefinition) / state.combineSpeed;
        context.breakDelay = std::max(0, Math::CeilToInt(seconds * 1000));
    }
    BoardMemory &memory = Board().Memory();
    for (const BlockModel *block : found.blocks)
        context.matchPositions.Add(memory, block->cubeKey);
    // With a swap as input, both of its cells count as match positions, even if only one of them
    // lies in the match.
    if (const DualVector2 *swap = InputValue()) {
        context.matchPositions.Add(memory, Vector3Int(swap->vector0, Depth()));
        context.matchPositions.Add(memory, Vector3Int(swap->vector1, Depth()));
        context.breakDelay += state.userMatchBreakDelay;
    } else
        context.breakDelay += state.cascadeMatchBreakDelay;
    return context;
}

// Records one match and queues its breaks. All blocks share one context, so they get the same
// damage, delay and match id; only the target and instigator differ.
void Match::Break(const Found &found, int32_t variantIndex, Queue &queue) {
    const BlockSpawnEffect &effect = SpawnEffectOf(*found.shape);
    BreakContext context = ContextFor(found, effect);
    // The entry may have been used before, so every list and the combine target are reset here.
    Made &made = madeMatches.Add();
    made.shape = found.shape;
    made.cell = found.cell;
    made.variantIndex = variantIndex;
    made.useSpawnedBlockForCombining = effect.useSpawnedBlockForCombining;
    made.combineTarget = {};
    made.combineBlocks.clear();
    made.brokenBlocks.clear();

    int32_t points = 0;
    canSpawnOn.clear();
    for (BlockModel *item : found.blocks) {
        // A tile may redirect the hit to another depth.
        const int32_t depth = Board().GetIntFromTileModel(item->cubeKey, Key::InterceptDepth, true);
        // A redirected hit goes to the block at the other depth of the same cell. If there is
        // none, this block adds neither a break nor points.
        BlockModel *target =
            depth >= 0 && depth != item->Depth() ? Board().TryGetBlockModel(Vector3Int(item->GridKey(), depth)) : item;
        if (!target)
            continue;
        points += Board().GetInt(*target, Key::BreakScore);
        // Two hits may be redirected to one target. It is then queued only once, though its score
        // counts for each hit.
        const bool isInBreakList = std::any_of(breakList.begin(), breakList.end(), [&](const BreakContext &other) {
            return other.target->key == target->key;
        });
        if (!isInBreakList) {
            context.target = target;
            context.instigator.Set(item);
            breakList.push_back(context);
            made.brokenBlocks.push_back(target);
        }
        // The special block may only appear where the matched block's hp equals the damage. With
        // hp of 1, 1 and 2 the damage is 1, and the third cell is left out.
        if (!ContainsName(settings.doNotSpawnOver, target->name) && item->GetHp(true) == context.damage &&
            !Board().GetBool(*target, Key::IsBlocked) && !Board().GetBool(*target, Key::IsBlockedButInteractable))
            canSpawnOn.push_back(target);
    }
    made.score = ScoreOf(found, points * state.scoreMultiplier);
    // Both go up only after this match has used them. With 30 points and a multiplier of 2 it
    // scores 60 before any bonus, and the next match uses 3.
    state.matchId++;
    state.scoreMultiplier++;
    MakeSpecial(found, effect, made);
    simulator->IncrementScore(made.score, queue);
}

// The points already include the multiplier, so an added bonus isn't multiplied. With 60 points
// and a bonus of 150, the result is 210, or 90 when the bonus is a percentage. The division rounds
// down, and a bonus of 0 changes nothing.
int32_t Match::ScoreOf(const Found &found, int32_t points) const {
    if (!found.shape->spawnBlockDefinition)
        return points;
    const int32_t bonus =
        Board().GetProperties().GetIntFromBlockName(found.shape->spawnBlockDefinition->Id(), Key::SpawnScore);
    if (!settings.useSpawnScoreAsMultiplier)
        return points + bonus;
    return bonus > 0 ? points * bonus / 100 : points;
}

void Match::MakeSpecial(const Found &found, const BlockSpawnEffect &effect, Made &made) {
    const Ref<BlockDefinition> &kind = found.shape->spawnBlockDefinition;
    // The check for an empty list also protects GetMostRecentlyChangedTile, which needs at least
    // one block.
    if (canSpawnOn.empty() || !kind || (isLevelOver && settings.preventBlockCreationOnLevelEnd))
        return;
    BlockModel &special = kind->CreateModel(made.variantIndex, Board());
    const Vector2Int cell = GetMostRecentlyChangedTile(canSpawnOn).gridKey;
    spawnList.push_back({&special, cell});
    if (!effect.combineBlocks)
        return;
    made.combineTarget = Vector3Int(cell, Depth());
    for (BlockModel *block : found.blocks) {
        if (block->cubeKey == made.combineTarget)
            continue;
        // Copies of the special block take the cells of the matched blocks and move in their
        // place. Only the local pointer changes, so found.blocks still lists the originals.
        if (effect.useSpawnedBlockForCombining) {
            BlockModel &copy = Board().CreateBlock(special);
            Board().SetBlockModel(block->cubeKey, &copy, false);
            block = &copy;
        }
        made.combineBlocks.push_back(block);
    }
}

// Returns the tile that has changed last. After a swap, this is the tile that the moved block has come to.
const TileModel &Match::GetMostRecentlyChangedTile(const Blocks &blocks) const {
    const TileModel *latest = nullptr;
    for (const BlockModel *block : blocks) {
        const TileModel &tile = Board().GetTileModel(*block);
        // The first tile with priority wins at once, whatever has changed since. Without one, the
        // highest changeIteration wins, and on a tie the earlier block: 4, 9, 9 gives the second.
        if (tile.matchSpawnPriority)
            return tile;
        if (!latest || tile.changeIteration > latest->changeIteration)
            latest = &tile;
    }
    return *latest;
}

const BlockSpawnEffect &Match::SpawnEffectOf(const Shape &shape) const {
    // Static, because the method returns a reference that must outlive the call.
    static const BlockSpawnEffect none;
    return state.spawnEffects ? state.spawnEffects->GetBlockSpawnEffect(shape.spawnBlockDefinition) : none;
}

}
