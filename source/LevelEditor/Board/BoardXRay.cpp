/*
 * Lists what stands on one cell of the edited board and passes the chosen element to the variants
 * inspector. The methods share `cell`: a click sets its position, a selection loads one element
 * into it, and a deletion reads it to know what to remove. The list holds copies, so it is built
 * again from the board after a change, with the selection kept as close as possible to what it
 * was. Copying takes its elements from this list, and pasting writes them to the cells selected in
 * the overlay.
 */
#include "LevelEditor/Board/BoardXRay.h"

#include "LevelEditor/Board/BoardInspectorController.h"
#include "LevelEditor/Board/ListViewXRayBlocks.h"
#include "LevelEditor/Board/VariantsInspectorController.h"
#include "LevelEditor/Workbench/KeysAndPointer.h"

#include <algorithm>

namespace LevelEditor {

using MatchGame::BlockModel;
using MatchGame::ModifierData;
using MatchGame::StoredBlock;

void BoardXRay::Begin() {
    cell.minimizeVariantInspector = true;
    inspector->Palette().Follow(*variantsInspector);
    boardElementListView->Selected.Add({this, &BoardXRay::OnSelectXRayBlockItem});
    boardElementListView->DeleteClicked.Add({this, &BoardXRay::OnXRayDeleteBlockElement});
}

// The position has to be set before the list is filled, because selecting a row dereferences it.
// The logical position is cleared so that none is left over from the previous cell; selecting a
// row sets it again.
void BoardXRay::OnXRayClick(const Vector2Int &gridKey) {
    cell.gridPos = gridKey;
    cell.logicalGridPos.reset();
    // While a copy can be pasted, Ctrl selects several cells to paste into.
    constexpr std::array control{KeyCode::LeftControl, KeyCode::RightControl};
    const bool adds = inspector->Tools().CopyAndPasteState() == SelectionMenuManager::CopyPasteState::PasteEnabled &&
                      PexlarUtils::GetAnyKeyStillDown(control);
    inspector->Viewer().BoardOverlayMgr()->SelectBlock(gridKey, adds);
    SetXRayElementListDataSource(gridKey);
}

void BoardXRay::SetXRayElementListDataSource(const std::optional<Vector2Int> &position) {
    ListViewXRayBlocks &list = *boardElementListView;
    // The old selection is read before the list is replaced, as it decides which new row is
    // selected at the end.
    const int selectedIndex = list.SelectedIndex();
    const XRayListElement selected = list.SelectedItem();
    std::vector<XRayListElement> entries;
    const MatchGame::BoardController *const edited = inspector->editorBoardController();
    // Without an edited board or a position this is null, and the list becomes empty.
    MatchGame::BoardModel *const board = edited && position ? &edited->Board() : nullptr;
    if (const MatchGame::TileModel *const tile = board ? board->TryGetTileModel(*position) : nullptr) {
        entries.push_back(std::make_shared<XRayListElementInfo>(BoardDrawing::WholeOf(*tile)));
        BoardOverlayManager &overlays = *inspector->Viewer().BoardOverlayMgr();
        if (inspector->SelectMode() == ESelectMode::XRay) {
            overlays.SetSelectorActive(true);
            // Marks the cell only if no cell is marked, so that several cells chosen for pasting
            // stay selected.
            if (overlays.NumSelectorsActive() == 0)
                overlays.SelectBlock(*position, false);
        }
    }
    // Each block is followed by its modifiers, which carry the layer of their block. A tile, a
    // block in layer 0 with two modifiers and a block in layer 2 give five rows: the tile, the
    // block, its two modifiers, and the other block.
    for (int32_t layer = 0; board && layer < board->Size().z; layer++) {
        const BlockModel *const block = board->TryGetBlockModel(Vector3Int(*position, layer));
        if (!block)
            continue;
        const StoredBlock stored = BoardDrawing::WholeOf(*board, *block);
        entries.push_back(std::make_shared<XRayListElementInfo>(stored, layer));
        for (const ModifierData &modifier : stored.modifiers)
            entries.push_back(std::make_shared<XRayListElementInfo>(modifier, layer));
    }
    // Finds the first entry in the layer of `selected`. With alsoKind, both must be modifiers, or neither.
    const auto find = [&](bool alsoKind) {
        const auto found = std::ranges::find_if(entries, [&](const XRayListElement &entry) {
            return selected && entry->LayerNum == selected->LayerNum &&
                   (!alsoKind || entry->IsModifier() == selected->IsModifier());
        });
        return found == entries.end() ? -1 : int(found - entries.begin());
    };
    // Prefers a row of the same layer and kind, then any row of the same layer. Say the rows are
    // the tile, block 0, block 1 and a modifier of block 1, and that modifier is deleted: no
    // modifier matches, so block 1 at index 2 is selected.
    const int same = find(true) >= 0 ? find(true) : find(false);
    const int last = int(entries.size()) - 1;
    list.SetSelectedIndex(-1);
    list.SetDataSource(std::make_shared<ListViewXRayBlocks::Items>(std::move(entries)));
    // This comes before the new selection, whose handler fills the inspector again. If the list is
    // empty, the inspector stays deactivated.
    variantsInspector->Deactivate();
    // With no row in the layer, the old index is kept within the list: if index 2 was selected and
    // two rows remain, index 1 is chosen. If nothing was selected, -1 becomes 0. An empty list is
    // left out because std::clamp needs an upper bound that isn't below the lower one.
    if (last >= 0)
        list.SetSelectedIndex(std::clamp(same >= 0 ? same : selectedIndex, 0, last));
}

void BoardXRay::OnSelectXRayBlockItem(int index) {
    const XRayListElement entry = (*boardElementListView->DataSource())[index];
    const auto *const block = entry->GetElement<StoredBlock>();
    // This is also null for a tile or a modifier, so the test below asks for `block` as well.
    // Listing the cell again can't bring back the missing block, as the new rows come from the
    // board.
    const BlockModel *const onBoard =
        block ? inspector->editorBoardController()->Board().TryGetBlockModel(Vector3Int(*cell.gridPos, entry->LayerNum))
              : nullptr;
    // An undo may have removed the block, so the cell's elements are listed again.
    if (block && !onBoard)
        return SetXRayElementListDataSource(cell.gridPos);
    // Clears what the previous row left in the cell, as each branch below fills in only its own
    // kind of element.
    cell.ResetBlockElementData(true);
    cell.tryBlockInPlaceUpdate = true;
    cell.logicalGridPos = cell.gridPos;
    MatchGame::BlockData &data = *cell.selectedBlockData;
    if (block) {
        // The block's own grid key replaces the clicked cell here, since the two may differ.
        cell.logicalGridPos = onBoard->GridKey();
        data = *block;
        // Modifiers have rows of their own, so the block is shown without them.
        data.modifiers.clear();
        std::ranges::sort(data.dataFields, std::greater(), &MatchGame::BlockDataField::key);
    } else if (const auto *const modifier = entry->GetElement<ModifierData>())
        data.modifiers = {*modifier};
    else
        cell.selectedTileModel = std::make_shared<MatchGame::TileData>(*entry->GetElement<MatchGame::TileData>());
    variantsInspector->Initialize(cell, *boardInspectorConfig, inspectorContainer.Get(), inspector);
}

// Runs the selection handler directly, because the selected index itself doesn't change. Without a
// selected row there is nothing to renew.
void BoardXRay::RenewChoices() {
    if (boardElementListView->SelectedIndex() >= 0)
        OnSelectXRayBlockItem(boardElementListView->SelectedIndex());
}

void BoardXRay::OnXRayDeleteBlockElement() {
    const XRayListElement entry = boardElementListView->SelectedItem();
    if (!entry)
        return;
    using CellType = GridCellInfo::ECellType;
    // A tile has a negative layer, which is raised to 0 here. The tests below therefore read the
    // entry's own layer, not this one.
    cell.layerType = std::max(entry->LayerNum, 0);
    // Modifiers are tested first, since they carry the layer of their block and would otherwise
    // count as blocks.
    cell.cellTypeRemoval = entry->IsModifier()    ? CellType::Modifier
                           : entry->LayerNum >= 0 ? CellType::Block
                                                  : CellType::Tile;
    // Uses the modifier as it stands on the board, without the changes made in the inspector.
    if (const auto *const modifier = entry->GetElement<ModifierData>()) {
        cell.selectedBlockData->modifiers = {*modifier};
        // This only informs the user; the removal is still tried.
        if (!boardInspectorConfig->FindModifierDefInfo(modifier->modifierDefinition.Get()))
            editorConfig->ShowNotifyAutohide("Can't find modifier definition info in config!");
    }
    // If the removal fails, the list and its selection stay as they are.
    if (inspector->Edits().EditBoardElement(cell, ESelectMode::Remove).NoError())
        SetXRayElementListDataSource(cell.gridPos);
}

// --- Copying and pasting ---

bool BoardXRay::OnCopyBlockAction() {
    if (inspector->InEmbeddedConfigWorkflow())
        return false;
    // Drops the earlier copy even if this cell turns out to have nothing to copy. A refusal above
    // leaves it in place.
    copyPasteInfo.Invalidate();
    for (const XRayListElement &entry : *boardElementListView->DataSource()) {
        if (entry->EnableCopy)
            copyPasteInfo.blockList.push_back(*entry);
    }
    return !copyPasteInfo.blockList.empty();
}

bool BoardXRay::OnPasteBlockAction() {
    // MayChange is asked last, so only when there is a board and something to paste.
    if (!inspector->HasBoard() || copyPasteInfo.blockList.empty() || inspector->InEmbeddedConfigWorkflow() ||
        !inspector->MayChange())
        return false;
    // The targets are read at the moment of pasting, so the same copy can go to other cells next
    // time.
    copyPasteInfo.pasteGridPos = inspector->Viewer().BoardOverlayMgr()->GetSelectedBlockPositions();
    inspector->Editor().PasteBoardElements(copyPasteInfo);
    inspector->ApplyEdit();
    inspector->ShowEditedBoard();
    // Lists the last clicked cell again, as it may be one of those pasted into.
    Refresh();
    return true;
}

void BoardXRay::Describe(TypeDescription<BoardXRay> type) {
    type.Base<Component>()
        .Fields<&BoardXRay::boardElementListView, &BoardXRay::variantsInspector, &BoardXRay::inspectorContainer>();
}
DESCRIBED_TYPE(BoardXRay, "LevelEditor.BoardXRay")

}
