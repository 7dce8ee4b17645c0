/*
 * Shows one of the two offers and takes its purchase from the tap to the rewards. Setup fills the
 * view and builds the purchase context; a tap then leads to ConfirmPurchase, either directly or
 * after a question. From there the layout listens to the store's events until one of them concerns
 * its own product, and reports the result to the popup through callbacks. Setup must come first,
 * because without its store item the offer can't be bought.
 */
#include "Game/LiveEvents/TwoOffers/DualOffersSaleLayout.h"

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/LiveEvents/TwoOffers/DualOffersDynamicRewardsLayout.h"
#include "Game/LiveEvents/TwoOffers/DualOffersGemModel.h"
#include "Game/Rewards/RewardHolderView.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/UI/Text/PriceText.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

static constexpr std::string_view TXT_KEY_MAIN = "dualoffers_areyousure";
// Both answers use the texts of the buttons that these keys name, so a change to those texts also
// shows here.
static constexpr std::string_view TXT_KEY_AFFIRMATIVE = "rateapp_button_green";
static constexpr std::string_view TXT_KEY_NEGATIVE = "rateapp_button_red";
// {0} is the sku, and {1} the title key of the offer's theme.
static constexpr std::string_view STORE_ITEM_NOT_FOUND = "No store item found for {0} to use for Dual Offers {1} offer";

DualOffersSaleLayout::DualOffersSaleLayout() {
    // The question is the same for each sale, so it is filled in once. Its answers lead back to
    // this layout: yes to ConfirmPurchase, no to CancelPurchase.
    BasicYesNoPopupConfig &question = *areYouSurePopupConfig;
    question.type = CanvasViewType::BASIC_YES_NO;
    question.showTitleBanner = true;
    question.title = DualOffersGemConstants::DUAL_OFFERS_TITLE;
    question.mainText = TXT_KEY_MAIN;
    question.affirmativeText = TXT_KEY_AFFIRMATIVE;
    question.negativeText = TXT_KEY_NEGATIVE;
    question.affirmativeActions = {Delegate(this, &DualOffersSaleLayout::ConfirmPurchase)};
    question.SetNegativeActions({Delegate(this, &DualOffersSaleLayout::CancelPurchase)});
}

// --- What the offer shows ---

void DualOffersSaleLayout::Setup(const RewardModels &rewardModels, const DualOffersBundleTheme &theme,
                                 const std::string &sku, float valueTimes, const std::string &analyticsId,
                                 bool asksFirst, const std::string &eventId) {
    ShowTheme(theme);
    // Must run before RefreshLayout, which places only the icons that are active.
    ShowRewards(rewardModels);
    // Must be set before BuildPurchaseContext, which puts it into the purchase note and into the
    // error message.
    themeKey = theme.titleKey;
    BuildPurchaseContext(rewardModels, sku, analyticsId, eventId);
    buyButton->SetInteractable(Item() != nullptr);
    priceTextField->Host()->SetActive(Item() != nullptr);
    // An offer whose sku isn't in the store keeps its theme and rewards, but has no price and a
    // button that can't be pressed.
    if (!Item())
        return;
    PriceText::Show(*priceTextField, *Item());
    dualOffersDynamicRewardsLayout->RefreshLayout();
    valueTextField->SetText(Services::Translation()->Translate(DualOffersGemConstants::X_VALUE_KEY, valueTimes));
    areYouSureOn = asksFirst;
}

void DualOffersSaleLayout::ShowTheme(const DualOffersBundleTheme &theme) {
    titleTextField->SetText(Services::Translation()->Translate(theme.titleKey));
    // The theme's own alpha is ignored here and in the next two colours, which are shown fully
    // opaque.
    titleBanner->SetColor(theme.titleBannerColor.WithAlpha(1));
    border->SetColor(theme.borderColor.WithAlpha(1));
    valueLabel->SetColor(theme.valueLabelColor.WithAlpha(1));
    valueLabelTextMat->SetSharedMaterial(theme.valueLabelTextMaterial.Get());
    themeBackground.Load(themeFG.Get(), theme.themeBackground);
}

void DualOffersSaleLayout::ShowRewards(const RewardModels &rewardModels) const {
    // With five icons and three rewards, icons 0 to 2 are filled and 3 and 4 hidden. Rewards
    // beyond the number of icons aren't shown, though the purchase context still contains them.
    for (size_t i = 0; i < rewards.size(); ++i) {
        // Hides the icons that this sale doesn't need, since an earlier one may have shown them.
        rewards[i]->Host()->SetActive(i < rewardModels.size());
        if (i < rewardModels.size())
            rewards[i]->UpdateViewData(&rewardModels[i], true);
    }
}

void DualOffersSaleLayout::BuildPurchaseContext(const RewardModels &rewardModels, const std::string &sku,
                                                const std::string &analyticsId, const std::string &eventId) {
    // Each Setup starts a new context, so nothing of an earlier offer remains in it.
    purchaseContext = std::make_shared<PurchaseContext>();
    purchaseContext->id = purchaseContext->placementID = analyticsId;
    // The event id lets DualOffersGemModel recognise an item that is granted late, and complete
    // the right sale.
    purchaseContext->note = {.title = themeKey, .event = eventId};
    purchaseContext->onComplete = Delegate(this, &DualOffersSaleLayout::OnRewardsComplete);
    std::shared_ptr<HardStoreItem> item;
    if (!ServiceRef<IStoreItemProvider>()->TryGetItem(sku, item)) {
        Services::GetLogger<DualOffersSaleLayout>().Error(STORE_ITEM_NOT_FOUND, sku, themeKey);
        // The context stays without an item. Item() then returns null, which is how the other
        // methods know that nothing can be bought.
        return;
    }
    // The rewards come from the sale's settings, while the product id comes from the store item.
    purchaseContext->Rewards = rewardModels;
    purchaseContext->productId = item->StorekitSku();
    purchaseContext->SetItem(item);
}

