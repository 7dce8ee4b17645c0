/*
 * Turns pointer events from the board viewer into edits of the board, one stroke at a time. A
 * press resets the stroke's state, the viewer finds the tile that was hit, and DoBoardClickOp
 * updates the palette's brush with position and direction before EditBoardElement places or
 * removes something. Elements with a direction mapping are laid as paths, whose pieces depend on
 * the last steps of the stroke. The brush is shared with the palette, so whatever a path changes
 * in it has to be restored when the stroke ends. The edits reach the undo history through
 * ApplyEdit once a click or drag is complete.
 */
#include "LevelEditor/Board/BoardEdits.h"

#include "Hostside/Window/Input.h"
#include "LevelEditor/Board/BoardInspectorController.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Workbench/KeysAndPointer.h"
#include "LevelEditor/Workbench/NumbersAndTexts.h"

#include <algorithm>

namespace LevelEditor {

using namespace MatchGame;
using CellType = GridCellInfo::ECellType;
using DragState = BoardDragState;
using Context = PexlarError::ErrorContext;

// --- The pointer ---

void BoardEdits::Begin() {
    events = std::make_shared<PexlarBoardViewer::EventSet>();
    events->OnBoardClick = {this, &BoardEdits::DoBoardClickOp};
    events->OnRawClick = {this, &BoardEdits::OnBoardPointerClick};
    events->OnMouseUp = {this, &BoardEdits::OnMouseUp};
    inspector->Viewer().ActivateEventSet(events, true);
}

void BoardEdits::OnDestroyed() {
    // The event set is created in Begin, so it is null if the component goes away before that. The
    // listeners point to this object and must not outlive it.
    if (events)
        events->RemoveAllListeners();
}

void BoardEdits::OnBoardPointerClick(PexlarBoardViewer &viewer, PointerEvent &event) {
    // Both must be cleared before the viewer reports the first cell: leftover keys would make
    // cells of the new stroke look already edited, and a leftover position would give its first
    // cell a direction.
    usedGridKeys.clear();
    lastGridKeyPlaced.reset();
    if (event.button == PointerButton::Right)
        return inspector->SetMode(inspector->SelectMode() == ESelectMode::XRay ? ESelectMode::Place
                                                                               : ESelectMode::XRay);
    constexpr std::array shift{KeyCode::LeftShift, KeyCode::RightShift};
    if (event.button != PointerButton::Left || PexlarUtils::GetAnyKeyStillDown(shift))
        return;
    viewer.CheckBoardClick(event, DragState::None);
}

void BoardEdits::OnMouseUp(PexlarBoardViewer &viewer, PointerEvent &event) {
    // A drag that has edited no cell has moved the board instead, so there is no stroke to end.
    if (event.isDragging && !usedGridKeys.empty())
        viewer.CheckBoardClick(event, DragState::DragEnd);
}

void BoardEdits::DoBoardClickOp(PexlarBoardViewer &viewer, const BoxCollider::Hit *hit, DragState state) {
    const auto *const tile = hit ? hit->collider->GetComponent<TileView>() : nullptr;
    if (!inspector->HasBoard() || inspector->InEmbeddedConfigWorkflow())
        return;
    // In XRay mode a cell that the stroke has already visited falls through to the next check,
    // which returns, so nothing is edited.
    if (inspector->SelectMode() == ESelectMode::XRay && tile &&
        usedGridKeys.insert(GridToHashKey(tile->gridKey)).second)
        return inspector->XRay().OnXRayClick(tile->gridKey);
    if (inspector->SelectMode() != ESelectMode::Place && inspector->SelectMode() != ESelectMode::Remove)
        return;
    GridCellInfo &cell = inspector->Palette().Brush();
    viewer.BoardOverlayMgr()->SetSelectorActive(true);
    cell.dragState = state;
    if (!tile) {
        // Drawing a path changes the brush, so the brush is restored even if the stroke ends outside the board.
        if (cell.EndDragOp())
            cell.RestoreCachedSelectedBlockData();
        return TryFinishDragging(cell, false);
    }
    const Vector2Int gridKey = tile->gridKey;
    // The end of a drag is let through even on a visited cell, because the pointer is usually
    // released over the cell edited last and the stroke must still be finished there.
    if (!usedGridKeys.insert(GridToHashKey(gridKey)).second && state != DragState::DragEnd)
        return;
    cell.gridPos = cell.logicalGridPos = gridKey;
    if (!lastGridKeyPlaced) {
        cell.curDirVector = cell.prevDirVector = cell.initialDirVector = {};
        cell.initialGridPos = gridKey;
    } else {
        // A fast pointer can skip cells, so the step is reduced to a direction: from (2, 3) to (5,
        // 3) the step (3, 0) becomes (1, 0). The skipped cells are not filled in. On release over
        // the last cell the step is (0, 0), and prevDirVector then holds the direction in which
        // the path arrived.
        const Vector2Int step = gridKey - *lastGridKeyPlaced;
        cell.prevDirVector = cell.curDirVector;
        cell.curDirVector = {std::clamp(step.x, -1, 1), std::clamp(step.y, -1, 1)};
        if (cell.initialDirVector == Vector2Int())
            cell.initialDirVector = cell.curDirVector;
    }
    constexpr std::array alt{KeyCode::LeftAlt, KeyCode::RightAlt};
    if (inspector->SelectMode() == ESelectMode::Remove && cell.cellTypeRemoval == CellType::Block &&
        PexlarUtils::GetAnyKeyStillDown(alt)) {
        // With Alt held, only modifiers are to be removed. The change is made on a clone so that
        // the brush's own removal type stays Block for the next cell.
        GridCellInfo modifiers = cell.Clone();
        modifiers.cellTypeRemoval = CellType::Modifier;
        modifiers.selectedBlockData->modifiers.clear();
        EditBoardElement(modifiers, inspector->SelectMode());
    } else
        EditBoardElement(cell, inspector->SelectMode());
    // Set only after the edit, since placing a path needs the previous cell while it handles the
    // present one.
    lastGridKeyPlaced = gridKey;
    if (cell.gridPos == inspector->XRay().Position())
        inspector->XRay().Refresh();
}

// --- Edits ---

PexlarError BoardEdits::EditBoardElement(GridCellInfo &cell, ESelectMode mode) {
    // A refusal by the block lists goes into placeable and leaves result without an error. The
    // stroke is then still finished, only the hook is skipped and the user notified, whereas an
    // error in result returns early.
    PexlarError placeable(Context::AddElement), result;
    if (mode == ESelectMode::Place) {
        if (HandleSpecialPlacementBehavior(cell, result) && IsBlockPlaceable(cell, placeable) && !cell.EndDragOp())
            result = inspector->Editor().PlaceBoardElement(cell);
    } else if (mode == ESelectMode::Remove) {
        if (!cell.EndDragOp())
            result = inspector->Editor().RemoveBoardElement(cell);
    } else
        result = {Context::EditElement, PexlarError::ErrorType::Exception, "Invalid mode"};
    if (!result.NoError()) {
        result.ShowNotification(*editorConfig);
        return result;
    }
    inspector->Viewer().BoardOverlayMgr()->SelectBlock(cell.gridPos.value_or(cell.GridPosForEdit()), true);
    TryFinishDragging(cell, true);
    const PexlarConfigBoardInspector::RPCs &hooks = boardInspectorConfig->rpcDefs;
    // Any mode other than Place is Remove here, because an invalid one has already returned with
    // an error.
    const PexlarFuncRPC &hook = mode == ESelectMode::Place ? hooks.AddBlockCallback : hooks.RemoveBlockCallback;
    // The game's hook for added or removed blocks is called after the change.
    if (hook.IsValid() && placeable.NoError() && !cell.EndDragOp())
        hook.ExecuteStatic({ToValue(inspector), Value::Box(std::make_shared<GridCellInfo>(cell))})
            .ShowNotification(*editorConfig);
    placeable.ShowNotification(*editorConfig);
    return result;
}

static bool IsSame(const StoredBoard &a, const StoredBoard &b) {
    return std::tie(a.layers, a.tileRows, a.blocks, a.tiles) == std::tie(b.layers, b.tileRows, b.blocks, b.tiles);
}

void BoardEdits::TryFinishDragging(const GridCellInfo &cell, bool clickedBoardViewer) {
    BoardOverlayManager &overlays = *inspector->Viewer().BoardOverlayMgr();
    // On the board, only a drag in progress waits for more cells; a single click is finished at
    // once. Off the board, only the end of a drag with an active selector counts.
    if (clickedBoardViewer ? cell.dragState == DragState::Dragging
                           : !cell.EndDragOp() || overlays.NumSelectorsActive() == 0)
        return;
    overlays.DisableAllSelectors();
    overlays.SetSelectorActive(false);
    // A stroke that has left the board as it was adds no step to undo.
    if (!cell.EndDragOp() || !IsSame(inspector->Editor().Store(), inspector->BoardState()->boardModel))
        inspector->ApplyEdit();
    inspector->ShowEditedBoard();
}

bool BoardEdits::IsBlockPlaceable(const GridCellInfo &cell, PexlarError &error) {
    if (cell.cellTypePlacement != CellType::Block && cell.cellTypePlacement != CellType::Modifier)
        return true;
    const BlockData &data = *cell.selectedBlockData;
    const NamedAsset *element = data.blockDefinition.Get();
    const VariantDefinition *variant =
        data.blockDefinition ? data.blockDefinition->TryGetVariant(data.FirstVariantIndex()) : nullptr;
    // A brush without a block but with modifiers is checked by its first modifier, whose variant
    // then also gives the size.
    if (!element && !data.modifiers.empty()) {
        element = data.modifiers.front().modifierDefinition.Get();
        variant = data.modifiers.front().modifierDefinition->Variant();
    }
    if (!element)
        return true;
    const auto refuse = [&](std::string_view reason) {
        error.SetException(reason);
        return false;
    };
    const auto listOf = [&](const Blocklist::Names &lists) -> const std::vector<std::string> * {
        const auto found = lists.find(element->Name());
        return found == lists.end() ? nullptr : &found->second;
    };
    const auto *const black = listOf(boardInspectorConfig->blockList.blacklist);
    const auto *const white = listOf(boardInspectorConfig->blockList.whitelist);
    if (black && white)
        return refuse(element->Name() + " in Blacklist and Whitelist");
    // From here on exactly one of the two lists is set, which the loop below relies on.
    if (!black && !white)
        return true;

    const BoardModel &board = inspector->editorBoardController()->Board();
    const Vector2Int size = variant ? variant->gridSize : Vector2Int::One;
    for (int32_t layer = 0; layer < board.Size().z; layer++) {
        std::vector<std::string_view> present;
        const BlockModel *last = nullptr;
        for (const Vector2Int &offset : GridCells(size)) {
            // Rows of the footprint run towards smaller y: for position (3, 5) the offset (1, 1)
            // reads cell (4, 4).
            const Vector2Int place = cell.GridPosForEdit() + Vector2Int(offset.x, -offset.y);
            if (const BlockModel *const block = board.TryGetBlockModel(Vector3Int(place, layer))) {
                present.push_back(block->name.Text());
                last = block;
            }
        }
        if (last) {
            for (const ModifierVariant &modifier : last->modifiers)
                present.push_back(modifier.name.Text());
        }
        // One match decides: a blacklisted name refuses the element, while a single whitelisted
        // name on any layer is enough to allow it.
        for (const std::string_view name : present) {
            if (black && std::ranges::count(*black, name))
                return refuse("Can't place because of blacklist");
            if (white && std::ranges::count(*white, name))
                return true;
        }
    }
    // Without a match a blacklist allows the element and a whitelist refuses it, so a whitelisted
    // element can't go on empty cells.
    return !white || refuse("Can't place because of whitelist");
}

// --- Paths ---

void BoardEdits::CallPathHook(const GridCellInfo &cell, BlockType type, const VariantDefinition *variant) const {
    const DirectionToVariantMaps &maps = boardInspectorConfig->boardInspectorUiSettings.directionVariantMapping;
    if (const PexlarFuncRPC *const hook = maps.GetCustomRPC(cell.selectedBlockData->blockDefinition->Name()))
        hook->ExecuteStatic({Value(int32_t(type)), Value::Box(std::make_shared<GridCellInfo>(cell)),
                             ToValue(const_cast<VariantDefinition *>(variant))});
}

void BoardEdits::PlaceVariant(GridCellInfo &cell, const VariantDefinition &variant, BlockType type,
                              PexlarError &error) {
    // The hook runs before the variant is written into the brush. The brush keeps that variant
    // afterwards, until the cached selection is restored.
    CallPathHook(cell, type, &variant);
    BlockData &data = *cell.selectedBlockData;
    data.variants.front().variantIndex = variant.index;
    data.variants.front().dataFields = variant.dataFields;
    error = inspector->Editor().PlaceBoardElement(cell);
}

// Places the pieces of a path along the stroke. Returns true if the caller is to place the element instead.
bool BoardEdits::HandleSpecialPlacementBehavior(GridCellInfo &cell, PexlarError &error) {
    const DirectionToVariantMaps &maps = boardInspectorConfig->boardInspectorUiSettings.directionVariantMapping;
    const BlockData &data = *cell.selectedBlockData;
    error = Context::EditElement;
    const std::string name =
        cell.cellTypePlacement == CellType::Block && data.blockDefinition ? data.blockDefinition->Name() : "";
    const Vector2Int none;
    // The first cell of a stroke has no direction yet, so the element is placed there as it is.
    // The second cell's step decides which piece replaces it.
    if (name.empty() || !maps.HasBlockName(name) || (cell.curDirVector == none && !cell.EndDragOp()))
        return true;
    // Returns false only if no variant is mapped; a failed placement returns true and shows up in
    // error.
    const auto tryPlace = [&](std::vector<Vector2Int> steps, BlockType type, const std::optional<Vector2Int> &place) {
        const VariantDefinition *const variant = maps.GetVariantDef(name, steps, type);
        if (!variant)
            return false;
        cell.logicalGridPos = place;
        PlaceVariant(cell, *variant, type, error);
        return true;
    };
    if (!cell.EndDragOp()) {
        // Example: a stroke goes (2, 3), (3, 3), (3, 4). At (3, 3) a Body for (1, 0) is placed,
        // then a Start at (2, 3). At (3, 4) a Body for (0, 1) is placed, and (3, 3) is replaced by
        // the corner piece for (1, 0) followed by (0, 1).
        const bool isFirstStep = cell.prevDirVector == none;
        if (!maps.GetVariantDef(name, {cell.curDirVector}, BlockType::Body))
            return false;
        // Must come before the first piece is placed, as that overwrites the variant the user
        // selected.
        if (isFirstStep)
            cell.CacheSelectedBlockData();
        tryPlace({cell.curDirVector}, BlockType::Body, cell.logicalGridPos);
        if (!error.NoError())
            return false;
        if (isFirstStep) {
            if (!tryPlace({cell.curDirVector}, BlockType::Start, lastGridKeyPlaced)) {
                // Without a Start variant the first cell gets the Body variant that the brush
                // holds from the placement just made.
                cell.logicalGridPos = lastGridKeyPlaced;
                CallPathHook(cell, BlockType::Start, nullptr);
                error = inspector->Editor().PlaceBoardElement(cell);
            }
        } else if (cell.curDirVector != cell.prevDirVector)
            tryPlace({cell.prevDirVector, cell.curDirVector}, BlockType::Body, lastGridKeyPlaced);
        return false;
    }
    // If the pointer is released over the last edited cell, beyond is (0, 0). It differs when the
    // release is over another cell, such as the start of a loop, which was skipped during the drag
    // as already visited.
    const Vector2Int end = lastGridKeyPlaced.value_or(*cell.gridPos), beyond = *cell.gridPos - end;
    if (!tryPlace({cell.prevDirVector}, BlockType::End, end) && beyond != cell.prevDirVector)
        tryPlace({cell.prevDirVector, beyond}, BlockType::End, end);
    // Closes a loop. For a stroke (2, 3), (3, 3), (3, 4), (2, 4) released on (2, 3), beyond is (0,
    // -1) and the first step was (1, 0), so the start cell gets the piece joining these two.
    if (error.NoError() && cell.gridPos == cell.initialGridPos)
        tryPlace({beyond, cell.initialDirVector}, BlockType::End, cell.initialGridPos);
    cell.RestoreCachedSelectedBlockData();
    return false;
}

void BoardEdits::Describe(TypeDescription<BoardEdits> type) { type.Base<Component>(); }
DESCRIBED_TYPE(BoardEdits, "LevelEditor.BoardEdits")

}
