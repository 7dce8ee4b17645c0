/*
 * Draws a board model with a camera of its own into a render texture that the raw image displays,
 * and turns pointer input on that image into clicks on cells. OnCreated builds the scene; without
 * it the pointer handlers and ActivateBoardController do nothing. ActivateBoardController mounts a
 * controller and draws it, and later calls of SyncBoardViewWithModel compare the model with the
 * ShownBoard kept in that controller, so that unchanged block views survive. A press or a drag
 * with Control goes through CheckBoardClick to the current EventSet, which decides what happens.
 */
#include "LevelEditor/Board/PexlarBoardViewer.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Scene/Instantiate.h"
#include "LevelEditor/Board/BlockDetectorLists.h"
#include "LevelEditor/Board/UserSettingsDefinitionBoardEditing.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Workbench/KeysAndPointer.h"
#include "LevelEditor/Workbench/PexlarHotKeyManager.h"
#include "MatchGame/Presentation/Views/BlockViews.h"
#include "MatchGame/Presentation/Views/BoardFraming.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace LevelEditor {

using MatchGame::BlockModel;
using MatchGame::BoardModel;

// These references are filled in on the template, so each instantiated scene brings its own mount,
// camera and overlays.
void BoardScene::Describe(TypeDescription<BoardScene> type) {
    type.Base<Component>()
        .Fields<&BoardScene::boardMount, &BoardScene::boardCamera, &BoardScene::boardOverlayManager>();
}
DESCRIBED_TYPE(BoardScene, "LevelEditor.BoardScene")

static bool IsShiftHeld() {
    return PexlarUtils::GetAnyKeyStillDown(std::array{KeyCode::LeftShift, KeyCode::RightShift});
}
static bool IsControlHeld() {
    return PexlarUtils::GetAnyKeyStillDown(std::array{KeyCode::LeftControl, KeyCode::RightControl});
}

// Without a board inspector configuration this returns before the scene exists, which is why the
// handlers test scene first.
void PexlarBoardViewer::OnCreated() {
    PexlarConfig &config = *PexlarConfig::Instance();
    boardInspectorConfig = config.GetConfig<PexlarConfigBoardInspector>();
    if (!boardInspectorConfig)
        return;
    // Puts the scene below the workbench's root object, so that it stays when a game ends. Each board has a position of
    // its own, where no camera of the game looks.
    scene = Instantiate(boardSceneTemplate, GetTransform()->Root());
    // Scenes of viewers with neighbouring ids stand 200 units apart. An id of 2345, for example,
    // gives 345 * 200 = 69000 for x.
    constexpr float apart = 200, below = -3000;
    scene->GetTransform()->SetPosition({apart * float(scene->InstanceId() % 1000), below, 0});
    BoardOverlayMgr()->Initialize(config);
    const BoardInspectorUISettings &settings = boardInspectorConfig->boardInspectorUiSettings;
    if (settings.boardViewerLightTemplate)
        Instantiate(settings.boardViewerLightTemplate.Get(), scene->GetTransform());
    if (settings.flippedBoard)
        BoardMount()->SetLocalRotation(Quaternion::Euler(0, 180, 0));
    BoardCamera()->SetOrthographic(settings.isCameraOrthographic);
    BoardCamera()->SetBackgroundColor(settings.cameraBackgroundColor);
    // Has to follow SetOrthographic, as the fit depends on the projection. No board is active yet,
    // so the size comes from the user's settings or the configuration.
    FitCamera();
    if (boardInspectorConfig->rpcDefs.FixupBoardViewer.IsValid())
        boardInspectorConfig->rpcDefs.FixupBoardViewer.ExecuteStatic({ToValue(this)});
}

// The controller is let go first, because its views hang below the scene's mount. The scene itself
// has to be destroyed explicitly: it stands below the root object and would outlive the viewer.
void PexlarBoardViewer::OnDestroyed() {
    activeBoardController.reset();
    if (scene)
        Destroy(scene->Host());
    RectComponent::OnDestroyed();
}

