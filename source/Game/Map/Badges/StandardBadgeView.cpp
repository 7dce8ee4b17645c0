/*
 * Sets what a map badge's face shows and turns a progress value into the fill of a mask and the
 * turn of a container. A timed change runs as a routine that calls the same setter frame by frame,
 * with one handle kept so that a new run replaces the old. A second component switches two banner
 * pictures by a configuration flag: it saves the original sprites, applies the flag, then listens
 * for changes.
 */
#include "Game/Map/Badges/StandardBadgeView.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

using Norvex::Services;

// The fill runs from 0.12 at progress 0 to 0.12 + 0.78 = 0.9 at progress 1. The setter and
// GetCurrentNormalizedProgress must share these values, as one undoes the other.
static constexpr float emptyRing = 0.12f, ringLength = 0.78f;

void StandardBadgeView::SetLayout(const LayoutSetup &layout) {
    pipObject->SetActive(layout.HasPip);
    rewardPipObject->SetActive(layout.HasRewardPip);
    radialProgressBarObject->SetActive(layout.HasRadialProgressBar);
    badgeBackgroundImage->Host()->SetActive(!layout.HasRadialProgressBar);
}

void StandardBadgeView::SetRewardPipCount(int32_t amount, int32_t cap) {
    // With a cap of 99, an amount of 99 is shown as it is and 100 becomes 99+.
    rewardPipText->SetText(amount > cap ? Format("{0}+", cap) : ToText(amount));
}

void StandardBadgeView::ResetMainIconScale() { badgeMainIconImage->GetTransform()->SetLocalScale(Vector3::One); }
void StandardBadgeView::ResetMainIconRotation() {
    badgeMainIconImage->GetTransform()->SetLocalRotation(Quaternion::Identity);
}

void StandardBadgeView::SetInnerRadialProgressBarProgress(float progress) {
    // Progress outside 0 to 1 is limited here. A progress of 0.5 gives 0.12 + 0.78 * 0.5 = 0.51,
    // and the container then turns by -360 * 0.51 = -183.6 degrees.
    const float fill = progress < 0 ? emptyRing : emptyRing + ringLength * std::min(progress, 1.f);
    progressBarFillMaskImage->SetFillAmount(fill);
    progressBarRotationContainer->SetLocalEulerAngles({0, 0, -360 * fill});
}

float StandardBadgeView::GetCurrentNormalizedProgress() const {
    // Reads the progress back from the mask, so during an animation this is the value reached so
    // far: a fill of 0.51 returns 0.5.
    return std::clamp((progressBarFillMaskImage->FillAmount() - emptyRing) / ringLength, 0.f, 1.f);
}

void StandardBadgeView::AnimateInnerRadialProgressBarProgress(float current, float target, float duration,
                                                              Action onComplete) {
    // Two running fills would both set the mask. The stopped one doesn't reach its onComplete.
    radialProgressBarAnimationRoutine.Stop();
    radialProgressBarAnimationRoutine =
        Services::Async()->StartRoutine(Fill(current, target, duration, std::move(onComplete)));
}

Routine StandardBadgeView::Fill(float current, float target, float duration, Action onComplete) {
    SetInnerRadialProgressBarProgress(current);
    float time = 0;
    // At least one frame passes even for a duration of 0, where part is 1 and nothing is divided
    // by zero. From 0.2 to 0.6 in 2 seconds, the first 0.5 seconds give a part of 0.25 and a
    // progress of 0.3.
    do {
        co_await WaitForEndOfFrame();
        time += FrameTime::Delta();
        const float part = duration > 0 ? std::clamp(time / duration, 0.f, 1.f) : 1;
        SetInnerRadialProgressBarProgress(current + (target - current) * part);
    } while (time <= duration);
    // Sets the exact target, free of rounding in the blend above, before onComplete runs.
    SetInnerRadialProgressBarProgress(target);
    onComplete();
}

// --- Alternative pictures ---

static bool HasOtherPictures() {
    return Services::Config()->Get<WendalSmallFeatureConfig>()->enableStandardBadgeViewOverrides;
}

void StandardBadgeViewOverrideController::OnCreated() {
    // Must come before Apply, which overwrites the sprites on the images; the original ones are
    // needed for switching back.
    ownBorderSprite = imageBottomContainerBorderBgImage ? imageBottomContainerBorderBgImage->Sprite() : nullptr;
    ownBackgroundSprite = imageBottomContainerBgImage ? imageBottomContainerBgImage->Sprite() : nullptr;
    cachedEnableStandardBadgeViewOverrides = HasOtherPictures();
    Apply();
    Services::Event()->AddEventHandler<Norvex::ConfigChangeEvent>(this,
                                                                  &StandardBadgeViewOverrideController::OnConfigChange);
}

void StandardBadgeViewOverrideController::OnConfigChange() {
    // Stores the new flag and yields the old one, so changes of other settings don't touch the
    // images.
    const bool wasOther = std::exchange(cachedEnableStandardBadgeViewOverrides, HasOtherPictures());
    if (wasOther != cachedEnableStandardBadgeViewOverrides)
        Apply();
}

void StandardBadgeViewOverrideController::Apply() const {
    const bool isOther = cachedEnableStandardBadgeViewOverrides;
    if (imageBottomContainerBorderBgImage)
        imageBottomContainerBorderBgImage->SetSprite(
            (isOther ? imageBottomContainerBorderSpriteOverride : ownBorderSprite).Get());
    if (imageBottomContainerBgImage)
        imageBottomContainerBgImage->SetSprite(
            (isOther ? imageBottomContainerBgSpriteOverride : ownBackgroundSprite).Get());
}

void StandardBadgeView::Describe(TypeDescription<StandardBadgeView> type) {
    using Self = StandardBadgeView;
    type.Base<Component>()
        .Fields<&Self::pipObject, &Self::rewardPipObject, &Self::radialProgressBarObject, &Self::rewardPipText,
                &Self::badgeBackgroundImage, &Self::badgeMainIconImage, &Self::mainIconTextBacking, &Self::mainIconText,
                &Self::bottomContainerImage, &Self::bottomContainerBorderImage, &Self::bottomContainerText,
                &Self::outerRadialProgressBarImage, &Self::progressBarInnerImage, &Self::progressBarFillMaskImage,
                &Self::rewardPipImage, &Self::progressBarRotationContainer>();
}
DESCRIBED_TYPE(StandardBadgeView, "Tarrowby.StandardBadgeView")

void StandardBadgeViewOverrideController::Describe(TypeDescription<StandardBadgeViewOverrideController> type) {
    using Self = StandardBadgeViewOverrideController;
    type.Base<Component>()
        .Fields<&Self::imageBottomContainerBorderBgImage, &Self::imageBottomContainerBgImage,
                &Self::imageBottomContainerBorderSpriteOverride, &Self::imageBottomContainerBgSpriteOverride>();
}
DESCRIBED_TYPE(StandardBadgeViewOverrideController, "Tarrowby.StandardBadgeViewOverrideController")

}
