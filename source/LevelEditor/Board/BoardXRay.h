#pragma once

#include "LevelEditor/Board/BoardEditorPart.h"
#include "LevelEditor/Board/GridCellInfo.h"

namespace LevelEditor {

class ListViewXRayBlocks;
class VariantsInspectorController;

// What stands on one cell of the board, element by element, and copies of it for others.
class BoardXRay final : public BoardEditorPart {
public:
    void Begin() override;

    // None until a cell was clicked.
    const std::optional<Vector2Int> &Position() const { return cell.gridPos; }
    GridCellInfo &Cell() { return cell; }

    void OnXRayClick(const Vector2Int &gridKey);
    void SetXRayElementListDataSource(const std::optional<Vector2Int> &position);
    // The board has changed there.
    void Refresh() { SetXRayElementListDataSource(cell.gridPos); }
    void OnSelectXRayBlockItem(int index);
    // What the fields choose from may have changed on another page.
    void RenewChoices();
    void OnXRayDeleteBlockElement();

    // False where there is nothing to copy or paste. What is copied stays until the next time.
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
