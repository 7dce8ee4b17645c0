#pragma once

#include "Game/FomoBox/FomoBoxSlots.h"

#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Canvas/RectTransform.h"

namespace Tarrowby {

// The player's boxes, which slide in over a level when he has earned a new one. The new box jumps into its slot or, if
// none is free, off the tray. Animation clips call OnSlideInComplete and OnSlideOutComplete.
class FomoBoxInLevelTray final : public Component {
public:
    void ActivateAndSlideIn(Action onComplete);
    // Hides the tray at once, without the callback of ActivateAndSlideIn.
    void Deactivate();

    // --- The steps of the animation ---

    void MoveSpareBoxToStartTransform() const;
    void PlaySpareBoxStartAnimation() { OnSpareBoxStartAnimationComplete(); }
    void OnSpareBoxStartAnimationComplete();
    void SlideIn();
    void OnSlideInComplete();
    void OnSpareBoxLandInTraySlot();
    void OnSpareBoxBounceOffTray();
    void OnSpareBoxTweenComplete();
    void TrySlideOut() const;
    void OnSlideOutComplete() const;

    static void Describe(TypeDescription<FomoBoxInLevelTray> type);

protected:
    void OnDisabled() override { flight.Kill(); }

private:
    // The box that the player has just earned, and the index of its slot.
    static const FomoBox *NewBox();
    static int32_t NewBoxIndex();

    Ref<Animator> animator;
    // One for each box that the player can own. Any may be null.
    std::vector<Ref<FomoBoxBaseSlot>> slots;
    Ref<FomoBoxBaseSlot> spareBox;
    Ref<RectTransform> spareBoxTransform;
    std::vector<Ref<RectTransform>> slotTargetTransforms;
    Ref<RectTransform> failBoxTransform;
    Ref<RectTransform> failBoxTransformEnd;
    Ref<RectTransform> spareBoxTransformStart;
    // The caption for a new box that finds no free slot.
    Ref<SceneObject> noRoom;
    float tweenDuration = 2;
    float jumpPower = 0.1f;
    float jumpDuration = 0.6f;

    bool slideInComplete = false;
    bool spareBoxTweenComplete = false;
    Action onSlideOutComplete;
    TweenSequence flight;
};

}
