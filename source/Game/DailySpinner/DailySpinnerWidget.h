#pragma once

#include "Game/DailySpinner/IDailySpinnerManager.h"
#include "Game/Store/IPurchaseContext.h"
#include "Game/UI/Sprites/ImageExtensions.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Foundation/Curve.h"
#include "Hostside/Physics/Body2D.h"
#include "Hostside/Scene/Transform.h"

namespace Hostside {
class Button;
class Label;
}
namespace Norvex {
class CanvasView;
}

namespace Tarrowby {

class ButtonStateController;

// One wedge of the older wheel.
class DailySpinnerWedge final : public Component {
public:
    Ref<Image> rewardImage;
    Ref<Label> amount;
    Ref<Image> wedgeBackground;

    void ShowIcon(const WeakReference &picture) { icon.Load(rewardImage.Get(), picture); }

    static void Describe(TypeDescription<DailySpinnerWedge> type);

private:
    LatestSprite icon;
};

// The older daily wheel: a motor turns it until the player stops it, and it comes to rest on his prize. Panels cover it
// while he can't spin. He can get a further spin for coins or an advert.
class DailySpinnerWidget final : public Norvex::AbstractBindableComponent, public IWendalPurchaseContextWithItem {
public:
    static constexpr std::string_view TRACKING_PREFIX = "ds";
    static constexpr std::string_view SPIN_BUTTON_NAME = "SpinStop";
    // The size, in degrees, of the part of each wedge in which the wheel may stop.
    static constexpr float prizeAngleRange = 26;

    enum class SpinnerState : int32_t { Unknown, Spinning, Stopping, Reward, Stopped };

    void Bind() override;
    void Unbind() override;

    // Spins if the player can, and otherwise shows why not.
    void Begin();
    void StopSpinner();
    void BuySpin();
    void ShowVideo();
    void OpenOddsDisclosure();
    void ShowInsufficientFunds();
    // If the wheel is coming to a stop, stops it at once and shows the prize. Called when the popup closes.
    void CancelSpinnerAnimation();
    // For testers.
    void ResetTimer();

    SpinnerState State() const { return currentState; }

    std::string ProductId() const override;
    std::optional<std::string> Id() const override { return std::string(TRACKING_PREFIX); }
    std::optional<std::string> DisplayName() const override { return std::nullopt; }
    std::string PlacementID() const override { return "daily_spinner"; }
    void OnComplete(bool success) override;

    static void Describe(TypeDescription<DailySpinnerWidget> type);

protected:
    void OnCreated() override;
    void OnLateUpdate() override;

private:
    struct PrizeSlotData {
        Ref<Image> image;
        Ref<Label> Text;
        // The angle at which the wedge begins.
        float Angle = 0;
        bool usedFallback = false;

        static void Describe(TypeDescription<PrizeSlotData> type);
    };
    struct PrizeIndex {
        std::string key;
        int32_t quantity;
        auto operator<=>(const PrizeIndex &) const = default;
    };

    void ShowPrizes();
    void ShowPrize(DailySpinnerWedge &wedge, const Norvex::RewardModel &prize);
    static std::string GetAmountText(const Norvex::RewardModel &prize);

    void Spin();
    void PlayBackgroundSound();
    void StopBackgroundSound();
    void SetMotorOn(bool isOn);
    Routine Stop();
    void SetStopped();
    void CompleteAnimation();
    bool CanPlayVideoAd();

    void ShowBuyPopup();
    void UpdateBuyTexts();
    void ShowConnectionPopup();
    void ShowPanels(const Norvex::CanvasView *shown);
    void SetStopButton(bool isThere);
    void ShowWhatIsSold();
    void OnSecond();

    Ref<HingeJoint2D> wheelHinge;
    Ref<Transform> flapper;
    Ref<Transform> spinnerParent;
    // In degrees a second, clockwise.
    float spinnerVelocity = 180;
    // In the order of the prizes.
    std::vector<PrizeSlotData> prizeSlotData;
    Ref<ButtonStateController> stopButton;
    float timeToStop = 5;
    float preRewardCooldownTime = 1;
    // How much of its last turn the wheel has done, from 0 to 1, over time.
    AnimationCurve stopRotationCurve;
    Ref<Norvex::CanvasView> commonPopupView;
    Ref<Norvex::CanvasView> buyPopupView;
    Ref<Norvex::CanvasView> overlayView;
    Ref<Norvex::CanvasView> connectionPopupView;
    Ref<Label> timerText;
    Ref<Label> buyButtonLabel;
    Ref<SceneObject> oddsDisclosure;
    Ref<Norvex::SoundDefinition> backgroundSound;
    float backgroundSoundVolume = 1;
    std::vector<Ref<SceneObject>> wedgeList;
    Ref<SceneObject> buyButton;
    Ref<SceneObject> buyNowObject;
    Ref<Button> videoButton;
    Ref<Label> videoButtonText;
    Ref<RectTransform> resetButtonTransform;

    Norvex::ServiceRef<IDailySpinnerManager> manager;
    Norvex::SoundService::SoundController backgroundSoundController;
    // Whether an advert can play. Kept until the wheel stops the next time.
    std::optional<bool> canPlayAd;
    int32_t shownCost = 0;
    std::map<PrizeIndex, PrizeSlotData> prizeSlotDataMap;
    IDailySpinnerManager::FallbackMap rewardFallbackMap;
    SpinnerState currentState = SpinnerState::Unknown;
    float stopAngle = 0;
    float distanceToTarget = 0;
    Routine stopRoutine;
    Vector3 initialFlapperPosition;
    bool hasResetButton = false;
    Norvex::BusHandlers handlers;
};

}
