#pragma once

#include "Foundation/Curve.h"
#include "Hostside/Canvas/RectTransform.h"

namespace Hostside {
class Label;
}

namespace Tarrowby {

// Fills a bar by moving the right anchor of a sliced image, which keeps its margins and its round ends.
class FillSlicedImageWithOffsets final : public Component {
public:
    float FillAmount() const { return fillAmount; }
    // Does nothing if clips drive the bar.
    void SetFillAmount(float amount);
    void UpdateWidth();

    static void Describe(TypeDescription<FillSlicedImageWithOffsets> type);

protected:
    // Updates the bar, since a layout may give the parent its size after the fill was set.
    void OnRectSizeChanged() override;

private:
    void OnUpdate() override;

    // By default the transform of this object, and that of its parent.
    Ref<RectTransform> rectTransform;
    Ref<RectTransform> parentRectTransform;
    bool keyFrameDriven = false;
    // The width of the empty bar.
    float minWidth = 20;
    // The width that is left free when the bar is full.
    float maxOffset = 0;
    float fillAmount = 1;

    // nullopt while the image is as designers left it.
    std::optional<float> lastFillAmount;
};

// A bar that says "3/10", and counts up while it fills.
class ProgressBarWithFillAnimation final : public Component {
public:
    void SetInitialState(int32_t initial, int32_t max);
    // Fills the bar up to the target. If the bar isn't below the target, it calls back at once.
    void AnimateFill(int32_t target, Action onBarFillDone = {});
    void SnapToValue(int32_t value);
    // Stops filling the bar, without calling onBarFillDone.
    void CancelAnimation() { fillRoutine.Stop(); }
    void UpdateBarText(int32_t value);

    int32_t CurrentProgress() const { return currentProgress; }

    static void Describe(TypeDescription<ProgressBarWithFillAnimation> type);

private:
    Routine Fill(int32_t from, int32_t to, Action onComplete);
    void FillTo(int32_t target) { AnimateFill(target); }

    Ref<FillSlicedImageWithOffsets> barfillcontrol;
    Ref<Label> barText;
    int32_t maxProgress = 1;
    float fillDuration = 1;
    AnimationCurve fillCurve = AnimationCurve::EaseInOut(0, 0, 1, 1);

    int32_t currentProgress = 0;
    Routine fillRoutine;
};

}
