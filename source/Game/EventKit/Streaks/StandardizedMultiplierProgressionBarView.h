#pragma once

#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Drawing/Material.h"
#include "Hostside/Scene/Component.h"
#include "Hostside/Text/Label.h"

namespace Hostside {
class Animator;
}
namespace Norvex {
class SlicedFilledImage;
}

namespace Tarrowby {

class MultiplierWinStreakProgressCoordinator;

// A tier of the bar, with its multiplier, such as "x3".
class StandardizedMultiplierStreakNode final : public Component {
public:
    void Initialize(const std::string &winStreakKey, int32_t multiplier);
    const std::string &WinStreakKey() const { return winStreakKey; }

    void ShowGreen() const { Mark(greenObj, true, activateTextMat); }
    void HideGreen() const { Mark(greenObj, false, defaultTextMat); }
    void ShowRed() const { Mark(redObj, true, redTextMat); }
    void HideRed() const { Mark(redObj, false, defaultTextMat); }
    void AnimateActivate() const;
    void AnimateDeactivate() const;
    void DisableAnimator() const;

    static void Describe(TypeDescription<StandardizedMultiplierStreakNode> type);

private:
    void Mark(const Ref<SceneObject> &marker, bool isShown, const Ref<Material> &textMaterial) const;

    Ref<Animator> streakNodeAnimator;
    Ref<Label> multiplierLabel;
    Ref<Material> activateTextMat;
    Ref<Material> redTextMat;
    Ref<Material> defaultTextMat;
    Ref<SceneObject> redObj;
    Ref<SceneObject> greenObj;
    std::string winStreakKey;
};

// A bar that fills as the player's streak of wins grows. The node of each tier shows how much a win counts there, such
// as "x3".
class StandardizedMultiplierProgressionBarView final : public Component {
public:
    // Creates the nodes of the tiers.
    void Initialize(MultiplierWinStreakProgressCoordinator &coordinator);
    void Cleanup();
    void Show() const { SetAlpha(1); }
    void Hide() const { SetAlpha(0); }
    void SetSlicedFillImageFillAmount(float amount) const;

    // Fills the bar from startFill to the streak's current fill, which it returns. Then it plays the animation of the
    // tier that was reached.
    float AnimateProgressBarFillRoutine(float startFill);
    // These initialise the bar and show the streak in it: for the event's main popup, and for its info popup.
    void InitializeAndAnimateMep(MultiplierWinStreakProgressCoordinator &coordinator);
    void InitializeAndAnimateInfo(MultiplierWinStreakProgressCoordinator &coordinator);
    // Marks the tier that the next win would reach.
    void HighlightNextWinStreakKeyRed() const;

    // Shows in a loop how a loss would take the streak away, tier by tier.
    void AnimatePossibleProgressionLoss();
    void StopPossibleProgressionLoss();

    static void Describe(TypeDescription<StandardizedMultiplierProgressionBarView> type);

private:
    void SetAlpha(float alpha) const;
    StandardizedMultiplierStreakNode *ActiveNode() const;
    Routine Fill(float start, float target);
    Routine WarnOfLoss();

    Ref<CanvasGroup> canvasGroup;
    Ref<SceneObject> streakNodeObj;
    Ref<RectTransform> streakNodeContainerRect;
    Ref<Norvex::SlicedFilledImage> slicedFillImage;
    // In seconds, for the whole bar.
    float totalFillDuration = 2;

    std::string activeWinStreakKey;
    std::vector<Ref<StandardizedMultiplierStreakNode>> instantiatedStreakNodes;
    Ref<MultiplierWinStreakProgressCoordinator> multiplierWinStreakProgressCoordinator;
    Routine possibleProgressionLossRoutine;
};

// A badge with a bar that flies out of it. In the badge's animator, the behaviours
// StandardizedMultiplierProgressionBar…Behavior show and fill the bar.
class IStandardizedMultiplierProgressionBar {
public:
    virtual ~IStandardizedMultiplierProgressionBar() = default;
    // Both may be null.
    virtual Tarrowby::MultiplierWinStreakProgressCoordinator *MultiplierWinStreakProgressCoordinator() const = 0;
    virtual Tarrowby::StandardizedMultiplierProgressionBarView *StandardizedMultiplierProgressionBarView() const = 0;
    virtual void AnimateProgressInBehaviorComplete() = 0;
};

}
