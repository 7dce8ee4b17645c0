/*
 * Declares a popup that sells a basket of chosen rewards. Its state rests on selectedRewardCount,
 * compared with the number that the model asks for: below that number the player may choose, and
 * at it they may buy. The references listed in Describe are the popup's parts in the scene, while
 * the model, the item and the counters are renewed by Setup.
 */
#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/EventKit/Popups/PriceSlots.h"
#include "Game/LiveEvents/PicnicBasket/BuildABundlePopupConfigs.h"
#include "Game/LiveEvents/PicnicBasket/BuildABundleQuestModel.h"

#include "Hostside/Canvas/RectTransform.h"

namespace Hostside {
class AnimationClip;
class CanvasGroup;
class ClipPlayer;
class Label;
}

namespace Tarrowby {

class BasketPurchase;
class BuildABundleBasket;
class BuildABundleSelectionSlot;
class GenericTooltip;
class HardStoreItem;
class QuestTimeLeft;
class RewardItem;

// The player fills a basket from a shelf, and buys it. The price grows with what is in it.
class BuildABundlePopup final : public BaseEventPopup<BuildABundlePopupConfig>, public IPopUpDataSource {
public:
    // The keys that end in an underscore are prefixes, to which the number of rewards chosen so
    // far is added before translation.
    static constexpr std::string_view BANNER_INFO_TEXT = "bab_info_banner_selection_";
    static constexpr std::string_view TOOLTIP_TEXT = "bab_tooltip_";
    static constexpr std::string_view BANNER_CHECKOUT = "bab_checkout";
    static constexpr std::string_view WIGGLE_ANIM = "BuildABundle_Ani_Reward_Wiggle";

    std::string GetPopupCd(std::string_view) const override { return "BuildABundlePopup"; }

    void OnHideComplete() override;
    // Does nothing while the store has yet to answer.
    void Close() override;

    static void Describe(TypeDescription<BuildABundlePopup> type);

protected:
    bool Setup() override;

private:
    bool CanSelect() const { return selectedRewardCount < RewardsToSelect(); }
    // Without a model the required number is 0, which an empty basket meets. PurchaseButtonClicked
    // therefore checks the model before it asks this.
    bool CanPurchase() const { return selectedRewardCount == RewardsToSelect(); }
    int32_t RewardsToSelect() const {
        return buildABundleQuestModel ? buildABundleQuestModel->SelectableRewardCount() : 0;
    }

    void RefreshSelection();
    void RefreshShelfAlpha() const;
    void RefreshShelfIcons() const;
    void RefreshTopBanner() const;
    void OnPricesUpdated();
    void RefreshPriceSlotSizes();
    void RefreshPrice() const;
    void RefreshBuyButton() const;

    // Takes an index into selectableRewards, whereas DeselectShelfReward takes one into
    // selectionSlots.
    void SelectShelfReward(int32_t rewardID);
    void DeselectShelfReward(int32_t rewardID);
    void OnSecond();

    void PurchaseButtonClicked();
    void OnStoreItemPurchaseComplete(bool success);
    void OnBasketAnimationComplete();

    std::vector<Ref<RewardItem>> rewardItems;
    std::vector<Ref<ClipPlayer>> rewardAnimations;
    Ref<Label> topBannerInfoText;
    std::vector<Ref<BuildABundleSelectionSlot>> selectionSlots;
    Ref<RewardItem> staticReward;
    Ref<CanvasGroup> rewardShelfCanvasGroup;
    Ref<GenericTooltip> tooltip;
    Ref<Label> tooltipText;
    Ref<RectTransform> tooltipTarget;
    Ref<ClipPlayer> basketAnimation;
    Ref<AnimationClip> basketLoadClip, basketResetClip;
    Ref<ClipPlayer> glowAnimation;
    Ref<AnimationClip> glowAnimStart, glowAnimEnd;
    Ref<BuildABundleBasket> babBasket;
    Ref<SceneObject> purchaseButtonObject, cantPurchaseButtonObject;
    // In seconds, as OnSecond counts them.
    float wiggleCooldown = 4;
    Ref<QuestTimeLeft> timer;
    Ref<Label> currencySymbol;
    // The digits of the price, from the left: those before the decimal point, and those after it.
    std::vector<CurrencySlot> currencyLargeDigits;
    std::vector<CurrencySlot> currencySmallDigits;

    Ref<BuildABundleQuestModel> buildABundleQuestModel;
    std::shared_ptr<HardStoreItem> purchasableItem;
    // A member, because the purchase has to outlive PurchaseButtonClicked: its item is read again
    // when the store answers.
    std::shared_ptr<BasketPurchase> purchaseContext;
    Norvex::RewardModels fixedRewards, selectableRewards;
    // Must equal the number of filled slots, so the two are changed together.
    int32_t selectedRewardCount = 0;
    // Set from the full price by RefreshPriceSlotSizes, which has to run before RefreshPrice pads
    // to this width.
    size_t largeDigitVisibleCount = 0;
    int32_t secondsElapsedSinceWiggleAnim = 0;
    bool recentlySelectedReward = false;
    // Blocks choosing and buying. After a success it lasts longer than awaitingPurchaseResult,
    // which ends with the store's answer, because the basket's clip still has to play.
    bool spamProtection = false;
    bool awaitingPurchaseResult = false;
    Norvex::BusHandlers prices;
};

}