const HardStoreItem *DualOffersSaleLayout::Item() const {
    // Null before the first Setup, if the sku wasn't found, or if the item isn't a HardStoreItem.
    return purchaseContext ? dynamic_cast<const HardStoreItem *>(purchaseContext->Item().get()) : nullptr;
}

// --- The purchase ---

void DualOffersSaleLayout::SetLoading(bool isLoading) const {
    buyButton->SetEnabled(!isLoading);
    buyButton->SetInteractable(!isLoading);
    loadingIcon->SetActive(isLoading);
    priceTextField->Host()->SetActive(!isLoading);
}

void DualOffersSaleLayout::OnPurchaseButtonClicked() {
    if (!Item())
        return;
    // Locks the button before the question appears, so that a second tap can't start another
    // purchase.
    SetLoading(true);
    // If the question can't be displayed, nobody could answer it. That counts as a no, and nothing
    // is bought.
    if (!areYouSureOn)
        ConfirmPurchase();
    else if (!Services::Popup()->DisplayImmediate(areYouSurePopupConfig))
        CancelPurchase();
}

// Does nothing if the sale is no longer shown: an earlier payment may have ended it while the player was asked.
void DualOffersSaleLayout::ConfirmPurchase() {
    if (!IsActiveAndEnabled())
        return;
    // Listening and the callback come before Purchase, because the purchase may fail right away.
    // The popup must by then have set its blockade, and the handlers must be in place.
    ListenToStore(true);
    PurchaseBeginCallback();
    ServiceRef<IPurchaseService>()->Purchase(*purchaseContext);
}

void DualOffersSaleLayout::OnRewardsComplete(bool success) const {
    // A failure needs nothing here, as the store's events already report it through
    // FailPurchaseFlow.
    if (success)
        RewardsCompleteCallback();
}

void DualOffersSaleLayout::ListenToStore(bool listens) {
    using Self = DualOffersSaleLayout;
    if (!listens)
        return handlers.Remove();
    // The first three events may concern any product, and a refusal any context, so their handlers
    // compare before they act. The last two say that the store isn't ready and end the purchase
    // without a comparison.
    handlers.Add<PurchaseSuccessEvent>(this, &Self::OnPurchaseSuccess);
    handlers.Add<PurchasePendingEvent>(this, &Self::OnPurchasePending);
    handlers.Add<PurchaseFailureEvent>(this, &Self::OnPurchaseFailure);
    handlers.Add<HardPurchaseFailure>(this, &Self::OnPurchaseRefused);
    handlers.Add<UninitializedStoreEvent>(this, &Self::FailPurchaseFlow);
    handlers.Add<UninitializedStorePurchaseEvent>(this, &Self::FailPurchaseFlow);
}

void DualOffersSaleLayout::OnPurchaseSuccess(PurchaseSuccessEvent &event) {
    if (!Item() || event.BundleID() != Item()->BundleID)
        return;
    // Stops listening before the callback, so that a repeated event can't report the purchase
    // twice. The button stays locked until the popup has marked the sale as completed.
    ListenToStore(false);
    PurchaseCompleteCallback(true);
    SetLoading(false);
}

void DualOffersSaleLayout::OnPurchasePending(PurchasePendingEvent &event) {
    // A pending payment ends the purchase as if it had failed, so that the player isn't kept
    // waiting. If the item is granted later, the model's OnUnawaitedItemGranted completes the
    // sale.
    if (Item() && Item()->IsSoldAs(event.productSku))
        FailPurchaseFlow();
}

void DualOffersSaleLayout::OnPurchaseFailure(PurchaseFailureEvent &event) {
    if (Item() && Item()->IsSoldAs(event.productSku))
        FailPurchaseFlow();
}

// Called when a purchase has failed before it reached the store.
void DualOffersSaleLayout::OnPurchaseRefused(HardPurchaseFailure &event) {
    // Compares addresses: the event must refer to the very context of the current Setup, not just
    // to the same product.
    if (event.Context == purchaseContext.get())
        FailPurchaseFlow();
}

void DualOffersSaleLayout::FailPurchaseFlow() {
    // Comes first, so that one purchase reports one failure even if several events follow. The
    // callback comes last, when the button can already be pressed again.
    ListenToStore(false);
    SetLoading(false);
    PurchaseCompleteCallback(false);
}

void DualOffersSaleLayout::Describe(TypeDescription<DualOffersSaleLayout> type) {
    using Self = DualOffersSaleLayout;
    type.Base<Component>()
        .Fields<&Self::rewards, &Self::titleTextField, &Self::priceTextField, &Self::valueTextField, &Self::titleBanner,
                &Self::themeFG, &Self::border, &Self::valueLabel, &Self::valueLabelTextMat,
                &Self::dualOffersDynamicRewardsLayout, &Self::loadingIcon, &Self::buyButton>()
        .Methods<&Self::OnPurchaseButtonClicked>();
}
DESCRIBED_TYPE(DualOffersSaleLayout, "Tarrowby.DualOffersSaleLayout")

}
