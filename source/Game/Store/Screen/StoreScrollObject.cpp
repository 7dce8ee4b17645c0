/*
 * Shows a product of the store as a row and carries out its purchase. SetupWithData stores the
 * data, finds the item for money or for coins, and draws the rest from those two. A tap on a
 * current offer blocks product input, starts listening for the outcome and passes a context to the
 * purchase service. An outcome event or the context's completion callback ends the flow and frees
 * the input. Rows are pooled, so setup has to overwrite or reset what an earlier product left
 * behind.
 */
#include "Game/Store/Screen/StoreScrollObject.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/Store/IStoreViewController.h"
#include "Game/Store/Purchases/PurchaseContexts.h"
#include "Game/Store/StoreContent.h"
#include "Game/Store/WebPayments/IPaymentLinksService.h"
#include "Game/Store/WebPayments/PaymentLinkExtraCoins.h"
#include "Game/UI/Text/PriceText.h"

#include "Engine/Analytics/ClickEvents.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace Norvex;

// The placeholder takes the product ID from the layout.
constexpr std::string_view NO_CURRENCY = "No currency type determined for store scroll object {0}!";
// Serves as a prefix when looking for a burst, and as the full name of one made here.
constexpr std::string_view BURST_NAME = "OutOfCoins_Vfx_Coins_Burst";
constexpr std::string_view IMAGE_NAME = "Image_Item";

// --- What the row shows ---

void StoreScrollObject::SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) {
    ScrollObjectV2::SetupWithData(newItem, itemIndex, asDummy);
    const auto data = std::dynamic_pointer_cast<const StoreScrollObjectData>(newItem);
    if (!data)
        return;
    // Has to come before the calls below, since Layout() and BindItem read it.
    storeScrollObjectData = data;
    // Finds the item before the button is set up, because GetStorePurchasable returns that item.
    BindItem();
    if (purchaseButton) {
        purchaseButton->Setup(GetStorePurchasable());
        // A reused row may still show the loading icon of an earlier purchase.
        purchaseButton->SetLoadingIconVisible(false);
    }
    SetCanBeBought(true);
    RefreshPaymentLinkVisuals();
    StopPaymentLinkCoinBurstVfx();
    // A missing or unreadable colour falls back to the default. Otherwise a reused row would keep
    // the background of its last product.
    if (bgImage)
        bgImage->SetColor(Color::TryParse(Layout().BackgroundHexColor()).value_or(defaultBgImageColor));
    BindTimer();
    BindAvailability();
    BindSnipe();
}

void StoreScrollObject::BindItem() {
    const std::string &productId = Layout().storeProductId;
    std::shared_ptr<HardStoreItem> hard;
    std::shared_ptr<SoftStoreItem> soft;
    // Cleared first, so a failed lookup doesn't leave the row selling its previous product.
    item = nullptr;
    // Money comes before coins. The accessor also acts as a switch: a row without one skips this
    // lookup and tries coins at once. The item is the one valid at the data's access time, not at
    // the time of the call.
    if (hardPurchasableItemUiAccessor && HardPurchasableItemUiAccessor::TryGetHardPurchasableItemAtTime(
                                             productId, storeScrollObjectData->AccessDateTime, hard)) {
        item = hard;
        if (costLabel)
            PriceText::Show(*costLabel, *hard);
    } else if (ServiceRef<IStoreItemProvider>()->TryGetItem(productId, soft)) {
        item = soft;
        if (costLabel)
            costLabel->SetText(" <sprite name=\"coin\">" + ToText(soft->Cost));
    } else {
        // The row stays visible with an empty price and a null item, and it then has no rewards to
        // display.
        Services::GetLogger<StoreScrollObject>().Error(NO_CURRENCY, productId);
        if (costLabel)
            costLabel->SetText("");
    }
}