// Gives the picture of the board as many pixels as it covers on the screen.
void PexlarBoardViewer::OnLateUpdate() {
    if (!scene)
        return;
    // Corners 0 and 2 are opposite each other, so their difference is the size of the picture.
    // Corners at (100, 50) and (740.4, 529.6) give 640 by 480 pixels.
    const std::array<Vector3, 4> corners = boardRawImage->GetRectTransform()->WorldCorners();
    const Vector2Int size = Math::RoundToInt((corners[2] - corners[0]).XY());
    // Skips a picture that has collapsed to nothing, and keeps the texture as long as its size
    // still fits.
    if (size.x < 1 || size.y < 1 || (texture && texture->Size() == size))
        return;
    constexpr int samples = 4;
    // Holds the old texture until the end of the method, so that the camera and the image never
    // point to a destroyed one while they are switched over.
    Owned<RenderTexture> former = std::move(texture);
    texture = RenderTexture::Create(size.x, size.y, "PexlarBoardViewer", samples);
    BoardCamera()->SetTargetTexture(texture.get());
    boardRawImage->SetTexture(texture.get());
    // A new texture can change the aspect of the camera, on which the fitted size depends.
    FitCamera();
}

// A set that is not the default replaces the current one only until RestoreDefaultEventSet is
// called. A null set switches the clicks off.
void PexlarBoardViewer::ActivateEventSet(std::shared_ptr<EventSet> eventSet, bool isDefault) {
    currentEventSet = std::move(eventSet);
    if (isDefault)
        defaultEventSet = currentEventSet;
}

void PexlarBoardViewer::SetBoardActive(bool active) {
    if (scene)
        scene->Host()->SetActive(active);
}

// --- The camera ---

float PexlarBoardViewer::CameraSize() const {
    const Camera &camera = *BoardCamera();
    return camera.IsOrthographic() ? camera.OrthographicSize() : camera.FieldOfView();
}
// Writes the number to both projections. CameraSize reads back the one in use, so zooming and
// storing need not know which it is.
void PexlarBoardViewer::SetCameraSize(float size) {
    BoardCamera()->SetOrthographicSize(size);
    BoardCamera()->SetFieldOfView(size);
}

// A positive size stored by OnScroll wins over everything computed here; zero or less means that
// the user has not chosen one. In perspective the configured number is taken as the field of view,
// unchanged.
void PexlarBoardViewer::FitCamera() {
    const float stored = UserSettingsDefinitionBoardEditing::Instance().boardInspectorSettings.boardCameraSize;
    float size = boardInspectorConfig->boardInspectorUiSettings.cameraInitialSizeOrFOV;
    if (BoardCamera()->IsOrthographic() && activeBoardController) {
        // Leaves room for the row numbers beside the board.
        constexpr float margin = 1.6f;
        const float halfWidth = activeBoardController->View().Size().x / 2 + margin;
        // An orthographic size is half the visible height, so half the width is divided by the
        // aspect. A board 9 wide needs 4.5 + 1.6 = 6.1; with an aspect of 1.25 that is 4.88, and a
        // configured size of 5 stays. With an aspect of 1 the size becomes 6.1.
        size = std::max(size, halfWidth / BoardCamera()->Aspect());
    }
    SetCameraSize(stored > 0 ? stored : size);
}

void PexlarBoardViewer::OnScroll(PointerEvent &event) {
    if (!scene || !IsShiftHeld())
        return;
    const BoardInspectorUISettings &settings = boardInspectorConfig->boardInspectorUiSettings;
    const Vector2 range = settings.cameraZoomRange;
    // Ties the step to the width of the zoom range: a range from 2 to 12 with a speed of 5 gives a
    // divisor of 2. The clamp below needs range.x to be no greater than range.y.
    const float divisor = std::abs(range.y - range.x) / settings.cameraZoomSpeed;
    const float size =
        std::clamp(CameraSize() - PexlarUtils::GetScrollDelta(event.scrollDelta, divisor), range.x, range.y);
    SetCameraSize(size);
    UserSettingsDefinitionBoardEditing &user = UserSettingsDefinitionBoardEditing::Instance();
    // Once stored, this size is also what FitCamera uses for boards activated later and after the
    // picture is resized.
    user.boardInspectorSettings.boardCameraSize = size;
    user.SaveSettings();
}

// Gives no point while no board is shown, since the position of a cell comes from the board's
// view.
std::optional<Vector2> PexlarBoardViewer::ScreenPointOf(const Vector2Int &gridKey) const {
    if (!activeBoardController)
        return std::nullopt;
    const Vector3 world = activeBoardController->View().GetWorldPosition({gridKey, 0});
    // One pixel of the picture is one pixel of the screen, so the position in the picture is added to the picture's
    // corner.
    return boardRawImage->GetRectTransform()->WorldCorners()[0].XY() + BoardCamera()->WorldToScreenPoint(world).XY();
}

