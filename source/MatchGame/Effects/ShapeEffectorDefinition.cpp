/*
 * Spreads an effect from an origin over a pattern of cells, either a shape with rays or a
 * rectangle. Start sets the origin, reach and firework in the enumerator, which carries the state
 * between calls, so it must run before InternalAdvance. InternalAdvance picks cells, works out
 * their delays and hands them to Affect, which chooses and applies the effect. A shape is covered
 * in a single call or, counted by directionStep, one cell further along its rays per call.
 */
#include "MatchGame/Effects/ShapeEffectorDefinition.h"

#include "MatchGame/Commands/BlockSpringDynamics.h"
#include "MatchGame/Commands/EffectViewCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

// --- Patterns ---

void PatternEffectorDefinition::Start(EffectorEnumerator &enumerator, const EffectorCall &call) const {
    EffectorDefinition::Start(enumerator, call);
    enumerator.gridKey = OriginOf(enumerator, call, centerEffect);
    enumerator.maxDistance = maxDistance;
    // An instigator's Distance of 0 counts too, and lets the rays run to the edge.
    if (useInstigatorDistance && call.breakContext) {
        const BlockDataField *distance =
            FindDataField(call.breakContext->instigator.dataFields, BlockDataField::Key::Distance);
        if (distance)
            enumerator.maxDistance = distance->value;
    }
    // With the indices {4, 7}, variant 1 shows firework 7 and variant 5 falls back to 4.
    if (!fireworkIndices.empty()) {
        const int32_t variant = enumerator.blockModel->VariantIndex();
        const bool isInList = IsInside(variant, static_cast<int>(fireworkIndices.size()));
        enumerator.fireworkIndex = fireworkIndices[isInList ? variant : 0];
    }
}

// Adds one command per call, so callers must run it once per effector. The jolt has a shape of its
// own, from the dynamics asset, and maxDistance doesn't limit its rays.
void PatternEffectorDefinition::ShowDynamics(EffectorEnumerator &enumerator) const {
    if (!blockSpringDynamicsDataDefinition)
        return;
    const BoardModel &board = *enumerator.boardModel;
    const BlockSpringDynamicsData &data = blockSpringDynamicsDataDefinition->prototype;
    auto *command = enumerator.commandQueue->Enqueue<BlockSpringDynamics>(InSeries, data, *enumerator.blockModel, 0u);
    auto add = [&](const Vector3Int &cubeKey) {
        BlockModel *block = board.GetBlockModel(cubeKey);
        if (!block)
            return;
        enumerator.AddEffectedBlock(*block);
        if (command)
            command->blockKeys.push_back(block->key);
    };
    for (const ShapeModel::Root &root : data.shape.roots) {
        const Vector3Int cubeKey(enumerator.gridKey + root.position, DepthOf(data.depthId));
        if (board.HasKey(cubeKey))
            add(cubeKey);
        for (const Vector2Int &direction : root.directions) {
            // A zero direction would stay on its cell and never leave the loop below. Real rays
            // begin one cell out, as the root's cell has been added above.
            if (direction == Vector2Int::Zero)
                continue;
            for (Vector3Int next = cubeKey + direction; board.HasKey(next); next += direction)
                add(next);
        }
    }
}

// An entry without an effect leaves the common one in place, so it can't switch a cell off. The
// loop must not stop at the first match, or a later entry for the same position would lose.
bool PatternEffectorDefinition::Affect(EffectorEnumerator &enumerator, const Vector2Int &cell,
                                       const Vector2Int &position, uint32_t delay, const Vector2Int &direction) const {
    const EffectDefinition *effect = effectDefinition.Get();
    for (const EffectOverrideRoot &root : effectOverrideRoots) {
        if (root.position == position && root.effectDefinition)
            effect = root.effectDefinition.Get();
    }
    if (!effect)
        return false;
    const bool isHit = enumerator.Apply(*effect, Vector3Int(cell, DepthOf(depthId)), delay, direction);
    if (effect->tileClip)
        enumerator.commandQueue->Enqueue<AnimateTileCommand>(InParallel, cell, effect->tileClip.Get(), delay);
    return isHit;
}

