/*
 * Shows one bundle and carries out the taking of it. Initialize finds the store item and its
 * price, and a press on the button then branches by category into a money purchase, a coin
 * purchase or a free grant. Paid purchases move the sale on from bus events, while the free path
 * does so directly. All three meet in HandleOnComplete, which restores the controls and tells the
 * track that the bundle is gone. The track uses a component again for later bundles, so Initialize
 * must reset whatever the one before left behind.
 */
#include "Game/LiveEvents/LadderSales/LadderSalesTierComponent.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Events/GameSpecificBlockadeType.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Player/Boosters.h"
#include "Game/Rewards/Flows/RewardItem.h"
#include "Game/Rewards/RewardTooltips.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/Store/StoreContent.h"
#include "Game/Themes/IThemeService.h"
#include "Game/Themes/StoreThemeData.h"
#include "Game/UI/Text/PriceText.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

static constexpr std::string_view FREE = "free";
static constexpr std::string_view CLAIM_TOOLTIP_TEXT = "ladder_sale_tooltip";
static constexpr std::string_view NOT_ENOUGH_COINS = "unified_store_out_of_coin_text";

using Category = LadderTierItemCategory;

static void ReportTierError(const std::string &message) {
    Services::GetLogger<LadderSalesTierComponent>().Error(message);
}

// Drops what the reward flow still holds for this source. Does nothing if there is no flow manager
// or it holds nothing from here.
static void ForgetPendingRewards(IRewardSource &source) {
    if (const ServiceRef<IRewardFlowManager> flow; flow && flow->HasRewards({&source}))
        flow->RemoveRewards(source);
}

// --- Showing a bundle ---

void LadderSalesTierComponent::Initialize(LadderSalesQuestModel *newModel, const Tier &tierData, int32_t placeInSale,
                                          const RewardsCompleteCallback &whenTaken,
                                          const RewardsScrimCallback &setScrim, const DateTime &accessedDateTime) {
    // FindItem sets no item for a free bundle, so one left from the bundle before would go on
    // giving its price and product id.
    item = nullptr;
    model = newModel;
    ladderTierData = tierData;
    totalIndex = placeInSale;
    rewardsCompleteCallback = whenTaken;
    setRewardsScrimCallback = setScrim;

    // Also undoes HideCanvasGroup, with which the track hides its dummy before giving it a real
    // bundle.
    ShowCanvasGroup();
    canvasGroup->SetInteractable(true);
    // A bundle that was taken left its button off, since HandleOnComplete turns it on again only
    // after a failure.
    purchaseButton->SetInteractable(true);
    TogglePurchasingUi(false);
    // The defaults come before the theme is asked for, so that OnThemeDataLoaded paints over them
    // and not the other way round. Without a theme they stay.
    SetTrayDefaults();
    // Needs model and totalIndex, which FirstInQueue compares.
    SetTierActive();
    claimToolTip->SetTargetRectPosition(purchaseButton->GetRectTransform());
    if (const ServiceRef<IThemeService> themes; themes)
        themes->LoadThemeDataContainer<LadderSalesThemeData>(
            Delegate(this, &LadderSalesTierComponent::OnThemeDataLoaded));
    ForgetPendingRewards(*this);

    // Must be set before FindItem, because SetItem writes it into the store item.
    bundleId = model->AnalyticsEventName();
    if (FindItem(accessedDateTime)) {
        SetupRewards(ladderTierData->Rewards());
        ShowPrice();
    } else {
        // FindItem has already logged the reason. With no item there is nothing to sell, so the
        // button stays off.
        purchaseButton->SetInteractable(false);
    }
    PlayIdleClip();
}

