/*
 * Brings a chosen board into place and keeps a camera and a sprite fitted to a board's border.
 * Select runs Prepare, then either Place at once or Move, whose callback makes the new board the
 * prior one and reports completion. The two constraints measure the border anew in every update,
 * so they follow a board that moves or changes. A controller gives both the same board and
 * switches them on or off whenever a level has loaded.
 */
#include "MatchGame/Presentation/Views/BoardFraming.h"

#include "MatchGame/Levels/BlockGoal.h"
#include "MatchGame/Levels/LevelDefinition.h"
#include "MatchGame/Presentation/ILevelManager.h"
#include "MatchGame/Presentation/Views/TileViews.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Views/AnimatorView.h"
#include "Foundation/Describe.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Frames/FrameTime.h"

namespace MatchGame {

namespace {

// The bounds of the board's border in the world, if it has one.
std::optional<Bounds> OutlineOf(const Ref<BoardView> &view) {
    std::optional<Bounds> outline;
    if (!view)
        return outline;
    for (const Renderer *renderer : view->BorderRenderers()) {
        if (!renderer)
            continue;
        // The first renderer sets the bounds instead of extending empty ones, which would draw the
        // world's origin into the outline.
        if (outline)
            outline->Encapsulate(renderer->Bounds());
        else
            outline = renderer->Bounds();
    }
    return outline;
}

}

// --- Switching between boards ---

void BoardViewSelector::Select(BoardView &view, Transform &boardParent, const Action &onComplete, bool hidePriorView) {
    view.Host()->SetActive(true);
    // Must precede Place and Move, which may use what it computes, such as the destination of the
    // sliding selector.
    Prepare(view, boardParent);
    // With no other board to leave, nothing is animated or hidden, and onComplete runs before
    // Select returns.
    if (!priorView || priorView == &view) {
        priorView = &view;
        Place(boardParent);
        return onComplete();
    }
    // Until the callback runs, priorView is still the old board, which Move may need to animate.
    Move(boardParent, Action(this, [this, next = Ref<BoardView>(&view), onComplete, hidePriorView] {
             if (hidePriorView && priorView)
                 priorView->Host()->SetActive(false);
             // Set before onComplete, so that a Select called from there already starts from the
             // new board.
             priorView = next;
             onComplete();
         }));
}

void AnimatorBoardViewSelector::Prepare(BoardView &view, Transform &boardParent) {
    view.GetTransform()->SetParent(&boardParent);
    view.CenterAt(Vector3::Zero);
}

void AnimatorBoardViewSelector::Move(Transform &boardParent, const Action &onArrived) {
    // Hides earlier boards, which would move across the screen again.
    for (int i = 0; priorBoardParent && i < priorBoardParent->ChildCount(); i++) {
        if (auto *earlier = priorBoardParent->Child(i)->GetComponent<BoardView>())
            earlier->Hide();
    }
    // Joins this parent only after the loop above, which would otherwise hide the board that is
    // about to leave.
    priorView->GetTransform()->SetParent(priorBoardParent.Get());
    priorView->CenterAt(Vector3::Zero);
    // The previous transition may still be about to disable the animator.
    StopAllRoutines();
    // The animator is off between transitions and must run again before the trigger can start the
    // animation.
    animator->SetEnabled(true);
    auto *exit = animator->GetBehaviour<Norvex::StateExitBehavior>();
    // Holds the parent by Ref and checks it, as it may be gone when the animation ends.
    const auto end = [this, parent = Ref<Transform>(&boardParent), onArrived] {
        if (parent)
            parent->SetLocalPosition(Vector3::Zero);
        StartRoutine(SwitchOffAnimator());
        onArrived();
    };
    // Without the behaviour nothing would report the end of the animation, so the switch completes
    // at once and the trigger isn't set.
    if (!exit)
        return end();
    exit->onExit.Set(Action(this, end));
    animator->SetTrigger("SelectBoard");
}

// Move cancels this wait. Otherwise a transition starting 0.3 seconds after the last one ended
// would lose its animator 0.2 seconds later.
Routine AnimatorBoardViewSelector::SwitchOffAnimator() {
    co_await WaitForSeconds(0.5f);
    animator->SetEnabled(false);
}

void PlaneTweenBoardViewSelector::Prepare(BoardView &view, Transform &boardParent) {
    // Finds the parent position that brings the board's middle to the origin. With a size of (9,
    // 7), tiles of (1, 1) and the board at (10, 0), the middle is (4, 3) and the destination (-14,
    // -3); the parent keeps its z.
    const Vector2 middle = (view.Size() - view.TileSize()) / 2;
    const Vector2 place = view.GetTransform()->LocalPosition().XY();
    destination = Vector3(-middle - place, boardParent.LocalPosition().z);
}

void PlaneTweenBoardViewSelector::Move(Transform &boardParent, const Action &onArrived) {
    // Starts from the parent's current position, so a slide that begins during another doesn't
    // jump.
    tween.Activate(boardParent, boardParent.LocalPosition(), destination, {.onComplete = onArrived});
}

void PlaneTweenBoardViewSelector::OnUpdate() { tween.Step(FrameTime::Delta()); }

// --- Fitting cameras and sprites ---

void CameraBoardViewConstraint::OnUpdate() {
    const std::optional<Bounds> outline = OutlineOf(boardView);
    if (!outline || !constraintCam)
        return;
    Transform &place = *constraintCam->GetTransform();
    // The camera is centred first, because the comparison of the corner's x and y below only tells
    // which side is tighter if both are measured from the middle of the view.
    place.SetPosition(Vector3(outline->center.XY(), place.Position().z));
    const Vector3 corner = constraintCam->WorldToViewportPoint(Vector3(outline->Max().XY()));
    const Vector3 size = outline->Size();
    // The orthographic size is half the height of the view. For an outline of 8 by 10 and an
    // aspect of 0.5, a current size of 5 puts the corner at (1.3, 1), so the width decides: 8 /
    // 0.5 / 2 = 8, a view 8 wide and 16 high.
    constraintCam->SetOrthographicSize(corner.x >= corner.y ? size.x / constraintCam->Aspect() / 2 : size.y / 2);
}

void SpriteBoardViewConstraint::OnUpdate() {
    const std::optional<Bounds> outline = OutlineOf(boardView);
    const Vector3 size = spriteRenderer ? spriteRenderer->Bounds().Size() : Vector3::Zero;
    if (!outline || size.x == 0 || size.y == 0)
        return;
    Transform &transform = *spriteRenderer->GetTransform();
    // The bounds include the current scale, so the factor corrects that scale and settles at 1.
    // With an outline of 6 by 9 and a sprite of 3 by 3 it is 3, and in the next update 9 / 9 = 1.
    const float factor = std::max(outline->Size().x, outline->Size().y) / size.x;
    const Vector3 scale = transform.LocalScale();
    transform.SetLocalScale(
        {scale.x * factor, scale.y * factor, size.z == 0 ? 1 : scale.z * outline->Size().z / size.z});
    // Reads the bounds again after scaling, since a sprite whose pivot isn't in its middle shifts
    // its centre when it grows.
    const Vector2 way = outline->center.XY() - spriteRenderer->Bounds().center.XY();
    transform.SetPosition(transform.Position() + Vector3(way));
}

void SpreadMaskController::OnCreated() {
    if (auto *events = Norvex::Services::Container().ResolveOpt<Norvex::EventService>())
        events->AddEventHandler<LevelLoadComplete>(this, &SpreadMaskController::OnLevelLoad);
}

void SpreadMaskController::SetConstraints(BoardView &view) {
    cameraConstraint->boardView = &view;
    spriteConstraint->boardView = &view;
}

void SpreadMaskController::OnLevelLoad(LevelLoadComplete &) {
    const auto *levels = Norvex::Services::Container().ResolveOpt<ILevelManager>();
    const AbstractLevelDefinition *level = levels ? levels->LoadedLevel() : nullptr;
    // A missing level manager, level or indicator counts as another mode, so both constraints are
    // switched off.
    const bool isActive = level && spreadModeIndicator && level->IsGameMode(spreadModeIndicator->GameMode());
    cameraConstraint->Host()->SetActive(isActive);
    spriteConstraint->Host()->SetActive(isActive);
}

// --- Descriptions ---

void BoardViewSelector::Describe(TypeDescription<BoardViewSelector> type) { type.Base<Component>(); }
void AnimatorBoardViewSelector::Describe(TypeDescription<AnimatorBoardViewSelector> type) {
    type.Base<BoardViewSelector>()
        .Fields<&AnimatorBoardViewSelector::animator, &AnimatorBoardViewSelector::priorBoardParent>();
}
void PlaneTweenBoardViewSelector::Describe(TypeDescription<PlaneTweenBoardViewSelector> type) {
    // The destination isn't described, because Prepare computes it for each Select.
    type.Base<BoardViewSelector>().Fields<&PlaneTweenBoardViewSelector::tween>();
}
void CameraBoardViewConstraint::Describe(TypeDescription<CameraBoardViewConstraint> type) {
    // boardView comes from SetConstraints at run time; until then there is no outline and OnUpdate
    // leaves the camera alone.
    type.Base<Component>().Fields<&CameraBoardViewConstraint::constraintCam>();
}
void SpriteBoardViewConstraint::Describe(TypeDescription<SpriteBoardViewConstraint> type) {
    type.Base<Component>().Fields<&SpriteBoardViewConstraint::spriteRenderer>();
}
void SpreadMaskController::Describe(TypeDescription<SpreadMaskController> type) {
    using Self = SpreadMaskController;
    type.Base<Component>().Fields<&Self::cameraConstraint, &Self::spriteConstraint, &Self::spreadModeIndicator>();
}
DESCRIBED_TYPE(BoardViewSelector, "MatchGame.BoardViewSelector")
DESCRIBED_TYPE(AnimatorBoardViewSelector, "MatchGame.AnimatorBoardViewSelector")
DESCRIBED_TYPE(PlaneTweenBoardViewSelector, "MatchGame.PlaneTweenBoardViewSelector")
DESCRIBED_TYPE(CameraBoardViewConstraint, "MatchGame.CameraBoardViewConstraint")
DESCRIBED_TYPE(SpriteBoardViewConstraint, "MatchGame.SpriteBoardViewConstraint")
DESCRIBED_TYPE(SpreadMaskController, "MatchGame.SpreadMaskController")

}
