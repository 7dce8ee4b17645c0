/*
 * Runs a popup in which the player fills slots from a shelf of rewards and buys the result. Setup
 * loads the model and draws everything; each choice changes one slot and selectedRewardCount, from
 * which banner, price, shelf and button are redrawn. A purchase raises spamProtection, which
 * blocks further choices until the purchase fails or the basket's clip ends. After a success, the
 * popup with the bought rewards is queued, and the end of the clip closes this one.
 */
#include "Game/LiveEvents/PicnicBasket/BuildABundlePopup.h"

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/EventKit/Popups/QuestPopupParts.h"
#include "Game/Events/CatalogueEvents.h"
#include "Game/LiveEvents/PicnicBasket/BuildABundleParts.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/Store/PurchaseContextWithItemAndOverriddenReward.h"
#include "Game/UI/Text/PriceText.h"
#include "Game/UI/Tooltips/GenericTooltip.h"

#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Random.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Text/Label.h"

#include <cmath>

namespace Tarrowby {

using namespace Norvex;

static std::string Say(std::string_view key) { return Services::Translation()->Translate(key); }

// Stops the player first, so that a clip which is already running starts over.
static void PlayClip(const Ref<ClipPlayer> &player, const Ref<AnimationClip> &clip) {
    player->SetDefaultClip(clip.Get());
    player->Stop();
    player->Play();
}
static void Show(RewardItem &item, const RewardModel &reward) {
    item.SetupAndAutoDetectRewardType(reward);
    item.UpdateView(true, RewardHolderView::RewardTextFormat::RewardFormatter);
}

// The purchase of a filled basket. The popup that follows shows the rewards. If the game ends before that, they are
// shown at the next start.
class BasketPurchase final : public PurchaseContextWithItemAndOverriddenReward, public IShowsItsRewards {};

// --- Opening and closing ---

bool BuildABundlePopup::Setup() {
    if (!BasePopup::Setup())
        return false;
    // The flags and counters outlive a single showing, so Setup resets them before anything is
    // drawn from them.
    awaitingPurchaseResult = false;
    buildABundleQuestModel = dynamic_cast<BuildABundleQuestModel *>(Model());
    if (!buildABundleQuestModel)
        return false;
    const std::string product = buildABundleQuestModel->StoreItemID();
    // An unknown product is logged but doesn't stop the setup. The methods for the price and the
    // purchase return early while purchasableItem is null.
    if (!HardPurchasableItemUiAccessor::TryGetHardPurchasableItem(product, purchasableItem))
        Services::GetLogger<BuildABundlePopup>().Error("Invalid SKU - BuildABundleQuest: {0} | SKU: {1}",
                                                       buildABundleQuestModel->Id(), product);
    selectableRewards = buildABundleQuestModel->GetSelectableRewards();
    fixedRewards = buildABundleQuestModel->GetFixedRewards();
    selectedRewardCount = 0;
    secondsElapsedSinceWiggleAnim = 0;
    recentlySelectedReward = spamProtection = false;

    AddOnce(babBasket->onBasketAnimComplete, {this, &BuildABundlePopup::OnBasketAnimationComplete});
    timer->Setup(buildABundleQuestModel.Get());
    timer->Bind();
    if (CanvasGroup *group = GetComponent<CanvasGroup>()) {
        group->SetBlocksRaycasts(true);
        group->SetInteractable(true);
    }
    PlayClip(basketAnimation, basketResetClip);
    PlayClip(glowAnimation, glowAnimEnd);
    // Empties the slots to match the count of 0 set above. The two must agree: the count decides
    // whether the player may buy, but the slots decide what is bought.
    for (const Ref<BuildABundleSelectionSlot> &slot : selectionSlots)
        slot->Deselect();

    RefreshShelfAlpha();
    RefreshShelfIcons();
    RefreshTopBanner();
    // Called once by hand, because the event below only reports later updates. It needs the model,
    // the item and the count, which are all set by now.
    OnPricesUpdated();
    prices.Add<HardStoreItemPricesUpdatedEvent>(this, &BuildABundlePopup::OnPricesUpdated);
    RefreshBuyButton();
    SecondTicker::Follow({this, &BuildABundlePopup::OnSecond});
    return true;
}

void BuildABundlePopup::Close() {
    // The store's answer is delivered to this popup, so it stays open until then.
    // OnStoreItemPurchaseComplete clears the flag.
    if (awaitingPurchaseResult)
        return;
    // Input ends as soon as closing begins, so that no tap lands while the popup is hiding. Setup
    // turns it on again.
    if (CanvasGroup *group = GetComponent<CanvasGroup>()) {
        group->SetBlocksRaycasts(false);
        group->SetInteractable(false);
    }
    BasePopup::Close();
}

// Undoes what Setup has started. The slots are emptied here rather than in Close, so the basket
// keeps its contents while the popup is still being hidden.
void BuildABundlePopup::OnHideComplete() {
    SecondTicker::Leave({this, &BuildABundlePopup::OnSecond});
    BasePopup::OnHideComplete();
    selectedRewardCount = 0;
    babBasket->onBasketAnimComplete.Remove({this, &BuildABundlePopup::OnBasketAnimationComplete});
    PlayClip(glowAnimation, glowAnimEnd);
    timer->Unbind();
    for (const Ref<BuildABundleSelectionSlot> &slot : selectionSlots)
        slot->Deselect();
}

// --- What the popup shows ---

void BuildABundlePopup::RefreshSelection() {
    RefreshTopBanner();
    RefreshPrice();
    RefreshShelfAlpha();
    RefreshBuyButton();
}

void BuildABundlePopup::RefreshShelfAlpha() const {
    // A full basket dims the shelf and resets the effects of its rewards, since nothing more can
    // be chosen. Taking a reward out reverses both.
    const bool isFull = CanPurchase();
    rewardShelfCanvasGroup->SetAlpha(isFull ? 0.66f : 1);
    for (const Ref<RewardItem> &item : rewardItems) {
        if (isFull)
            item->ResetRewardVFX();
        else
            item->ActivateRewardVFX();
    }
}

void BuildABundlePopup::RefreshShelfIcons() const {
    // The shorter list sets the limit, so a shelf and a configuration of different lengths don't
    // lead to a read past the end.
    for (size_t i = 0; i < std::min(rewardItems.size(), selectableRewards.size()); ++i)
        Show(*rewardItems[i], selectableRewards[i]);
    if (!fixedRewards.empty())
        Show(*staticReward, fixedRewards.front());
}

void BuildABundlePopup::RefreshTopBanner() const {
    // The count is part of the translation key: with two rewards chosen and more to come, the key
    // is bab_info_banner_selection_2. Each count below the full one therefore needs its own text.
    topBannerInfoText->SetText(
        Say(CanPurchase() ? std::string(BANNER_CHECKOUT) : Format("{0}{1}", BANNER_INFO_TEXT, selectedRewardCount)));
}

void BuildABundlePopup::RefreshBuyButton() const {
    purchaseButtonObject->SetActive(CanPurchase());
    cantPurchaseButtonObject->SetActive(!CanPurchase());
}

// --- The price ---

void BuildABundlePopup::OnPricesUpdated() {
    // The popup has a copy of the store's item, so the copy's price is updated here.
    if (purchasableItem)
        purchasableItem->StorekitPrice =
            ServiceRef<IStoreItemProvider>()->GetLocalizedPriceStringForSKU(purchasableItem->storekitSku);
    // The sizes come first, because RefreshPrice pads the digits to the number of slots found
    // here.
    RefreshPriceSlotSizes();
    RefreshPrice();
}

// Shows as many slots for digits as the full price needs.
void BuildABundlePopup::RefreshPriceSlotSizes() {
    if (!purchasableItem)
        return;
    const float price = PriceText::AmountOf(*purchasableItem);
    // Starts at 1, so that a price below 1 still has a slot for its zero. For 12.50 the loop sees
    // 1.25 and adds a second slot, then sees 0.125 and ends. Using the full price keeps the number
    // of slots steady while the basket fills.
    largeDigitVisibleCount = 1;
    for (float rest = price / 10; rest >= 1; rest /= 10)
        ++largeDigitVisibleCount;
    for (size_t i = 0; i < currencyLargeDigits.size(); ++i)
        currencyLargeDigits[i].sceneObject->SetActive(i < largeDigitVisibleCount);
    for (const CurrencySlot &slot : currencySmallDigits)
        slot.sceneObject->SetActive(price - std::floor(price) >= 0.01f);
}

void BuildABundlePopup::RefreshPrice() const {
    if (!buildABundleQuestModel || !purchasableItem)
        return;
    const std::vector<int32_t> percents = buildABundleQuestModel->DisplayedCostPercentValues();
    const auto selected = size_t(selectedRewardCount);
    // The number of chosen rewards is the index, so entry 0 belongs to an empty basket. Past the
    // end of the list the full price applies.
    const int32_t percent = selected < percents.size() ? percents[selected] : 100;
    const std::string digits = ToText(PriceText::AmountOf(*purchasableItem) * float(percent) / 100, "F2");
    currencySymbol->SetText(purchasableItem->GetCurrencySymbol());

    // A full price of 12.50 at 50 percent gives "6.25", which is split into "6" and "25". A text
    // without a point counts as a whole amount with "00" after it.
    const size_t point = digits.find('.');
    const std::string cents = point == std::string::npos ? "00" : digits.substr(point + 1);
    for (size_t i = 0; i < std::min(currencySmallDigits.size(), cents.size()); ++i)
        currencySmallDigits[i].UpdateSlot(cents[i], false, true);
    std::string whole = digits.substr(0, point);
    // Spaces on the left keep the digits in the right-hand slots: where 12.50 has made two slots
    // visible, "6" becomes " 6".
    if (whole.size() < largeDigitVisibleCount)
        whole.insert(0, largeDigitVisibleCount - whole.size(), ' ');
    // Goes from the last digit to the first. The test comes before the decrement, so index 0 is
    // still handled and an empty range is skipped, although the index is unsigned.
    for (size_t i = std::min(currencyLargeDigits.size(), whole.size()); i-- > 0;)
        currencyLargeDigits[i].UpdateSlot(whole[i], true, true);
}

// --- Choosing ---

void BuildABundlePopup::SelectShelfReward(int32_t rewardID) {
    // A negative id becomes a huge number in the cast, so one comparison rejects both ends of the
    // range.
    if (!CanSelect() || spamProtection || size_t(rewardID) >= selectableRewards.size())
        return;
    // Takes the first empty slot, which may be a gap left by an earlier removal, so the slots
    // needn't follow the order of choosing. The reward isn't taken off the shelf and can be chosen
    // again.
    const auto empty = std::ranges::find_if(selectionSlots, [](const auto &slot) { return !slot->IsFilled(); });
    if (empty == selectionSlots.end())
        return;
    (*empty)->UpdateSlot(selectableRewards[size_t(rewardID)]);
    // The count has to change before RefreshSelection, which derives everything it shows from it.
    ++selectedRewardCount;
    RefreshSelection();
    recentlySelectedReward = true;
    // True just for the choice that completes the basket, since CanSelect has turned away a basket
    // that was already full.
    if (CanPurchase())
        PlayClip(glowAnimation, glowAnimStart);
}

// The id is the place of a slot in the basket here, not a place on the shelf as in
// SelectShelfReward.
void BuildABundlePopup::DeselectShelfReward(int32_t rewardID) {
    const auto place = size_t(rewardID);
    if (spamProtection || selectedRewardCount == 0 || place >= selectionSlots.size() ||
        !selectionSlots[place]->IsFilled())
        return;
    selectionSlots[place]->Deselect();
    // Asked before the count drops, so the glow ends when a full basket loses a reward. After the
    // decrement the answer would be no.
    if (CanPurchase())
        PlayClip(glowAnimation, glowAnimEnd);
    --selectedRewardCount;
    RefreshSelection();
}

void BuildABundlePopup::OnSecond() {
    // Closes once the sale is over, but not while a bundle is being bought.
    if (!spamProtection && !(buildABundleQuestModel && buildABundleQuestModel->IsActive()))
        return Close();
    // The counter goes up on each call that gets this far, even with a full basket, as the
    // comparison is evaluated first. With a cooldown of 4, the counts 1 to 3 return, and 4 goes on
    // because 4 > 4 is false.
    if (wiggleCooldown > float(++secondsElapsedSinceWiggleAnim) || CanPurchase())
        return;
    // The turn is used up even if no reward wiggles: a recent choice is forgotten below, and the
    // next hint has to wait for another cooldown.
    secondsElapsedSinceWiggleAnim = 0;
    // A random reward wiggles as a hint, unless the player has just chosen one. The last reward on the shelf never
    // wiggles.
    if (!std::exchange(recentlySelectedReward, false) && !rewardAnimations.empty())
        rewardAnimations[size_t(SharedRandom().NextInt(0, int32_t(rewardAnimations.size()) - 1))]->Play(WIGGLE_ANIM);
}

// --- The purchase ---

void BuildABundlePopup::PurchaseButtonClicked() {
    if (!buildABundleQuestModel || !purchasableItem || spamProtection)
        return;
    // An unfinished basket leads to a tooltip instead of a purchase. Its key ends in the number
    // chosen, as in bab_tooltip_1.
    if (!CanPurchase()) {
        tooltip->SetTargetRectPosition(tooltipTarget.Get());
        tooltip->Show(true, 1);
        tooltipText->SetText(Say(Format("{0}{1}", TOOLTIP_TEXT, selectedRewardCount)));
        return;
    }
    // Raised before the purchase starts, so that a second tap can't begin another and the slots
    // stay as they are being sold. A failure lowers it at once, a success when the basket's clip
    // ends.
    spamProtection = true;
    purchaseContext = std::make_shared<BasketPurchase>();
    purchaseContext->id = "BuildABundle";
    purchaseContext->displayName = "bab_title";
    purchaseContext->HideRewardFlow = true;
    purchaseContext->productId = buildABundleQuestModel->StoreItemID();
    purchaseContext->Rewards = fixedRewards;
    // The chosen rewards follow the fixed ones, in the order of the slots. They are read from the
    // slots because the popup keeps no other list of what was chosen.
    for (const Ref<BuildABundleSelectionSlot> &slot : selectionSlots)
        if (slot->IsFilled())
            purchaseContext->Rewards.push_back(*slot->RewardData());
    purchaseContext->SetItem(purchasableItem);
    purchaseContext->onComplete = Delegate(this, &BuildABundlePopup::OnStoreItemPurchaseComplete);
    purchaseContext->placementID = "build_a_bundle";
    // Both marks are set before the call to Purchase. If the answer came during that call, setting
    // them afterwards would undo what the callback has reset.
    awaitingPurchaseResult = true;
    buildABundleQuestModel->AwaitPurchase(true);
    ServiceRef<IPurchaseService>()->Purchase(*purchaseContext);
}

void BuildABundlePopup::OnStoreItemPurchaseComplete(bool success) {
    awaitingPurchaseResult = false;
    if (buildABundleQuestModel)
        buildABundleQuestModel->AwaitPurchase(false);
    if (!success) {
        // The slots are left filled, so the player can try again with the same choice.
        spamProtection = false;
        return;
    }
    const auto bought = std::make_shared<BuildABundlePurchasePopupConfig>();
    if (const std::shared_ptr<IPurchasableItem> &item = purchaseContext->Item())
        bought->Rewards = item->Rewards;
    // The action holds its own share of the purchase, which therefore stays alive even if this
    // popup drops or replaces its context. The rewards are removed from the flow manager only when
    // the next popup runs its closing actions.
    bought->closeActions = {[told = purchaseContext] { ServiceRef<IRewardFlowManager>()->RemoveRewards(*told); }};
    // May end the sale, now that this purchase has been counted.
    ServiceRef<QuestStateController>()->Check();
    // The popup isn't closed here but in OnBasketAnimationComplete. The clip must therefore call
    // AnimComplete at its end; otherwise spamProtection stays up, and neither taps on rewards nor
    // OnSecond have any effect.
    PlayClip(basketAnimation, basketLoadClip);
    Services::Popup()->SetNextPopup(bought);
}

void BuildABundlePopup::OnBasketAnimationComplete() {
    spamProtection = false;
    Close();
}

// The three methods registered by name are private and have no caller in this code, so they are
// reached through these names. A changed name cuts off whatever is bound to it.
void BuildABundlePopup::Describe(TypeDescription<BuildABundlePopup> type) {
    using Self = BuildABundlePopup;
    type.Base<BaseEventPopup<BuildABundlePopupConfig>>()
        .Fields<&Self::rewardItems, &Self::rewardAnimations, &Self::topBannerInfoText, &Self::selectionSlots,
                &Self::staticReward, &Self::rewardShelfCanvasGroup, &Self::tooltip, &Self::tooltipText,
                &Self::tooltipTarget, &Self::basketAnimation, &Self::basketLoadClip, &Self::basketResetClip,
                &Self::glowAnimation, &Self::glowAnimStart, &Self::glowAnimEnd, &Self::babBasket,
                &Self::purchaseButtonObject, &Self::cantPurchaseButtonObject, &Self::wiggleCooldown, &Self::timer,
                &Self::currencySymbol, &Self::currencyLargeDigits, &Self::currencySmallDigits>()
        .Method<&Self::SelectShelfReward>("SelectShelfReward")
        .Method<&Self::DeselectShelfReward>("DeselectShelfReward")
        .Method<&Self::PurchaseButtonClicked>("PurchaseButtonClicked");
}
DESCRIBED_TYPE(BuildABundlePopup, "Tarrowby.BuildABundlePopup")

}