void StoreScrollObject::ResetOnGettingPooled() {
    ScrollObjectV2::ResetOnGettingPooled();
    storeScrollObjectData = nullptr;
    item = nullptr;
    // Without this the particles could show up on the row's next product.
    StopPaymentLinkCoinBurstVfx();
}

// Falls back to a shared empty layout, so callers need no null check. The reference is valid only
// while the row holds its data, so don't keep it past a reset.
const StoreProductLayout &StoreScrollObject::Layout() const {
    static const StoreProductLayout none;
    return storeScrollObjectData ? *storeScrollObjectData->StoreProductLayout : none;
}

// Null if the row has no item.
std::shared_ptr<IStorePurchasable> StoreScrollObject::GetStorePurchasable() const {
    return std::dynamic_pointer_cast<IStorePurchasable>(item);
}

void StoreScrollObject::SetCanBeBought(bool can) const {
    if (purchaseButton)
        purchaseButton->BuyButton().SetInteractable(can);
}

void StoreScrollObject::BindSnipe() {
    if (!snipe)
        return;
    const std::string key = Layout().BannerTextKey();
    // The key decides both ways: a reused row hides the banner of its last product if the new one
    // has no text for it.
    snipe->SetActive(!key.empty());
    if (key.empty())
        return;
    if (const auto color = Color::TryParse(Layout().BannerHexColor()); color && snipeImage)
        snipeImage->SetColor(*color);
    if (snipeText)
        snipeText->SetText(Services::Translation()->Translate(key));
}

// --- How the player pays ---

bool StoreScrollObject::IsUsingPaymentLinks() const {
    const ServiceRef<IPaymentLinksService> links;
    // The product must allow payment on the web, the service must exist, and it must have payment
    // links turned on.
    return CanBePaidOnTheWeb() && links && links->UsePaymentLinks();
}

int32_t StoreScrollObject::ExtraCoinsPercentage() const {
    // Gives 0 without payment links, so callers can use the percentage without asking how the
    // player pays.
    return IsUsingPaymentLinks() ? PaymentLinkExtraCoins::Percentage() : 0;
}

RewardModels StoreScrollObject::GetDisplayRewards() const {
    return item ? PaymentLinkExtraCoins::WithExtraCoins(item->Rewards, ExtraCoinsPercentage()) : RewardModels();
}

void StoreScrollObject::BindPurchaseButtonColor() {
    // Rows that sell for coins keep the button colours they have.
    if (!purchaseButton || !IsForMoney())
        return;
    const bool isOnTheWeb = IsUsingPaymentLinks();
    const BuyButtonGradient &colors = isOnTheWeb ? yellowBuyButtonColor : greenBuyButtonColor;
    purchaseButton->SetButtonColor(colors.topGradient, colors.bottomGradient);
    // Called in both cases, with a flag, so that a row which no longer uses payment links can drop
    // the special material.
    purchaseButton->SetPriceTextMaterial(paymentLinkBuyButtonFontMaterial.Get(), isOnTheWeb);
}

// Amounts with extra coins get a material of their own. All others get the default one back, since the row may have
// shown extra coins before.
void StoreScrollObject::BindCoinAmountFontMaterial(const RewardItem &reward) {
    // Only a reward of coins can get the special material. Other rewards pass false and get the
    // default.
    BindCoinAmountFontMaterial(reward.ValueText(), reward.Key() == Store::Currencies::COINS);
}

void StoreScrollObject::BindCoinAmountFontMaterial(Label *label, bool isForCoins) {
    if (!label || !paymentLinkCoinAmountFontMaterial)
        return;
    // Remembered before the first replacement, since later the label may already carry the special
    // material. There is one default for the whole row, taken from the first label that comes
    // here, so all labels passed in should share the same one.
    if (!defaultCoinAmountFontMaterial)
        defaultCoinAmountFontMaterial = label->SharedMaterial();
    label->SetSharedMaterial(isForCoins && ExtraCoinsPercentage() > 0 ? paymentLinkCoinAmountFontMaterial.Get()
                                                                      : defaultCoinAmountFontMaterial->Get());
}