// --- Shapes ---

bool ShapeEffectorDefinition::InternalAdvance(EffectorEnumerator &enumerator) const {
    enumerator.didEffectBlock = false;
    // AdvanceInSteps counts directionStep up, so the jolt is shown in the first call only.
    if (enumerator.directionStep == 0)
        ShowDynamics(enumerator);
    if (!enableMoveNextProcessOnce)
        return AdvanceInSteps(enumerator);
    AdvanceOnce(enumerator);
    return false;
}

// With an interval of 100, step 3, a root delay of 50, speed 2 and a parentDelay of 200 this is
// (300 + 50) / 2 + 200 = 375. Speed shortens the shape's own share, not the delay handed down by
// the parent.
uint32_t ShapeEffectorDefinition::DelayOf(uint32_t interval, const ShapeModel::Root &root, int32_t step, float speed,
                                          uint32_t parentDelay) {
    return ToMilliseconds(static_cast<float>(interval * step + root.delay) / speed + static_cast<float>(parentDelay));
}

// Collects the cells before applying effects, so that optionalValidator judges the board as it was
// before the first hit. In a merged loop, early hits could decide which later cells count.
void ShapeEffectorDefinition::AdvanceOnce(EffectorEnumerator &enumerator) const {
    const Vector2Int size = enumerator.boardModel->GridSize();
    // An upper bound: a ray has no more cells than the longer side of the board, and a root
    // without directions takes one. On a 9 by 7 board, four directions need room for 36.
    size_t room = 0;
    for (const ShapeModel::Root &root : shape.roots)
        room += std::max<size_t>(1, root.directions.size() * std::max(size.x, size.y));
    TurnArray<ValidStep> steps(*enumerator.boardModel, room);
    FindSteps(enumerator, steps);
    EnqueueBatch(enumerator, steps);
    for (const ValidStep &step : steps) {
        if (step.activateFirework)
            ActivateFirework(enumerator, step.gridKey, step.direction, step.delay);
        enumerator.didEffectBlock |= Affect(enumerator, step.gridKey, step.gridKey, step.delay, step.direction);
    }
}

void ShapeEffectorDefinition::FindSteps(const EffectorEnumerator &enumerator, TurnArray<ValidStep> &steps) const {
    BoardModel &board = *enumerator.boardModel;
    const float speed = Speed(*enumerator.simulator);
    // With the setting on, rays begin one cell from their root. They have no step 0 then, so a
    // zero direction yields nothing and no firework starts.
    const int32_t firstStep = enumerator.simulator->Configuration().gameplay.skipShapeEffectorDirectionStep0 ? 1 : 0;
    // The root's cell counts towards maxDistance: 3 allows steps 0, 1 and 2.
    const int32_t maxSteps = enumerator.maxDistance > 0 ? enumerator.maxDistance : std::numeric_limits<int32_t>::max();
    ScriptableBlockValidator::Memory seen;
    for (const ShapeModel::Root &root : shape.roots) {
        const Vector3Int rootKey(enumerator.gridKey + root.position, DepthOf(depthId));
        if (root.directions.empty() && board.HasKey(rootKey))
            steps.push_back({rootKey.XY(), {}, enumerator.parentDelay + root.delay, false});
        for (const Vector2Int &direction : root.directions) {
            const int32_t end = direction == Vector2Int::Zero ? 1 : maxSteps;
            Vector3Int cubeKey = rootKey + direction * firstStep;
            for (int32_t step = firstStep; step < end && board.HasKey(cubeKey); step++, cubeKey += direction) {
                // Cells without a block are kept without asking the validator. A rejected block
                // leaves out only its own cell, and the ray runs on behind it.
                BlockModel *block = optionalValidator ? board.GetBlockModel(cubeKey) : nullptr;
                if (!block || optionalValidator->IsValid(*block, board, seen))
                    steps.push_back({cubeKey.XY(), direction,
                                     DelayOf(delayInterval, root, step, speed, enumerator.parentDelay),
                                     step == 0 && !root.disableFireworks});
            }
        }
    }
}