// Looks a money item up by id and time, and a coin item by id alone. A free bundle needs no item,
// so it succeeds at once with item still null.
bool LadderSalesTierComponent::FindItem(const DateTime &accessedDateTime) {
    const std::string &id = ladderTierData->StoreItemId();
    if (ladderTierData->ItemCategory() == Category::HardStoreItem) {
        std::shared_ptr<HardStoreItem> found;
        // SetItem overwrites the rewards and the bundle id, so it is given a copy and the item
        // found keeps its own.
        if (!id.empty() && HardPurchasableItemUiAccessor::TryGetHardPurchasableItemAtTime(id, accessedDateTime, found))
            SetItem(found->Clone());
    } else if (ladderTierData->ItemCategory() == Category::SoftStoreItem) {
        std::shared_ptr<SoftStoreItem> found;
        if (!id.empty() && ServiceRef<IStoreItemProvider>()->TryGetItem(id, found, true))
            SetItem(found);
    } else {
        return true;
    }
    if (!item)
        ReportTierError(Format("LadderSalesTierComponent Initialize cannot Initialize {0}! {1} QuestId: {2}",
                               NameOf(ladderTierData->ItemCategory()), id, model->Id()));
    return item != nullptr;
}

// Needs ladderTierData and bundleId to be set, unless newItem is null, which is passed on as it
// is. The item is completed before the base class receives it.
void LadderSalesTierComponent::SetItem(std::shared_ptr<IPurchasableItem> newItem) {
    if (newItem) {
        newItem->Rewards = ladderTierData->Rewards();
        newItem->BundleID = bundleId;
    }
    IWendalPurchaseContextWithItem::SetItem(std::move(newItem));
}

// Goes by the item and not by the category, so it must follow FindItem. A coin item with a Cost of
// 250 shows the coin sprite and 250. One with a Cost of 0, or no item at all, shows the translated
// word for free.
void LadderSalesTierComponent::ShowPrice() const {
    if (const auto *hard = dynamic_cast<const HardStoreItem *>(item.get()))
        return PriceText::Show(*purchaseButtonLabel, *hard);
    const auto *soft = dynamic_cast<const SoftStoreItem *>(item.get());
    purchaseButtonLabel->SetText(soft && soft->Cost >= 1 ? Format(" <sprite name=\"coin\">{0}", soft->Cost)
                                                         : Services::Translation()->Translate(FREE));
}

void LadderSalesTierComponent::SetTrayDefaults() {
    const bool isPaid = ladderTierData->ItemCategory() == Category::HardStoreItem;
    const Color &color = isPaid ? paidColor : freeColor;
    ShowTray(isPaid, color);
    freeTrayImage->SetColor(color);
    // Stays hidden until a theme brings a sprite for it, so that no icon of an earlier bundle
    // remains.
    knobIconImage->SetEnabled(false);
}

void LadderSalesTierComponent::ShowTray(bool isPaid, const Color &color) {
    freeTray->SetActive(!isPaid);
    paidTray->SetActive(isPaid);
    lidImage->SetColor(color);
    knobImage->SetColor(color);
}

// A theme changes the tray color of free and coin bundles only; paid ones keep paidColor. The knob
// icon is colored for both, but needs a sprite in the theme.
void LadderSalesTierComponent::OnThemeDataLoaded(LadderSalesThemeData *theme) {
    if (!theme || !ladderTierData)
        return;
    const bool isPaid = ladderTierData->ItemCategory() == Category::HardStoreItem;
    ShowTray(isPaid, isPaid ? paidColor : theme->FreeTrayColor);
    if (!isPaid)
        freeTrayImage->SetColor(theme->FreeTrayColor);
    if (!theme->KnobIconSprite)
        return;
    knobIconImage->SetEnabled(true);
    knobIconImage->SetColor(isPaid ? paidIconColor : theme->FreeKnobIconColor);
    knobIconThemedImage.BindSprite(theme->KnobIconSprite.Get());
}

// Runs once for each Initialize. When a waiting bundle later becomes the current one, activateClip
// changes its button colors through SetTierVisualsActiveAnimEvent.
void LadderSalesTierComponent::SetTierActive() {
    lockImage->SetEnabled(!FirstInQueue());
    SetTierVisuals(FirstInQueue());
}

void LadderSalesTierComponent::SetTierVisuals(bool isActive) {
    const Color &top = isActive ? activeGradientTop : inactiveGradientTop;
    const Color &bottom = isActive ? activeGradientBottom : inactiveGradientBottom;
    purchaseButtonLabel->SetSharedMaterial((isActive ? activeBuyFontMat : inactiveBuyFontMat).Get());
    buttonBaseGradient->SetColors(top, bottom);
    buttonFrameGradient->SetColors(bottom, top);
}

