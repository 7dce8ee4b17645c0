#pragma once

#include "Game/LiveEvents/Cupcakes/ColorScrambleSlots.h"

#include "Foundation/Curve.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Frames/Routine.h"

// The animated parts of the Cupcake Window's main popup. Each part calls back when its clips have ended.
namespace Tarrowby {

class ColorScrambleGemModel;
class FillSlicedImageWithOffsets;

// The delivery box: takes a solved row away, and brings the next cupcakes.
class ColorScrambleShippingBox final : public Component {
public:
    // The colour of a cupcake, and the place where it stands or will stand.
    using Place = std::pair<ColorScrambleGemColorId, Ref<RectTransform>>;

    void Show(Action onComplete);
    void Hide();
    void QuickHide();
    void PlayPackAnimation(const std::vector<Place> &startingSlots, Action onComplete);
    void PlayUnPackAnimation(const std::vector<Place> &endingSlots, Action onComplete);
    void HideAllSlots() const;
    void Cleanup();

    // Called at the end of the show clip.
    void OnShowComplete() { std::exchange(onShowComplete, {})(); }

    static void Describe(TypeDescription<ColorScrambleShippingBox> type);

private:
    struct Flight;
    void Reset();
    void Fly(size_t index, const Flight &flight);
    void Begin(Action onComplete);

    std::vector<Ref<ColorScrambleSlot>> slots;
    // One mask for each slot, which hides the part of a cupcake that is below the box's rim.
    std::vector<Ref<RectMask>> masks;
    // Each cupcake flies up to this point, then down.
    Ref<RectTransform> slotPeakTransform;
    // The durations of the flights into the box and out of it, in seconds.
    float slotSubmitTweenDuration = 0.8f;
    EaseKind slotSubmitEase = EaseKind::OutQuad;
    float slotReturnTweenDuration = 0.8f;
    EaseKind slotReturnEase = EaseKind::OutQuad;
    // How many seconds after the first cupcake the others fly off together.
    float slotPackDelay = 0.3f;
    float slotUnPackDelay = 0.3f;
    Ref<Animator> animator;

    Action onShowComplete;
    TweenSequence tweenSequence;
};

// Holds the cupcakes that the player can take.
class ColorScrambleMainPuzzleArea final : public Component {
public:
    void Reset();
    void SlideIn(Action onComplete);
    void SlideOut(Action onComplete);
    void Cleanup();

    // Called by clips.
    void OnSlideInComplete() { Action{onSlideInComplete}(); }
    void OnSlideOutComplete() { Action{onSlideOutComplete}(); }

    static void Describe(TypeDescription<ColorScrambleMainPuzzleArea> type);

private:
    void Slide(std::string_view trigger, std::string_view otherTrigger) const;

    Ref<Animator> animator;
    Action onSlideInComplete, onSlideOutComplete;
};

// The progress bar of the stages, with a star at each starred stage.
class ColorScrambleProgressBar final : public Component {
public:
    void SetupFromModel(const ColorScrambleGemModel *gemModel);
    // Fills the bar up to the current stage.
    void PlayAnimation(Action onComplete = {});
    void StopAnimation() { tweenFillProgressBarCo.Stop(); }

    static void Describe(TypeDescription<ColorScrambleProgressBar> type);

private:
    void PlaceStars() const;
    Routine Fill(float start, float end, Action onComplete);

    std::vector<Ref<RectTransform>> stars;
    Ref<RectTransform> progressBarRect;
    // The least distance between a star and either end of the bar.
    float barStarSideOffset = 8;
    Ref<FillSlicedImageWithOffsets> progressBarFill;
    float fillBarTime = 0;
    AnimationCurve fillTweenCurve;

    Ref<const ColorScrambleGemModel> model;
    Routine tweenFillProgressBarCo;
};

// Grandfather, who keeps the shop.
class ColorScrambleMainPopupCharacter final : public Component {
public:
    void PlayFailAnimation(Action onComplete = {}) { PlayAnimation("Shatter", std::move(onComplete)); }
    void PlaySuccessAnimation(Action onComplete = {}) { PlayAnimation("Bloom", std::move(onComplete)); }
    void PlayCelebrationAnimation(Action onComplete = {}) { PlayAnimation("Celebration", std::move(onComplete)); }
    void PlayOutOfTokensAnimation() { PlayAnimation("OutOfPots", {}); }
    void PlayAnimation(NameHash trigger, Action onComplete);
    void ClearTriggers() const;

    // Called by clips.
    void OnAnimationComplete() { Action{onAnimComplete}(); }

    static void Describe(TypeDescription<ColorScrambleMainPopupCharacter> type);

private:
    Ref<Animator> animator;
    Action onAnimComplete;
};

}
