/*
 * Puts new blocks on a cell, either to stay or to be broken at once. The first effect checks the
 * tile, the present block, the blockers and the properties before it creates anything, then places
 * the block, scores it and queues its appearance. The second makes none of these checks: it places
 * and breaks its blocks one after another and then restores the cell's own block.
 */
#include "MatchGame/Effects/SpawnBlockEffectDefinition.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

namespace {

// The factory is looked up with the cell as its owner. The result can be null, so callers must
// check it before placing the block.
BlockModel *CreateFor(const Vector3Int &cubeKey, const Ref<BlockModelFactoryDefinition> &definition,
                      BoardModel &board) {
    BlockModelFactory *factory =
        board.GetBlockModelFactory(definition.Get(), {FactoryOwner::Kind::Cell, CubeToHashKey(cubeKey)});
    return factory ? factory->Create() : nullptr;
}

}

bool SpawnBlockEffectDefinition::Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue,
                                       const EffectCall &call) const {
    BoardModel &board = simulator.Board();
    std::optional<Vector3Int> origin;
    if (call.breakContext)
        origin = call.breakContext->targetCubeKey;
    if (!IsTargetPosValid(cubeKey, board, origin, {}, true))
        return false;
    BlockModel *block = CreateFor(cubeKey, factoryDefinition, board);
    if (!block)
        return false;
    board.SetBlockModel(cubeKey, block);
    simulator.AddProtectedBlockKey(*block, false, false);
    const int32_t points = board.GetInt(*block, Properties::Key::SpawnScore);
    simulator.IncrementScore(points, queue);
    queue.Enqueue<AddBlockScore>(call.parallel, *block, points, false, call.parentDelay);
    // Showing the block and its created event run in series in a queue of their own. That queue
    // already carries parentDelay, so ShowCreatedBlock gets no delay.
    Queue &createQueue = simulator.NewQueue(Queue::Order::Series, call.parentDelay);
    simulator.ShowCreatedBlock(*block, createQueue, InSeries,
                               {.animTrigger = anim.Get(), .waitForAnimComplete = waitForAnimComplete});
    simulator.InvokeOnCreatedBlockEvent(*block, 0, createQueue);
    queue.Enqueue(createQueue, call.parallel);
    return true;
}

bool SpawnBlockEffectDefinition::IsTargetPosValid(const Vector3Int &cubeKey, BoardModel &board,
                                                  const std::optional<Vector3Int> &origin, NameId selfCheckOnly,
                                                  bool propertyCheck) const {
    const TileModel *tile = board.TryGetTileModel(cubeKey.XY());
    if (!tile || tile->isEmpty || tile->isBlockedCanFallthrough ||
        board.TileModelContains(cubeKey, Properties::Key::IsTileBlocked))
        return false;
    // With selfCheckOnly set, a block of another name passes this test, though it can still count
    // as a blocker below.
    const BlockModel *present = board.TryGetBlockModel(cubeKey);
    if (present && (!selfCheckOnly || present->name == selfCheckOnly))
        return false;
    if (HasBlocker(cubeKey.XY(), board))
        return false;
    // Depth is ignored, so a break at (3, 4, 1) makes (3, 4, 0) the origin as well. The exemption
    // covers the property checks only; tile and blockers have been tested by now.
    const bool isOrigin = origin && origin->XY() == cubeKey.XY();
    if (!propertyCheck || (alwaysSpawnOnSelf && isOrigin))
        return true;
    return std::all_of(propertyCheckDepths.begin(), propertyCheckDepths.end(), [&](const Ref<BoardDepthId> &depthId) {
        return !depthId || ValidProperties(cubeKey, board, depthId->depth);
    });
}

// Looks at the default depth of each listed kind, but accepts any listed name there. If A and B
// share a depth, B is already found while looking for A. Blocks at other depths go unnoticed.
bool SpawnBlockEffectDefinition::HasBlocker(const Vector2Int &gridKey, const BoardModel &board) const {
    return std::any_of(blockerBlackList.begin(), blockerBlackList.end(), [&](const Ref<BlockDefinition> &blocker) {
        const BlockModel *block =
            blocker ? board.TryGetBlockModel(Vector3Int(gridKey, blocker->DefaultDepth())) : nullptr;
        return block && ContainsName(blockerBlackList, block->name);
    });
}

// The properties must all match exactly. With propertyCheckDepths empty, the cell passes whatever
// depth is asked for.
bool SpawnBlockEffectDefinition::ValidProperties(const Vector3Int &cubeKey, BoardModel &board, int depth) const {
    if (propertyChecks.empty() || propertyCheckDepths.empty())
        return true;
    BlockModel *block = board.TryGetBlockModel(Vector3Int(cubeKey.XY(), depth));
    if (!block)
        return !requirePropertyCheckBlock;
    return std::all_of(propertyChecks.begin(), propertyChecks.end(),
                       [&](const PropertyKeyValue &check) { return board.GetInt(*block, check.key) == check.value; });
}

bool SpawnAndBreakBlockEffectDefinition::Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue,
                                               const EffectCall &call) const {
    BoardModel &board = simulator.Board();
    BlockModel *present = board.TryGetBlockModel(cubeKey);
    // Each block is broken before the next one is created, so they take turns on the same cell. If
    // none can be created, the loop ends early, but the cell's own block is still put back.
    for (int32_t i = 0; i < count; i++) {
        BlockModel *block = CreateFor(cubeKey, factoryDefinition, board);
        if (!block)
            break;
        board.SetBlockModel(cubeKey, block, false);
        simulator.ShowCreatedBlock(*block, queue, InParallel, {.delay = call.parentDelay});
        BreakContext context;
        context.target = block;
        context.propertyCheck = Properties::Key::Breakable;
        simulator.TryBreakBlock(context, call.parentDelay, queue);
    }
    // Breaking the new blocks may have moved the cell's own one: puts it back.
    if (present && board.IsOnBoard(*present))
        board.SetBlockModel(cubeKey, present);
    // Reports success even if no block was created, as with a count of 0.
    return true;
}

void SpawnBlockEffectDefinition::Describe(TypeDescription<SpawnBlockEffectDefinition> type) {
    using Self = SpawnBlockEffectDefinition;
    type.Base<EffectDefinition>()
        .Fields<&Self::factoryDefinition, &Self::anim, &Self::waitForAnimComplete, &Self::blockerBlackList,
                &Self::propertyCheckDepths, &Self::propertyChecks, &Self::requirePropertyCheckBlock,
                &Self::alwaysSpawnOnSelf>();
}
DESCRIBED_TYPE(SpawnBlockEffectDefinition, "MatchGame.SpawnBlockEffectDefinition")

void SpawnAndBreakBlockEffectDefinition::Describe(TypeDescription<SpawnAndBreakBlockEffectDefinition> type) {
    // The base is EffectDefinition, so the blocker and property settings of
    // SpawnBlockEffectDefinition don't exist here.
    type.Base<EffectDefinition>()
        .Fields<&SpawnAndBreakBlockEffectDefinition::factoryDefinition, &SpawnAndBreakBlockEffectDefinition::count>();
}
DESCRIBED_TYPE(SpawnAndBreakBlockEffectDefinition, "MatchGame.SpawnAndBreakBlockEffectDefinition")

}
