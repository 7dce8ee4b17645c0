/*
 * Binds the view to the board that the level manager has at the moment of creation, registers that
 * board for the rest of the UI and masks its tiles. From then on its main work is to compute the
 * bounds that the camera has to show and hand them to the registered CameraToBoundsFitter, once on
 * start and again on request. The manager must therefore have its board before this view is
 * created, as the board is not looked up again.
 */
#include "Game/Levels/LevelView.h"

#include "Game/Levels/CameraToBoundsFitter.h"
#include "Game/UI/RegisteredUIComponent.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

static Norvex::UIComponentRegistry &ComponentRegistry() {
    return Norvex::ServiceRef<Norvex::IUserInterfaceService>()->ComponentRegistry();
}

void LevelView::OnCreated() {
    View::OnCreated();
    MatchGame::IBoardController *level = Norvex::ServiceRef<MatchGame::ILevelManager>()->GetBoardController();
    boardController = level ? level->CurrentBoard() : nullptr;
    if (!boardController)
        return;
    // The previous level's board may last to the end of this frame, so it is unregistered first.
    ComponentRegistry().Unregister(ScreenOrientation::AutoRotation, UIComponentRegistryKey::BoardView);
    ComponentRegistry().Register(boardController->View(), ScreenOrientation::AutoRotation,
                                 UIComponentRegistryKey::BoardView);
    // Boards that skip this processing get no tile mask.
    if (!boardController->GetSimulator().SkipProcessForNewEngine())
        MaskTiles(*boardController);
}

void LevelView::MaskTiles(MatchGame::BoardController &board) {
    // Empty cells are left out, so the mask follows the outline of the tiles that exist.
    const MatchGame::BoardViewMask::Options options{
        .filter = [](const MatchGame::TileModel &tile) { return !tile.isEmpty; }};
    SpriteMask &mask = *tileMask.emplace(&board.Board(), board.View(), options).Mask();
    mask.SetRange({backMaskSortingLayer.number, 0}, {frontMaskSortingLayer.number, 0});
    mask.SetHasRange(customRangeIsActive);
    // As a child of the board's view, the mask moves and scales along with it.
    mask.GetTransform()->SetParent(board.View().GetTransform());
}

void LevelView::OnStart() {
    View::OnStart();
    // The board was set in OnCreated, so its size can already count here. Without a fitter the
    // camera is left as it is.
    if (CameraToBoundsFitter *fitter = Fitter())
        fitter->SetBounds(CalculateBounds());
}

void LevelView::OnDestroyed() {
    tileMask.reset();
    View::OnDestroyed();
}

// --- The camera ---

CameraToBoundsFitter *LevelView::Fitter() {
    return ComponentRegistry().Get<CameraToBoundsFitter>(ScreenOrientation::AutoRotation,
                                                         UIComponentRegistryKey::CameraToBoundsFitter);
}

void LevelView::StartFitCameraToBounds() {
    if (!Fitter())
        Console::Error("No CameraToBoundsFitter component found.");
    else if (!fitCameraToBoundsRoutine.IsOver())
        Console::Warning("The camera is being fitted already.");
    else
        fitCameraToBoundsRoutine = StartRoutine(FitCameraToBounds());
}

void LevelView::StopFitCameraToBounds() {
    if (fitCameraToBoundsRoutine.IsOver())
        Console::Warning("The camera is not being fitted.");
    fitCameraToBoundsRoutine.Stop();
}

Routine LevelView::FitCameraToBounds() {
    // The fit itself is done in one step. The wait after it keeps the routine from being over
    // until the next frame, so a second start before then only logs a warning.
    Fitter()->SetBounds(CalculateBounds());
    co_await NextFrame();
}

Vector3 LevelView::SourceSize() const {
    // One side other than 0 is enough for the given size to be used. If both are 0, the result is
    // a zero size, and CalculateBounds turns to the renderers.
    if (boundSource == BoundSource::fixedBoardSize && (boardSize.x != 0 || boardSize.y != 0))
        return boardSize;
    if (boundSource != BoundSource::boardController || !boardController)
        return {};
    if (legacyBoardController)
        return Vector3(boardController->Board().Size());
    Console::Warning("New engine boardController not yet implemented in TB.");
    return {};
}

Bounds LevelView::CalculateBounds() const {
    if (!boundRoot) {
        Console::Error("No bounds root or board size specified.");
        return {};
    }
    // The root is moved back to its parent's origin before it is measured, so this const method
    // does change the scene.
    boundRoot->SetLocalPosition(Vector3::Zero);
    const Vector3 origin = boundRoot->Position();
    // The root is the lower corner, not the centre: at (1, 2), a board of 9 by 9 spans (1, 2) to
    // (10, 11), with its centre at (5.5, 6.5).
    Bounds bounds = Bounds::MinMax(origin, origin + SourceSize());
    // A flat size such as 9 by 0 is widened by the renderers rather than replaced, so the root's
    // position always stays inside the bounds.
    if (bounds.extents.x == 0 || bounds.extents.y == 0) {
        for (const Renderer *renderer : boundRoot->GetComponentsInChildren<Renderer>())
            bounds.Encapsulate(renderer->Bounds());
    }

    Vector3 center = bounds.center + boundCenterOffset;
    Vector3 size = bounds.Size() + boundSizeOffset;
    if (minBoundSize != Vector3::Zero) {
        // The minimum gets the same offset as the size, so the two stay comparable. With an offset
        // of (1, 1) and a minimum of (6, 8), measured bounds of 5 by 10 become 6 by 11, the least
        // size is 7 by 9, and the result is 7 by 11. The depth is taken from the minimum outright.
        const Vector3 least = minBoundSize + boundSizeOffset;
        size = {std::max(size.x, least.x), std::max(size.y, least.y), least.z};
    }
    if (use2dBounds) {
        center.z = origin.z;
        size.z = 0;
    }
    // Bounds are built from half sizes: a size of 7 by 11 is passed as 3.5 by 5.5.
    return {center, size / 2};
}

void LevelView::Describe(TypeDescription<LevelView> type) {
    type.Base<View>()
        .Fields<&LevelView::boundRoot, &LevelView::boundSource, &LevelView::legacyBoardController,
                &LevelView::boardSize, &LevelView::boundCenterOffset, &LevelView::boundSizeOffset,
                &LevelView::minBoundSize, &LevelView::use2dBounds, &LevelView::boardParent, &LevelView::uiTransformer,
                &LevelView::floatUpTextParent, &LevelView::customRangeIsActive, &LevelView::frontMaskSortingLayer,
                &LevelView::backMaskSortingLayer>()
        .Methods<&LevelView::StartFitCameraToBounds>();
}
DESCRIBED_TYPE(LevelView, "Tarrowby.LevelView")
DESCRIBED_ENUM(LevelView::BoundSource, "Tarrowby.LevelView.BoundSource", {"Renderer", LevelView::BoundSource::Renderer},
               {"fixedBoardSize", LevelView::BoundSource::fixedBoardSize},
               {"boardController", LevelView::BoundSource::boardController})

}
