/*
 * Runs the large store tiles for limited offers: a common class, and variants for out of moves,
 * the starter pack, themes and teams. Bind fills in the texts and enables the button, then checks
 * the purchase limit and the time left, either of which may disable it again. While time runs, a
 * ticker calls OnSecondHandler until the offer ends or Unbind stops it. A purchase is counted when
 * its success event arrives, and onComplete then binds the tile again or clears it away. The
 * variants replace single steps of this path.
 */
#include "Game/Store/Products/OfferBundles.h"

#include "Game/Boosters/DesperateBuyUIGamePiece.h"
#include "Game/Configuration/Constants/BoosterNames.h"
#include "Game/Configuration/Economy/OffersConfig.h"
#include "Game/Events/OfferEvents.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/OutOfMoves/IDesperateBuyManager.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/Store/Offers/OfferPurchases.h"
#include "Game/Store/Offers/Offers.h"
#include "Game/Store/Offers/RemainingOffer.h"
#include "Game/Themes/IThemeService.h"
#include "Game/Themes/StoreThemeData.h"
#include "Game/UI/Text/LabelTextUtility.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

static void ReportOfferError(std::string_view message) {
    Services::GetLogger<ProductBundleLargeOffer>().Error(message);
}

// --- What all offers show ---

const OffersProductLayout *ProductBundleLargeOffer::OfferLayout() const {
    // Null if there is no layout or if it is of another kind, so callers have to test it.
    return dynamic_cast<const OffersProductLayout *>(LayoutData());
}

// Looked up each time, since the configuration makes new requirements whenever it is read.
const OfferRequirements *ProductBundleLargeOffer::Requirements() const {
    OffersConfig *offers = Services::Config()->Get<OffersConfig>();
    return offers ? offers->TryGetOfferRequirements(OfferId()) : nullptr;
}

void ProductBundleLargeOffer::Bind() {
    ProductBundleLarge::Bind();
    if (valueTextObj) {
        // A layout without a key hides the whole value label instead of showing an empty one.
        const std::string key = LayoutText(&StoreProductLayout::ValueTextKey);
        valueTextObj->SetActive(!key.empty());
        if (!key.empty())
            LabelTextUtility::SetText(valueTextTmp, Services::Translation()->Translate(
                                                        key, LayoutText(&StoreProductLayout::ValueNumberText)));
    }
    // Only reported: binding goes on, and the steps below cope with missing requirements.
    if (!OfferLayout())
        ReportOfferError("ProductBundleLargeOffer Setup attempted to get offer information but failed!");
    // Enabled before the two checks at the end, because they only ever disable the button. In the
    // other order a sold-out or expired offer could be bought.
    SetPurchaseButtonInteractable(true);
    Services::Event()->AddEventHandler<UnawaitedItemGranted>(this, &ProductBundleLargeOffer::OnPaidLate);
    Track<OfferShownEvent>();
    HandleAvailability();
    HandleTimer();
}

void ProductBundleLargeOffer::Unbind() {
    ProductBundleLarge::Unbind();
    FollowSeconds(false);
}

void ProductBundleLargeOffer::SetPurchaseButtonInteractable(bool is) const {
    if (purchaseButton)
        purchaseButton->SetInteractable(is);
}

// A limit below 1 means that the offer has none, so the label is hidden and the button stays as
// Bind left it.
void ProductBundleLargeOffer::HandleAvailability() {
    const RemainingOffer remaining(Requirements(), OfferId());
    if (availabilityTmp)
        availabilityTmp->Host()->SetActive(remaining.limit > 0);
    if (remaining.limit < 1)
        return;
    if (remaining.IsSoldOut())
        SetPurchaseButtonInteractable(false);
    LabelTextUtility::SetText(availabilityTmp, remaining.PurchasesText());
}

// --- The time left ---

