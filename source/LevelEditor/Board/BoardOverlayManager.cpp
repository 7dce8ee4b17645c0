/*
 * Draws the editor's aids over a board and keeps track of the selected cells. Redraw takes flags
 * and rebuilds or hides each kind of aid under its own parent object, so that one kind can be
 * replaced without touching the others. Headers and spawner marks are made anew each time, grid
 * cells only when the size changes, and selectors are hidden and used again. The selection has no
 * list of its own: the active selector objects are the selection, and their positions tell the
 * cells. Initialize has to run first, as the drawing uses the configuration and cell size that it
 * stores.
 */
#include "LevelEditor/Board/BoardOverlayManager.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/Instantiate.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Workbench/SceneTree.h"

#include <cmath>

namespace LevelEditor {

using MatchGame::Directions;
using MatchGame::TileModel;

void EditorSpawnerGridCell::Describe(TypeDescription<EditorSpawnerGridCell> type) {
    type.Base<Component>()
        .Fields<&EditorSpawnerGridCell::text, &EditorSpawnerGridCell::mark, &EditorSpawnerGridCell::underline>();
}
DESCRIBED_TYPE(EditorSpawnerGridCell, "LevelEditor.EditorSpawnerGridCell")

void BoardOverlayManager::Initialize(PexlarConfig &config) {
    boardInspectorConfig = config.GetConfig<PexlarConfigBoardInspector>();
    cellSize = boardInspectorConfig->overlaySettings.gridCellSize;
    // An overlay that excludes others gets a parent named after its function, while those that can
    // be seen together share one parent. The search by name keeps a parent from being created
    // twice.
    for (const OverlayEntry &entry : boardInspectorConfig->overlaySettings.overlayEntries) {
        const std::string name =
            entry.mutex ? entry.func.funcName : std::string(COMMON_BLOCK_ELEMENT_OVERLAY_MOUNTNAME);
        if (!boardElementsOverlay->Find(name))
            SceneObject::New(name, boardElementsOverlay.Get());
    }
}

// A kind whose flag is missing is removed or hidden. EditMode, 55, is 1 + 2 + 4 + 16 + 32 and so
// hides the selectors; XRayMode, 63, adds the 8 that shows them. Of PlayMode, 97 = 1 + 32 + 64,
// only the headers matter here.
void BoardOverlayManager::Redraw(const BoardModel &board, int32_t flags) {
    PexlarUtils::DestroyChildrenImmediate(*rowColumnHeaders);
    if (flags & RowColumnHeaders)
        DrawHeaders(board);
    // The grid cells depend only on the size of the board, so they are only drawn again if it has changed.
    const Vector2Int size = flags & GridCells ? board.GridSize() : Vector2Int();
    // Without the GridCells flag the wanted size is zero, which differs from that of any drawn
    // grid and so removes its cells.
    if (cells.Size() != size)
        DrawGridCells(size);
    PexlarUtils::DestroyChildrenImmediate(*spawners);
    if (flags & Spawners)
        DrawSpawners(board);
    // Only the parent is switched, so the selected cells are remembered while the selection is out
    // of sight.
    selectors->Host()->SetActive(flags & Selectors);
    boardElementsOverlay->Host()->SetActive(flags & BoardElements);
}

void BoardOverlayManager::Clear() {
    PexlarUtils::DestroyChildrenImmediate(*rowColumnHeaders);
    PexlarUtils::DestroyChildrenImmediate(*spawners);
    // An empty grid also resets the stored size. The next board then gets new cells even if it is
    // as large as the last one, and ColliderAt finds nothing until then.
    DrawGridCells({});
    selectors->Host()->SetActive(false);
    boardElementsOverlay->Host()->SetActive(false);
}

// --- Headers, grid and spawners ---

static Vector2Int Upstream(const TileModel &tile) {
    // Points to where the blocks come from: if a spawner moves them by (0, -1), this is (0, 1).
    return Directions::GetVector(Directions::GetOpposite(tile.spawnerDirection));
}

void BoardOverlayManager::AddHeader(const std::string &name, const Vector2 &position, int32_t number) {
    Label *const header = Instantiate(textTemplate, rowColumnHeaders.Get());
    header->SetName(name);
    header->GetTransform()->SetLocalPosition(Vector3(position));
    header->SetText(ToText(number));
}

void BoardOverlayManager::DrawHeaders(const BoardModel &board) {
    // Positions are cell centres, counted from the first cell at 0. With a cell size of 1 and 8
    // columns, row numbers stand at -1.2 and 8.2, both 1.2 from the nearest centre.
    constexpr float gap = 0.2f;
    const Vector2Int size = board.GridSize();
    // Each row and column has its number at both ends, except where the mark of a spawner already shows it.
    const auto isFree = [&](int32_t x, int32_t y, bool isRow) {
        const TileModel &tile = board.GetTileModel({x, y});
        // A spawner takes the place of a row number only if its blocks come from the side, and
        // that of a column number only if they come from above or below.
        return !tile.spawnerFactory || (isRow ? Upstream(tile).x == 0 : Upstream(tile).x != 0);
    };
    for (int32_t y = 0; y < size.y; y++) {
        if (isFree(0, y, true))
            AddHeader("rowA" + ToText(y), {-(cellSize + gap), cellSize * float(y)}, y);
        if (isFree(size.x - 1, y, true))
            AddHeader("rowB" + ToText(y), {cellSize * float(size.x) + gap, cellSize * float(y)}, y);
    }
    for (int32_t x = 0; x < size.x; x++) {
        if (isFree(x, 0, false))
            AddHeader("colA" + ToText(x), {cellSize * float(x), -(cellSize + gap)}, x);
        if (isFree(x, size.y - 1, false))
            AddHeader("colB" + ToText(x), {cellSize * float(x), cellSize * float(size.y)}, x);
    }
}

void BoardOverlayManager::DrawGridCells(const Vector2Int &size) {
    PexlarUtils::DestroyChildrenImmediate(*boardGridCells);
    // The grid of references is replaced together with the objects, so that it never refers to
    // cells that were just destroyed.
    cells = MatchGame::Grid<Ref<MatchGame::TileView>>(size);
    for (const Vector2Int &gridKey : MatchGame::GridCells(size)) {
        MatchGame::TileView *const cell = Instantiate(boardCellTemplate, boardGridCells.Get());
        // The row comes first in the name: the cell at x = 3, y = 1 is "r1_c3".
        cell->SetName(Format("r{0}_c{1}", gridKey.y, gridKey.x));
        cell->gridKey = gridKey;
        cell->GetTransform()->SetLocalPosition(Vector3(Vector2(gridKey) * cellSize));
        cells[gridKey] = cell;
    }
}

BoxCollider *BoardOverlayManager::ColliderAt(const Vector2Int &gridKey) const {
    const MatchGame::TileView *const cell = MatchGame::IsInside(gridKey, cells.Size()) ? cells[gridKey].Get() : nullptr;
    return cell ? cell->GetComponent<BoxCollider>() : nullptr;
}

// Puts one mark beside each tile that has a spawner, on its upstream side. The mark's text, colour
// and transparency are worked out from the neighbouring place there.
void BoardOverlayManager::DrawSpawners(const BoardModel &board) {
    constexpr float overBlocks = 0.3f, besideBlocks = 0.7f;
    const BoardInspectorOverlaySettings &settings = boardInspectorConfig->overlaySettings;
    for (const TileModel &tile : board.Tiles()) {
        if (!tile.spawnerFactory)
            continue;
        const Vector2Int upstream = Upstream(tile), place = tile.gridKey + upstream;
        const bool isInside = MatchGame::IsInside(place, board.GridSize());
        const bool isSideways = upstream.y == 0;
        // Tests only the axis along which the blocks move. On a board 8 wide, a tile at (7, 2) fed
        // from the right has its place at x = 8, which is outside, so the mark stands beside the
        // board and shows the row, 2. Within the board it shows "S".
        const bool isBeside =
            !MatchGame::IsInside(isSideways ? Vector2Int(place.x, 0) : Vector2Int(0, place.y), board.GridSize());
        Color color = Color::White;
        if (!settings.IsDefaultSpawner(tile.spawnerFactory->Name()))
            settings.TryGetSpawnerOverlayColor(Type::OfObject(*tile.spawnerFactory).Name(), color);
        color.a = besideBlocks;
        // A block on any layer of that place makes the mark fainter, 0.3 instead of 0.7, so that
        // the block can still be seen. Outside the board there is nothing to cover, and the loop
        // does not run.
        for (int32_t z = 0; isInside && z < board.Size().z; z++) {
            if (board.HasBlockModel(Vector3Int(place, z)))
                color.a = overBlocks;
        }
        EditorSpawnerGridCell *const mark = Instantiate(spawnerTemplate, spawners.Get());
        mark->SetName(Format("spawner{0}_{1}", tile.gridKey.x, tile.gridKey.y));
        mark->gridKey = tile.gridKey;
        mark->GetTransform()->SetLocalPosition(Vector3(Vector2(tile.gridKey) * cellSize + Vector2(upstream)));
        mark->Text()->SetText(isBeside ? ToText(isSideways ? tile.gridKey.y : tile.gridKey.x) : "S");
        mark->Underline()->SetActive(tile.canHarvest);
        mark->Mark()->SetColor(color);
    }
}

// --- The selection ---

static Vector2Int CellOf(const Transform &selector) { return Math::RoundToInt(selector.LocalPosition().XY()); }

// Returns the renderer of the selector concerned, which is hidden if this call has deselected the
// cell. Selectors are created only when no hidden one is left.
SpriteRenderer *BoardOverlayManager::SelectBlock(const Vector2Int &gridKey, bool multiSelect) {
    if (!multiSelect)
        DisableAllSelectors();
    Transform *chosen = nullptr;
    for (Transform *selector : selectors->Children()) {
        const bool isShown = selector->Host()->IsActiveSelf();
        if (multiSelect && isShown && CellOf(*selector) == gridKey) {
            selector->Host()->SetActive(false);
            return selector->GetComponent<SpriteRenderer>();
        }
        // Remembers the first hidden selector but keeps searching, because a later one may already
        // mark this cell and must then be switched off.
        if (!chosen && !isShown)
            chosen = selector;
    }
    if (!chosen)
        chosen = Instantiate(selectorTemplate, selectors.Get())->GetTransform();
    chosen->Host()->SetActive(true);
    // The position is the grid cell itself, not scaled by the cell size, since CellOf rounds it
    // back to a cell. The depth stays as the selector has it.
    chosen->SetLocalPosition({float(gridKey.x), float(gridKey.y), chosen->LocalPosition().z});
    auto *const mark = chosen->GetComponent<SpriteRenderer>();
    // Callers receive the renderer and may colour it, so a selector that is used again needs its
    // colour set back.
    mark->SetColor(boardInspectorConfig->overlaySettings.selectorColor);
    return mark;
}

void BoardOverlayManager::DisableAllSelectors() {
    for (Transform *selector : selectors->Children())
        selector->Host()->SetActive(false);
}

// The order is that of the selector objects, not that in which the cells were selected, because
// hidden selectors are used again.
std::vector<Vector2Int> BoardOverlayManager::GetSelectedBlockPositions() const {
    std::vector<Vector2Int> positions;
    for (const Transform *selector : selectors->Children()) {
        if (selector->Host()->IsActiveSelf())
            positions.push_back(CellOf(*selector));
    }
    return positions;
}

void BoardOverlayManager::Describe(TypeDescription<BoardOverlayManager> type) {
    using Self = BoardOverlayManager;
    type.Base<Component>()
        .Fields<&Self::rowColumnHeaders, &Self::selectors, &Self::boardGridCells, &Self::spawners,
                &Self::boardElementsOverlay, &Self::textTemplate, &Self::selectorTemplate, &Self::boardCellTemplate,
                &Self::spawnerTemplate>();
}
DESCRIBED_TYPE(BoardOverlayManager, "LevelEditor.BoardOverlayManager")

}
