/*
 * Saves, restores, clears and copies the block data of a cell edit.
 */
#include "LevelEditor/Board/GridCellInfo.h"

namespace LevelEditor {

void GridCellInfo::CacheSelectedBlockData() {
    _cachedSelectedBlockData = std::make_shared<MatchGame::BlockData>(*selectedBlockData);
}

void GridCellInfo::RestoreCachedSelectedBlockData() {
    // Restoring uses up the saved copy, so a second call changes nothing.
    if (_cachedSelectedBlockData)
        selectedBlockData = std::exchange(_cachedSelectedBlockData, nullptr);
}

void GridCellInfo::ResetBlockElementData(bool resetDataFields) {
    selectedBlockData->blockDefinition = nullptr;
    selectedBlockData->variants.clear();
    selectedBlockData->modifiers.clear();
    if (resetDataFields)
        selectedBlockData->dataFields.clear();
    selectedTileModel = nullptr;
}

// Only the selected block's data is duplicated; the tile and the cached block stay shared with the
// original.
GridCellInfo GridCellInfo::Clone() const {
    GridCellInfo copy = *this;
    copy.selectedBlockData = std::make_shared<MatchGame::BlockData>(*selectedBlockData);
    return copy;
}

void CopyPasteInfo::Invalidate() {
    pasteGridPos.clear();
    blockList.clear();
}

}
