/*
 * Drives the moving parts of the cupcake window: the box that packs and unpacks cupcakes, the area
 * that slides in and out, the progress bar and the shopkeeper. Callers pass an Action, which is
 * run when a clip, a tween sequence or a routine comes to its end. Starting an animation first
 * drops what is pending of the same kind, so that leftovers of an interrupted one don't disturb
 * it. The flights and the filling of the bar are computed here, while the other motions are left
 * to the animators.
 */
#include "Game/LiveEvents/Cupcakes/ColorScrambleMainPopupParts.h"

#include "Game/LiveEvents/Cupcakes/ColorScrambleGemModel.h"
#include "Game/UI/Controls/ProgressBarWithFillAnimation.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

// --- Shipping box ---

void ColorScrambleShippingBox::HideAllSlots() const {
    for (const Ref<ColorScrambleSlot> &slot : slots) {
        slot->SetEmpty();
        slot->DisableMoveToBoxVfx();
        slot->ResetSlotTransform();
    }
    for (const Ref<RectMask> &mask : masks)
        mask->SetEnabled(true);
}

void ColorScrambleShippingBox::Reset() {
    // Killed first, since a running flight would go on moving the slots that HideAllSlots has just
    // put back.
    tweenSequence.Kill();
    HideAllSlots();
    onShowComplete = {};
}

void ColorScrambleShippingBox::Show(Action onComplete) {
    Reset();
    // Stored only after Reset, which would clear it.
    onShowComplete = std::move(onComplete);
    animator->SetTrigger("show");
}

void ColorScrambleShippingBox::Hide() {
    Reset();
    animator->SetTrigger("hide");
}

// Unlike Hide, this leaves the slots and a running flight as they are, so Cleanup has to kill the
// sequence itself.
void ColorScrambleShippingBox::QuickHide() {
    onShowComplete = {};
    animator->SetTrigger("quickHide");
}

void ColorScrambleShippingBox::Cleanup() {
    tweenSequence.Kill();
    QuickHide();
    for (const Ref<ColorScrambleSlot> &slot : slots)
        slot->Cleanup();
    for (const Ref<RectMask> &mask : masks)
        mask->SetEnabled(false);
}

// A cupcake's flight in two straight lines, first up to slotPeakTransform and then down. At this peak, the box's rim
// begins or stops hiding the cupcake.
struct ColorScrambleShippingBox::Flight {
    Vector3 end;
    float delay;
    float duration;
    EaseKind ease;
    Action atPeak;
    Action atEnd;
};

void ColorScrambleShippingBox::Fly(size_t index, const Flight &flight) {
    RectTransform *const root = slots[index]->RectTransform();
    const Vector3 start = root->Position(), peak = slotPeakTransform->Position(), end = flight.end;
    const float up = (peak - start).Magnitude(), down = (end - peak).Magnitude();
    // Splits the time by length, so that both lines are flown at the same pace before easing: 300
    // up and 100 down give 0.75. A flight without length gets 0.5 instead of 0 / 0.
    const float rise = up + down > 0 ? up / (up + down) : 0.5f;
    // The way down is measured back from the end: with a rise of 0.75, part 0.875 gives 0.125 /
    // 0.25 = 0.5, halfway between end and peak. The bound of 0.001 prevents 0 / 0 when the peak is
    // also the end. The closure copies atPeak because the flight may be gone once Fly returns, and
    // isOver lets it run only once.
    const auto fly = [=, isOver = false, atPeak = flight.atPeak](float part) mutable {
        root->SetPosition(part < rise ? Math::Lerp(start, peak, part / rise)
                                      : Math::Lerp(end, peak, (1 - part) / std::max(1 - rise, 0.001f)));
        if (part >= rise && !std::exchange(isOver, true))
            atPeak();
    };
    tweenSequence.Insert(flight.delay, TweenStep::Number(0, 1, flight.duration, {root, fly}).SetEase(flight.ease))
        .InsertCallback(flight.delay + flight.duration, flight.atEnd);
}

void ColorScrambleShippingBox::Begin(Action onComplete) {
    tweenSequence.LinkTo(Host()).OnComplete(std::move(onComplete));
}