void ProductBundleLargeOffer::HandleTimer() {
    const OfferRequirements *requirements = Requirements();
    // An offer whose time is already up isn't followed, and its clock is hidden.
    const bool runs = requirements && requirements->HasTimeRequirements() && requirements->HasTimeRemaining();
    if (expirationObj)
        expirationObj->SetActive(runs);
    // Comes before the first OnSecondHandler, which may find that the time is up and stop the
    // ticker again. Started afterwards, it would keep running.
    FollowSeconds(runs);
    // Called at once, so that the label doesn't show old text until the first tick.
    if (runs)
        OnSecondHandler();
}

void ProductBundleLargeOffer::FollowSeconds(bool follows) {
    SecondTicker::Follow({this, &ProductBundleLargeOffer::OnSecondHandler}, follows);
}

// Reads the remaining time afresh on every tick, so a configuration that was read again in the
// meantime takes effect.
void ProductBundleLargeOffer::OnSecondHandler() {
    const RemainingOffer remaining(Requirements(), OfferId());
    ShowCloseToEnd(IsCloseToEnd(remaining));
    ShowTimeLeft(remaining.time);
    if (remaining.time > 0)
        return;
    // By now the label already shows the text for an ended offer, so no further ticks are needed.
    FollowSeconds(false);
    SetPurchaseButtonInteractable(false);
}

// --- The purchase ---

void ProductBundleLargeOffer::OnButton() {
    ProductBundleLarge::OnButton();
    Track<OfferClickedEvent>();
}

void ProductBundleLargeOffer::PurchaseRewards() {
    // Listens before the base class starts the purchase, so that a success event raised
    // immediately isn't missed.
    ListenToPurchase(true);
    ProductBundleLarge::PurchaseRewards();
}

void ProductBundleLargeOffer::ListenToPurchase(bool listens) {
    // The old handler goes first, so pressing the button twice doesn't count one purchase twice.
    handlers.Remove();
    if (listens)
        handlers.Add<PurchaseSuccessEvent>(this, &ProductBundleLargeOffer::OnPurchaseSuccessEvent);
}

// Ignores other products: one that was paid for earlier may arrive now.
void ProductBundleLargeOffer::OnPurchaseSuccessEvent(PurchaseSuccessEvent &event) {
    std::shared_ptr<HardStoreItem> sold;
    // The event carries a store SKU, while the tile knows its product id, so the item is looked up
    // to compare the two.
    if (!ServiceRef<IStoreItemProvider>()->TryGetItem(ProductId(), sold)) {
        ListenToPurchase(false);
        return ReportOfferError("ProductBundleLargeOffer OnPurchaseSuccessEvent " + ProductId() +
                                " could not be found in StoreConfig dict!");
    }
    // Returns without ending the subscription, because the event for this tile's own purchase may
    // still come.
    if (!event.storeItem || event.storeItem->Sku != sold->storekitSku)
        return;
    // Ends the subscription before counting, so that one purchase is counted once.
    ListenToPurchase(false);
    if (const ServiceRef<IOffersManager> offers; offers && !OfferId().empty())
        offers->TrackOfferPurchaseStats(OfferId());
}

// Also called with false for a payment that is still pending.
void ProductBundleLargeOffer::onComplete(bool success) {
    ProductBundleLarge::onComplete(success);
    if (!success)
        return ListenToPurchase(false);
    // Binding again brings the limit, the time and the button up to date. A tile that no longer
    // has a valid product is cleared away instead.
    if (!ValidateAndBind())
        CleanupAfterPurchase();
}

// Gives a payment that is completed later the same ending as one the player waited for. Tiles that
// are inactive or sell another product ignore it.
void ProductBundleLargeOffer::OnPaidLate(UnawaitedItemGranted &event) {
    if (IsActiveAndEnabled() && event.Item->ProductId == ProductId())
        onComplete(true);
}

// --- For analytics ---

