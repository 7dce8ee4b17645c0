/*
 * Draws a streak as a progress bar and as a shell that opens on the boosters of a tier. The bar
 * remembers the values it showed last and animates only when new ones differ; at the last tier its
 * rim also glows until Cleanup. The shell compares the current tier with the previous one to
 * choose between staying empty, standing open, opening and closing. Its sprites and boosters are
 * set before an animation is triggered.
 */
#include "Game/LiveEvents/SyrupSurf/SurfStreakViews.h"

#include "Game/Levels/SpriteDictionaries.h"

#include "Engine/UI/Controls/FillImages.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// --- Progress bar ---

static float PartOf(int32_t progress, int32_t progressMax) {
    // A maximum of 0 gives an empty bar instead of a division by zero. 3 of 5 gives 0.6, and 7 of
    // 5 is held at 1.
    return progressMax > 0 ? std::clamp(float(progress) / float(progressMax), 0.f, 1.f) : 0;
}

void SurfStreakProgressBarComponent::SetupProgressBar(int32_t progress, int32_t progressMax) {
    progressText->SetText(Format("{0}/{1}", progress, progressMax));
    progressBar->SetFillAmount(PartOf(progress, progressMax));
    // Kept for AnimateProgressBar, which compares them with the next values to see whether
    // anything has changed.
    winCount = progress;
    maxTier = progressMax;
}

void SurfStreakProgressBarComponent::Cleanup() {
    filling.Stop();
    glowing.Stop();
}

void SurfStreakProgressBarComponent::UpdateAndAnimateProgress(int32_t progress, int32_t progressMax,
                                                              Action onAnimationComplete) {
    // Ends the running routines first, so that two never write to the same bar.
    Cleanup();
    // The glow starts together with the filling, not after it. A bar of 0/0 is not full and does
    // not glow.
    if (progress == progressMax && progressMax > 0)
        glowing = StartRoutine(Glow());
    filling = StartRoutine(AnimateProgressBar(progress, progressMax, std::move(onAnimationComplete)));
}

Routine SurfStreakProgressBarComponent::AnimateProgressBar(int32_t progress, int32_t progressMax,
                                                           Action onAnimationComplete) {
    // Unchanged values are just set again, and onAnimationComplete is not called.
    if (progress == winCount && progressMax == maxTier) {
        SetupProgressBar(progress, progressMax);
        co_return;
    }
    // Starts from the fill on screen, so an interrupted animation goes on without a jump.
    const float start = progressBar->FillAmount();
    const float target = PartOf(progress, progressMax);
    // With a duration of 2 seconds, a bar going from 0.2 to 0.6 shows 0.4 after one second. A
    // duration of 0 skips the loop.
    for (float elapsed = 0; elapsed < progressBarAnimDuration; elapsed += FrameTime::Delta()) {
        progressBar->SetFillAmount(start + (target - start) * elapsed / progressBarAnimDuration);
        co_await NextFrame();
    }
    // The loop stops short of the target, so this sets the exact fill. It also changes the text,
    // which has shown the old numbers until now.
    SetupProgressBar(progress, progressMax);
    if (onAnimationComplete)
        onAnimationComplete();
}

Routine SurfStreakProgressBarComponent::Glow() {
    // Material() returns a copy that belongs to the bar, so other images keep theirs unchanged.
    Material &rim = *progressBar->Material();
    co_await WaitForSeconds(0.2f);
    const float half = rimGlowDuration / 2;
    // Rises from 0 to 1 in the first half and falls back in the second: with a duration of 2
    // seconds, 1.5 gives 0.5. A frame may overshoot the end, where the min holds the value at 0.
    // Repeats until stopped, but never runs if the duration is 0.
    for (float time = 0; half > 0; time = time > rimGlowDuration ? 0 : time + FrameTime::Delta()) {
        const float value = time < half ? time / half : 1 - std::min((time - half) / half, 1.f);
        rim.SetFloat(maxProgressMaterialPropertyToAnimate, value);
        co_await NextFrame();
    }
}

// --- The shells ---

void SurfStreakV2RewardBoostersComponent::Setup(int32_t surfStreakCurrentTier,
                                                const std::vector<std::string> &boosterIDs,
                                                int32_t surfStreakPreviousTier) {
    Reset();
    SetupShell(surfStreakCurrentTier);
    // No streak before and none now: nothing is animated.
    if (surfStreakCurrentTier == 0 && surfStreakPreviousTier == 0)
        return;
    SetupRewards(boosterIDs);
    // The streak was lost, so the shell starts open and then closes.
    if (surfStreakCurrentTier == 0) {
        PlayOpenStartShellAnimation();
        PlayCloseShellAnimation();
    } else if (surfStreakCurrentTier == surfStreakPreviousTier) {
        RevealRewards();
        PlayOpenStartShellAnimation();
    } else {
        // Any other change of tier, up or down. The boosters stay hidden here until RevealRewards
        // is called.
        starVFXContainer->SetActive(true);
        PlayOpenShellAnimation();
    }
}

