#pragma once

#include "LevelEditor/Board/BoardEditorPart.h"
#include "LevelEditor/Board/PexlarBoardViewer.h"

#include <set>

namespace LevelEditor {

// Edits the board when the user clicks on it or draws a stroke over it.
class BoardEdits final : public BoardEditorPart {
public:
    using BlockType = DirectionToVariantMaps::BlockType;

    void Begin() override;
    PexlarError EditBoardElement(GridCellInfo &cell, ESelectMode mode);

    void OnBoardPointerClick(PexlarBoardViewer &viewer, PointerEvent &event);
    void OnMouseUp(PexlarBoardViewer &viewer, PointerEvent &event);
    void DoBoardClickOp(PexlarBoardViewer &viewer, const BoxCollider::Hit *hit, BoardDragState state);

    static void Describe(TypeDescription<BoardEdits> type);

private:
    void OnDestroyed() override;
    void TryFinishDragging(const GridCellInfo &cell, bool clickedBoardViewer);
    bool HandleSpecialPlacementBehavior(GridCellInfo &cell, PexlarError &error);
    void CallPathHook(const GridCellInfo &cell, BlockType type, const MatchGame::VariantDefinition *variant) const;
    void PlaceVariant(GridCellInfo &cell, const MatchGame::VariantDefinition &variant, BlockType type,
                      PexlarError &error);
    bool IsBlockPlaceable(const GridCellInfo &cell, PexlarError &error);

    std::shared_ptr<PexlarBoardViewer::EventSet> events;
    // The cells that the current stroke has edited. A stroke edits each cell only once.
    std::set<int32_t> usedGridKeys;
    std::optional<Vector2Int> lastGridKeyPlaced;
};

}
