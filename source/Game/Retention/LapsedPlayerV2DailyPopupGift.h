#pragma once

#include "Game/Rewards/RewardSets.h"

#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Hostside {
class AnimationClip;
class ClipPlayer;
}

namespace Tarrowby {

class LapsedPlayerV2AchievementModel;
class RewardContainerProvider;

// One gift in the row of a returning player's page: claimed, ready, the next one with its countdown, or a later one.
class LapsedPlayerV2DailyPopupGift final : public Component {
public:
    using ContainerData = IContainerTrackerRewardSetData::ContainerData;
    using Model = LapsedPlayerV2AchievementModel;

    static constexpr std::string_view giftTextKey = "lapsedv2_eventscreen_giftnumber";
    static constexpr std::string_view timerTextKey = "lapsedv2_eventscreen_gifttimer";

    Signal<LapsedPlayerV2DailyPopupGift> OnClaim;
    // Sent with the position for a tooltip.
    Signal<LapsedPlayerV2DailyPopupGift, const Vector3 &> OnTapped;

    // Shows the gift, and returns whether its countdown is running. Without containerData the usual box is shown.
    bool Setup(int32_t index, int32_t progress, const ContainerData *containerData, const Model &model,
               bool initializeSprites);
    // Updates the countdown. Returns whether the gift can be claimed now, and then also shows that.
    bool UpdateTimer(const Model &model);
    void SetupClaim();
    void SetClaimUIActive(bool value);
    void SetTimerText(const Model &model);
    void SetCanvasAlpha(float alpha);

    // Called by the gift's buttons.
    void Claim() { OnClaim.Raise(); }
    void OnGiftTap();

    static void Describe(TypeDescription<LapsedPlayerV2DailyPopupGift> type);

private:
    void InitializeSprites(const ContainerData *containerData);

    Ref<Label> giftNumberText;
    Ref<Label> giftNumberTextClaim;
    Ref<Image> closedImage;
    Ref<Image> openImage;
    Ref<CanvasGroup> giftCanvas;
    Ref<CanvasGroup> backingCanvas;
    Ref<SceneObject> claimButton;
    Ref<SceneObject> claimBacking;
    Ref<SceneObject> checkMarkObject;
    Ref<SceneObject> timerObject;
    Ref<Label> timerText;
    Ref<Button> giftButton;
    Ref<ClipPlayer> giftAnimation;
    Ref<AnimationClip> giftTapAnimationClip;
    Ref<Transform> tooltipTarget;
    Ref<RewardContainerProvider> containerProvider;

    bool inClaim = false;
};

}
