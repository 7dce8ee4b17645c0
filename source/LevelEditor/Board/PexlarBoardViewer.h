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

// The board of a viewer in the world, away from all others, with the camera that looks at it.
class BoardScene final : public Component {
public:
    Ref<Transform> boardMount;
    Ref<Camera> boardCamera;
    Ref<BoardOverlayManager> boardOverlayManager;

    static void Describe(TypeDescription<BoardScene> type);
};

// Shows a board on a picture, and hears what the pointer does there. A press gives it the keyboard. With Shift the
// wheel zooms, and a drag moves the board; with Control a drag reaches every cell on its way. What a click means is for
// those who listen.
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

    // One without a handler isn't raised. With OnRawClick, whoever hears it decides which presses are clicks.
    struct EventSet {
        // None where the pointer has hit nothing.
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

    // Finalized, the board is ready to be played.
    void ActivateBoardController(std::shared_ptr<BoardController> controller, bool finalize, int32_t overlayFlags);
    // Shows none any more.
    void ClearBoardController();
    // Changes only the views of what differs. Without flags the overlays stay.
    void SyncBoardViewWithModel(int32_t overlayFlags = BoardOverlayManager::Invalid);
    // With their pictures, as far as there are views for them.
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
    // For gestures on the board.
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
    // What the user has chosen, or else so much that the whole board is seen.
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
    // Where the stroke has come to.
    std::optional<Vector2Int> lastCell;
    // Of the tiles that are no holes, where the configuration wants one.
    std::optional<MatchGame::BoardViewMask> tileMask;
    std::vector<const MatchGame::BlockDetector *> shownGoals;
};

}
