#pragma once

#include "LevelEditor/Board/BoardDrawing.h"
#include "LevelEditor/Board/BoardOverlayManager.h"
#include "LevelEditor/Board/GridCellInfo.h"
#include "LevelEditor/Board/PexlarGestures.h"

#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/PointerEvent.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/IBoardPicture.h"
#include "MatchGame/Presentation/Views/BoardMask.h"
#include "MatchGame/Presentation/Views/GoalViews.h"

#include <set>

namespace LevelEditor {

// The board of a viewer, with its own camera. It stands in the world, far from the boards of other viewers.
class BoardScene final : public Component {
public:
    Ref<Transform> boardMount;
    Ref<Camera> boardCamera;
    Ref<BoardOverlayManager> boardOverlayManager;

    static void Describe(TypeDescription<BoardScene> type);
};

// Shows a board as a picture that reacts to the pointer. A press gives the viewer the keyboard focus. With Shift the
// wheel zooms, and a drag moves the board; with Control a drag reaches every cell on its way. What a click does is up
// to the listeners.
class PexlarBoardViewer final : public RectComponent,
                                public IPointerDownHandler,
                                public IPointerUpHandler,
                                public IDragHandler,
                                public IScrollHandler,
                                public ISelectHandler,
                                public MatchGame::IBoardPicture {
public:
    using DragState = BoardDragState;
    using BoardController = MatchGame::BoardController;

    // Handlers for the viewer's events, each of which may be left out. A handler of OnRawClick decides which presses
    // are clicks.
    struct EventSet {
        // The hit is null if nothing was hit.
        using BoardClickEvent = Delegate<void(PexlarBoardViewer &viewer, const BoxCollider::Hit *hit, DragState state)>;
        using RawClickEvent = Delegate<void(PexlarBoardViewer &viewer, PointerEvent &event)>;

        BoardClickEvent OnBoardClick;
        RawClickEvent OnRawClick;
        RawClickEvent OnMouseUp;

        void RemoveAllListeners() { *this = {}; }
    };

    void ActivateEventSet(std::shared_ptr<EventSet> eventSet, bool isDefault = false);
    void RestoreDefaultEventSet() { currentEventSet = defaultEventSet; }
    void SetBoardActive(bool active);

    // finalize makes the board ready to be played.
    void ActivateBoardController(std::shared_ptr<BoardController> controller, bool finalize, int32_t overlayFlags);
    // From now on the viewer shows no board.
    void ClearBoardController();
    // Updates only the views that differ from the model. Without flags the overlays stay as they are.
    void SyncBoardViewWithModel(int32_t overlayFlags = BoardOverlayManager::Invalid);
    // Shows the icons of as many goals as there are views.
    void UpdateBlockGoalViews(int32_t overlayFlags, bool syncGoalViews);
    void RefreshMoveCountText(bool allowNegative = false);

    void SetBoardLayerEnabled(int32_t layer, bool enabled);
    void SetBoardLayerTransparency(int32_t layer, float alpha);
    void DoForEveryBlockViewInLayer(int32_t layer, const std::function<void(MatchGame::BlockView &)> &action);

    void CheckBoardClick(PointerEvent &event, DragState state);

    BoardController *ActiveBoardController() const { return activeBoardController.get(); }
    BoardOverlayManager *BoardOverlayMgr() const { return scene->boardOverlayManager.Get(); }
    Camera *BoardCamera() const { return scene->boardCamera.Get(); }
    MatchGame::BlockGoalViewSet *GoalViewSet() const { return blockGoalViewSet.Get(); }
    // The component that tells gestures what the pointer does on the board.
    PexlarEventTrigger *EventTriggerComp() const { return GetOrAddComponent<PexlarEventTrigger>(); }
    Transform *BoardMount() const { return scene->boardMount.Get(); }
    const std::string &BoardRawImageName() const { return boardRawImage->Host()->Name(); }

    std::optional<Vector2> ScreenPointOf(const Vector2Int &gridKey) const override;

    std::function<int32_t()> GetMoveCountDelegate;

    void OnPointerDown(PointerEvent &event) override;
    void OnPointerUp(PointerEvent &event) override;
    void OnDrag(PointerEvent &event) override;
    void OnScroll(PointerEvent &event) override;
    void OnSelect() override {}
    void OnUpdateSelected() override;

    static void Describe(TypeDescription<PexlarBoardViewer> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    // What the views of a board show, by cell.
    struct ShownBoard;

    void OnLateUpdate() override;
    void SyncBlockViews();
    void SyncTiles();
    void SyncTileMaskWithModel();
    void ShowGoalIcon(MatchGame::GoalView &view, MatchGame::BlockDetector *detector) const;
    void SetCameraSize(float size);
    float CameraSize() const;
    // Uses the size that the user has chosen, or else shows the whole board.
    void FitCamera();

    Ref<RawImage> boardRawImage;
    Ref<MatchGame::BlockGoalViewSet> blockGoalViewSet;
    Ref<Label> moveCountText;
    Ref<BoardScene> boardSceneTemplate;

    Ref<BoardScene> scene;
    Ref<PexlarConfigBoardInspector> boardInspectorConfig;
    std::shared_ptr<BoardController> activeBoardController;
    std::shared_ptr<EventSet> defaultEventSet;
    std::shared_ptr<EventSet> currentEventSet;
    Owned<RenderTexture> texture;
    // The cell that a drag with Control reached last.
    std::optional<Vector2Int> lastCell;
    // The mask for all tiles that are no holes, if the configuration wants one.
    std::optional<MatchGame::BoardViewMask> tileMask;
    std::vector<const MatchGame::BlockDetector *> shownGoals;
};

}
