/*
 * Hits one layer of the board in a single step, each cell with a delay taken from its distance to
 * an origin, and runs several effectors side by side as a list. Start stores in the enumerator
 * what the steps need, and InternalAdvance reads it from there. A list goes on until no member has
 * a step left, and hands its queue, break and memory to its members before each step.
 */
#include "MatchGame/Effects/DistanceEffectorDefinition.h"

#include "MatchGame/Effects/TurnArray.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void DistanceEffectorDefinition::Start(EffectorEnumerator &enumerator, const EffectorCall &call) const {
    EffectorDefinition::Start(enumerator, call);
    enumerator.gridKey = OriginOf(enumerator, call, centerEffect);
}

bool DistanceEffectorDefinition::InternalAdvance(EffectorEnumerator &enumerator) const {
    struct Cell {
        BlockModel *block;
        Vector3Int cubeKey;
        uint32_t delay;
        size_t order;
    };
    enumerator.didEffectBlock = false;
    if (!effectDefinition)
        return false;
    BoardModel &board = *enumerator.boardModel;
    const Vector2Int size = board.GridSize();
    TurnArray<Cell> cells(board, static_cast<size_t>(size.x) * size.y);
    ScriptableBlockValidator::Memory seen;
    // All cells are collected before the first effect is applied, so changes that the effects make
    // to the board cannot alter which cells are chosen or their delays.
    for (const Vector3Int &cubeKey : CubeCells(size, DepthOf(depthId))) {
        BlockModel *block = board.GetBlockModel(cubeKey);
        if (block && optionalValidator && !optionalValidator->IsValid(*block, board, seen))
            continue;
        const Vector3Int reached = block ? block->cubeKey : cubeKey;
        cells.push_back(
            {block, reached, DelayPerDistance(delaysPerDistance, enumerator.gridKey, reached.XY()), cells.size()});
    }
    // std::sort may reorder equal elements, so the scan order breaks ties and keeps the sequence
    // of hits the same each time.
    std::sort(cells.begin(), cells.end(),
              [](const Cell &a, const Cell &b) { return std::tie(a.delay, a.order) < std::tie(b.delay, b.order); });
    for (const Cell &cell : cells) {
        // Cells without a block are tried too: they can count as a hit, but add nothing to the
        // reported blocks.
        if (!enumerator.Apply(*effectDefinition, cell.cubeKey, enumerator.parentDelay + cell.delay))
            continue;
        enumerator.didEffectBlock = true;
        if (cell.block)
            enumerator.AddEffectedBlock(*cell.block);
    }
    return false;
}

// Of the list's own start, only the vibrations are queued here; each member's CreateEnumerator
// runs that member's Start.
void ListEffectorDefinition::Start(EffectorEnumerator &enumerator, const EffectorCall &call) const {
    EffectorVibrate(*enumerator.commandQueue, call.parentDelay);
    TurnArray<EffectorEnumerator> members(*enumerator.boardModel, effectors.size());
    for (const Ref<EffectorDefinition> &effector : effectors) {
        if (effector)
            members.push_back(effector->CreateEnumerator(*enumerator.simulator, *enumerator.blockModel,
                                                         *enumerator.commandQueue, call));
    }
    enumerator.enumerators = {members.begin(), members.size()};
}

bool ListEffectorDefinition::InternalAdvance(EffectorEnumerator &enumerator) const {
    bool mayGoOn = false;
    for (EffectorEnumerator &member : enumerator.enumerators) {
        // Hands on what may have changed since the last step, for example because the simulator was cloned.
        member.commandQueue = enumerator.commandQueue;
        member.breakContext = enumerator.breakContext;
        // Set before each step because MoveTo clears it, and because the list's enumerator, which
        // holds the memory, may have been copied since.
        member.sharedMemory = &enumerator.Memory();
        // Each member gets its step, whatever the others return. With members of one and three
        // steps, the calls return true, true, false.
        mayGoOn |= member.Advance();
        enumerator.didEffectBlock |= member.Current();
    }
    return mayGoOn;
}

void DistanceEffectorDefinition::Describe(TypeDescription<DistanceEffectorDefinition> type) {
    type.Base<EffectorDefinition>()
        .Fields<&DistanceEffectorDefinition::depthId, &DistanceEffectorDefinition::delaysPerDistance,
                &DistanceEffectorDefinition::centerEffect, &DistanceEffectorDefinition::optionalValidator>();
}
DESCRIBED_TYPE(DistanceEffectorDefinition, "MatchGame.DistanceEffectorDefinition")

void ListEffectorDefinition::Describe(TypeDescription<ListEffectorDefinition> type) {
    type.Base<EffectorDefinition>().Fields<&ListEffectorDefinition::effectors>();
}
DESCRIBED_TYPE(ListEffectorDefinition, "MatchGame.ListEffectorDefinition")

}
