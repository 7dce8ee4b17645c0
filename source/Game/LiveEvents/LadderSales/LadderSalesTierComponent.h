#pragma once

#include "Game/LiveEvents/LadderSales/LadderSalesQuestModel.h"
#include "Game/Store/IAlternateBundleID.h"
#include "Game/Store/IPurchaseContext.h"
#include "Game/Themes/ThemedImage.h"

#include "Engine/Services/BlockadeToken.h"
#include "Engine/Services/BusHandlers.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/GraphicEffects.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class GenericRewardTooltip;
class GenericTooltip;
class HardStoreItem;
class LadderSalesThemeData;
class RewardItem;
struct InsufficientFundsEvent;
struct SoftPurchaseSuccess;

// One bundle on the track of a ladder sale: what is in it, what it costs, and a lock unless it can be taken now. Sells
// or gives the bundle, and then lets the sale go on to the next one.
class LadderSalesTierComponent final : public Component,
                                       public IWendalPurchaseContextWithItem,
                                       public IAlternateBundleID {
public:
    using Tier = LadderSalesQuestModel::Tier;
    using RewardsCompleteCallback = Delegate<void(LadderSalesTierComponent *tier)>;
    using RewardsScrimCallback = Delegate<void(bool isShown)>;

    // Shows a bundle, with the price that applies at accessedDateTime. May be called again for another bundle.
    void Initialize(LadderSalesQuestModel *model, const Tier &tierData, int32_t placeInSale,
                    const RewardsCompleteCallback &whenTaken, const RewardsScrimCallback &setScrim,
                    const DateTime &accessedDateTime);

    bool FirstInQueue() const { return model && model->CurrentIndex() == totalIndex; }
    Button *PurchaseButton() const { return purchaseButton.Get(); }

    // --- The purchase ---

    std::string ProductId() const override { return item ? item->ProductId : ""; }
    std::optional<std::string> Id() const override;
    std::optional<std::string> DisplayName() const override { return ""; }
    std::string Context() const override;
    std::string PlacementID() const override { return "ladder_sales"; }
    std::string BundleID() const override { return bundleId; }
    PurchaseNote Note() const override;
    // Sets the item to sell, and replaces its rewards by those of this tier.
    void SetItem(std::shared_ptr<Norvex::IPurchasableItem> newItem) override;
    void OnComplete(bool success) override { HandleOnComplete(success); }

    // --- Appearance ---

    void HideCanvasGroup() { canvasGroup->SetAlpha(0); }
    void ShowCanvasGroup() { canvasGroup->SetAlpha(1); }
    void PlayIdleClip() { Play(idleClip); }
    void PlayActivateClip() { Play(activateClip); }
    void PlayEnterClip() { Play(enterClip); }
    void PlayPurchaseClip() { Play(purchaseClip); }
    void PlayStageClip() { Play(stageClip); }
    void PlayInitClip() { Play(initClip); }
    bool IsAnimating() const { return animationComponent->IsPlaying(); }

    static void Describe(TypeDescription<LadderSalesTierComponent> type);

private:
    // False if the bundle's store item is missing.
    bool FindItem(const DateTime &accessedDateTime);
    void ShowPrice() const;

    void SetTrayDefaults();
    void ShowTray(bool isPaid, const Color &color);
    void SetTierActive();
    void SetTierVisuals(bool isActive);
    // Called by activateClip.
    void SetTierVisualsActiveAnimEvent() { SetTierVisuals(true); }
    void SetupRewards(const Norvex::RewardModels &rewards);
    void OnThemeDataLoaded(LadderSalesThemeData *theme);
    void TogglePurchasingUi(bool isPurchasing);
    void Play(const Ref<AnimationClip> &clip);
    void ShowTooltip(std::string_view text);

    void OnPurchaseButton();
    void BuyForMoney();
    void BuyForCoins();
    void TakeFree();
    void HandleOnComplete(bool success);
    void CollectLadderTier();
    void BlockInputs();
    void OpenInputs();

    void ListenToStore(bool listens);
    bool IsOwnSku(std::string_view sku) const;
    void OnPurchaseSuccessEvent(Norvex::PurchaseSuccessEvent &event);
    void OnPurchasePending(Norvex::PurchasePendingEvent &event);
    void OnPurchaseFailure(Norvex::PurchaseFailureEvent &event);
    void OnPurchaseFailureEvent();
    void ListenToCoins(bool listens);
    void OnSoftPurchaseSuccessEvent(SoftPurchaseSuccess &event);
    void OnSoftInsufficientFundsEvent();

    Ref<Hostside::CanvasGroup> canvasGroup;
    Ref<Button> purchaseButton;
    Ref<Label> purchaseButtonLabel;
    Ref<Material> activeBuyFontMat, inactiveBuyFontMat;
    Ref<TwoColorGradient> buttonBaseGradient, buttonFrameGradient;
    Color activeGradientTop, activeGradientBottom;
    Color inactiveGradientTop, inactiveGradientBottom;

    Ref<Image> lockImage;
    Ref<ClipPlayer> lockAnimation;
    Ref<SceneObject> loadingIcon;

    // The tray below the bundle: paidTray if it costs money, else freeTray.
    Ref<SceneObject> freeTray, paidTray;
    Color freeColor, paidColor, paidIconColor;
    Ref<Image> freeTrayImage, lidImage, knobImage, knobIconImage;
    ThemedImage knobIconThemedImage;

    // Shown instead of the rewards if there are too many.
    Ref<SceneObject> giftBoxMainObj;
    Ref<SceneObject> giftBoxPfx;
    std::vector<Ref<RewardItem>> rewardItemInstances;
    Ref<GenericRewardTooltip> rewardToolTip;
    Ref<RectTransform> rewardToolTipTarget;
    Ref<GenericTooltip> claimToolTip;

    Ref<ClipPlayer> animationComponent;
    Ref<AnimationClip> activateClip, enterClip, purchaseClip, stageClip, idleClip, initClip;

    Ref<LadderSalesQuestModel> model;
    Tier ladderTierData;
    int32_t totalIndex = 0;
    RewardsCompleteCallback rewardsCompleteCallback;
    RewardsScrimCallback setRewardsScrimCallback;
    std::string bundleId;
    std::unique_ptr<Norvex::BlockadeToken> blockadeToken;
    Norvex::BusHandlers storeHandlers, coinHandlers;
};

}
