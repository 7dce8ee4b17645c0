#pragma once

#include "Game/UI/Binding/ModelBindableObjectManager.h"
#include "Game/UI/Motion/AnimationEventHelper.h"

#include "Engine/UI/Screens/CanvasEffect.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Drawing/SpriteLibrary.h"
#include "Hostside/Text/Label.h"

// The celebrations between the winning move and the popups. The overlay stays up after them, until the game's flow
// removes it.
namespace Tarrowby {

// A celebration in which the chef jumps up. It ends when his clips send "OnFallComplete", or at a tap once they have
// sent "TapToContinue". Without postFlowV2, it lasts no longer than the clip on its own object.
class ChefCelebrationEffect : public Norvex::CanvasEffect {
public:
    virtual void OnTapToContinue() { OnAnimComplete(); }
    virtual void OnAnimComplete();

    static void Describe(TypeDescription<ChefCelebrationEffect> type);

protected:
    bool ProcessingComplete() const override { return processComplete; }
    virtual bool ShouldUsePostFlowV2() const;
    virtual void TapToContinueAnimEvent();
    virtual void OnFallCompleteAnimEvent() { OnAnimComplete(); }

    static bool HasGoldFlag();
    static void DimScreen();
    void PrepareBannerAndPrompt();
    void ListenTo(AnimationEventHelper *clips);

    // Any of these may be null.
    Ref<Button> tapToContinue;
    Ref<SceneObject> gFText;
    Ref<ModelBindableObjectManager> stampCardManager;
    // Whether Play has ended. If a clip sends its event after that, the screen isn't dimmed again.
    bool isOver = false;

private:
    void OnAnimationEvent(const std::string &evt);

    Ref<Label> tapToContinueText;
    Ref<Label> bannerText;
    Ref<Label> gfLabel;
    std::string levelBannerKey = "level_title_v0";
    std::string tapToKey = "all_tap_to_continue";
    std::string gfKey = "postFlow_goldenFlagEarned";

    bool processComplete = false;
};

// The usual celebration. The chef wears what the theme gives him. The player's tap to continue goes to the
// CanvasOverlay, not to a button.
class WinCelebrationEffect : public ChefCelebrationEffect {
public:
    static constexpr std::string_view MODE_LEGACY = "MODE_LEGACY";
    static constexpr std::string_view MODE_CAN_TAP_TO_CONTINUE = "MODE_CAN_TAP_TO_CONTINUE";

    Routine Play(Action onEffectComplete, int32_t loopTimes) override;
    void OnTapToContinue() override;
    void OnAnimComplete() override;

    static void Describe(TypeDescription<WinCelebrationEffect> type);

protected:
    bool ShouldUsePostFlowV2() const override;
    void TapToContinueAnimEvent() override;

private:
    void SetUpRulo(class WinCelebrationThemeData *theme);

    std::string celebrationMode{MODE_LEGACY};
    // The chef.
    Ref<SceneObject> rulo;
    Ref<SpriteLibrary> spriteLibrary;
    // True if the chef keeps his own clothes instead of the theme's.
    bool overrideThemedRulo = false;
    Ref<SceneObject> overlay;

    bool ruloSetUpDone = false;
};

// The celebration in the rainbow run. Only a tap on its button ends it early; taps elsewhere do nothing.
class RainbowRunWinCelebrationEffect final : public ChefCelebrationEffect {
public:
    Routine Play(Action onEffectComplete, int32_t loopTimes) override;
    void OnAnimComplete() override;

    static void Describe(TypeDescription<RainbowRunWinCelebrationEffect> type);

protected:
    void TapToContinueAnimEvent() override;
    void OnFallCompleteAnimEvent() override;

private:
    void ShowGoldFlag(bool shows) const;

    Ref<AnimationEventHelper> animationEffectHelper;
    Ref<AnimationClip> rainbowRunAnimEnter;
    Ref<Animator> ruloAnimator;
    Ref<SceneObject> goldFlag;
};

// Shows the tier that was completed, by the triggers "tier_01", "tier_02" and so on.
class BakingChallengeWinCelebrationEffect final : public Norvex::CanvasEffect {
public:
    Routine Play(Action onEffectComplete, int32_t loopTimes) override;

    static void Describe(TypeDescription<BakingChallengeWinCelebrationEffect> type);

private:
    Ref<Animator> animator;
};

}