// --- The pointer ---

void PexlarBoardViewer::OnUpdateSelected() {
    if (PexlarHotKeyManager *const keys = PexlarUtils::GetHotKeyManager(GetTransform()))
        keys->HandleFocusedKeys();
}

// Forgetting the last cell keeps a new stroke from being joined to the previous one. A handler of
// OnRawClick takes the place of the board click; if it wants one, it has to call CheckBoardClick
// itself.
void PexlarBoardViewer::OnPointerDown(PointerEvent &event) {
    if (!CanvasGroup::AllowInteraction(*this))
        return;
    EventSystem::Current()->SetSelectedObject(Host());
    lastCell.reset();
    if (currentEventSet && currentEventSet->OnRawClick)
        currentEventSet->OnRawClick(*this, event);
    else
        CheckBoardClick(event, DragState::None);
}

void PexlarBoardViewer::OnPointerUp(PointerEvent &event) {
    if (currentEventSet && currentEventSet->OnMouseUp && CanvasGroup::AllowInteraction(*this))
        currentEventSet->OnMouseUp(*this, event);
}

// Only the left button drags. If Shift and Control are both held, Shift wins and no cell is
// reported.
void PexlarBoardViewer::OnDrag(PointerEvent &event) {
    if (!scene || event.button != PointerButton::Left)
        return;
    // The stroke ends when Control is released, or when Shift is pressed, which moves the board instead.
    if (IsShiftHeld() || !IsControlHeld())
        lastCell.reset();
    if (IsShiftHeld()) {
        constexpr float pixelsPerUnit = 25;
        Transform &camera = *BoardCamera()->GetTransform();
        // The camera moves against the pointer, so that the board seems to follow it: a drag of 50
        // pixels to the right shifts the camera by 2 units to the left. Activating a board sets
        // the position anew.
        camera.SetPosition(camera.Position() - Vector3(event.delta / pixelsPerUnit));
    } else if (IsControlHeld() && CanvasGroup::AllowInteraction(*this))
        CheckBoardClick(event, DragState::Dragging);
}

// Reports the cell under the pointer to OnBoardClick, and during a drag also the cells skipped
// since the last call. The press must have begun on the object that carries the board picture,
// which is recognised by its name.
void PexlarBoardViewer::CheckBoardClick(PointerEvent &event, DragState state) {
    // This copy keeps the set alive even if a handler activates another one during the call.
    const std::shared_ptr<EventSet> events = currentEventSet;
    if (!scene || !events || !events->OnBoardClick || !event.pressHit.object ||
        event.pressHit.object->Name() != BoardRawImageName())
        return;
    BoxCollider::Hit hit{};
    const bool isHit = PexlarUtils::IsBoardHit(event, BoardCamera(), hit);
    const auto *const tile = isHit ? hit.collider->GetComponent<MatchGame::TileView>() : nullptr;
    // A fast pointer skips cells. They are visited here, one after another from neighbour to neighbour.
    while (state == DragState::Dragging && tile && lastCell && *lastCell != tile->gridKey) {
        // Each step goes along the axis with the longer way left, and sideways on a tie. From (2,
        // 2) to (5, 3) the walk passes (3, 2), (4, 2) and (5, 2).
        const Vector2Int left = tile->gridKey - *lastCell;
        const bool isSideways = std::abs(left.x) >= std::abs(left.y);
        *lastCell += isSideways ? Vector2Int(left.x > 0 ? 1 : -1, 0) : Vector2Int(0, left.y > 0 ? 1 : -1);
        BoxCollider *const between = BoardOverlayMgr()->ColliderAt(*lastCell);
        // The target itself is left to the call after the loop, which has the real hit. A cell
        // without a collider ends the walk early.
        if (*lastCell == tile->gridKey || !between)
            break;
        // This hit lives only for one turn of the loop, so a handler must not keep the pointer to
        // it.
        const BoxCollider::Hit passed{between, between->GetTransform()->Position(), 0};
        events->OnBoardClick(*this, &passed, state);
    }
    // A plain press sets the cell as well, so a drag with Control continues from where the press
    // landed. Where no tile is hit, the stroke is interrupted and the next tile starts afresh.
    lastCell = tile ? std::optional(tile->gridKey) : std::nullopt;
    events->OnBoardClick(*this, isHit ? &hit : nullptr, state);
}

