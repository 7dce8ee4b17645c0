#pragma once

#include "Hostside/Drawing/Camera.h"
#include "Hostside/Drawing/SpriteRenderer.h"
#include "Hostside/Physics/BoxCollider.h"
#include "Hostside/Text/Label.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"
#include "MatchGame/Presentation/Views/TileViews.h"

namespace LevelEditor {

class PexlarConfig;

// Marks a tile that has a spawner, on the side from which blocks come.
class EditorSpawnerGridCell final : public Component {
public:
    Vector2Int gridKey;

    Label *Text() const { return text.Get(); }
    SpriteRenderer *Mark() const { return mark.Get(); }
    SceneObject *Underline() const { return underline.Get(); }
    static void Describe(TypeDescription<EditorSpawnerGridCell> type);

private:
    Ref<Label> text;
    Ref<SpriteRenderer> mark;
    // Visible if the spawner's blocks come from the neighbouring board.
    Ref<SceneObject> underline;
};

// All that the editor lays over a board: the numbers of its rows and columns, cells that can be clicked also where the
// board has a hole, marks for spawners, and the selection.
class BoardOverlayManager final : public Component {
public:
    using BoardModel = MatchGame::BoardModel;
    // What to redraw, as bits.
    enum ERedrawFlags : int32_t {
        RowColumnHeaders = 1,
        GridCells = 2,
        Spawners = 4,
        Selectors = 8,
        BoardElements = 16,
        GoalViewSet = 32,
        LiquidView = 64,
        EditMode = 55,
        XRayMode = 63,
        PlayMode = 97,
        Invalid = -1
    };

    // Passed to the functions that draw the configured overlays.
    struct BoardElementOverlayContext {
        const BoardModel *boardModel = nullptr;
        std::function<bool(int32_t layer)> hideLayerDelegate;
        const MatchGame::BoardStateDefinition *boardStateDef = nullptr;
        std::vector<std::string> funcData;

        // Whether the layer is hidden. Without a delegate, all layers are.
        bool IsHideLayer(int32_t layer) const { return !hideLayerDelegate || hideLayerDelegate(layer); }
    };
    using OverlayEntry = BoardInspectorOverlaySettings::OverlayEntry;
    // The overlays drawn so far, by the hash keys of their cells. If a second OverlayEntry draws on a cell, it changes
    // the overlay that is there.
    using UsedGridKeys = std::map<int32_t, Ref<BoardElementOverlay>>;

    // The name of the object that holds the overlays that can be seen together.
    static constexpr std::string_view COMMON_BLOCK_ELEMENT_OVERLAY_MOUNTNAME = "commonMount";

    void Initialize(PexlarConfig &config);
    void Redraw(const BoardModel &board, int32_t flags);
    // Called when there is no board any more.
    void Clear();

    // Selects the cell. Without multiSelect all other cells are deselected; with it, a second call deselects the cell.
    SpriteRenderer *SelectBlock(const Vector2Int &gridKey, bool multiSelect);
    void DisableAllSelectors();
    std::vector<Vector2Int> GetSelectedBlockPositions() const;
    int32_t NumSelectorsActive() const { return int32_t(GetSelectedBlockPositions().size()); }
    void SetSelectorActive(bool active) { selectors->Host()->SetActive(active); }

    // Draws the overlays that are switched on. Each OverlayEntry names the function that draws it: a member of this
    // class or, if the name has a namespace, a hook. A hook gets a std::shared_ptr<BoardElementOverlayContext>, the
    // Transform to draw under as a Ref, a std::shared_ptr<UsedGridKeys> and a std::shared_ptr<OverlayEntry>.
    void RedrawBoardElementOverlays(const BoardElementOverlayContext &context);
    // Returns the cell's existing overlay, or creates one.
    BoardElementOverlay &CreateBoardElementOverlay(const Vector2Int &gridKey, UsedGridKeys &usedGridKeys,
                                                   Transform &mount, const OverlayEntry &entry);
    // Whether an overlay of this priority may be drawn on the cell.
    static bool ShouldShowGridKey(const Vector2Int &gridKey, const UsedGridKeys &usedGridKeys, int32_t priority);

    // The cell's collider, which the pointer hits; null outside the board.
    BoxCollider *ColliderAt(const Vector2Int &gridKey) const;

    static void Describe(TypeDescription<BoardOverlayManager> type);

private:
    // The arguments of this class's functions that draw overlays.
    struct Drawing {
        const BoardElementOverlayContext &context;
        Transform &mount;
        UsedGridKeys &usedGridKeys;
        const OverlayEntry &entry;
    };
    using DataFieldKey = MatchGame::BlockDataField::Key;
    using Member = void (BoardOverlayManager::*)(const Drawing &drawing);
    static const std::map<std::string_view, Member> members;

    void DoOverlayTileGravity(const Drawing &drawing);
    void DoOverlayTileFallThrough(const Drawing &drawing);
    void DoOverlayTileSpawnZone(const Drawing &drawing);
    void DoOverlayTileSeekerPriority(const Drawing &drawing);
    void DoOverlayNoShuffle(const Drawing &drawing);
    void DoOverlayLayerAndVariant(const Drawing &drawing);
    void DoOverlayPortalId(const Drawing &drawing);
    void DoOverlaySequenceId(const Drawing &drawing);
    void DoOverlayPieceSwapper(const Drawing &drawing);
    void DoOverlayAbstractsBlock(const Drawing &drawing);
    void DoOverlayDirBlock(const Drawing &drawing);
    void DoOverlayRabbitType(const Drawing &drawing);
    void DoOverlayConveyorBeltConfig(const Drawing &drawing);

    // Writes the text that textOf returns for each tile. Tiles with an empty text get no overlay.
    void DoOverlayTileModel(const Drawing &drawing,
                            const std::function<std::string(const MatchGame::TileModel &tile)> &textOf);
    void DrawBeltEnd(const Drawing &drawing, const MatchGame::BlockDefinition &belt, const Vector2Int &gridKey,
                     bool isFinish, int32_t index);
    void DrawArrow(const Drawing &drawing, const Vector2Int &gridKey, MatchGame::Directions::Key direction);
    void _DoOverlayDataField(const Drawing &drawing, DataFieldKey key, std::string_view prefix, bool showAsFlag = false,
                             const std::function<std::string(int32_t value)> &textOf = {});
    BoardElementOverlay &Write(const Drawing &drawing, const Vector2Int &gridKey, std::string_view text);

    void DrawHeaders(const BoardModel &board);
    void DrawGridCells(const Vector2Int &size);
    void DrawSpawners(const BoardModel &board);
    void AddHeader(const std::string &name, const Vector2 &position, int32_t number);

    Ref<Transform> rowColumnHeaders;
    Ref<Transform> selectors;
    Ref<Transform> boardGridCells;
    Ref<Transform> spawners;
    Ref<Transform> boardElementsOverlay;
    Ref<Label> textTemplate;
    Ref<SpriteRenderer> selectorTemplate;
    Ref<MatchGame::TileView> boardCellTemplate;
    Ref<EditorSpawnerGridCell> spawnerTemplate;

    Ref<PexlarConfigBoardInspector> boardInspectorConfig;
    float cellSize = 1;
    MatchGame::Grid<Ref<MatchGame::TileView>> cells;
};

}