// Places are matched to slots by index, and masks needs an entry for each slot. A place without a
// transform is skipped, and an empty list calls back at once without touching the box.
void ColorScrambleShippingBox::PlayPackAnimation(const std::vector<Place> &startingSlots, Action onComplete) {
    if (startingSlots.empty())
        return onComplete();
    Reset();
    tweenSequence = TweenSequence();
    for (size_t i = 0; i < slots.size(); ++i) {
        // Done for unused slots too. As each mask goes last in turn, masks under one parent end up
        // in slot order; PlayUnPackAnimation puts each first, which reverses it.
        masks[i]->GetTransform()->SetAsLastSibling();
        if (i >= startingSlots.size() || !startingSlots[i].second)
            continue;
        ColorScrambleSlot &slot = *slots[i];
        RectMask &mask = *masks[i];
        // Read between Reset and SetSlotTransform, because the slot's own place in the box is
        // where this flight ends.
        const Vector3 home = slot.RectTransform()->Position();
        mask.SetEnabled(false);
        slot.SetColor(startingSlots[i].first);
        slot.SetMode(ColorScrambleObject::UIMode::Bloomed, true);
        slot.PlayMoveToBoxVfx();
        slot.SetSlotTransform(*startingSlots[i].second);
        Fly(i, {.end = home,
                .delay = i ? slotPackDelay : 0,
                .duration = slotSubmitTweenDuration,
                .ease = slotSubmitEase,
                .atPeak = {&mask, [&mask] { mask.SetEnabled(true); }},
                .atEnd = {&slot, [&slot] { slot.DisableMoveToBoxVfx(); }}});
    }
    Begin(std::move(onComplete));
}

void ColorScrambleShippingBox::PlayUnPackAnimation(const std::vector<Place> &endingSlots, Action onComplete) {
    if (endingSlots.empty())
        return onComplete();
    Reset();
    tweenSequence = TweenSequence();
    for (size_t i = 0; i < slots.size(); ++i) {
        masks[i]->GetTransform()->SetAsFirstSibling();
        if (i >= endingSlots.size() || !endingSlots[i].second)
            continue;
        ColorScrambleSlot &slot = *slots[i];
        RectMask &mask = *masks[i];
        slot.SetColor(endingSlots[i].first);
        slot.SetMode(ColorScrambleObject::UIMode::Normal, true);
        // The flight starts where Reset has put the slot, and the mask, switched on by that same
        // Reset, stays on until the peak.
        Fly(i, {.end = endingSlots[i].second->Position(),
                .delay = i ? slotUnPackDelay : 0,
                .duration = slotReturnTweenDuration,
                .ease = slotReturnEase,
                .atPeak = {&mask, [&mask] { mask.SetEnabled(false); }}});
    }
    animator->SetTrigger("pop");
    Begin(std::move(onComplete));
}

// --- The puzzle area ---

void ColorScrambleMainPuzzleArea::Cleanup() {
    onSlideInComplete = onSlideOutComplete = {};
    animator->ResetTrigger("SlideIn_Puzzle");
    animator->ResetTrigger("SlideOut_Puzzle");
}

void ColorScrambleMainPuzzleArea::Reset() {
    Cleanup();
    animator->Play("ColorScramble_PuzzleArea_Idle");
}

void ColorScrambleMainPuzzleArea::Slide(std::string_view trigger, std::string_view otherTrigger) const {
    // A trigger stays set until a transition uses it, so a leftover one could start the opposite
    // slide later.
    animator->ResetTrigger(otherTrigger);
    animator->SetTrigger(trigger);
}

void ColorScrambleMainPuzzleArea::SlideIn(Action onComplete) {
    onSlideOutComplete = {};
    onSlideInComplete = std::move(onComplete);
    Slide("SlideIn_Puzzle", "SlideOut_Puzzle");
}

void ColorScrambleMainPuzzleArea::SlideOut(Action onComplete) {
    onSlideInComplete = {};
    onSlideOutComplete = std::move(onComplete);
    Slide("SlideOut_Puzzle", "SlideIn_Puzzle");
}

// --- Progress bar ---

void ColorScrambleProgressBar::SetupFromModel(const ColorScrambleGemModel *gemModel) {
    model = gemModel;
    if (!model)
        return;
    const int32_t stages = model->StageCount();
    // Counts claimed stages: a last claimed index of 2 among 10 stages fills 3 / 10 = 0.3. Without
    // stages the bar is empty.
    progressBarFill->SetFillAmount(stages ? float(model->LastClaimedStageRewardsIndex() + 1) / float(stages) : 0);
    PlaceStars();
}

