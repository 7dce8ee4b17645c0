/*
 * Keeps the ordered list of cells for a power and tracks the iterator that is stepping through it.
 * The iterator belongs to the caller and holds only an index, so GetCurrent looks up the cell in
 * the list each time.
 */
#include "BoardPowers/Modules/GridKeysModule.h"

#include "BoardPowers/Communicators/IPowersBoardCommunicator.h"

#include "Foundation/Describe.h"

namespace BoardPowers {

bool GridKeysModule::Add(const Vector2Int &gridKey, bool allowEmptyTile) {
    const IPowersBoardCommunicator *board = BoardCommunicator();
    if (board && board->SkipEmptyTile(gridKey, allowEmptyTile))
        return false;
    if (uniqueGridKeys && std::ranges::find(gridKeys, gridKey) != gridKeys.end())
        return false;
    gridKeys.push_back(gridKey);
    return true;
}

int32_t GridKeysModule::Consume(int32_t count) {
    const int32_t consumed = count > 0 ? std::min(count, Count()) : Count();
    // The remaining cells move forward, but a running iterator keeps its index. In the list A, B,
    // C, D at index 1, removing one cell moves the current cell from B to C.
    gridKeys.erase(gridKeys.begin(), gridKeys.begin() + consumed);
    return consumed;
}

void GridKeysModule::BeginIteration(Iterator &newIterator) {
    // Only one iteration runs at a time, and the replaced iterator must still exist here.
    if (iterator)
        iterator->Reset();
    iterator = &newIterator;
    iterator->Begin(Count());
}

Vector2Int GridKeysModule::GetCurrent(int32_t offset) const {
    const int32_t index = (iterator ? iterator->Current() : 0) + offset;
    // The check also covers an iterator that has run past either end, such as a ReverseIterator at
    // -1.
    return index >= 0 && index < Count() ? gridKeys[index] : Vector2Int();
}

std::shared_ptr<Norvex::IOwnedModule<IActionablePower>> GridKeysModuleDefinition::Create() {
    return std::make_shared<GridKeysModule>(Name(), uniqueGridKeys);
}

void GridKeysModuleDefinition::Describe(TypeDescription<GridKeysModuleDefinition> type) {
    type.Base<PowerModuleDefinition>().Fields<&GridKeysModuleDefinition::uniqueGridKeys>();
}
DESCRIBED_TYPE(GridKeysModuleDefinition, "BoardPowers.GridKeysModuleDefinition")

}