void LadderSalesTierComponent::SetupRewards(const RewardModels &rewards) {
    // The bundle before may have used more views than this one needs, or this one may go into the
    // gift box, so all views are hidden first.
    for (const Ref<RewardItem> &view : rewardItemInstances)
        view->Host()->SetActive(false);
    // In three-tier mode up to five rewards are shown one by one, and six go into the box. With
    // six bundles on the screen there is less room, so the box begins at four rewards.
    const bool isBoxed = rewards.size() > (model->DisplayThreeTiersMode() ? 5u : 3u);
    giftBoxMainObj->SetActive(isBoxed);
    giftBoxPfx->SetActive(isBoxed);
    rewardToolTipTarget->Host()->SetActive(isBoxed);
    if (isBoxed) {
        rewardToolTip->UpdateViewData(rewards, rewardToolTipTarget.Get(),
                                      RewardHolderView::RewardTextFormat::RewardFormatter, IRewardService::UNSEEDED);
        return;
    }
    // Stops at the shorter of the two lists, so a prefab with fewer views than rewards isn't read
    // past its end.
    for (size_t i = 0; i < std::min(rewards.size(), rewardItemInstances.size()); ++i) {
        RewardItem &view = *rewardItemInstances[i];
        view.Host()->SetActive(true);
        view.SetupAndAutoDetectRewardType(rewards[i]);
        view.UpdateView(true, RewardHolderView::RewardTextFormat::RewardFormatter);
    }
}

void LadderSalesTierComponent::TogglePurchasingUi(bool isPurchasing) {
    loadingIcon->SetActive(isPurchasing);
    purchaseButtonLabel->Host()->SetActive(!isPurchasing);
}

// Clips are optional: one that isn't assigned is skipped, and the current animation goes on.
void LadderSalesTierComponent::Play(const Ref<AnimationClip> &clip) {
    if (clip)
        animationComponent->Play(clip->Name());
}

void LadderSalesTierComponent::ShowTooltip(std::string_view text) {
    claimToolTip->SetTitle(Services::Translation()->Translate(text));
    claimToolTip->EnableTitle(true);
    claimToolTip->Show();
}

// --- Taking the bundle ---

std::optional<std::string> LadderSalesTierComponent::Id() const {
    return model ? std::optional(model->GetSubEventIdAnalytics()) : std::nullopt;
}

PurchaseNote LadderSalesTierComponent::Note() const {
    return {.title = model->DisplayName().value_or(""), .event = model->Id(), .offer = model->GetSubEventIdAnalytics()};
}

// Only the category Free counts as free. A coin item is reported as a purchase even if its Cost is
// 0 and its label says free.
std::string LadderSalesTierComponent::Context() const {
    const bool isFree = !ladderTierData || ladderTierData->ItemCategory() == Category::Free;
    return std::string(isFree ? RewardConstants::Context::FREE : RewardConstants::Context::PURCHASE);
}

// A bundle that isn't the current one only explains itself, with a tooltip and the lock's
// animation. This keeps the bundles in order, as the sale can only go on from its current index.
void LadderSalesTierComponent::OnPurchaseButton() {
    if (!FirstInQueue()) {
        ShowTooltip(CLAIM_TOOLTIP_TEXT);
        lockAnimation->Play();
        return;
    }
    // The price shown is out of date, so this press only fetches the item again and shows the new
    // price. The player has to press once more to buy at it.
    if (StoreContentContext::HasNewPrice(item.get())) {
        FindItem({});
        return ShowPrice();
    }
    // Keeps a second press from starting another purchase. It is turned on again by a failed
    // HandleOnComplete, by a lack of coins, or by the next Initialize.
    purchaseButton->SetInteractable(false);
    switch (ladderTierData->ItemCategory()) {
    case Category::HardStoreItem:
        return BuyForMoney();
    case Category::SoftStoreItem:
        return BuyForCoins();
    case Category::Free:
        return TakeFree();
    }
}