template <typename Event>
void ProductBundleLargeOffer::Track() const {
    // The event type needs the fields ItemID, ItemType and HcBalance, which is how the shown and
    // the clicked event can share this code.
    Event event;
    event.ItemID = StorekitSku();
    event.ItemType = ItemType();
    event.HcBalance = ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(Store::Currencies::COINS)->Quantity();
    Services::Event()->Dispatch(event);
}

// Empty if there is no layout or if its product isn't known.
std::string ProductBundleLargeOffer::StorekitSku() const {
    std::shared_ptr<HardStoreItem> item;
    const bool isFound =
        LayoutData() && HardPurchasableItemUiAccessor::TryGetHardPurchasableItem(LayoutData()->storeProductId, item);
    return isFound ? item->storekitSku : "";
}

// The place from which the store was opened, or "store" if none is known.
std::string ProductBundleLargeOffer::ItemType() const {
    const std::string place = productContext.StoreContext ? productContext.StoreContext->EntryPoint() : "";
    return place.empty() ? "store" : place;
}

// For the id "a", the product "b" and no entry point this gives "a_b_store". Missing parts are
// left empty, but their underscores stay.
std::string ProductBundleLargeOffer::AlternateID() const {
    return Format("{0}_{1}_{2}", Id().value_or(""), LayoutData() ? LayoutData()->storeProductId : "", ItemType());
}

PurchaseNote ProductBundleLargeOffer::Note() const {
    return {.title = LayoutText(&StoreProductLayout::TitleKey), .offer = OfferId()};
}

// Without an offer layout only the appended part remains.
std::string ProductBundleLargeOffer::PlacementID() const {
    return (OfferLayout() ? OfferLayout()->PlacementId : "") + appendPlacementID;
}

void ProductBundleLargeOffer::Describe(TypeDescription<ProductBundleLargeOffer> type) {
    using Self = ProductBundleLargeOffer;
    // Registers the inherited expiration fields for this type; the label has a name of its own
    // here.
    DescribeExpiration(type, "expirationTmp");
    type.Base<ProductBundleLarge>()
        .Fields<&Self::valueTextObj, &Self::valueTextTmp, &Self::availabilityTmp, &Self::expirationObj,
                &Self::purchaseButton>();
}
DESCRIBED_TYPE(ProductBundleLargeOffer, "Tarrowby.ProductBundleLargeOffer")

// --- Out of moves ---

void ProductBundleLargeDespBuyOffer::Setup(const ProductContentContext &context) {
    if (!SetupCommon(context))
        return;
    // Set before the buy button gets productData at the end, so that the button sees the new id.
    productData->BundleID = LayoutId() + "_integration";
    const auto isMain = [](const RewardModel &reward) {
        const Value *main = reward.FindData("mainReward");
        // A reward without the mark, or with one that can't be read as a bool, isn't the main one.
        return main && TryConvert<bool>(*main).value_or(false);
    };
    // Searches from the back, so the last marked reward wins if there are several.
    const auto main = std::find_if(productRewards.rbegin(), productRewards.rend(), isMain);
    const bool hasMain = main != productRewards.rend();
    // Switched both ways, so that a tile that is set up again without a main reward hides the
    // previous one.
    if (mainReward)
        mainReward->Host()->SetActive(hasMain);
    if (mainRewardBurst)
        mainRewardBurst->SetActive(hasMain);
    if (mainReward && hasMain)
        mainReward->Setup(*main);
    if (scalingBuyButton)
        scalingBuyButton->Setup(productData);
}

// The purchase sets a new copy of the item, so the bundle id is set again.
void ProductBundleLargeDespBuyOffer::SetItem(std::shared_ptr<IPurchasableItem> newItem) {
    ProductBundleLargeOffer::SetItem(std::move(newItem));
    // Tested after the base class has taken the item, since there may be none to name.
    if (item)
        item->BundleID = LayoutId() + "_integration";
}

