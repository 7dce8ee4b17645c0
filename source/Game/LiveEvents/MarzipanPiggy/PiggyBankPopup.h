#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/LiveEvents/MarzipanPiggy/PiggyBankPopupConfigs.h"
#include "Game/LiveEvents/MarzipanPiggy/PiggyBankQuestModel.h"
#include "Game/UI/BasePopup.h"

#include "Foundation/Curve.h"
#include "Hostside/Frames/Routine.h"

namespace Hostside {
class Animator;
class Image;
class Label;
class Material;
}
namespace Norvex {
struct PurchasePendingEvent;
}

namespace Tarrowby {

class ButtonStateController;
class FillSlicedImageWithOffsets;
class OverlayMessageComponent;
class PriceSlotBanner;

// The base class of the bank's two popups. Finds the bank's model, and adds the bank's state to the analytics of the
// popup.
template <typename TConfig>
class PiggyBankPopupBase : public BasePopup<TConfig>, public IPopUpDataSource {
public:
    void Display() override;
    static void Describe(TypeDescription<PiggyBankPopupBase> type) { type.template Base<BasePopup<TConfig>>(); }

protected:
    // Finds the model that the popup's configuration names, or without a name the first one. Leaves 'model' null if
    // there is none.
    void FindModel();
    void DispatchPopupDisplayedEvent() override;
    void OnButtonClickedForTracking(Button &button) override;
    void DispatchAndroidBackButtonEvent() override;

    Ref<PiggyBankQuestModel> model;

private:
    template <typename Event>
    void Tell(Event event);
};

// The bank's progress bar. A mark shows how many coins must be in the bank before it can be bought.
class PiggyBankProgressMeter final : public Component {
public:
    // Shows the number of coins that the player has seen last.
    void SetupFromModel(const PiggyBankQuestModel *questModel);
    void PlayCoinAddAnimation(const Action &onComplete);
    void StopCoinAddAnimation() { tweenFillProgressBarCo.Stop(); }

    static void Describe(TypeDescription<PiggyBankProgressMeter> type);

protected:
    void OnDestroyed() override { StopCoinAddAnimation(); }

private:
    Routine Fill(float from, float to, Action onComplete);

    Ref<RectTransform> progressBarRect;
    Ref<SceneObject> thresholdObject;
    Ref<Label> thresholdCoinsText, maxCoinsText;
    Ref<FillSlicedImageWithOffsets> progressBarFill;
    // In seconds.
    float fillBarTime = 0.8f;
    AnimationCurve fillTweenCurve = AnimationCurve::EaseInOut(0, 0, 1, 1);

    Ref<const PiggyBankQuestModel> model;
    Routine tweenFillProgressBarCo;
};

// Shows what is in the bank, its price, and the time left to fill it. Animates what was added since the player's last
// visit. The piggy's animator gets one of the Sizes below as its parameter "size".
class PiggyBankPopup final : public PiggyBankPopupBase<PiggyBankPopupConfig> {
public:
    enum Size : int32_t { SMALL_PIGGY, MEDIUM_PIGGY, LARGE_PIGGY };

    // Does nothing while a purchase is under way.
    void Close() override;
    void OnShowComplete() override;

    void OnBuyButtonClicked();
    void OnDisabledBuyButtonClicked();
    void OnInfoButtonClicked();
    void PiggyTap();

    // Called by clips.
    void Update1stDiscountPercentage();
    void OnPriceBannerAnimationComplete();

    std::string GetPopupCd(std::string_view) const override { return "PiggyBank_Ui_Main_PopUp"; }

    static void Describe(TypeDescription<PiggyBankPopup> type);

protected:
    bool Setup() override;

private:
    void SetupWithPreviousCoins();
    void SetupWithCurrentCoins(bool animatePriceBanner);
    void SetupWithCoinAmount(int32_t coins, bool animatePriceBanner);
    std::string Description(int32_t coins) const;
    void UpdatePriceBanner(int32_t coins, bool animate);
    void OnPricesUpdated();
    std::string_view BannerTrigger(int32_t coins, bool hasDiscount, bool animates) const;
    void OnCoinAddAnimationComplete() { SetupWithCurrentCoins(true); }

    // Whether the bank has ended while the popup was open.
    bool IsOver() const;
    void ShowOffer(int32_t coins);
    void SetBuyButtonEnabled(bool value);
    void ShowBuyButtonLoading(bool loading);
    void UpdateTimerText();
    void Trigger(std::string_view name);

    std::shared_ptr<Norvex::RewardSetData> MakeRewardSetData() const;
    void OnPurchaseSuccess(Norvex::PurchaseSuccessEvent &event);
    void OnPurchaseFailed(Norvex::PurchaseFailureEvent &event);
    void OnPurchasePending(Norvex::PurchasePendingEvent &event);
    void OnPurchaseFailure() { EndPurchase(); }
    void OnPurchaseAbort();
    void EndPurchase();

    Ref<SceneObject> lastChanceIcon;
    Ref<Label> timerText;
    Ref<Image> timerBackground;
    Color timerColorDefault, timerColorOnLowTime;
    Ref<Material> timerTextMaterialDefault, timerTextMaterialOnLowTime;
    Ref<Label> descriptionText, speechBubbleText;
    Ref<PriceSlotBanner> priceSlotBanner;
    Ref<Label> purchaseButtonText;
    Ref<ButtonStateController> purchaseButton;
    Ref<SceneObject> disabledPurchaseButton, purchaseButtonLoadingIcon;
    Ref<OverlayMessageComponent> overlayMessage;
    Ref<PiggyBankProgressMeter> progressBar;
    Ref<Animator> piggyAnimator;
    Ref<Label> discountedPriceText, discountPercentText1, discountPercentText2;
    // Where the rewards fly from, and the containers that they fly in.
    Ref<RectTransform> mediumPiggyTweenReference, largePiggyTweenReference;
    Ref<Norvex::AbstractRewardSetContainer> mediumContainerTemplate, largeContainerTemplate;
    std::shared_ptr<Norvex::RewardSetData> templateRewardSetData = std::make_shared<Norvex::RewardSetData>();

    bool awaitingAnimation = false;
    bool awaitingPurchaseResult = false;
    // When the shown bank ends, in Unix milliseconds.
    int64_t endsAt = 0;
    // The SKU of the bank that is being bought.
    std::string awaitedSku;
    Norvex::BusHandlers purchaseHandlers;
    Norvex::BusHandlers prices;
};

}
