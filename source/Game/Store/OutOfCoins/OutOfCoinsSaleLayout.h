#pragma once

#include "Game/Rewards/RewardIconView.h"
#include "Game/Store/OutOfCoins/OutOfCoinsService.h"
#include "Game/Store/SaleLayoutPurchaseHelperComponent.h"

namespace Tarrowby {

// One of the bundles for a player who is out of coins: its coins, its bonus, and what it would cost without the
// discount. Its bonus can fly in.
class OutOfCoinsSaleLayout final : public Component {
public:
    using BundleData = OutOfCoinsService::OutOfCoinsBundleData;

    // Shows the bundle, or hides this object if the bundle's product is unknown.
    void Setup(const BundleData &bundle, bool setupToAnimate, Action newPurchaseAndRewardsSuccess, bool isForced);
    void RefreshPaymentLinkVisuals();
    bool HasVisualDiscount() const;

    void AnimateStrikePrice() const;
    void TweenBonusReward();
    void PlayBounceAnimation() const;
    void PlayRewardShineAndSparkle() const;
    // Called by the button.
    void HandleScalingBuyButtonAnalytics() const;

    static void Describe(TypeDescription<OutOfCoinsSaleLayout> type);

protected:
    void OnCreated() override;

private:
    using PurchaseContext = PurchaseContextWithItemAndOverriddenReward;

    std::shared_ptr<PurchaseContext> BuildPurchaseContext() const;
    void OnCurrencyKnown();
    void BindCoinAmount() const;
    void BindPaymentLinkOfferStyle();
    void OnRewardsCompleteCallback(bool success) const;

    Ref<Transform> tweenStartRect;
    Ref<Transform> tweenEndRect;
    Ref<Label> mainRewardTmp;
    Ref<RewardIconView> bonusRewardIconView;
    Ref<ScalingBuyButton> scalingBuyButton;
    Ref<Label> scalingBuyButtonTmp;
    Ref<SceneObject> saleTagObj;
    Ref<Label> saleTagTmp;
    Ref<SceneObject> redSlashObj;
    Ref<ClipPlayer> animationComponent;
    Ref<AnimationClip> bounceAnimationClip;
    Ref<ClipPlayer> strikePriceAnimationComponent;
    Ref<AnimationClip> strikePriceAnimationClip;
    Ref<AnimationClip> strikePriceAnimationStartClip;
    Ref<SaleLayoutPurchaseHelperComponent> saleLayoutPurchaseHelperComponent;
    Color storeButtonTop{0.32156864f, 1, 0, 1};
    Color storeButtonBottom{0.25490198f, 0.7921569f, 0, 1};
    Color paymentLinkButtonTop{0.9882353f, 0.8862745f, 0.10980392f, 1};
    Color paymentLinkButtonBottom{0.99607843f, 0.6745098f, 0, 1};
    Ref<Material> paymentLinkCoinAmountFontMaterial;
    Ref<Material> paymentLinkBuyButtonFontMaterial;

    std::optional<BundleData> outOfCoinsBundleData;
    std::shared_ptr<PurchaseContext> purchaseContext;
    Action purchaseAndRewardsSuccess;
    std::optional<Ref<Material>> defaultCoinAmountFontMaterial;
    bool forcedPopup = false;
};

}
