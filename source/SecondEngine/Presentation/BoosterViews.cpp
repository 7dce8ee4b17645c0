/*
 * Lets the player aim boosters and shows their effects. A button sets the pattern and turns the
 * tap detector on, a tap hands that pattern to the mechanic mapped to it, and cancelling ends the
 * pause. The swap and spoon views run routines timed by the pattern's first delay, which move
 * their own object with a tween and hide their prop at the end. The drag effect stands apart and
 * draws debug lines that vanish after a while.
 */
#include "SecondEngine/Presentation/BoosterViews.h"

#include "Engine/UI/Motion/AnimationExtensions.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"
#include "SecondEngine/Breaking/BreakerPattern.h"
#include "SecondEngine/Events/Handlers.h"

namespace PuzzleGame {

void BoostersUI::Choice::Describe(TypeDescription<Choice> type) { type.Fields<&Choice::button, &Choice::pattern>(); }
void BoostersUI::Describe(TypeDescription<BoostersUI> type) {
    type.Base<Component>()
        .Fields<&BoostersUI::tileTapDetector, &BoostersUI::boosterMap, &BoostersUI::boosterControllerMap,
                &BoostersUI::toPause, &BoostersUI::pauseAll, &BoostersUI::unpauseAll>()
        .Mark(Handlers<&BoostersUI::Apply, &BoostersUI::OnCancel>());
}
DESCRIBED_TYPE(BoostersUI, "PuzzleGame.BoostersUI")
void SwapBoosterView::Describe(TypeDescription<SwapBoosterView> type) {
    using Self = SwapBoosterView;
    type.Base<Component>()
        .Fields<&Self::boardController, &Self::boardView, &Self::tapVfxViewTemplate, &Self::swapperViewTemplate,
                &Self::yOffsetCurve0, &Self::yOffsetCurve1, &Self::captureSpriteSortingOrder>()
        .Mark(Handlers<&Self::TapApply, &Self::UntapApply, &Self::Apply>());
}
DESCRIBED_TYPE(SwapBoosterView, "PuzzleGame.SwapBoosterView")
void SpoonBoosterView::Describe(TypeDescription<SpoonBoosterView> type) {
    using Self = SpoonBoosterView;
    type.Base<Component>()
        .Fields<&Self::speed, &Self::animation, &Self::whackItClip, &Self::spoonTemplate>()
        .Methods<&Self::OnSpoonHitBlock>()
        .Mark(Handlers<&Self::Apply>());
}
DESCRIBED_TYPE(SpoonBoosterView, "PuzzleGame.SpoonBoosterView")
void SpoonPatternDrawer::Describe(TypeDescription<SpoonPatternDrawer> type) {
    type.Base<Component>().Mark(Handlers<&SpoonPatternDrawer::Draw>());
}
DESCRIBED_TYPE(SpoonPatternDrawer, "PuzzleGame.SpoonPatternDrawer")
void LineDragEffect::Describe(TypeDescription<LineDragEffect> type) {
    using Self = LineDragEffect;
    type.Base<Component>()
        .Fields<&Self::simulator, &Self::lineDuration, &Self::undoDuration, &Self::boardParent, &Self::colorTrait,
                &Self::orange, &Self::purple>()
        .Mark(Handlers<&Self::OnDrag, &Self::OnUndoDrag, &Self::OnDeselected>());
}
DESCRIBED_TYPE(LineDragEffect, "PuzzleGame.LineDragEffect")

// --- Aiming ---

void BoostersUI::OnCreated() { tileTapDetector->SetEnabled(false); }

// An unknown button throws before anything has changed, so the former pattern and the state of the
// detector stay as they were.
void BoostersUI::SetPattern(const Ref<SceneObject> &button) {
    const auto choice = std::ranges::find(boosterMap, button, &Choice::button);
    if (choice == boosterMap.end())
        throw MissingKeyError((button ? button->Name() : "None") + " stands for no booster");
    pattern = choice->pattern;
    tileTapDetector->Reset();
    tileTapDetector->SetEnabled(true);
    pauseAll.Invoke(toPause, this);
}

// A pattern without a mechanic is ignored. Aiming isn't ended here: the detector stays on until
// OnCancel() turns it off.
void BoostersUI::Apply(const Vector3Int &cell) {
    if (const auto mechanic = boosterControllerMap.find(pattern); mechanic != boosterControllerMap.end())
        mechanic->second->Apply(cell, pattern);
}

// Hands over the same objects and the same component as SetPattern(), so that the receiver can
// match this to the earlier pause.
void BoostersUI::OnCancel() {
    unpauseAll.Invoke(toPause, this);
    tileTapDetector->SetEnabled(false);
}

// --- Swap booster: the mitt ---

static SceneObject &MakeOnce(Ref<SceneObject> &instance, const Ref<SceneObject> &model, Transform *parent) {
    if (!instance)
        instance = Instantiate(model.Get(), parent);
    return *instance;
}

void SwapBoosterView::TapApply(const Vector3Int &cell) {
    SceneObject &mark = MakeOnce(tapVfxView, tapVfxViewTemplate, boardView.Get());
    mark.GetTransform()->SetLocalPosition(BoardSimulator::GetCellCenter(cell).ToVector3());
    mark.SetActive(true);
}

void SwapBoosterView::UntapApply(const Vector3Int &) {
    if (tapVfxView)
        tapVfxView->SetActive(false);
}

// Needs two cells, since at() throws for a shorter list. UntapApply() ignores its cell, so an
// empty one will do to hide the mark.
void SwapBoosterView::Apply(const std::vector<Vector3Int> &cells, const Ref<BreakerPattern> &pattern) {
    UntapApply({});
    StartRoutine(Swap(cells.at(0), cells.at(1), pattern->PreStageDelay(0).ToFloat()));
}

// The cells are taken by value, because references could dangle once the routine is suspended.
// Carry() can take its curve by reference, since both curves are members.
Routine SwapBoosterView::Swap(Vector3Int cell0, Vector3Int cell1, float seconds) {
    MakeOnce(swapperView, swapperViewTemplate, GetTransform()).SetActive(true);
    co_await Carry(cell0, cell1, yOffsetCurve0, seconds / 2);
    // Each trip gets half the time: a delay of 1 second gives 0.5 and 0.5. This one looks up the
    // view at cell1 after the first trip has ended, so the blocks must not have changed places on
    // the board by then.
    co_await Carry(cell1, cell0, yOffsetCurve1, seconds / 2);
    swapperView->SetActive(false);
}

// Moves this object from one cell to the other. The view of the block at `from` moves along, drawn above all others.
Routine SwapBoosterView::Carry(Vector3Int from, Vector3Int to, const AnimationCurve &yOffsetCurve, float seconds) {
    GetTransform()->SetLocalPosition(BoardSimulator::GetCellCenter(from).ToVector3());
    // Without a view at the cell, the object flies all the same, and there is nothing to restore
    // afterwards.
    const Ref<BlockController> view = boardController->TryGetBlockController(from);
    const Ref<Transform> parent = view ? view->GetTransform()->Parent() : nullptr;
    // The pictures of the view and of what lies on the block, such as icing, each with its former sorting order.
    std::vector<std::pair<Ref<SpriteRenderer>, int32_t>> pictures;
    if (view) {
        view->SetEnabled(false);
        view->GetTransform()->SetParent(GetTransform());
        for (SpriteRenderer *picture : view->GetComponentsInChildren<SpriteRenderer>()) {
            pictures.emplace_back(picture, picture->SortingOrder());
            picture->SetSortingOrder(captureSpriteSortingOrder);
            picture->SetMaskInteraction(SpriteMaskInteraction::None);
        }
    }
    tween.yOffsetCurve = yOffsetCurve;
    tween.Initialize(*GetTransform(), seconds, BoardSimulator::GetCellCenter(to).ToVector3());
    co_await tween.RunAndWait();
    if (!view)
        co_return;
    for (const auto &[picture, order] : pictures) {
        // A picture may have been destroyed on the way.
        if (!picture)
            continue;
        picture->SetSortingOrder(order);
        picture->SetMaskInteraction(SpriteMaskInteraction::VisibleInsideMask);
    }
    view->GetTransform()->SetParent(parent.Get());
    view->SetEnabled(true);
}

// --- Spoon booster ---

void SpoonBoosterView::OnCreated() {
    SceneObject &made = MakeOnce(spoon, spoonTemplate, GetTransform());
    made.SetName("Sphere");
    made.SetActive(false);
}

void SpoonBoosterView::Apply(const std::vector<Vector3Int> &cells, const Ref<BreakerPattern> &pattern) {
    StartRoutine(Strike(BoardSimulator::GetCellCenter(cells.at(0)).ToVector3(), pattern->PreStageDelay(0).ToFloat()));
}

Routine SpoonBoosterView::Strike(Vector3 destination, float seconds) {
    Transform &place = *GetTransform();
    // The flight starts at the target's x with this object's own y and z. It also ends there, so
    // the next strike finds the same y and z.
    const Vector3 origin{destination.x, place.LocalPosition().y, place.LocalPosition().z};
    place.SetLocalPosition(origin);
    spoon->SetActive(true);
    // The flight takes no longer than the given time. At speed 10, a distance of 5 takes 0.5
    // seconds, but with a delay of 0.3 it takes 0.3.
    const float flight = std::min((destination - origin).Magnitude() / speed, seconds);
    tween.Initialize(place, flight, destination);
    co_await tween.RunAndWait();
    // Cleared before the clip plays, or the hit of the last strike would end the wait at once.
    spoonHitBlock = false;
    // Waits until the clip reports the hit. The countdown ends the wait even if no report comes.
    for (float left = Norvex::AnimationExtensions::Play(*animation, *whackItClip); left > 0 && !spoonHitBlock;
         left -= FrameTime::Delta())
        co_await NextFrame();
    tween.Initialize(place, flight, origin);
    co_await tween.RunAndWait();
    spoon->SetActive(false);
}

// --- Dragged lines ---

Color LineDragEffect::GetColor(int32_t value) const {
    // The values 0 to 5 pick a colour, so 2 gives orange, while -1 or 6 gives black.
    const Color colors[]{{0, 0, 1, 1}, {0, 1, 0, 1}, orange, purple, {1, 0, 0, 1}, {1, 0.92156863f, 0.015686275f, 1}};
    return value >= 0 && value < std::ssize(colors) ? colors[value] : Color::Black;
}

void LineDragEffect::OnDrag(const DualVector3Int &drag) {
    const Block block = simulator->GetBlock(drag.vector0);
    DrawLine(drag, block ? GetColor(block.GetTraitValue(colorTrait)) : Color::Black, lineDuration);
}

// The line from OnDrag() isn't removed: it stays until its own time is over.
void LineDragEffect::OnUndoDrag(const DualVector3Int &drag) { DrawLine(drag, Color::Black, undoDuration); }

void LineDragEffect::DrawLine(const DualVector3Int &drag, const Color &color, float seconds) const {
    const auto center = [this](const Vector3Int &cell) {
        // The centre of a cell is local to the board, so it has to be transformed for the line to
        // follow the board's place and scale.
        return boardParent->TransformPoint(BoardSimulator::GetCellCenter(cell).ToVector3());
    };
    DrawDebugLine(center(drag.vector0), center(drag.vector1), color, seconds);
}

}