void SurfStreakV2RewardBoostersComponent::Reset() {
    for (const Ref<Image> &part : {shellOpenBtm, shellOpenTop, shellClose, checkMark})
        part->Host()->SetActive(false);
    starVFXContainer->SetActive(false);
    for (const Ref<Image> &booster : boosterSprites)
        booster->Host()->SetActive(false);
}

void SurfStreakV2RewardBoostersComponent::SetupShell(int32_t surfStreakCurrentTier) {
    // Turns a tier into an index within the sprites: with 5 shells, tier 3 gives 2, tier 7 gives 4
    // and tier 0 gives 0.
    SetShellSpriteTierIndex(std::max(std::min(surfStreakCurrentTier, int32_t(closedShells.size())) - 1, 0));
}

void SurfStreakV2RewardBoostersComponent::SetShellSpriteTierIndex(int32_t index) {
    const auto tier = size_t(index);
    // The shortest of the three lists sets the limit, so a shell never mixes sprites of different
    // tiers. An index outside it keeps the old sprites.
    if (index < 0 || tier >= std::min({closedShells.size(), shellBtms.size(), shellTops.size()}))
        return;
    shellClose->SetSprite(closedShells[tier].Get());
    shellOpenBtm->SetSprite(shellBtms[tier].Get());
    shellOpenTop->SetSprite(shellTops[tier].Get());
}

void SurfStreakV2RewardBoostersComponent::SetupRewards(const std::vector<std::string> &boosterIDs) {
    // RevealRewards relies on this count: 3 images and 2 boosters make it 2, and the third image
    // stays hidden.
    maxBoosterToShow = std::min(boosterSprites.size(), boosterIDs.size());
    for (size_t i = 0; i < maxBoosterToShow; ++i) {
        const BoosterSpritePair *sprites = boosterSpriteDictionary->TryGetValue(boosterIDs[i]);
        boosterSprites[i]->SetSprite(sprites ? sprites->Sprite() : nullptr);
    }
}

void SurfStreakV2RewardBoostersComponent::RevealRewards() {
    for (size_t i = 0; i < maxBoosterToShow; ++i)
        boosterSprites[i]->Host()->SetActive(true);
}

void SurfStreakV2RewardBoostersComponent::PlayOpenStartShellAnimation() {
    shellAnimator->SetTrigger(SHELL_STARTOPEN_TRIGGER);
}
void SurfStreakV2RewardBoostersComponent::PlayOpenShellAnimation() { shellAnimator->SetTrigger(SHELL_OPEN_TRIGGER); }
void SurfStreakV2RewardBoostersComponent::PlayCloseShellAnimation() { shellAnimator->SetTrigger(SHELL_CLOSE_TRIGGER); }
// Stays in force afterwards, since Reset does not restore the speed.
void SurfStreakV2RewardBoostersComponent::SetAnimationSpeed(float speed) { shellAnimator->SetSpeed(speed); }
void SurfStreakV2RewardBoostersComponent::SetCheckMark(bool enable) { checkMark->Host()->SetActive(enable); }

// --- Descriptions ---

void SurfStreakProgressBarComponent::Describe(TypeDescription<SurfStreakProgressBarComponent> type) {
    using Self = SurfStreakProgressBarComponent;
    type.Base<Component>()
        .Fields<&Self::progressText, &Self::progressBar, &Self::progressBarAnimDuration, &Self::rimGlowDuration,
                &Self::maxProgressMaterialPropertyToAnimate, &Self::streakIndicatorIdleClip>();
}
void SurfStreakV2RewardBoostersComponent::Describe(TypeDescription<SurfStreakV2RewardBoostersComponent> type) {
    using Self = SurfStreakV2RewardBoostersComponent;
    // RevealRewards is described as a method, like those that clips call on the banners, because
    // Setup leaves it uncalled when a shell opens on a new tier.
    type.Base<Component>()
        .Fields<&Self::shellOpenBtm, &Self::shellOpenTop, &Self::shellClose, &Self::shellBtms, &Self::shellTops,
                &Self::closedShells, &Self::boosterSprites, &Self::boosterSpriteDictionary, &Self::shellAnimator,
                &Self::checkMark, &Self::starVFXContainer>()
        .Methods<&Self::RevealRewards>();
}
DESCRIBED_TYPE(SurfStreakProgressBarComponent, "Tarrowby.SurfStreakProgressBarComponent")
DESCRIBED_TYPE(SurfStreakV2RewardBoostersComponent, "Tarrowby.SurfStreakV2RewardBoostersComponent")

}
