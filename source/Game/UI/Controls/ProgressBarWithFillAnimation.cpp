/*
 * Shows progress by stretching an image within its parent, and animates that progress together
 * with a text. The progress bar keeps whole numbers and turns them into a fraction of the maximum,
 * which the image component turns into a right anchor. A fill runs as a routine that moves both a
 * little each frame, then snaps to the target and calls back. A new fill or a new initial state
 * first stops the one that runs.
 */
#include "Game/UI/Controls/ProgressBarWithFillAnimation.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

void FillSlicedImageWithOffsets::SetFillAmount(float amount) {
    if (keyFrameDriven)
        return;
    fillAmount = amount;
    UpdateWidth();
}

// Clips write fillAmount directly, without the setter, so a change is found by comparing it with
// the last amount shown.
void FillSlicedImageWithOffsets::OnUpdate() {
    if (keyFrameDriven && lastFillAmount != fillAmount)
        UpdateWidth();
}

// Tests whether an amount was ever shown, not whether it is above 0: a bar at 0 is updated too.
void FillSlicedImageWithOffsets::OnRectSizeChanged() {
    if (lastFillAmount)
        UpdateWidth();
}

void FillSlicedImageWithOffsets::UpdateWidth() {
    // Stored before the early return below, so that a bar whose parent has no width yet is updated
    // once a size arrives.
    lastFillAmount = fillAmount;
    // An empty bar is hidden, since its round ends alone would look like some progress.
    if (auto *const picture = GetComponent<Graphic>())
        picture->SetEnabled(fillAmount > 0);
    RectTransform *rect = rectTransform ? rectTransform.Get() : GetComponent<RectTransform>();
    const RectTransform *parent = parentRectTransform ? parentRectTransform.Get() : rect ? rect->ParentRect() : nullptr;
    if (!rect || !parent || Math::Approximately(parent->Width(), 0))
        return;
    const float width = parent->Width();
    const float left = rect->OffsetMin().x;
    const float right = rect->OffsetMax().x;
    // The anchor at which the image is minWidth wide, if its left anchor is 0. With a parent of
    // 200, a minWidth of 20 and offsets of 5 and -5, it is (20 + 5 + 5) / 200 = 0.15: 30 units,
    // less 10 for the margins.
    const float empty = (minWidth + left - right) / width;
    const bool isTooNarrow = width <= minWidth;
    // Moves from the empty anchor at 0 to the full one at 1. With a parent of 200, no offsets and
    // the default widths, a half fill gives 0.1 + 0.5 * 0.9 = 0.55, so the image is 110 wide. A
    // parent no wider than minWidth has no room to show progress, so there the anchors span all of
    // it.
    const Vector2 anchor(isTooNarrow ? 1 : empty + fillAmount * (1 - empty - (maxOffset - left - right) / width),
                         rect->AnchorMax().y);
    if (isTooNarrow && rect->AnchorMin().x != 0)
        rect->SetAnchorMin({0, rect->AnchorMin().y});
    // Only set after a change, since setting the anchor calls this function again.
    if (anchor != rect->AnchorMax())
        rect->SetAnchorMax(anchor);
}

void ProgressBarWithFillAnimation::SetInitialState(int32_t initial, int32_t max) {
    if (max < 1)
        Console::Warning(Format("[ProgressBarWithFillAnimation] maxProgress <= 0 on {0}, clamping to 1.", Name()));
    // Stopped before maxProgress changes, since a running fill divides by it. An initial 5 with a
    // max of 0 ends as "1/1".
    CancelAnimation();
    maxProgress = std::max(max, 1);
    SnapToValue(std::clamp(initial, 0, maxProgress));
}

void ProgressBarWithFillAnimation::AnimateFill(int32_t target, Action onBarFillDone) {
    // The inner max keeps the upper bound from falling below 0, as std::clamp needs ordered
    // bounds.
    target = std::clamp(target, 0, std::max(maxProgress, 0));
    if (maxProgress <= 0 || target <= currentProgress)
        return onBarFillDone();
    // currentProgress follows a running fill, so the next one goes on from the number now shown.
    CancelAnimation();
    // Stored before it starts, since the callback may start the next fill within this call.
    fillRoutine = Fill(currentProgress, target, std::move(onBarFillDone));
    StartRoutine(Routine(fillRoutine));
}

Routine ProgressBarWithFillAnimation::Fill(int32_t from, int32_t to, Action onComplete) {
    // A duration of 0 or less skips the loop, and with it the division by the duration.
    for (float elapsed = 0; elapsed < fillDuration;) {
        elapsed += FrameTime::Delta();
        const float time = Math::Clamp01(elapsed / fillDuration);
        const float value = Math::Lerp(float(from), float(to), fillCurve.IsEmpty() ? time : fillCurve.Evaluate(time));
        // The bar takes the exact value and the text the rounded one: halfway from 2 to 5 of 10 on
        // an even curve, the bar is at 0.35 and the text says "4/10".
        barfillcontrol->SetFillAmount(value / float(maxProgress));
        currentProgress = Math::RoundToInt(value);
        UpdateBarText(currentProgress);
        co_await NextFrame();
    }
    // Lands on the target even if the curve doesn't end at 1, and does so before the callback
    // reads the progress.
    SnapToValue(to);
    onComplete();
}

// Doesn't stop a running fill, which would write over this value in its next frame. Cancel it
// first, as SetInitialState does.
void ProgressBarWithFillAnimation::SnapToValue(int32_t value) {
    currentProgress = value;
    barfillcontrol->SetFillAmount(maxProgress < 1 ? 0 : float(value) / float(maxProgress));
    UpdateBarText(value);
}

void ProgressBarWithFillAnimation::UpdateBarText(int32_t value) {
    if (barText)
        barText->SetText(Format("{0}/{1}", value, maxProgress));
}

void FillSlicedImageWithOffsets::Describe(TypeDescription<FillSlicedImageWithOffsets> type) {
    type.Base<Component>()
        .Fields<&FillSlicedImageWithOffsets::rectTransform, &FillSlicedImageWithOffsets::parentRectTransform,
                &FillSlicedImageWithOffsets::keyFrameDriven, &FillSlicedImageWithOffsets::minWidth,
                &FillSlicedImageWithOffsets::maxOffset, &FillSlicedImageWithOffsets::fillAmount>()
        .Methods<&FillSlicedImageWithOffsets::SetFillAmount>();
}
void ProgressBarWithFillAnimation::Describe(TypeDescription<ProgressBarWithFillAnimation> type) {
    using Self = ProgressBarWithFillAnimation;
    type.Base<Component>()
        .Fields<&Self::barfillcontrol, &Self::barText, &Self::maxProgress, &Self::fillDuration, &Self::fillCurve>()
        .Method<&Self::FillTo>("AnimateFill")
        .Methods<&Self::SnapToValue, &Self::CancelAnimation>();
}

DESCRIBED_TYPE(FillSlicedImageWithOffsets, "Tarrowby.FillSlicedImageWithOffsets")
DESCRIBED_TYPE(ProgressBarWithFillAnimation, "Tarrowby.ProgressBarWithFillAnimation")

}