void LadderSalesTierComponent::BuyForMoney() {
    // The blockade outlasts the purchase events, since only HandleOnComplete lifts it.
    BlockInputs();
    HideRewardFlow = false;
    ListenToStore(true);
    // Must come before Purchase, which may have finished when it returns.
    TogglePurchasingUi(true);
    ServiceRef<IPurchaseService>()->Purchase(*this);
}

void LadderSalesTierComponent::BuyForCoins() {
    HideRewardFlow = true;
    // Must come before Purchase, or an event raised during that call would be missed.
    ListenToCoins(true);
    ServiceRef<IPurchaseService>()->Purchase(*this);
}

// With no purchase events to wait for, this does every step itself: it grants the rewards, drops
// what is queued for the reward flow, moves the sale on and finishes.
void LadderSalesTierComponent::TakeFree() {
    HideRewardFlow = true;
    if (model)
        model->Pay(ToText(totalIndex), ladderTierData->Rewards(), -1, this);
    else
        ServiceRef<IRewardService>()->ApplyAll(ladderTierData->Rewards(), this);
    ForgetPendingRewards(*this);
    // Must come before HandleOnComplete. That starts the track's move, which works out the bundle
    // to add from the sale's new CurrentIndex.
    CollectLadderTier();
    HandleOnComplete(true);
}

// The common end of the three paths. It undoes the preparations of all of them, whichever was
// used, so each step must do no harm when there is nothing to undo.
void LadderSalesTierComponent::HandleOnComplete(bool success) {
    ListenToStore(false);
    ListenToCoins(false);
    TogglePurchasingUi(false);
    OpenInputs();
    setRewardsScrimCallback(false);
    // After a success the button stays off, as the bundle is gone. The track is told only while
    // the sale still exists.
    if (!success)
        purchaseButton->SetInteractable(true);
    else if (model)
        rewardsCompleteCallback(this);
}

void LadderSalesTierComponent::CollectLadderTier() {
    if (model)
        model->CollectCurrentLadderTier(totalIndex);
    else
        ReportTierError("LadderSalesTierComponent CollectLadderTier ladderSalesQuestModel is null!");
}

void LadderSalesTierComponent::BlockInputs() {
    // Made at the first money purchase and then kept, so that Add and Remove are given the same
    // token each time.
    if (!blockadeToken)
        blockadeToken = std::make_unique<BlockadeToken>(this, int(GameSpecificBlockadeType::StoreProductInput));
    Services::Blockade()->Add(*blockadeToken);
}
void LadderSalesTierComponent::OpenInputs() {
    // Free and coin bundles come here too, and they may never have made a token.
    if (blockadeToken)
        Services::Blockade()->Remove(*blockadeToken);
}

// --- Purchase events, which also tell of other items ---

void LadderSalesTierComponent::ListenToStore(bool listens) {
    using Self = LadderSalesTierComponent;
    if (!listens)
        return storeHandlers.Remove();
    storeHandlers.Add<PurchaseSuccessEvent>(this, &Self::OnPurchaseSuccessEvent);
    storeHandlers.Add<PurchasePendingEvent>(this, &Self::OnPurchasePending);
    storeHandlers.Add<PurchaseFailureEvent>(this, &Self::OnPurchaseFailure);
    // The two events of an uninitialized store end the wait whatever product they concern, as
    // their handler takes no event to check.
    storeHandlers.Add<UninitializedStoreEvent>(this, &Self::OnPurchaseFailureEvent);
    storeHandlers.Add<UninitializedStorePurchaseEvent>(this, &Self::OnPurchaseFailureEvent);
}

// False for free and coin bundles, whose item is no HardStoreItem, so store events about products
// never match them.
bool LadderSalesTierComponent::IsOwnSku(std::string_view sku) const {
    const auto *hard = dynamic_cast<const HardStoreItem *>(item.get());
    return hard && hard->IsSoldAs(sku);
}