void StoreScrollObject::PlayPaymentLinkCoinBurstVfx() {
    ParticleSystem *burst = CanBePaidOnTheWeb() ? FindOrMakeCoinBurst() : nullptr;
    if (!burst)
        return;
    // Clears first, so a burst that is still running starts over instead of mixing with its old
    // particles.
    burst->Clear();
    burst->Play();
}

void StoreScrollObject::StopPaymentLinkCoinBurstVfx() const {
    // Uses only a burst that was found or made before, so stopping never creates one.
    if (paymentLinkCoinBurstVfx)
        paymentLinkCoinBurstVfx->Stop(true, ParticleSystem::StopMode::StopEmittingAndClear);
}

// Looks for a burst in three steps: the remembered one, then one already among the row's parts,
// then a new copy of the template. The result is remembered, so the search isn't repeated for each
// burst.
ParticleSystem *StoreScrollObject::FindOrMakeCoinBurst() {
    if (paymentLinkCoinBurstVfx)
        return paymentLinkCoinBurstVfx.Get();
    for (Transform *part : GetComponentsInChildren<Transform>(true)) {
        // Compares only the start of the name, so "OutOfCoins_Vfx_Coins_Burst 2" matches too. A
        // match without a particle system leaves the member null, and the loop goes on.
        if (part->Name().starts_with(BURST_NAME))
            paymentLinkCoinBurstVfx = part->GetComponentInChildren<ParticleSystem>(true);
        if (paymentLinkCoinBurstVfx)
            return paymentLinkCoinBurstVfx.Get();
    }
    Transform *place = FindImageItem();
    // Without an item image to hold it, or without a template, the row simply has no burst.
    if (!place || !paymentLinkCoinBurstVfxTemplate)
        return nullptr;
    SceneObject *made = Instantiate(paymentLinkCoinBurstVfxTemplate.Get(), place);
    // Gives the copy the name that the search above looks for.
    made->SetName(std::string(BURST_NAME));
    if (const auto rect = made->GetComponent<RectTransform>()) {
        // Both anchors at the middle and a position of zero put the burst at the centre of the
        // image. The scale is reset to one, whatever the template had.
        rect->SetAnchorMin({0.5f, 0.5f});
        rect->SetAnchorMax({0.5f, 0.5f});
        rect->SetAnchoredPosition({});
        rect->SetLocalScale(Vector3::One);
    }
    paymentLinkCoinBurstVfx = made->GetComponentInChildren<ParticleSystem>(true);
    return paymentLinkCoinBurstVfx.Get();
}

Transform *StoreScrollObject::FindImageItem() const {
    // Tries the path from the row itself first, and walks through all the parts only if that
    // fails. The first part with the exact name wins.
    if (Transform *child = GetTransform()->Find(IMAGE_NAME))
        return child;
    for (Transform *part : GetComponentsInChildren<Transform>(true)) {
        if (part->Name() == IMAGE_NAME)
            return part;
    }
    return nullptr;
}

// --- Buying ---

bool StoreScrollObject::IsInputBlocked() {
    // Asks about the shared blockade, not about this row alone. A purchase in another row or a
    // closing popup therefore blocks the tap as well.
    return Services::Blockade()->IsBlocked(int(GameSpecificBlockadeType::StoreProductInput));
}

void StoreScrollObject::BlockInput(bool isBlocked) {
    // Made on first use and then kept, because a blockade has to be removed with the same token
    // that added it.
    if (!storeBlockadeToken)
        storeBlockadeToken = std::make_unique<TypedBlockadeToken<GameSpecificBlockadeType>>(
            this, GameSpecificBlockadeType::StoreProductInput);
    if (isBlocked)
        Services::Blockade()->Add(*storeBlockadeToken);
    else
        Services::Blockade()->Remove(*storeBlockadeToken);
}

