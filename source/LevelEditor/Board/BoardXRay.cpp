#include "LevelEditor/Board/BoardInspectorController.h"
#include "LevelEditor/Board/ListViewXRayBlocks.h"
#include "LevelEditor/Board/VariantsInspectorController.h"
#include "LevelEditor/Workbench/KeysAndPointer.h"

#include <algorithm>

// What stands on one cell of the board, element by element.
namespace LevelEditor {

using MatchGame::BlockModel;
using MatchGame::ModifierData;
using MatchGame::StoredBlock;

void BoardInspectorController::OnXRayClick(const Vector2Int &gridKey) {
    xRayCellInfo.gridPos = gridKey;
    xRayCellInfo.logicalGridPos.reset();
    // Several cells can get a copy.
    constexpr std::array control{KeyCode::LeftControl, KeyCode::RightControl};
    const bool adds = selectionMenuManager->CopyAndPasteState() == SelectionMenuManager::CopyPasteState::PasteEnabled &&
                      PexlarUtils::GetAnyKeyStillDown(control);
    boardViewer->BoardOverlayMgr()->SelectBlock(gridKey, adds);
    SetXRayElementListDataSource(gridKey);
}

void BoardInspectorController::SetXRayElementListDataSource(const std::optional<Vector2Int> &position) {
    ListViewXRayBlocks &list = *xraySettings.boardElementListView;
    const int selectedIndex = list.SelectedIndex();
    const XRayListElement selected = list.SelectedItem();
    std::vector<XRayListElement> entries;
    MatchGame::BoardModel *const board = boardController && position ? &boardController->Board() : nullptr;
    if (const MatchGame::TileModel *const tile = board ? board->TryGetTileModel(*position) : nullptr) {
        entries.push_back(std::make_shared<XRayListElementInfo>(BoardDrawing::WholeOf(*tile)));
        BoardOverlayManager &overlays = *boardViewer->BoardOverlayMgr();
        if (curSelectMode == ESelectMode::XRay) {
            overlays.SetSelectorActive(true);
            if (overlays.NumSelectorsActive() == 0)
                overlays.SelectBlock(*position, false);
        }
    }
    for (int32_t layer = 0; board && layer < board->Size().z; layer++) {
        const BlockModel *const block = board->TryGetBlockModel(Vector3Int(*position, layer));
        if (!block)
            continue;
        const StoredBlock stored = BoardDrawing::WholeOf(*board, *block);
        entries.push_back(std::make_shared<XRayListElementInfo>(stored, layer));
        for (const ModifierData &modifier : stored.modifiers)
            entries.push_back(std::make_shared<XRayListElementInfo>(modifier, layer));
    }
    // The same layer stays selected, if it is still there.
    const auto find = [&](bool alsoKind) {
        const auto found = std::ranges::find_if(entries, [&](const XRayListElement &entry) {
            return selected && entry->LayerNum == selected->LayerNum &&
                   (!alsoKind || entry->IsModifier() == selected->IsModifier());
        });
        return found == entries.end() ? -1 : int(found - entries.begin());
    };
    const int same = find(true) >= 0 ? find(true) : find(false);
    const int last = int(entries.size()) - 1;
    list.SetSelectedIndex(-1);
    list.SetDataSource(std::make_shared<ListViewXRayBlocks::Items>(std::move(entries)));
    xraySettings.variantsInspector->Deactivate();
    if (last >= 0)
        list.SetSelectedIndex(std::clamp(same >= 0 ? same : selectedIndex, 0, last));
}

void BoardInspectorController::OnSelectXRayBlockItem(int index) {
    const XRayListElement entry = (*xraySettings.boardElementListView->DataSource())[index];
    GridCellInfo &cell = xRayCellInfo;
    const auto *const block = entry->GetElement<StoredBlock>();
    const BlockModel *const onBoard =
        block ? boardController->Board().TryGetBlockModel(Vector3Int(*cell.gridPos, entry->LayerNum)) : nullptr;
    // An undo may have taken it away since.
    if (block && !onBoard)
        return SetXRayElementListDataSource(cell.gridPos);
    cell.ResetBlockElementData(true);
    cell.tryBlockInPlaceUpdate = true;
    cell.logicalGridPos = cell.gridPos;
    MatchGame::BlockData &data = *cell.selectedBlockData;
    if (block) {
        cell.logicalGridPos = onBoard->GridKey();
        data = *block;
        data.modifiers.clear();
        std::ranges::sort(data.dataFields, std::greater(), &MatchGame::BlockDataField::key);
    } else if (const auto *const modifier = entry->GetElement<ModifierData>())
        data.modifiers = {*modifier};
    else
        cell.selectedTileModel = std::make_shared<MatchGame::TileData>(*entry->GetElement<MatchGame::TileData>());
    xraySettings.variantsInspector->Initialize(cell, *boardInspectorConfig, xraySettings.inspectorContainer.Get(),
                                               this);
}

void BoardInspectorController::OnXRayDeleteBlockElement() {
    const XRayListElement entry = xraySettings.boardElementListView->SelectedItem();
    if (!entry)
        return;
    using CellType = GridCellInfo::ECellType;
    xRayCellInfo.layerType = std::max(entry->LayerNum, 0);
    xRayCellInfo.cellTypeRemoval = entry->IsModifier()    ? CellType::Modifier
                                   : entry->LayerNum >= 0 ? CellType::Block
                                                          : CellType::Tile;
    // As it stands on the board, whatever the inspector has made of it.
    if (const auto *const modifier = entry->GetElement<ModifierData>()) {
        xRayCellInfo.selectedBlockData->modifiers = {*modifier};
        if (!boardInspectorConfig->FindModifierDefInfo(modifier->modifierDefinition.Get()))
            editorConfig->ShowNotifyAutohide("Can't find modifier definition info in config!");
    }
    if (EditBoardElement(xRayCellInfo, ESelectMode::Remove).NoError())
        SetXRayElementListDataSource(xRayCellInfo.gridPos);
}

}