void ProductBundleLargeDespBuyOffer::Bind() {
    ProductBundleLargeOffer::Bind();
    const auto isMoves = [](const RewardModel &reward) {
        return reward.Key == WendalKeepPlayingBoosters::PLUS_FIVE_MOVES ||
               reward.Key == WendalKeepPlayingBoosters::PLUS_TEN_MOVES ||
               reward.Key == DesperateBuyBoosterHelper::PLUS_X_MOVES;
    };
    // Only the first reward that gives moves is shown on the game piece; without one the piece
    // isn't initialised.
    const auto moves = std::ranges::find_if(productRewards, isMoves);
    if (plusMovesObject && moves != productRewards.end())
        plusMovesObject->Initialize(*moves);
}

DesperateBuyUIGamePiece *ProductBundleLargeDespBuyOffer::PlusMovesObject() const { return plusMovesObject.Get(); }

void ProductBundleLargeDespBuyOffer::Describe(TypeDescription<ProductBundleLargeDespBuyOffer> type) {
    type.Base<ProductBundleLargeOffer>()
        .Fields<&ProductBundleLargeDespBuyOffer::plusMovesObject, &ProductBundleLargeDespBuyOffer::mainRewardBurst>();
}
DESCRIBED_TYPE(ProductBundleLargeDespBuyOffer, "Tarrowby.ProductBundleLargeDespBuyOffer")

// --- The starter pack ---

void ProductBundleLargeStarterPackOffer::HandleTimer() {
    // Replaces the base method, since the starter pack has its own clock and doesn't use the
    // offer's requirements. Bind may run more than once, so the old handler is removed before a
    // new one is added.
    handlers.Remove();
    handlers.Add<StarterPackPurchasedEvent>(this, &ProductBundleLargeStarterPackOffer::OnStarterPackPurchased);
    // The ticker starts before the first call below, which stops it again if the pack has already
    // expired.
    FollowSeconds(true);
    OnSecondHandler();
}

void ProductBundleLargeStarterPackOffer::OnSecondHandler() {
    const RemainingOffer remaining = RemainingOffer::OfStarterPack();
    // Marks only the clock; the border isn't touched, unlike in the base class.
    ShowClockCloseToEnd(IsCloseToEnd(remaining));
    ShowTimeLeft(remaining.time);
    if (remaining.time > 0)
        return;
    FollowSeconds(false);
    SetPurchaseButtonInteractable(false);
    // Raised last, when the ticker has stopped and the button is off, so listeners find the tile
    // in its final state.
    StarterPackOfferExpiredAction.Raise();
}

void ProductBundleLargeStarterPackOffer::OnStarterPackPurchased() {
    // Stopping the ticker also keeps a pack that has been bought from raising the expired action
    // later.
    FollowSeconds(false);
    handlers.Remove();
    SetPurchaseButtonInteractable(false);
}

void ProductBundleLargeStarterPackOffer::Unbind() {
    ProductBundleLargeOffer::Unbind();
    handlers.Remove();
}

void ProductBundleLargeStarterPackOffer::Describe(TypeDescription<ProductBundleLargeStarterPackOffer> type) {
    type.Base<ProductBundleLargeOffer>();
}
DESCRIBED_TYPE(ProductBundleLargeStarterPackOffer, "Tarrowby.ProductBundleLargeStarterPackOffer")

// --- Themed offers ---

void ProductBundleLargeThemedOffer::Bind() {
    ProductBundleLargeOffer::Bind();
    // The theme arrives through a callback, so the tile is fully bound before it is dressed.
    ServiceRef<IThemeService>()->LoadThemeDataContainer<StoreBundleThemeData>(
        Delegate(this, &ProductBundleLargeThemedOffer::OnThemeLoaded));
}

