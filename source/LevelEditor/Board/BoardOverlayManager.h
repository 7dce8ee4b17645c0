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
    // Where blocks come from the board beside this one.
    Ref<SceneObject> underline;
};

// All that the editor lays over a board: the numbers of its rows and columns, cells that can be clicked also where the
// board has a hole, marks for spawners, and the selection.
class BoardOverlayManager final : public Component {
public:
    using BoardModel = MatchGame::BoardModel;
    // Bits.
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

    // What is drawn for one entry of the configuration.
    struct BoardElementOverlayContext {
        const BoardModel *boardModel = nullptr;
        std::function<bool(int32_t layer)> hideLayerDelegate;
        const MatchGame::BoardStateDefinition *boardStateDef = nullptr;
        std::vector<std::string> funcData;

        // Without somebody to ask, all are.
        bool IsHideLayer(int32_t layer) const { return !hideLayerDelegate || hideLayerDelegate(layer); }
    };
    using OverlayEntry = BoardInspectorOverlaySettings::OverlayEntry;
    // By cell: each has one at most for the mutually exclusive entries, and one for all others.
    using UsedGridKeys = std::map<int32_t, Ref<BoardElementOverlay>>;

    // The mount of all entries that can be seen together.
    static constexpr std::string_view COMMON_BLOCK_ELEMENT_OVERLAY_MOUNTNAME = "commonMount";

    void Initialize(PexlarConfig &config);
    void Redraw(const BoardModel &board, int32_t flags);
    // Without a board there is nothing to tell.
    void Clear();

    // Without multiSelect it is the only one. With it, a second time deselects.
    SpriteRenderer *SelectBlock(const Vector2Int &gridKey, bool multiSelect);
    void DisableAllSelectors();
    std::vector<Vector2Int> GetSelectedBlockPositions() const;
    int32_t NumSelectorsActive() const { return int32_t(GetSelectedBlockPositions().size()); }
    void SetSelectorActive(bool active) { selectors->Host()->SetActive(active); }

    // Draws the entries that are switched on. One without a namespace names a member of this; a hook of the game gets
    // (context, mount, used cells, entry), the last three as std::shared_ptr or references to objects.
    void RedrawBoardElementOverlays(const BoardElementOverlayContext &context);
    // The cell's own, or a new one.
    BoardElementOverlay &CreateBoardElementOverlay(const Vector2Int &gridKey, UsedGridKeys &usedGridKeys,
                                                   Transform &mount, const OverlayEntry &entry);
    // Whether an entry of this priority may write there.
    static bool ShouldShowGridKey(const Vector2Int &gridKey, const UsedGridKeys &usedGridKeys, int32_t priority);

    // What the pointer hits there; none outside.
    BoxCollider *ColliderAt(const Vector2Int &gridKey) const;

    static void Describe(TypeDescription<BoardOverlayManager> type);

private:
    // Where and for what a member draws.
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

    // The text for each tile; an empty one draws nothing.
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
