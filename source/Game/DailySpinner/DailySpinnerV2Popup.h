#pragma once

#include "Game/DailySpinner/DailySpinnerV2Manager.h"
#include "Game/UI/BasePopup.h"
#include "Game/UI/PlainPopupConfigs.h"

#include "Engine/Services/BusHandlers.h"
#include "Foundation/Curve.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Text/Label.h"

namespace Hostside {
class AnimationClip;
class Animator;
class CanvasGroup;
class ClipPlayer;
}

namespace Tarrowby {

class DailySpinnerV2SpinnerAnimator;
class RewardHolderView;

// The daily wheel. A free spin begins by itself. The player keeps the prize, or watches an advert to spin again.
// Closing the popup keeps the prize.
//
// The animator of the box below the wheel has the triggers "Show", "ShowInstant", "Hide", and "Hit" for a prize that
// lands on it.
class DailySpinnerV2Popup final : public BasePopup<DailySpinnerV2PopupConfig> {
public:
    void OnShowComplete() override;
    void Close() override;
    void OnHideComplete() override;

    void OnBuySpinButton();
    void OnRespinButton();
    void OnKeepButton();
    void OnOddsDisclosureButton();
    // Called by the clip that celebrates the prize.
    void DoRewardTween();

    static void Describe(TypeDescription<DailySpinnerV2Popup> type);

protected:
    bool Setup() override;

private:
    using Reward = DailySpinnerV2Manager::Reward;
    enum class InfoUIState : int32_t { Invisible, Disabled, Active };
    // A part of the prize's flight: its target, curve and seconds.
    struct Leg {
        const Ref<Transform> &target;
        const AnimationCurve &curve;
        float duration;
    };

    static DailySpinnerV2Manager &Manager();

    void SetupUI();
    void ShowPrice();
    void ShowTrouble(bool isClockIssue);
    void SetInfoUIEnabled(InfoUIState state);
    void PlayHideInfoBoxAnimation();

    void OnDailySpinnerV2Changed();
    void SetupTimer();
    void CleanupTimer();
    void OnSecond();

    void FreeSpin();
    void Spin(int32_t slotIndex, const Reward &reward);
    void OnSpinComplete(RewardHolderView *view, const Reward &model);
    void OfferRespin(RewardHolderView *view);
    void OnAdWatchComplete(bool success, int32_t slot, const Reward &reward);
    bool TryGrantSavedReward(const Action &onRewardPopupComplete);
    void KeepReward();
    void OnRewardFlowComplete();
    void ShowAdWatchFailText();
    void DisableAdWatchFailText();

    Ref<DailySpinnerV2SpinnerAnimator> spinner;

    Ref<CanvasGroup> infoUICanvas;
    Ref<Animator> infoUICanvasAnimator;
    Ref<Label> infoTimerText;
    Ref<SceneObject> infoTimerObject;
    Ref<Label> infoTopDescriptionText;
    Ref<Label> infoBottomDescriptionText;
    // Shown in place of the top and the bottom description.
    Ref<Label> fullDescriptionText;

    Ref<SceneObject> respinButtonObject;
    Ref<SceneObject> keepButtonObject;
    Ref<SceneObject> paidSpinButtonObject;
    Ref<Label> paidSpinButtonText;
    int32_t shownCost = 0;
    Ref<SceneObject> closeButtonObject;
    Ref<SceneObject> skipButtonObject;

    Ref<Label> adWatchFailText;
    Ref<Transform> adWatchFailTextStart;
    Ref<Transform> adWatchFailTextEnd;

    Ref<ClipPlayer> rewardAnimation;
    Ref<AnimationClip> rewardWonAnimation;
    Ref<RewardHolderView> rewardTweenView;
    Ref<Transform> rewardTweenStartTarget;
    Ref<Transform> rewardTweenJumpTarget1, rewardTweenJumpTarget2, rewardTweenJumpTarget3, rewardTweenJumpTarget4,
        rewardTweenJumpTarget5;
    Ref<Transform> rewardTweenEndTarget;
    AnimationCurve rewardTweenJumpCurve1, rewardTweenJumpCurve2, rewardTweenJumpCurve3, rewardTweenJumpCurve4,
        rewardTweenJumpCurve5;
    AnimationCurve rewardTweenEndTargetCurve;
    float rewardTweenTarget1Duration = 0.12f;
    float rewardTweenTarget2Duration = 0.03f, rewardTweenTarget3Duration = 0.03f, rewardTweenTarget4Duration = 0.03f,
          rewardTweenTarget5Duration = 0.03f;
    float rewardTweenTargetEndDuration = 0.23f;

    // Whether the countdown may begin the free spin.
    bool canTimerAutoSpin = false;
    // True without a connection, or without a clock that can be trusted.
    bool offlineMode = false;
    TweenSequence rewardFlight;
    Norvex::BusHandlers handlers;
};

// Introduces the wheel once. The button leads to it.
class DailySpinnerV2FTUEPopup final : public BasePopup<DailySpinnerV2FTUEPopupConfig> {
public:
    static void Describe(TypeDescription<DailySpinnerV2FTUEPopup> type);

protected:
    bool Setup() override;
};

}