void ProductBundleLargeThemedOffer::OnThemeLoaded(StoreBundleThemeData *theme) {
    themeData = theme;
    // Without a theme the picture and the title stay as they are, and the offer can still be
    // bought.
    if (!theme)
        return ReportOfferError("ProductBundleLargeThemedOffer themeData is null! Check that the expected theme so has "
                                "data and an entry exists in the theme config root");
    // Every payer type except NonPayer gets the art for paying players.
    const bool hasPaid = ServiceRef<User>()->GetComponent<Stats>()->Purchase().PayerType() != PayerType::NonPayer;
    if (backgroundImage)
        backgroundImage->SetSprite((hasPaid ? theme->PayerBundleSprite : theme->NonPayerBundleSprite).Get());
    LabelTextUtility::SetKey(titleText, hasPaid ? theme->PayerTitleTextKey : theme->NonPayerTitleTextKey);
}

void ProductBundleLargeThemedOffer::Unbind() {
    ProductBundleLargeOffer::Unbind();
    themeData = nullptr;
}

void ProductBundleLargeThemedOffer::Describe(TypeDescription<ProductBundleLargeThemedOffer> type) {
    type.Base<ProductBundleLargeOffer>();
}
DESCRIBED_TYPE(ProductBundleLargeThemedOffer, "Tarrowby.ProductBundleLargeThemedOffer")

// --- Team offers ---

std::optional<RewardModel> ProductBundleTeamOffer::TryGetTeamReward() const {
    const ServiceRef<IOffersManager> offers;
    // Both a missing manager and an offer of another type end in null here, and so in no team
    // reward.
    const auto *teams = offers ? dynamic_cast<const TeamOffer *>(offers->TryGetOffer(OfferType::TEAMS)) : nullptr;
    return teams ? teams->TryGetTeamReward(Requirements()) : std::nullopt;
}

void ProductBundleTeamOffer::Bind() {
    ProductBundleLargeOffer::Bind();
    // The team reward isn't looked up for a tile without rewards of its own; that case is reported
    // like a missing one.
    const std::optional<RewardModel> reward = productRewards.empty() ? std::nullopt : TryGetTeamReward();
    if (!reward)
        return ReportOfferError(Format(TEAM_REWARD_MISSING_ERR_MSG, OfferId()));
    _teamReward->ShowX = true;
    _teamReward->Setup(*reward);
    _teamReward->UpdateView(true, RewardHolderView::RewardTextFormat::RewardFormatter);
}

// Starts the purchase. When it succeeds, TeamOfferPurchaseHandler counts the offer and sends the gifts.
void ProductBundleTeamOffer::PurchaseRewards() {
    // Doesn't call the base method, so OnPurchaseSuccessEvent isn't subscribed and the offer isn't
    // counted a second time there.
    const auto purchase = std::make_shared<TeamOfferPurchaseContext>();
    // The context gets its own clone of the reward. If there is none the purchase still goes
    // ahead, with just a debug message.
    if (const std::optional<RewardModel> reward = TryGetTeamReward())
        purchase->TeamReward = reward->Clone();
    else
        Services::GetLogger<ProductBundleTeamOffer>().Debug(TEAM_REWARD_MISSING_ERR_MSG, OfferId());
    purchase->SetItem(Item());
    purchase->HideRewardFlow = HideRewardFlow;
    purchase->id = Id();
    purchase->displayName = DisplayName();
    purchase->storeTitleKey = LayoutText(&StoreProductLayout::TitleKey);
    purchase->context = Context();
    purchase->productId = ProductId();
    purchase->placementID = PlacementID();
    purchase->onComplete = {this, [this](bool success) { OnComplete(success); }};
    purchase->OfferId = OfferId();
    // Purchase takes only a reference, so this member keeps the context alive after the method has
    // returned. It has to be set before the call.
    teamPurchase = purchase;
    ServiceRef<IPurchaseService>()->Purchase(*purchase);
}

void ProductBundleTeamOffer::Describe(TypeDescription<ProductBundleTeamOffer> type) {
    type.Base<ProductBundleLargeOffer>().Fields<&ProductBundleTeamOffer::_teamReward>();
}
DESCRIBED_TYPE(ProductBundleTeamOffer, "Tarrowby.ProductBundleTeamOffer")

}
