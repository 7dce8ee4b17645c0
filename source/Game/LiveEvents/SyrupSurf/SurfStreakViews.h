#pragma once

#include "Hostside/Frames/Routine.h"
#include "Hostside/Scene/Component.h"

namespace Hostside {
class AnimationClip;
class Animator;
class Image;
class Label;
class SceneObject;
class Sprite;
}
namespace Norvex {
class SlicedFilledImage;
}

namespace Tarrowby {

class BoosterSpriteDictionary;

// Shows the tier that the streak has reached, such as "2/3". A full bar glows.
class SurfStreakProgressBarComponent final : public Component {
public:
    // Shows the progress without an animation.
    void SetupProgressBar(int32_t progress, int32_t progressMax);
    void SetupProgress(int32_t progress, int32_t progressMax) { SetupProgressBar(progress, progressMax); }
    // Fills the bar from where it is. Without a change, onAnimationComplete isn't called.
    void UpdateAndAnimateProgress(int32_t progress, int32_t progressMax, Action onAnimationComplete = {});
    // Stops all animations.
    void Cleanup();

    static void Describe(TypeDescription<SurfStreakProgressBarComponent> type);

protected:
    void OnDisabled() override { Cleanup(); }

private:
    Routine AnimateProgressBar(int32_t progress, int32_t progressMax, Action onAnimationComplete);
    Routine Glow();

    Ref<Label> progressText;
    Ref<Norvex::SlicedFilledImage> progressBar;
    // In seconds; rimGlowDuration is the time of a whole pulse.
    float progressBarAnimDuration = 0.8f;
    float rimGlowDuration = 2;
    std::string maxProgressMaterialPropertyToAnimate;
    Ref<AnimationClip> streakIndicatorIdleClip;

    int32_t winCount = 0;
    int32_t maxTier = 0;
    Routine filling, glowing;
};

// The shell that opens to show the boosters of a tier.
class SurfStreakV2RewardBoostersComponent final : public Component {
public:
    static constexpr std::string_view SHELL_OPEN_TRIGGER = "Trigger_ClamOpen";
    static constexpr std::string_view SHELL_CLOSE_TRIGGER = "Trigger_ClamClose";
    static constexpr std::string_view SHELL_STARTOPEN_TRIGGER = "Trigger_ClamStartOpen";

    // Shows the tier's boosters in a shell, which closes after a lost streak and opens on a new tier.
    void Setup(int32_t surfStreakCurrentTier, const std::vector<std::string> &boosterIDs,
               int32_t surfStreakPreviousTier);
    void Reset();
    void SetupShell(int32_t surfStreakCurrentTier);
    void SetShellSpriteTierIndex(int32_t index);
    // The rewards stay hidden until RevealRewards.
    void SetupRewards(const std::vector<std::string> &boosterIDs);
    void RevealRewards();

    void PlayOpenStartShellAnimation();
    void PlayOpenShellAnimation();
    void PlayCloseShellAnimation();
    void SetAnimationSpeed(float speed);
    void SetCheckMark(bool enable);

    static void Describe(TypeDescription<SurfStreakV2RewardBoostersComponent> type);

private:
    Ref<Image> shellOpenBtm, shellOpenTop, shellClose;
    // One for each tier.
    std::vector<Ref<Sprite>> shellBtms, shellTops, closedShells;
    std::vector<Ref<Image>> boosterSprites;
    Ref<BoosterSpriteDictionary> boosterSpriteDictionary;
    Ref<Animator> shellAnimator;
    Ref<Image> checkMark;
    Ref<SceneObject> starVFXContainer;

    size_t maxBoosterToShow = 0;
};

}