void StoreScrollObject::Purchase() {
    if (IsInputBlocked())
        return;
    // If the price has changed or the offer has ended, such as after a happy hour, this tap only shows what is on offer
    // now.
    if (StoreContentContext::HasNewPrice(item.get()) ||
        !ServiceRef<IStoreLayoutProvider>()->IsOffered(storeScrollObjectData->StoreProductLayout, nullptr))
        return GetComponentInParent<IStoreViewController>()->RefreshDisplayedStoreItems(false);
    TrackStorePurchaseClick();
    // Listening and blocking start before the service is called, so an outcome that arrives during
    // the call is not missed.
    BeginPurchaseFlow();
    // Stored before the service gets it, because the completion callback compares its context with
    // this member.
    purchase = GetPurchaseContext();
    ServiceRef<IPurchaseService>()->Purchase(*purchase);
}

void StoreScrollObject::TrackStorePurchaseClick() const {
    if (!item)
        return;
    const auto *hard = dynamic_cast<const HardStoreItem *>(item.get());
    AppItemClickedEvent event;
    // A SKU of "coins_5" is reported as "sku-purchase-coins_5", while a product "boosters" sold
    // for coins becomes "purchase-boosters".
    event.itemID = hard ? "sku-purchase-" + hard->storekitSku : "purchase-" + item->ProductId;
    Services::Event()->Dispatch(event);
}

void StoreScrollObject::BeginPurchaseFlow() {
    const auto *hard = dynamic_cast<const HardStoreItem *>(item.get());
    // A copy, so an outcome is still compared with what was bought if the row's item changes
    // meanwhile. It is empty for a purchase with coins.
    purchasedSku = hard ? hard->storekitSku : "";
    ListenToOutcome(true);
    BlockInput(true);
    if (purchaseButton)
        purchaseButton->SetLoadingIconVisible(true);
}

// May run twice for one purchase, first from an event and then from the completion callback. The
// steps here have to allow for that.
void StoreScrollObject::EndPurchaseFlow() {
    ListenToOutcome(false);
    if (purchaseButton)
        purchaseButton->SetLoadingIconVisible(false);
    BlockInput(false);
}

void StoreScrollObject::ListenToOutcome(bool listens) {
    using Self = StoreScrollObject;
    if (!listens)
        return handlers.Remove();
    handlers.Add<SoftPurchaseSuccess>(this, &Self::OnSoftPurchaseSuccessEvent);
    handlers.Add<SoftPurchaseFailure>(this, &Self::OnSoftPurchaseFailureEvent);
    // Too few coins is handled like any other failed purchase with coins.
    handlers.Add<InsufficientFundsEvent>(this, &Self::OnSoftPurchaseFailureEvent);
    handlers.Add<PurchaseSuccessEvent>(this, &Self::OnPurchased);
    handlers.Add<PurchasePendingEvent>(this, &Self::OnPending);
    handlers.Add<PurchaseFailureEvent>(this, &Self::OnFailed);
    handlers.Add<HardPurchaseFailure>(this, &Self::OnPurchaseFailureEvent);
    // If the store isn't initialized there is no outcome to wait for, so the flow ends directly,
    // without comparing SKUs.
    handlers.Add<UninitializedStoreEvent>(this, &Self::EndPurchaseFlow);
    handlers.Add<UninitializedStorePurchaseEvent>(this, &Self::EndPurchaseFlow);
}