// --- The board ---

// What the views of one board show. Kept with the board, as the viewer may show another board and later return to this
// one.
struct PexlarBoardViewer::ShownBoard {
    struct Block {
        // The content that the view was made from, compared with the model to decide whether the
        // view can stay.
        MatchGame::StoredBlock block;
        // The block's key at that time, under which its view is found in blockViewMap.
        int32_t key;
    };
    // Ordered by CubeHashKey and not by the block's key, so that an equal block with a new key can
    // take over the view at the same place.
    std::unordered_map<int32_t, Block> blocks;
    std::vector<MatchGame::TileData> tiles;
    // Layers that SetBoardLayerTransparency has faded and not yet restored.
    std::set<int32_t> fadedLayers;

    explicit ShownBoard(BoardController &) {}
};

// Shows the controller's board in place of the former one. The board must be mounted before its
// view is measured, and the overlays and goals are drawn last, from the finished board.
void PexlarBoardViewer::ActivateBoardController(std::shared_ptr<BoardController> controller, bool finalize,
                                                int32_t overlayFlags) {
    if (!scene || !controller)
        return;
    // The parameter holds its own share of the controller, so activating the board that is already
    // shown does not destroy it here.
    ClearBoardController();
    activeBoardController = std::move(controller);
    BoardController &board = *activeBoardController;
    board.MountBoardView(*BoardMount());
    if (blockGoalViewSet)
        board.blockGoalViewSets = {blockGoalViewSet};
    if (finalize) {
        board.FinalizeBoard(true);
        board.Part<MatchGame::TileSetController>().Sync();
        SyncTileMaskWithModel();
    } else
        SyncBoardViewWithModel();
    if (MatchGame::LiquidController *const liquid =
            overlayFlags & BoardOverlayManager::LiquidView ? board.GetLiquidController() : nullptr)
        liquid->Show(0, 0, false);
    const Vector2 extent = board.View().Size();
    // Cells are centred on whole numbers, so the middle lies half a unit before half the extent: 9
    // columns, 0 to 8, give 4.
    BoardCamera()->GetTransform()->SetLocalPosition({extent.x * 0.5f - 0.5f, extent.y * 0.5f - 0.5f,
                                                     boardInspectorConfig->boardInspectorUiSettings.cameraDefaultZPos});
    // Only now is the width of the board known to the fit.
    FitCamera();
    BoardOverlayMgr()->Redraw(board.Board(), overlayFlags);
    UpdateBlockGoalViews(overlayFlags, true);
    if (auto *const camera = BoardMount()->GetComponentInChildren<MatchGame::CameraBoardViewConstraint>(true))
        camera->boardView = &board.View();
    if (auto *const sprite = BoardMount()->GetComponentInChildren<MatchGame::SpriteBoardViewConstraint>(true))
        sprite->boardView = &board.View();
}

// The order matters: the goal views and the mask refer to the board, so they are dealt with while
// the controller still holds it. Clearing shownGoals makes the next board set its icons again.
void PexlarBoardViewer::ClearBoardController() {
    // Resets the views of the goals, which would otherwise follow a simulator that is gone.
    if (blockGoalViewSet && activeBoardController)
        blockGoalViewSet->Reset();
    shownGoals.clear();
    tileMask.reset();
    activeBoardController.reset();
}

// Brings tiles, blocks, liquid and effects in line with the model, then the overlays if flags are
// given. The mask is built again on each call if the configuration wants one, while tiles and
// blocks are first compared with what is shown.
void PexlarBoardViewer::SyncBoardViewWithModel(int32_t overlayFlags) {
    if (!activeBoardController)
        return;
    SyncTileMaskWithModel();
    SyncTiles();
    SyncBlockViews();
    if (activeBoardController->GetLiquidController())
        activeBoardController->SyncLiquidViewWithModel();
    activeBoardController->SyncCharacterEffectsControllerWithModel();
    if (overlayFlags != BoardOverlayManager::Invalid)
        BoardOverlayMgr()->Redraw(activeBoardController->Board(), overlayFlags);
}