// Puts a parallel queue ahead of the effects' commands. While recording, it takes the source block
// and the affected cells as dependencies, so the steps must be known by now.
void ShapeEffectorDefinition::EnqueueBatch(const EffectorEnumerator &enumerator,
                                           const TurnArray<ValidStep> &steps) const {
    Queue &batch = enumerator.simulator->NewQueue(Queue::Order::Parallel);
    if (batch.IsRecording()) {
        batch.AddDependencyKey(enumerator.blockModel->CubeHashKey());
        for (const ValidStep &step : steps)
            batch.AddDependencyKey(CubeToHashKey(Vector3Int(step.gridKey, DepthOf(depthId))));
        batch.MarkAsBatch(CommandBatchManager::BatchType::SHAPE_EFFECTOR);
    }
    enumerator.commandQueue->Enqueue(batch, InSeries);
}

// EffectResult is ordered, so the maximum over the roots is the best outcome: one Hit outweighs
// any Miss. The effector ends once each root reports OffBoard. Reordering the enumerators would
// break this.
bool ShapeEffectorDefinition::AdvanceInSteps(EffectorEnumerator &enumerator) const {
    const int32_t step = enumerator.directionStep++;
    const float speed = Speed(*enumerator.simulator);
    auto result = EffectResult::OffBoard;
    for (const ShapeModel::Root &root : shape.roots)
        result = std::max(result, AdvanceRoot(enumerator, root, step, speed));
    enumerator.didEffectBlock = result == EffectResult::Hit;
    return result != EffectResult::OffBoard;
}

ShapeEffectorDefinition::EffectResult ShapeEffectorDefinition::AdvanceRoot(EffectorEnumerator &enumerator,
                                                                           const ShapeModel::Root &root, int32_t step,
                                                                           float speed) const {
    const Vector2Int rootCell = enumerator.gridKey + root.position;
    auto affect = [&](const Vector2Int &direction) {
        const Vector2Int cell = rootCell + direction * step;
        if (!enumerator.boardModel->HasKey(Vector3Int(cell, DepthOf(depthId))))
            return EffectResult::OffBoard;
        // Miss instead of OffBoard keeps the effector stepping until its rays leave the board,
        // though nothing is applied out here.
        if (enumerator.maxDistance > 0 && step >= enumerator.maxDistance)
            return EffectResult::Miss;
        const uint32_t delay = DelayOf(delayInterval, root, step, speed, enumerator.parentDelay);
        return Affect(enumerator, cell, root.position, delay, direction) ? EffectResult::Hit : EffectResult::Miss;
    };
    // A single cell is done after step 0. OffBoard then keeps it from prolonging the effector.
    if (root.directions.empty())
        return step == 0 ? affect({}) : EffectResult::OffBoard;
    // Leaves out the root's cell and its fireworks. It reports Hit although nothing is applied,
    // because OffBoard could end the effector before its rays set out.
    if (step == 0 && enableSkipStep0Control &&
        enumerator.simulator->Configuration().gameplay.skipShapeEffectorDirectionStep0)
        return EffectResult::Hit;

    auto result = EffectResult::OffBoard;
    for (const Vector2Int &direction : root.directions) {
        if (step == 0 && !root.disableFireworks)
            ActivateFirework(enumerator, rootCell, direction, enumerator.parentDelay + root.delay);
        // A ray without a direction, (0, 0), has no further steps.
        if (step == 0 || direction != Vector2Int::Zero)
            result = std::max(result, affect(direction));
    }
    return result;
}

// An entry of -1 in fireworkIndices turns the firework off for that variant. Nothing is shown
// either if the flight would end where it starts.
void ShapeEffectorDefinition::ActivateFirework(const EffectorEnumerator &enumerator, const Vector2Int &cell,
                                               const Vector2Int &direction, uint32_t delay) const {
    if (enumerator.fireworkIndex == -1)
        return;
    const Vector3Int origin(cell, enumerator.blockModel->Depth());
    const Vector3Int destination = enumerator.boardModel->GetDestinationPos(origin, direction, enumerator.maxDistance);
    if (destination != origin)
        enumerator.commandQueue->Enqueue<ShowFirework>(InParallel, enumerator.fireworkIndex, origin, Vector2(),
                                                       destination, delay, -1.0f, 0.0f, -1, 1.0f);
}

