/*
 * Hands the cause of one break on to the next, and keeps a hit's target and lists valid when it
 * moves to a cloned board or must outlast its turn. The lists live in a BoardMemory, so each step
 * that changes the board or the lifetime has to carry them over too.
 */
#include "MatchGame/Board/BreakContext.h"

#include "MatchGame/Board/BoardModel.h"

namespace MatchGame {

// The reset comes first, so a null block leaves the defaults, such as variantIndex -1, and nothing
// of an earlier instigator.
void BreakContext::Instigator::Set(const BlockModel *block) {
    *this = {};
    if (!block)
        return;
    name = block->name;
    variantIndex = block->VariantIndex();
    hasColor = block->HasColor();
    if (!block->dataFields.empty())
        dataFields = {BoardMemory::Of(block), {block->dataFields.begin(), block->dataFields.size()}};
    cubeKey = block->cubeKey;
    blockModelKey = block->key;
}

void BreakContext::AddModifierGoalToCollect(const ModifierVariant &modifier, int32_t count) {
    modifierGoalsToCollect.Add(BoardMemory::Of(&modifier), {modifier.name, modifier.variant.index, count});
}

// If A hits B and B then hits C, C's instigator becomes B, not A; only the secondary instigator is
// passed on unchanged.
void BreakContext::ChainInstigator(const BreakContext &cause) {
    instigator.Set(cause.target);
    instigatorType = cause.type;
    secondaryInstigator = cause.secondaryInstigator;
}

void BreakContext::MoveTo(BoardModel &board, const BoardModel &source) {
    const BoardMemory &memory = board.Memory();
    const BoardMemory &oldMemory = source.Memory();
    for (Instigator *causer : {&instigator, &secondaryInstigator})
        causer->dataFields.MoveTo(memory, oldMemory);
    matchPositions.MoveTo(memory, oldMemory);
    modifierGoalsToCollect.MoveTo(memory, oldMemory);
    if (!target)
        return;
    // Must come before the lookup, which reads cubeKey through the translated pointer. If the cell
    // has no block in the clone, the translated pointer stays.
    target = memory.Here(oldMemory, target);
    if (BlockModel *onCell = board.TryGetBlockModel(target->cubeKey))
        target = onCell;
}

void BreakContext::KeepListsIn(BoardMemory &memory) {
    const auto keep = [&]<typename T>(TurnList<T> &list) {
        list = list.empty() ? TurnList<T>() : TurnList<T>(memory, std::span<const T>(list.begin(), list.size()));
    };
    keep(instigator.dataFields);
    keep(secondaryInstigator.dataFields);
    keep(matchPositions);
    keep(modifierGoalsToCollect);
}

}