// Gives the starred stages to the stars in order, each search resuming behind the last match. A
// null star uses up no stage, and stars left over are hidden. The model must not be null here.
void ColorScrambleProgressBar::PlaceStars() const {
    const std::vector<ColorScrambleStage> &stages = model->CustomData().Stages;
    const Rect bar = progressBarRect->Rect();
    auto stage = stages.begin();
    for (const Ref<RectTransform> &star : stars) {
        if (!star)
            continue;
        stage = std::find_if(stage, stages.end(), [this](const ColorScrambleStage &candidate) {
            return model->CustomData().IsStarred(candidate);
        });
        star->Host()->SetActive(stage != stages.end());
        if (stage == stages.end())
            continue;
        const float share = float(stage - stages.begin()) / float(stages.size());
        Vector3 place = star->LocalPosition();
        // With a bar 216 wide from x = -108 and an offset of 8, stage index 5 of 10 gives 0.5 *
        // 200 - 108 + 8 = 0, the middle.
        place.x = share * (bar.width - 2 * barStarSideOffset) + bar.x + barStarSideOffset;
        star->SetLocalPosition(place);
        ++stage;
    }
}

void ColorScrambleProgressBar::PlayAnimation(Action onComplete) {
    StopAnimation();
    // Starts from the fill on display, so an interrupted fill goes on from where it stood. The bar
    // isn't run backwards: if it is already at the end or past it, onComplete is called at once.
    const float start = progressBarFill->FillAmount();
    const float end = model && model->StageCount() ? float(model->CurrentStageIndex()) / float(model->StageCount()) : 0;
    if (start >= end)
        return onComplete();
    tweenFillProgressBarCo = StartRoutine(Fill(start, end, std::move(onComplete)));
}

Routine ColorScrambleProgressBar::Fill(float start, float end, Action onComplete) {
    for (float elapsed = 0; elapsed < fillBarTime;) {
        // Time is added before the curve is read, so that the last step evaluates it at exactly 1.
        elapsed += FrameTime::Delta();
        const float part = fillTweenCurve.Evaluate(std::min(elapsed / fillBarTime, 1.0f));
        progressBarFill->SetFillAmount(std::clamp(start + (end - start) * part, 0.0f, 1.0f));
        co_await NextFrame();
    }
    onComplete();
}

// --- The shopkeeper ---

void ColorScrambleMainPopupCharacter::ClearTriggers() const {
    // A new trigger for PlayAnimation belongs in this list too, or it could stay set and play
    // after a later one.
    for (const std::string_view trigger : {"Shatter", "Bloom", "Celebration", "OutOfPots"})
        animator->ResetTrigger(trigger);
}

void ColorScrambleMainPopupCharacter::PlayAnimation(NameHash trigger, Action onComplete) {
    onAnimComplete = std::move(onComplete);
    ClearTriggers();
    animator->SetTrigger(trigger);
}

void ColorScrambleShippingBox::Describe(TypeDescription<ColorScrambleShippingBox> type) {
    using Self = ColorScrambleShippingBox;
    // The described methods are the ones that clips call. The stored callback and the sequence are
    // left out, being run-time state.
    type.Base<Component>()
        .Fields<&Self::slots, &Self::masks, &Self::slotPeakTransform, &Self::slotSubmitTweenDuration,
                &Self::slotSubmitEase, &Self::slotReturnTweenDuration, &Self::slotReturnEase, &Self::slotPackDelay,
                &Self::slotUnPackDelay, &Self::animator>()
        .Methods<&Self::OnShowComplete>();
}
void ColorScrambleMainPuzzleArea::Describe(TypeDescription<ColorScrambleMainPuzzleArea> type) {
    using Self = ColorScrambleMainPuzzleArea;
    type.Base<Component>().Fields<&Self::animator>().Methods<&Self::OnSlideInComplete, &Self::OnSlideOutComplete>();
}
void ColorScrambleProgressBar::Describe(TypeDescription<ColorScrambleProgressBar> type) {
    using Self = ColorScrambleProgressBar;
    type.Base<Component>()
        .Fields<&Self::stars, &Self::progressBarRect, &Self::barStarSideOffset, &Self::progressBarFill,
                &Self::fillBarTime, &Self::fillTweenCurve>();
}
void ColorScrambleMainPopupCharacter::Describe(TypeDescription<ColorScrambleMainPopupCharacter> type) {
    using Self = ColorScrambleMainPopupCharacter;
    type.Base<Component>().Fields<&Self::animator>().Methods<&Self::OnAnimationComplete>();
}
DESCRIBED_TYPE(ColorScrambleShippingBox, "Tarrowby.ColorScrambleShippingBox")
DESCRIBED_TYPE(ColorScrambleMainPuzzleArea, "Tarrowby.ColorScrambleMainPuzzleArea")
DESCRIBED_TYPE(ColorScrambleProgressBar, "Tarrowby.ColorScrambleProgressBar")
DESCRIBED_TYPE(ColorScrambleMainPopupCharacter, "Tarrowby.ColorScrambleMainPopupCharacter")

}
