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
    // Not where clips drive it.
    void SetFillAmount(float amount);
    void UpdateWidth();

    static void Describe(TypeDescription<FillSlicedImageWithOffsets> type);

protected:
    // A layout may give the parent its size after the fill was set.
    void OnRectSizeChanged() override;

private:
    void OnUpdate() override;

    // By default its own and that of its parent.
    Ref<RectTransform> rectTransform;
    Ref<RectTransform> parentRectTransform;
    bool keyFrameDriven = false;
    // When it is empty.
    float minWidth = 20;
    // What is left free when it is full.
    float maxOffset = 0;
    float fillAmount = 1;

    // None while the image is as designers left it.
    std::optional<float> lastFillAmount;
};

// A bar that says "3/10", and counts up while it fills.
class ProgressBarWithFillAnimation final : public Component {
public:
    void SetInitialState(int32_t initial, int32_t max);
    // Only upwards; otherwise it calls back at once.
    void AnimateFill(int32_t target, Action onBarFillDone = {});
    void SnapToValue(int32_t value);
    // Without a call.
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