// Compares copies of all tiles with those shown last. A single difference refreshes the whole tile
// set, not just that tile.
void PexlarBoardViewer::SyncTiles() {
    std::vector<MatchGame::TileData> now;
    for (const MatchGame::TileModel &tile : activeBoardController->Board().Tiles())
        now.push_back(BoardDrawing::WholeOf(tile));
    std::vector<MatchGame::TileData> &shown = activeBoardController->Part<ShownBoard>().tiles;
    if (now == shown)
        return;
    shown = std::move(now);
    activeBoardController->Part<MatchGame::TileSetController>().Sync();
}

// Needs an active controller, which both callers make sure of. The mask keeps a pointer to the
// board, so it must not outlive it.
void PexlarBoardViewer::SyncTileMaskWithModel() {
    if (!boardInspectorConfig->boardInspectorUiSettings.createBoardTileMask)
        return;
    tileMask.reset();
    const auto isTile = [](const MatchGame::TileModel &tile) { return !tile.isEmpty; };
    tileMask.emplace(&activeBoardController->Board(), activeBoardController->View(),
                     MatchGame::BoardViewMask::Options{.filter = isTile});
}

// Empties the view map and the record, then refills both from the model. A view is reused if its
// place still shows the same content; the others are created, and what nobody claimed is destroyed
// at the end.
void PexlarBoardViewer::SyncBlockViews() {
    const BoardModel &board = activeBoardController->Board();
    auto &views = activeBoardController->View().blockViewMap;
    auto former = std::exchange(views, {});
    auto &shownBlocks = activeBoardController->Part<ShownBoard>().blocks;
    const auto formerlyShown = std::exchange(shownBlocks, {});
    board.ForEachBlock([&](const BlockModel &block) {
        const int32_t cell = block.CubeHashKey();
        MatchGame::StoredBlock whole = BoardDrawing::WholeOf(board, block);
        const auto same = formerlyShown.find(cell);
        // The view is looked up under the key it had when it was shown and stored under the
        // block's present key. If a place showed key 5 and an equal block there now has key 8, the
        // view moves from 5 to 8. A place missing from the record always gets a new view.
        const auto view =
            same == formerlyShown.end() || same->second.block != whole ? former.end() : former.find(same->second.key);
        if (view != former.end()) {
            views[block.key] = view->second;
            former.erase(view);
        } else
            activeBoardController->CreateBlockView(block);
        shownBlocks[cell] = {std::move(whole), block.key};
    });
    // Claimed views were erased from this map, so those left belong to blocks that have gone or
    // changed.
    for (const auto &[key, view] : former) {
        if (view)
            DestroyImmediate(view->Host());
    }
}

// --- Goals and moves ---

void PexlarBoardViewer::UpdateBlockGoalViews(int32_t overlayFlags, bool syncGoalViews) {
    RefreshMoveCountText();
    if (!blockGoalViewSet)
        return;
    // The goals stay null without a board, without the GoalViewSet flag or if the simulator has
    // none; the whole set of goal views is then hidden.
    const MatchGame::BlockGoalSet *const goals =
        activeBoardController && overlayFlags & BoardOverlayManager::GoalViewSet
            ? activeBoardController->GetSimulator().GetBlockGoalSet()
            : nullptr;
    blockGoalViewSet->Host()->SetActive(goals != nullptr);
    if (!goals)
        return;
    const std::vector<MatchGame::GoalView *> views = blockGoalViewSet->GoalViews();
    // New entries are null, so the first detector given to a view counts as a change and sets its
    // icon.
    shownGoals.resize(views.size());
    for (size_t i = 0; i < views.size(); i++) {
        // The former state has to be read before SetActive below overwrites it, as Show and Hide
        // are called only on a change. With 4 views and 3 goals, the fourth view is switched off.
        const bool isUsed = i < goals->Goals().size(), wasUsed = views[i]->Host()->IsActiveSelf();
        views[i]->Host()->SetActive(isUsed);
        MatchGame::BlockDetector *const detector = isUsed ? goals->Goals()[i].blockDetector.Get() : nullptr;
        // Detectors are compared by address, so an icon is built only when a view gets a different
        // detector.
        if (std::exchange(shownGoals[i], detector) != detector)
            ShowGoalIcon(*views[i], detector);
        if (isUsed && !wasUsed)
            views[i]->Show();
        else if (!isUsed && wasUsed)
            views[i]->Hide();
    }
    if (syncGoalViews)
        activeBoardController->SyncGoalViewsWithModel();
}

