/*
 * Works out how many blocks a hit spawner sends out, finds a place for them and queues the
 * commands that show their flight. Two routes lead to Emit: ExplodeSpawnerOnTargets picks from
 * targetMap, which GenerateTargetData has to fill earlier in the same Apply, while
 * ExplodeSpawnerOnTiles takes tiles from tileMap, which HasTiles fills zone by zone on demand.
 * Places picked from these lists are removed, so spawners that come later in the pass choose from
 * the rest. The board itself changes at once, in AnimateSpawnBlock; the queues carry the sounds
 * and movements.
 */
#include "MatchGame/Mechanics/Spawners/BlockSpawner.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/EffectViewCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Mechanics/Difficulty/Recoloring.h"
#include "MatchGame/Mechanics/Spawners/Spawning.h"
#include "MatchGame/Mechanics/StableSort.h"
#include "MatchGame/Simulator/Simulator.h"

// Which blocks a spawner emits, and where they land.
namespace MatchGame {

// --- Targets ---

void BlockSpawner::GenerateTargetData() {
    targetMap.clear();
    if (Depth() >= Board().Size().z)
        return;
    for (const Vector3Int &cubeKey : CubeCells(Board().GridSize(), Depth())) {
        BlockModel *block = Board().GetBlockModel(cubeKey, true);
        const int32_t zone = Board().GetTileModel(cubeKey.XY()).spawnZone;
        // The order of the tests matters: IsTargetValid refuses null, so the block can be
        // dereferenced after it.
        if (!IsTargetValid(block, zone) || simulator->HasProtectedBlockKey(*block))
            continue;
        const TargetData *rule = RuleFor(block);
        targetMap.push_back({block, cubeKey, {rule ? rule->priority : 0, zone, IsGoal(*block)}});
    }
    if (!settings.targetEmptyZoneTiles)
        return;
    for (const TileModel &tile : Board().Tiles()) {
        const Vector3Int cubeKey(tile.gridKey, Depth());
        // Tiles outside a spawn zone (zone 0) aren't offered. The others compete with a priority
        // of 0 and as no goal.
        if (!tile.isEmpty && tile.spawnZone > 0 && !Board().HasBlockModel(cubeKey))
            targetMap.push_back({nullptr, cubeKey, {.spawnZone = tile.spawnZone}});
    }
}

// Variants are cached separately, and a missing goal set is remembered as false. Neither Apply nor
// Abandon empties the cache, so a target keeps its rank even if the goal count changes later.
bool BlockSpawner::IsGoal(const BlockModel &block) {
    for (const BlockSpawnerState::CachedGoal &cached : state.cachedGoalCount) {
        if (cached.name == block.name && cached.variantIndex == block.VariantIndex())
            return cached.isGoal;
    }
    const BlockGoalSet *goals = simulator->GetBlockGoalSet();
    const bool isGoal = goals && goals->GetGoalCount(block.name, block.VariantIndex()) > 0;
    state.cachedGoalCount.push_back({block.name, block.VariantIndex(), isGoal});
    return isGoal;
}

// The first matching rule wins, so a second one for the same kind has no effect. Null, which
// stands for an empty tile, has no rule.
const BlockSpawner::TargetData *BlockSpawner::RuleFor(const BlockModel *block) const {
    for (const TargetData &rule : settings.targetData) {
        if (block && IdOf(rule.block) == block->name)
            return &rule;
    }
    return nullptr;
}

bool BlockSpawner::IsTargetValid(BlockModel *block, int32_t zone) const {
    if (!block)
        return false;
    const TargetData *rule = RuleFor(block);
    // Such a rule replaces the general properties altogether: a block that fails it gets no second
    // chance with them.
    if (rule && !rule->useDefaultTargetProperties)
        return (zone != 0 || !rule->requiresSpawnZone) && CheckTargetProperties(*block, rule->targetProperties);
    // An empty list counts as not set here, although CheckTargetProperties would accept any block
    // with it. If only targetProperties is filled, a block that fails it is therefore refused. If
    // both lists are empty, any block passes.
    const auto passes = [&](const std::vector<PropertyKeyValue> &properties) {
        return !properties.empty() && CheckTargetProperties(*block, properties);
    };
    return (settings.targetProperties.empty() && settings.targetProperties2.empty()) ||
           passes(settings.targetProperties) || passes(settings.targetProperties2);
}

bool BlockSpawner::CheckTargetProperties(BlockModel &block, const std::vector<PropertyKeyValue> &properties) const {
    return std::ranges::all_of(
        properties, [&](const PropertyKeyValue &wanted) { return Board().GetInt(block, wanted.key) == wanted.value; });
}

// The shuffle comes first and the sort is stable, so candidates with equal keys stay in random
// order. Keys are compared from left to right and false sorts before true. For a spawner in zone
// 2, a target in zone 2 with priority 0 has the key (false, 0, ...) and beats one in zone 1 with
// priority 5 and the key (true, -5, ...).
void BlockSpawner::GetTargetList(int32_t zone) {
    targetList = targetMap;
    ShuffleList(targetList, Board().random);
    StableSortBy(targetList, [&](const Candidate &candidate) {
        const TargetSortingData &data = candidate.sorting;
        if (!settings.useFallbackSorting)
            return std::tuple(data.spawnZone != zone, -data.priority, !data.isGoal);
        // Preferred targets with priorities 3 and 1 get (false, -3, false) and (false, -1, false).
        // All others share (true, 0, false) and stay shuffled. The last element is there because
        // both returns of the lambda need the same type.
        const bool isPreferred = data.priority >= 1 && !data.isGoal && data.spawnZone == zone;
        return std::tuple(!isPreferred, isPreferred ? -data.priority : 0, false);
    });
}

// The zone is the spawner's, not the target's. Stacking is tested first, so a stackOnly target
// takes its own kind in any zone. Other kinds get past the refusal only from a spawner with a zone
// and with stackCanBreakOnSpawnZone; breakOnly then decides how they land.
BlockSpawner::Landing BlockSpawner::LandingOn(const BlockModel *target, const BlockModel &spawned, int32_t zone) const {
    const TargetData *rule = RuleFor(target);
    if (!rule)
        return Landing::Plain;
    if (rule->stackOnly && target->name == spawned.name)
        return Landing::Stack;
    if (rule->stackOnly && (zone == 0 || !rule->stackCanBreakOnSpawnZone))
        return Landing::Refused;
    return rule->breakOnly ? Landing::Break : Landing::Plain;
}

bool BlockSpawner::MakeRoom(BlockModel &target, Landing landing, Queue &targetQueue) {
    // Just the view is dropped here: Emit puts the new block in the cell of the model, and Stack
    // still needs the old block's hit points. A target with breakOnly isn't covered by
    // replaceTargetsOnly and is broken below.
    if (landing == Landing::Stack || (landing == Landing::Plain && settings.replaceTargetsOnly)) {
        targetQueue.Enqueue<DiscardBlockView>(InParallel, target, 0u);
        return true;
    }
    BreakContext context;
    context.target = &target;
    context.propertyCheck = Properties::Key::Breakable;
    // Damage equal to all hit points: a target with 3 of them gets 3, not one layer less.
    context.damage = target.GetHp(true);
    return simulator->TryBreakBlock(context, 0, targetQueue);
}

int32_t BlockSpawner::ExplodeSpawnerOnTargets(BlockModel &spawner, const Queues &queues, bool targetSpawner) {
    const Source source = GetSpawnFactory(spawner);
    const int32_t zone = spawner.GetDataField(BlockDataField::Key::SpawnZone, true);
    GetTargetList(zone);
    int32_t emitted = 0;
    for (; emitted < source.numToSpawn && !targetList.empty(); emitted++) {
        const Spawn spawn = GetSpawnBlock(spawner, source.factory);
        if (!spawn.block)
            break;
        // With targetBrokenSpawnerLast and 3 blocks to emit, this is false for the first two and
        // true for the third. It stands before std::exchange in the condition below, so that the
        // one try isn't used up too early.
        const bool mayStay = !settings.targetBrokenSpawnerLast || emitted == source.numToSpawn - 1;
        // The spawner's own cell is tried for one block only, even if that block may not land there.
        if (mayStay && std::exchange(targetSpawner, false) && EmitOnOwnCell(spawner, spawn, zone, queues))
            continue;
        if (!EmitOnTarget(spawner, spawn, zone, queues))
            break;
    }
    return emitted;
}

// Emit gets no target, so matchTargetVariant doesn't recolour a block that lands here.
bool BlockSpawner::EmitOnOwnCell(BlockModel &spawner, const Spawn &spawn, int32_t zone, const Queues &queues) {
    const Landing landing = LandingOn(&spawner, *spawn.block, zone);
    if (landing == Landing::Refused)
        return false;
    Emit(spawner, spawn, spawner.cubeKey, nullptr, queues);
    if (landing == Landing::Stack)
        Stack(*spawn.block, spawner.GetHp(false), queues.target);
    return true;
}

bool BlockSpawner::EmitOnTarget(BlockModel &spawner, const Spawn &spawn, int32_t zone, const Queues &queues) {
    for (auto next = targetList.begin(); next != targetList.end();) {
        // A copy, because the erase below removes the element that the iterator points to.
        const Candidate candidate = *next;
        const Landing landing = LandingOn(candidate.block, *spawn.block, zone);
        if (landing == Landing::Refused) {
            // A refused target stays listed, since the next block may be of a kind that it
            // accepts.
            ++next;
            continue;
        }
        // Taken off both lists even if MakeRoom fails afterwards: targetList serves this spawner,
        // targetMap those that follow.
        next = targetList.erase(next);
        std::erase_if(targetMap, [&](const Candidate &other) { return other.cubeKey == candidate.cubeKey; });
        if (candidate.block && !MakeRoom(*candidate.block, landing, queues.target))
            continue;
        Emit(spawner, spawn, candidate.cubeKey, candidate.block, queues);
        // The target can't be null here, as LandingOn needs a rule to return Stack, and empty
        // tiles have none.
        if (landing == Landing::Stack)
            Stack(*spawn.block, candidate.block->GetHp(false), queues.target);
        return true;
    }
    return false;
}

// --- Tiles ---

bool BlockSpawner::IsTileUsable(const TileModel &tile, int32_t zone) const {
    const auto blockAt = [&](int32_t depth) { return Board().TryGetBlockModel(Vector3Int(tile.gridKey, depth)); };
    if (tile.isEmpty || tile.spawnZone != zone || Depth() >= Board().Size().z || blockAt(Depth()))
        return false;
    if (settings.tileFilterDepthId)
        return IsTargetValid(blockAt(settings.tileFilterDepthId->depth), zone);
    return std::ranges::all_of(settings.propertyCheckDepths, [&](const Ref<BoardDepthId> &depthId) {
        BlockModel *block = blockAt(DepthOf(depthId));
        // An empty cell passes, unlike at tileFilterDepthId, where IsTargetValid refuses null.
        return !block || IsTargetValid(block, zone);
    });
}

bool BlockSpawner::HasTiles(int32_t zone) {
    if (!std::ranges::count(listedZones, zone)) {
        // Noted even if no tile turns out to be usable, so the board is searched once per zone in
        // a pass.
        listedZones.push_back(zone);
        const size_t first = tileMap.size();
        for (TileModel &tile : Board().Tiles()) {
            if (IsTileUsable(tile, zone))
                tileMap.push_back(&tile);
        }
        // Taken after the loop, since push_back may move the storage. It covers the new tiles
        // alone, so zones listed earlier keep their order.
        std::span<TileModel *> added = std::span(tileMap).subspan(first);
        ShuffleList(added, Board().random);
    }
    return std::ranges::any_of(tileMap, [&](const TileModel *tile) { return tile->spawnZone == zone; });
}

// Takes the first free rectangle of this size off tileMap, and returns its north-west corner.
std::optional<Vector2Int> BlockSpawner::TakeTiles(int32_t zone, const Vector2Int &size) {
    // This call also lists the zone if needed, which matters when the caller falls back to zone 0.
    if (!HasTiles(zone))
        return std::nullopt;
    for (const TileModel *first : tileMap) {
        const Vector2Int corner = first->gridKey;
        // Rows count downwards from the corner. With a size of 2 by 2 and the corner (3, 5), the
        // tiles (3, 5), (4, 5), (3, 4) and (4, 4) are covered. If one of them is used or blocked,
        // the count is 3 instead of 4 and the next corner is tried.
        const auto isCovered = [&](const TileModel *tile) {
            return tile->spawnZone == zone &&
                   IsInside(Vector2Int(tile->gridKey.x - corner.x, corner.y - tile->gridKey.y), size);
        };
        if (first->spawnZone == zone && std::ranges::count_if(tileMap, isCovered) == size.x * size.y) {
            // Erasing invalidates the iterators of the loop, so the function has to return right
            // after it.
            std::erase_if(tileMap, isCovered);
            return corner;
        }
    }
    return std::nullopt;
}

int32_t BlockSpawner::ExplodeSpawnerOnTiles(BlockModel &spawner, const Queues &queues) {
    const Source source = GetSpawnFactory(spawner);
    int32_t zone = spawner.GetDataField(BlockDataField::Key::SpawnZone, true);
    // Changes zone to 0 for all remaining blocks once the spawner's own zone has run out of tiles.
    const auto hasRoom = [&] { return HasTiles(zone) || HasTiles(zone = 0); };
    int32_t emitted = 0;
    for (; hasRoom() && emitted < source.numToSpawn; emitted++) {
        const Spawn spawn = GetSpawnBlock(spawner, source.factory);
        if (!spawn.block)
            break;
        std::optional<Vector2Int> cell = TakeTiles(zone, spawn.block->GridSize());
        // The zone may have tiles left that don't form the needed rectangle, such as 3 tiles for a
        // block of 2 by 2. This block then tries zone 0, while the next one starts with the
        // spawner's zone again.
        if (!cell && zone != 0)
            cell = TakeTiles(0, spawn.block->GridSize());
        if (!cell)
            break;
        const Vector3Int cubeKey(*cell, Depth());
        Emit(spawner, spawn, cubeKey, Board().GetBlockModel(cubeKey), queues);
    }
    return emitted;
}

// --- Blocks to emit ---

BlockSpawner::Source BlockSpawner::GetSpawnFactory(const BlockModel &spawner) const {
    // An entry without a factory is passed over together with its numSpawns; the general settings
    // then supply both.
    for (const SpawnData &data : settings.spawnData) {
        if (data.variantIndex == spawner.VariantIndex() && data.factory)
            return {Board().GetBlockModelFactory(data.factory.Get(), {FactoryOwner::Kind::Block, spawner.key}),
                    data.numSpawns};
    }
    return {FactoryOf(Board(), spawner), settings.numSpawns};
}

// The spawner isn't changed here. Emit clears the contained blocks once the preview has a place,
// so later blocks come from the factory. Null means that there is nothing to emit and ends the
// loop of the caller.
BlockSpawner::Spawn BlockSpawner::GetSpawnBlock(const BlockModel &spawner, BlockModelFactory *factory) const {
    Spawn spawn{.usePreview = settings.generatePreview && !spawner.GetContainedBlocks().empty()};
    if (spawn.usePreview)
        spawn.block = &Board().CreateBlock(spawner.GetContainedBlocks()[0]);
    else if (factory)
        spawn.block = factory->Create();
    if (spawn.block)
        HandOnSpawnZone(spawner, *spawn.block);
    return spawn;
}

void BlockSpawner::Emit(BlockModel &spawner, const Spawn &spawn, const Vector3Int &cubeKey, const BlockModel *target,
                        const Queues &queues) {
    BlockModel &block = *spawn.block;
    // A preview skips the recolouring and so keeps the colour that it was shown with.
    if (spawn.usePreview)
        spawner.ClearContainedBlocks();
    else if (settings.matchTargetVariant && target && target->HasColor() && block.HasColor())
        SetColor(Board(), block, block.variants[0], target->VariantIndex());
    AnimateSpawnBlock(cubeKey, block, spawner, currentSpawnCount++ * settings.delayPerSpawn, queues);
    spawnedBlocks.push_back(&block);
}

// Adds the hit points of the block that stood in the cell: 1 of its own and 2 from there make 3.
// The block morphs into itself to show this, in the target queue and so after the flights.
void BlockSpawner::Stack(BlockModel &block, int32_t hp, Queue &targetQueue) const {
    if (block.AddHp(hp, false))
        targetQueue.Enqueue<MorphBlock>(InParallel, block, block, MorphBlock::Options{.ignoreForStats = true}, 0u);
}

// --- Flight of spawned blocks ---

void BlockSpawner::AnimateSpawnBlock(const Vector3Int &cubeKey, BlockModel &block, const BlockModel &spawner,
                                     uint32_t delay, const Queues &queues) {
    // Asked for the spawner's own cell alone. If a block that isn't Breakable still stands there,
    // the method returns before it changes the board or queues a command.
    BlockModel *standing = cubeKey == spawner.cubeKey ? Board().GetBlockModel(cubeKey) : nullptr;
    if (standing && !Board().GetBool(*standing, Properties::Key::Breakable))
        return;
    // Placed before the flight is queued, so IsTileUsable finds the cell taken when another zone
    // is listed later in the pass.
    Board().SetBlockModel(cubeKey, &block);
    simulator->AddProtectedBlockKey(block, false, false);

    Queue &effect = queues.effect;
    if (settings.spawnSound != -1)
        effect.Enqueue<PlayAudio>(InSeries, settings.spawnSound, delay);
    simulator->ShowCreatedBlock(block, effect, InSeries,
                                {.animTrigger = settings.animSpawn.Get(), .delay = delay, .waitForAnimComplete = true});
    Raise(block, delay, queues);
    // A spawner at x 4, y 2 with an offset of (0, 0.5) sends its blocks off from x 4, y 2.5.
    effect.Enqueue<MoveBlock>(InSeries, block, delay,
                              MoveBlock::Options{.tweenPrototype = settings.tweener.Get(),
                                                 .origin = Vector3(spawner.cubeKey) + Vector3(settings.spawnOffset),
                                                 .dest = Vector3(cubeKey)});
    if (const int32_t firework = FireworkFor(block); firework != -1)
        effect.Enqueue<ShowFirework>(InSeries, firework, spawner.cubeKey, settings.spawnOffset, cubeKey, delay, -1.f,
                                     0.f, -1, 1.f);
    if (settings.spawnFinishSound != -1) {
        // The tween's seconds become milliseconds: a flight of 0.5 with a delay of 200 gives 700.
        // Without a tweener, the sound plays at the delay itself.
        const float flight = settings.tweener ? simulator->Services().DurationOf(*settings.tweener) : 0;
        effect.Enqueue<PlayAudio>(InSeries, settings.spawnFinishSound, delay + static_cast<uint32_t>(flight * 1000));
    }
}

// Shows the block over the others until all have landed.
void BlockSpawner::Raise(const BlockModel &block, uint32_t delay, const Queues &queues) const {
    if (settings.changeSortingOrder) {
        queues.effect.Enqueue<SetSortingOrder>(InSeries, block, delay, settings.sortingOrder, true, false);
        // HandOver puts resetView last, so the normal order returns after the flights and the
        // changes to the targets.
        queues.resetView.Enqueue<SetSortingOrder>(InSeries, block, 0u, 0, false, true);
    }
    if (settings.changeSortingLayer && !settings.sortingLayer.empty()) {
        queues.effect.Enqueue<SetSortingLayer>(InSeries, block, delay, 0, settings.sortingLayer, true, false);
        queues.resetView.Enqueue<SetSortingLayer>(InSeries, block, 0u, 0, std::string(), false, true);
    }
}

// A coloured block whose variant lies outside the list gets entry 0: with 4 entries, variant 5
// does. defaultFireworkIndex is returned as it is, not looked up in the list. An empty list means
// no firework at all, whatever the default, and keeps NextInt from getting an empty range.
int32_t BlockSpawner::FireworkFor(const BlockModel &block) const {
    const std::vector<int32_t> &views = settings.fireworkIndices;
    const auto count = static_cast<int32_t>(views.size());
    if (views.empty())
        return -1;
    if (block.HasColor())
        return views[IsInside(block.VariantIndex(), count) ? block.VariantIndex() : 0];
    return settings.defaultFireworkIndex != -1 ? settings.defaultFireworkIndex
                                               : views[Board().random.NextInt(0, count)];
}

}
