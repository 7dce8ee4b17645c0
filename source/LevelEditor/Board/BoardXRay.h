#pragma once

#include "LevelEditor/Board/BoardEditorPart.h"
#include "LevelEditor/Board/GridCellInfo.h"

namespace LevelEditor {

class ListViewXRayBlocks;
class VariantsInspectorController;

// Lists the elements that stand on one cell of the board, and copies them to other cells.
class BoardXRay final : public BoardEditorPart {
public:
    void Begin() override;

    // Empty until a cell is clicked.
    const std::optional<Vector2Int> &Position() const { return cell.gridPos; }
    GridCellInfo &Cell() { return cell; }

    void OnXRayClick(const Vector2Int &gridKey);
    void SetXRayElementListDataSource(const std::optional<Vector2Int> &position);
    // Called when the cell may have changed.
    void Refresh() { SetXRayElementListDataSource(cell.gridPos); }
    void OnSelectXRayBlockItem(int index);
    // Renews the choices of the fields, which may have changed in another tab.
    void RenewChoices();
    void OnXRayDeleteBlockElement();

    // Both return false if there is nothing to copy or paste. Copied elements can be pasted until others are copied.
    bool OnCopyBlockAction();
    bool OnPasteBlockAction();
    void OnCancelPasteBlockAction() { copyPasteInfo.Invalidate(); }

    static void Describe(TypeDescription<BoardXRay> type);

private:
    Ref<ListViewXRayBlocks> boardElementListView;
    Ref<VariantsInspectorController> variantsInspector;
    Ref<RectTransform> inspectorContainer;

    GridCellInfo cell;
    CopyPasteInfo copyPasteInfo;
};

}
