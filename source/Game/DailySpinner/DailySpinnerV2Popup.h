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

// The daily wheel. It begins by itself where a spin is free; after a spin the player keeps his prize or, for an advert,
// has another go. Who closes it keeps what he has won.
//
// The animator of the box below the wheel has the triggers "Show", "ShowInstant", "Hide" and "Hit", the last for the
// prize that lands on it.
class DailySpinnerV2Popup final : public BasePopup<DailySpinnerV2PopupConfig> {
public:
    void OnShowComplete() override;
    void Close() override;
    void OnHideComplete() override;

    void OnBuySpinButton();
    void OnRespinButton();
    void OnKeepButton();
    void OnOddsDisclosureButton();
    // From the clip that celebrates the prize.
    void DoRewardTween();

    static void Describe(TypeDescription<DailySpinnerV2Popup> type);

protected:
    bool Setup() override;

private:
    using Reward = DailySpinnerV2Manager::Reward;
    enum class InfoUIState : int32_t { Invisible, Disabled, Active };
    // Of the prize's flight: to here, like this, in so many seconds.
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
    // In place of the two.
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

    // The countdown may begin the free spin.
    bool canTimerAutoSpin = false;
    // For want of a connection, or of a clock that can be trusted.
    bool offlineMode = false;
    TweenSequence rewardFlight;
    Norvex::BusHandlers handlers;
};

// Says once that there is a wheel. Its button leads there.
class DailySpinnerV2FTUEPopup final : public BasePopup<DailySpinnerV2FTUEPopupConfig> {
public:
    static void Describe(TypeDescription<DailySpinnerV2FTUEPopup> type);

protected:
    bool Setup() override;
};

}