void LadderSalesTierComponent::OnPurchaseSuccessEvent(PurchaseSuccessEvent &event) {
    if (!event.storeItem || !IsOwnSku(event.storeItem->Sku))
        return;
    // Stops listening before anything else, so that a repeated event can't collect the bundle
    // twice.
    ListenToStore(false);
    // The sale may have been removed while the player paid.
    if (model)
        CollectLadderTier();
    TogglePurchasingUi(false);
    // Covers the popup until HandleOnComplete takes the scrim away.
    setRewardsScrimCallback(true);
}
// A pending payment may take long, so the wait ends here as it does after a failure. The bundle
// isn't collected, and the sale tells of a later payment through onPaidLate.
void LadderSalesTierComponent::OnPurchasePending(PurchasePendingEvent &event) {
    if (IsOwnSku(event.productSku))
        OnPurchaseFailureEvent();
}
void LadderSalesTierComponent::OnPurchaseFailure(PurchaseFailureEvent &event) {
    if (IsOwnSku(event.productSku))
        OnPurchaseFailureEvent();
}
// Ends only the wait for the store. The button and the input blockade are left to
// HandleOnComplete.
void LadderSalesTierComponent::OnPurchaseFailureEvent() {
    ListenToStore(false);
    TogglePurchasingUi(false);
}

void LadderSalesTierComponent::ListenToCoins(bool listens) {
    using Self = LadderSalesTierComponent;
    if (!listens)
        return coinHandlers.Remove();
    coinHandlers.Add<SoftPurchaseSuccess>(this, &Self::OnSoftPurchaseSuccessEvent);
    coinHandlers.Add<InsufficientFundsEvent>(this, &Self::OnSoftInsufficientFundsEvent);
}

void LadderSalesTierComponent::OnSoftPurchaseSuccessEvent(SoftPurchaseSuccess &event) {
    // The event carries the purchase context it belongs to, so a coin purchase made elsewhere is
    // told apart by its address.
    if (event.Context != this)
        return;
    ListenToCoins(false);
    // Only moves the sale on. The controls and the track follow when the purchase service calls
    // OnComplete.
    CollectLadderTier();
}
// Tells the player that he lacks coins, and lets him try again. Stops listening first, as the next such event may be
// about another purchase.
void LadderSalesTierComponent::OnSoftInsufficientFundsEvent() {
    Services::Event()->RemoveEventHandler<InsufficientFundsEvent>(
        this, &LadderSalesTierComponent::OnSoftInsufficientFundsEvent);
    ShowTooltip(NOT_ENOUGH_COINS);
    purchaseButton->SetInteractable(true);
}

void LadderSalesTierComponent::Describe(TypeDescription<LadderSalesTierComponent> type) {
    using Self = LadderSalesTierComponent;
    // The two methods are registered by name because this class never calls them itself: one
    // answers the button, the other an event in activateClip.
    type.Base<Component>()
        .Fields<&Self::canvasGroup, &Self::purchaseButton, &Self::purchaseButtonLabel, &Self::activeBuyFontMat,
                &Self::inactiveBuyFontMat, &Self::buttonBaseGradient, &Self::buttonFrameGradient,
                &Self::activeGradientTop, &Self::activeGradientBottom, &Self::inactiveGradientTop,
                &Self::inactiveGradientBottom, &Self::lockImage, &Self::lockAnimation, &Self::loadingIcon,
                &Self::freeTray, &Self::paidTray, &Self::freeColor, &Self::paidColor, &Self::paidIconColor,
                &Self::freeTrayImage, &Self::lidImage, &Self::knobImage, &Self::knobIconImage,
                &Self::knobIconThemedImage, &Self::giftBoxMainObj, &Self::giftBoxPfx, &Self::rewardItemInstances,
                &Self::rewardToolTip, &Self::rewardToolTipTarget, &Self::claimToolTip, &Self::animationComponent,
                &Self::activateClip, &Self::enterClip, &Self::purchaseClip, &Self::stageClip, &Self::idleClip,
                &Self::initClip>()
        .Method<&Self::OnPurchaseButton>("OnPurchaseButton")
        .Method<&Self::SetTierVisualsActiveAnimEvent>("SetTierVisualsActiveAnimEvent");
}
DESCRIBED_TYPE(LadderSalesTierComponent, "Tarrowby.LadderSalesTierComponent")

}
