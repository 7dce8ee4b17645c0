#pragma once

#include "Hostside/Canvas/Image.h"
#include "Hostside/Frames/Routine.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// The face that the badges of standardized events share: an icon, a banner with a text below it, a pip, a pip that
// counts rewards, and either a background or a ring that shows progress.
class StandardBadgeView final : public Component {
public:
    static constexpr int32_t REWARD_PIP_CAP = 99;

    struct LayoutSetup {
        bool HasPip = false;
        bool HasRewardPip = false;
        bool HasRadialProgressBar = false;
    };
    void SetLayout(const LayoutSetup &layout);

    void SetPipObjectActive(bool isActive) { pipObject->SetActive(isActive); }
    void SetMainIconActive(bool isActive) { badgeMainIconImage->Host()->SetActive(isActive); }
    void ToggleMainIconTextBacking(bool isActive) { mainIconTextBacking->SetActive(isActive); }

    // Amounts above the cap are shown as the cap and a plus.
    void SetRewardPipCount(int32_t amount, int32_t cap = REWARD_PIP_CAP);
    void SetRewardPipSprite(Sprite *sprite) { rewardPipImage->SetSprite(sprite); }
    void SetMainIconSprite(Sprite *sprite) { badgeMainIconImage->SetSprite(sprite); }
    void SetBackgroundImageSprite(Sprite *sprite) { badgeBackgroundImage->SetSprite(sprite); }
    void SetBottomContainerBorderSprite(Sprite *sprite) { bottomContainerBorderImage->SetSprite(sprite); }

    void SetBackgroundImageTint(const Color &color) { badgeBackgroundImage->SetColor(color); }
    void SetBottomContainerImageTint(const Color &color) { bottomContainerImage->SetColor(color); }
    void SetBottomContainerBorderColor(const Color &color) { bottomContainerBorderImage->SetColor(color); }
    void SetOuterRadialProgressBarImageColor(const Color &color) { outerRadialProgressBarImage->SetColor(color); }
    void SetInnerRadialProgressBarImageColor(const Color &color) { progressBarInnerImage->SetColor(color); }

    void SetMainIconTextText(std::string_view text) { mainIconText->SetText(text); }
    void SetBottomContainerText(std::string_view text) { bottomContainerText->SetText(text); }
    void SetBottomContainerTextMaterial(Material *material) { bottomContainerText->SetSharedMaterial(material); }

    void ResetMainIconScale();
    void ResetMainIconRotation();

    // From 0 to 1. Even at 0 a piece of the ring is seen, and at 1 a piece is still missing.
    void SetInnerRadialProgressBarProgress(float progress);
    float GetCurrentNormalizedProgress() const;
    // The duration is in seconds.
    void AnimateInnerRadialProgressBarProgress(float current, float target, float duration, Action onComplete = {});
    void AnimateInnerRadialProgressBarProgress(float target, float duration) {
        AnimateInnerRadialProgressBarProgress(GetCurrentNormalizedProgress(), target, duration);
    }

    static void Describe(TypeDescription<StandardBadgeView> type);

private:
    Routine Fill(float current, float target, float duration, Action onComplete);

    Ref<SceneObject> pipObject, rewardPipObject, radialProgressBarObject;
    Ref<Label> rewardPipText;
    Ref<Image> badgeBackgroundImage, badgeMainIconImage;
    Ref<SceneObject> mainIconTextBacking;
    Ref<Label> mainIconText;
    Ref<Image> bottomContainerImage, bottomContainerBorderImage;
    Ref<Label> bottomContainerText;
    Ref<Image> outerRadialProgressBarImage, progressBarInnerImage, progressBarFillMaskImage;
    Ref<Image> rewardPipImage;
    Ref<Transform> progressBarRotationContainer;

    Routine radialProgressBarAnimationRoutine;
};

// Gives the banner of a StandardBadgeView other pictures, while the configuration wants that.
class StandardBadgeViewOverrideController final : public Component {
public:
    static void Describe(TypeDescription<StandardBadgeViewOverrideController> type);

protected:
    void OnCreated() override;

private:
    void OnConfigChange();
    void Apply() const;

    Ref<Image> imageBottomContainerBorderBgImage, imageBottomContainerBgImage;
    Ref<Sprite> imageBottomContainerBorderSpriteOverride, imageBottomContainerBgSpriteOverride;

    Ref<Sprite> ownBorderSprite, ownBackgroundSprite;
    bool cachedEnableStandardBadgeViewOverrides = false;
};

}