// --- Rectangles ---

bool ConfigShapeEffectorDefinition::InternalAdvance(EffectorEnumerator &enumerator) const {
    enumerator.didEffectBlock = false;
    // Needs no step check, as this method finishes in one call. The jolt is shown even without a
    // configShape.
    ShowDynamics(enumerator);
    if (!configShape)
        return false;
    Vector2Int distance = configShape->defaultDistance;
    if (const auto &custom = enumerator.simulator->Configuration().gameplay.customShapeForShapeEffector) {
        const auto found = custom->customShapes.find(configShape->shapeName);
        if (found != custom->customShapes.end())
            distance = found->second;
    }
    // The cap bounds the loops without losing cells, since from an origin on the board no cell is
    // farther away than the board's size. A distance of (1, 2) covers 3 by 5 cells.
    distance = Math::Min(distance, enumerator.boardModel->GridSize());
    for (int32_t x = -distance.x; x <= distance.x; x++) {
        for (int32_t y = -distance.y; y <= distance.y; y++) {
            const Vector2Int cell = enumerator.gridKey + Vector2Int(x, y);
            if (!enumerator.boardModel->HasKey(Vector3Int(cell, DepthOf(depthId))))
                continue;
            // Steps along both axes add up: with an interval of 100, the cell at (2, -1) follows
            // 300 ms after parentDelay. Speed plays no part here.
            const uint32_t delay = enumerator.parentDelay + delayInterval * (std::abs(x) + std::abs(y));
            enumerator.didEffectBlock |= Affect(enumerator, cell, cell, delay, {});
        }
    }
    return false;
}

void PatternEffectorDefinition::EffectOverrideRoot::Describe(TypeDescription<EffectOverrideRoot> type) {
    type.Fields<&EffectOverrideRoot::position, &EffectOverrideRoot::effectDefinition>();
}

void PatternEffectorDefinition::Describe(TypeDescription<PatternEffectorDefinition> type) {
    using Self = PatternEffectorDefinition;
    // Both shape effectors take in these fields through Base.
    type.Base<EffectorDefinition>()
        .Fields<&Self::depthId, &Self::delayInterval, &Self::effectOverrideRoots,
                &Self::blockSpringDynamicsDataDefinition, &Self::fireworkIndices, &Self::centerEffect,
                &Self::maxDistance, &Self::useInstigatorDistance, &Self::optionalValidator>();
}

void ShapeEffectorDefinition::Describe(TypeDescription<ShapeEffectorDefinition> type) {
    type.Base<PatternEffectorDefinition>()
        .Fields<&ShapeEffectorDefinition::shape, &ShapeEffectorDefinition::enableSkipStep0Control,
                &ShapeEffectorDefinition::enableMoveNextProcessOnce>();
}
DESCRIBED_TYPE(ShapeEffectorDefinition, "MatchGame.ShapeEffectorDefinition")

void ConfigShape::Describe(TypeDescription<ConfigShape> type) {
    // InternalAdvance looks up customShapes by shapeName, so renaming a shape detaches it from its
    // live size.
    type.Base<NamedAsset>().Fields<&ConfigShape::shapeName, &ConfigShape::defaultDistance>();
}
DESCRIBED_TYPE(ConfigShape, "MatchGame.ConfigShape")

void ConfigShapeEffectorDefinition::Describe(TypeDescription<ConfigShapeEffectorDefinition> type) {
    type.Base<PatternEffectorDefinition>().Fields<&ConfigShapeEffectorDefinition::configShape>();
}
DESCRIBED_TYPE(ConfigShapeEffectorDefinition, "MatchGame.ConfigShapeEffectorDefinition")

}