// Whether the SKU is that of this row's purchase. Another product that was paid for earlier may arrive only now.
bool StoreScrollObject::IsOwn(std::string_view sku) const {
    // An empty SKU on either side counts as a match, because nothing then tells the purchases
    // apart. After buying "a", an event for "b" is ignored, but one without a SKU is accepted.
    return sku.empty() || purchasedSku.empty() || sku == purchasedSku;
}
void StoreScrollObject::OnPurchased(PurchaseSuccessEvent &event) {
    if (IsOwn(event.storeItem ? event.storeItem->Sku : ""))
        OnPurchaseSuccessEvent();
}
void StoreScrollObject::OnPending(PurchasePendingEvent &event) {
    // A pending purchase takes the same path as a failed one, so the row doesn't wait for the
    // payment to clear.
    if (IsOwn(event.productSku))
        OnPurchaseFailureEvent();
}
void StoreScrollObject::OnFailed(PurchaseFailureEvent &event) {
    if (IsOwn(event.productSku))
        OnPurchaseFailureEvent();
}

// --- The purchase context ---

std::shared_ptr<IPurchaseContextWithItem> StoreScrollObject::GetPurchaseContext() {
    const auto context = std::make_shared<StoreScrollObjectPurchaseContext>();
    FillIn(*context);
    context->storeTitleKey = StoreTitleKey();
    return context;
}

void StoreScrollObject::FillIn(StoredPurchaseContext &context) {
    context.productId = ProductId();
    context.SetItem(item);
    // Ends the purchase even if no event has ended it, unless another purchase has begun.
    context.onComplete = {this, [this, &context](bool) {
                              if (purchase.get() == &context)
                                  EndPurchaseFlow();
                          }};
    context.id = Id();
    context.context = Context();
    context.HideRewardFlow = HideRewardFlow;
    context.placementID = PlacementID();
}

void StoreScrollObject::SetItem(std::shared_ptr<IPurchasableItem> newItem) {
    // Null is accepted and clears the item. Anything else must be an IStorePurchasable, since
    // GetStorePurchasable would turn other items into null unnoticed.
    if (newItem && !std::dynamic_pointer_cast<IStorePurchasable>(newItem))
        throw CastError("A row of the store sells only items of its catalogue");
    IWendalPurchaseContextWithItem::SetItem(std::move(newItem));
}

// Comes from the item that was found, not from the layout, so it is empty if the lookup failed.
std::string StoreScrollObject::ProductId() const { return item ? item->ProductId : ""; }
std::optional<std::string> StoreScrollObject::Id() const { return std::string(Type::OfObject(*this).Name()); }
std::string StoreScrollObject::StoreTitleKey() const { return Layout().TitleKey(); }

std::string StoreScrollObject::AnalyticsViewState() const {
    // A row without data counts as collapsed.
    return storeScrollObjectData && storeScrollObjectData->MoreButtonClicked ? "expanded" : "collapsed";
}

std::string StoreScrollObject::PlacementID() const {
    // For index 3 in a collapsed store the result is the MAIN type followed by "_collapsed_3".
    return Format("{0}_{1}_{2}", Store::Type::MAIN, AnalyticsViewState(), Index());
}

// --- Descriptions ---

void StoreScrollObject::BuyButtonGradient::Describe(TypeDescription<BuyButtonGradient> type) {
    type.Fields<&BuyButtonGradient::topGradient, &BuyButtonGradient::bottomGradient>();
}
void StoreScrollObject::Describe(TypeDescription<StoreScrollObject> type) {
    using Self = StoreScrollObject;
    // The expiration label is described through this helper and is not in the field list below.
    DescribeExpiration(type, "expirationLabel");
    type.Base<ScrollObjectV2>()
        .Fields<&Self::bgImage, &Self::defaultBgImageColor, &Self::costLabel, &Self::availabilityLabel,
                &Self::purchaseButton, &Self::snipe, &Self::snipeImage, &Self::snipeText,
                &Self::hardPurchasableItemUiAccessor, &Self::greenBuyButtonColor, &Self::yellowBuyButtonColor,
                &Self::paymentLinkCoinAmountFontMaterial, &Self::paymentLinkBuyButtonFontMaterial,
                &Self::paymentLinkCoinBurstVfxTemplate>()
        .Methods<&Self::Purchase>();
}
DESCRIBED_TYPE(StoreScrollObject, "Tarrowby.StoreScrollObject")

}
