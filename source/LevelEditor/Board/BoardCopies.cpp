/*
 * Applies edits that reach beyond one element: pasting copied x-ray elements, switching block
 * remaps and running the finalize mechanic. Pasting and painting change the board first, then call
 * ApplyEdit, ShowEditedBoard and the refill of the x-ray list in that order, so the list shows the
 * board after the edit. Copying fills copyPasteInfo, which a later paste reads.
 */
#include "LevelEditor/Board/BoardInspectorController.h"
#include "LevelEditor/Board/ListViewXRayBlocks.h"
#include "MatchGame/Mechanics/Turn/FinalizeBoard.h"

#include <chrono>

// Changes of many cells at once.
namespace LevelEditor {

// --- Copies of what stands on a cell ---

bool BoardInspectorController::OnCopyBlockAction() {
    if (InEmbeddedConfigWorkflow())
        return false;
    copyPasteInfo.Invalidate();
    for (const XRayListElement &entry : *xraySettings.boardElementListView->DataSource()) {
        if (entry->EnableCopy)
            copyPasteInfo.blockList.push_back(*entry);
    }
    return !copyPasteInfo.blockList.empty();
}

bool BoardInspectorController::OnPasteBlockAction() {
    if (!editor || copyPasteInfo.blockList.empty() || InEmbeddedConfigWorkflow())
        return false;
    // The targets are read when pasting, not when copying, so the selection may change in between.
    copyPasteInfo.pasteGridPos = boardViewer->BoardOverlayMgr()->GetSelectedBlockPositions();
    editor->PasteBoardElements(copyPasteInfo);
    ApplyEdit();
    ShowEditedBoard();
    SetXRayElementListDataSource(xRayCellInfo.gridPos);
    return true;
}

// --- The whole board ---

void BoardInspectorController::OnToggleBlockRemap(bool enable) {
    for (const MatchGame::BlockRemap &remap : boardInspectorConfig->blockRemapGroup.list) {
        // Both blocks of a remap are dereferenced below, so incomplete ones are skipped.
        if (!editor || !remap.IsComplete())
            continue;
        if (enable)
            editor->Board().AddBlockDefinitionRemapping(*remap.origBlock, *remap.newBlock);
        else
            editor->Board().RemoveBlockDefinitionRemapping(*remap.origBlock, *remap.newBlock);
    }
}

void BoardInspectorController::OnPaintBoard() {
    if (!editor || InEmbeddedConfigWorkflow())
        return;
    const MatchGame::BoardStateDefinition &state = *BoardState();
    if (!state.boardDefinition || !state.boardDefinition->finalizeMechanicDefinition)
        return (void)editorConfig->ShowNotifyAutohide("Finalize mechanic not set!");
    auto *const colors = boardController->GetSimulator().GetMechanic<MatchGame::FinalizeBoard>();
    if (!colors)
        return;
    // A new seed from the clock, narrowed to 32 bits, lets the board's random numbers differ from
    // one painting to the next.
    editor->Board().random.Seed(int32_t(std::chrono::system_clock::now().time_since_epoch().count()));
    // The other mechanics of a start belong to the game.
    MatchGame::Queue unseen(MatchGame::Queue::Sink::None);
    colors->Finalize(unseen);
    ApplyEdit();
    ShowEditedBoard();
    if (curSelectMode == ESelectMode::XRay)
        SetXRayElementListDataSource(xRayCellInfo.gridPos);
}

}