// A null detector, as for a view without a goal, removes the icon.
void PexlarBoardViewer::ShowGoalIcon(MatchGame::GoalView &view, MatchGame::BlockDetector *detector) const {
    if (!detector)
        return view.SetIcon(nullptr, false);
    // Without blocks, only the doober shows what the goal is.
    if (detector->blocks.empty())
        return view.SetIcon(MatchGame::CreateDoober(*detector), false);
    SceneObject *const icon = SceneObject::New("GoalIcon");
    RectTransform &area = *icon->AddComponent<RectTransform>();
    // Anchors from zero to one with no extra size make the icon fill its parent, whatever size
    // that has.
    area.SetAnchorMin(Vector2::Zero);
    area.SetAnchorMax(Vector2::One);
    area.SetSizeDelta(Vector2::Zero);
    auto *const image = icon->AddComponent<Image>();
    image->SetSprite(BlockDetectorLists::IconOf(*detector));
    image->SetPreservesAspect(true);
    view.SetIcon(icon->AddComponent<Norvex::View>(), false);
}

// A negative count stands for an unknown one unless allowNegative is set: -1 is shown as N/A, or
// as -1 if allowed. Without a delegate the text is N/A in both cases.
void PexlarBoardViewer::RefreshMoveCountText(bool allowNegative) {
    const int32_t count = GetMoveCountDelegate ? GetMoveCountDelegate() : -1;
    const bool isKnown = GetMoveCountDelegate && (count >= 0 || allowNegative);
    if (moveCountText)
        moveCountText->SetText(isKnown ? std::to_string(count) : "N/A");
}

// --- Layers ---

void PexlarBoardViewer::DoForEveryBlockViewInLayer(int32_t layer,
                                                   const std::function<void(MatchGame::BlockView &)> &action) {
    if (!activeBoardController)
        return;
    // The depth is taken from the model's blocks; those that have no view at the moment are passed
    // over.
    activeBoardController->Board().ForEachBlock([&](const BlockModel &block) {
        MatchGame::BlockView *const view =
            block.Depth() == layer ? activeBoardController->TryGetBlockView(block.key) : nullptr;
        if (view)
            action(*view);
    });
}

void PexlarBoardViewer::SetBoardLayerEnabled(int32_t layer, bool enabled) {
    DoForEveryBlockViewInLayer(layer, [enabled](MatchGame::BlockView &view) { view.Host()->SetActive(enabled); });
}

// Fading changes the colours of the existing views in place, without keeping the old ones. An
// alpha of 1 or more therefore restores a layer by having its views made again.
void PexlarBoardViewer::SetBoardLayerTransparency(int32_t layer, float alpha) {
    if (!activeBoardController)
        return;
    auto &shown = activeBoardController->Part<ShownBoard>();
    if (alpha >= 1) {
        // A layer that was not faded has nothing to restore, which spares it the new views.
        if (shown.fadedLayers.erase(layer) == 0)
            return;
        // Creates the layer's views again, which restores their colours.
        activeBoardController->Board().ForEachBlock([&](const BlockModel &block) {
            // Without its record, SyncBlockViews takes the block for a new one, creates a view and
            // destroys the faded one.
            if (block.Depth() == layer)
                shown.blocks.erase(block.CubeHashKey());
        });
        return SyncBlockViews();
    }
    shown.fadedLayers.insert(layer);
    DoForEveryBlockViewInLayer(layer, [alpha](MatchGame::BlockView &view) {
        // A running animator could write the colours again and undo the fading.
        for (Animator *const animator : view.GetComponentsInChildren<Animator>(true))
            animator->SetEnabled(false);
        for (SpriteRenderer *const renderer : view.GetComponentsInChildren<SpriteRenderer>(true)) {
            Color color = renderer->Color();
            // Only lowers the alpha: with 0.5, an opaque part becomes 0.5 and a part at 0.3 stays
            // as it is.
            color.a = std::min(color.a, alpha);
            renderer->SetColor(color);
        }
    });
}

// Only the references set up in advance are described. The scene, the controller and the texture
// arise while the viewer runs.
void PexlarBoardViewer::Describe(TypeDescription<PexlarBoardViewer> type) {
    using Self = PexlarBoardViewer;
    type.Base<RectComponent>()
        .Fields<&Self::boardRawImage, &Self::blockGoalViewSet, &Self::moveCountText, &Self::boardSceneTemplate>();
}
DESCRIBED_TYPE(PexlarBoardViewer, "LevelEditor.PexlarBoardViewer")

}
