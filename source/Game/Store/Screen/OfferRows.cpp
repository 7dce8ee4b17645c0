/*
 * Fills the store's rows for offers, the starter pack, team offers and a campaign's sale, on top
 * of the large bundle row. The base setup already calls the virtual BindTimer and
 * BindAvailability, so these run before a derived SetupWithData has finished. A row with an end
 * follows a ticker, which refreshes the time left each second; once the time is up, the row leaves
 * the ticker and can no longer be bought. Rows are pooled and reused, so a reset has to leave the
 * ticker too. Offer rows look their data up by offer ID each time, while the campaign's row holds
 * on to one sale action.
 */
#include "Game/Store/Screen/OfferRows.h"

#include "Game/Campaigns/ICRMv3Manager.h"
#include "Game/Campaigns/IStorefrontCampaigns.h"
#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Events/OfferEvents.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/User.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/Store/Offers/OfferPurchases.h"
#include "Game/Store/Offers/Offers.h"
#include "Game/Store/Offers/RemainingOffer.h"
#include "Game/UI/Sprites/ISpriteService.h"
#include "Game/UI/Sprites/ImageExtensions.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"

namespace Tarrowby {

using namespace Norvex;

static std::string Translate(std::string_view key) { return Services::Translation()->Translate(key); }

// --- Offers ---

void OfferStoreScrollObject::SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) {
    BundleLargeStoreScrollObject::SetupWithData(newItem, itemIndex, asDummy);
    // Only a row whose layout belongs to an offer is tracked, once for each setup, so a reused row
    // reports again.
    if (OfferLayout())
        Track();
}

void OfferStoreScrollObject::Track() const {
    OfferScrolledEvent event;
    event.OfferId = OfferId();
    event.ItemID = StorekitSku();
    event.ItemType = "store";
    event.HcBalance = ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(Store::Currencies::COINS)->Quantity();
    Services::Event()->Dispatch(event);
}

// Empty if the product isn't a hard item, that is, if it has no SKU to give.
std::string OfferStoreScrollObject::StorekitSku() const {
    std::shared_ptr<HardStoreItem> hard;
    return HardPurchasableItemUiAccessor::TryGetHardPurchasableItem(Layout().storeProductId, hard) ? hard->storekitSku
                                                                                                   : "";
}

const OffersProductLayout *OfferStoreScrollObject::OfferLayout() const {
    return dynamic_cast<const OffersProductLayout *>(&Layout());
}

// Null if the row shows no offer, if there is no OffersConfig, or if the config doesn't know the
// offer's ID. Callers treat all three alike.
const OfferRequirements *OfferStoreScrollObject::Requirements() const {
    OffersConfig *config = OfferLayout() ? FindConfig<OffersConfig>() : nullptr;
    return config ? config->TryGetOfferRequirements(OfferId()) : nullptr;
}

void OfferStoreScrollObject::FollowSeconds(bool follows) {
    // UpdateTimer is virtual, so the ticker reaches the override of a derived row through this
    // same pointer. Starting and stopping must use the same object and method, or the ticker
    // couldn't match them.
    SecondTicker::Follow({this, &OfferStoreScrollObject::UpdateTimer}, follows);
}

void OfferStoreScrollObject::BindTimer() {
    const OfferRequirements *requirements = Requirements();
    const bool ends = requirements && requirements->HasTimeRequirements();
    if (timerAnimation)
        timerAnimation->Host()->SetActive(ends);
    // Also called with false, so that a row reused for an offer without an end stops following.
    FollowSeconds(ends);
}

void OfferStoreScrollObject::UpdateTimer() {
    // Built anew on each tick, so nothing about the time left is cached in the row.
    const RemainingOffer remaining(Requirements(), OfferId());
    ShowCloseToEnd(IsCloseToEnd(remaining));
    ShowTimeLeft(remaining.time);
    if (remaining.time > 0)
        return;
    // The last time has been shown by now. Leaving the ticker means that this end is handled once
    // and not every second.
    FollowSeconds(false);
    SetCanBeBought(false);
}

void OfferStoreScrollObject::BindAvailability() {
    if (!availabilityLabel)
        return;
    const RemainingOffer remaining(Requirements(), OfferId());
    // A limit of 0 stands for no limit, and then the label is hidden.
    availabilityLabel->Host()->SetActive(remaining.limit > 0);
    if (remaining.limit > 0)
        availabilityLabel->SetText(remaining.PurchasesText());
}

void OfferStoreScrollObject::OnPurchaseSuccessEvent() {
    BundleLargeStoreScrollObject::OnPurchaseSuccessEvent();
    // The purchase has changed how many are left, so the label is written again.
    BindAvailability();
}

std::string OfferStoreScrollObject::PlacementID() const {
    if (!OfferLayout() || OfferLayout()->PlacementId.empty())
        return BundleLargeStoreScrollObject::PlacementID();
    // A placement "top" in the row with index 3 ends in "_top_3", after the store's type and the
    // view state. Without a placement of its own, the offer uses the base row's ID.
    return Format("{0}_{1}_{2}_{3}", Store::Type::MAIN, AnalyticsViewState(), OfferLayout()->PlacementId, Index());
}

std::shared_ptr<IPurchaseContextWithItem> OfferStoreScrollObject::GetPurchaseContext() {
    const auto context = std::make_shared<OfferPurchaseContext>();
    FillIn(*context);
    context->storeTitleKey = StoreTitleKey();
    context->OfferId = OfferId();
    return context;
}

void OfferStoreScrollObject::ResetOnGettingPooled() {
    // A pooled row that still followed the ticker would go on being updated while it shows
    // nothing.
    FollowSeconds(false);
    BundleLargeStoreScrollObject::ResetOnGettingPooled();
}

// --- The starter pack ---

void StarterPackOfferStoreScrollObject::SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) {
    OfferStoreScrollObject::SetupWithData(newItem, itemIndex, asDummy);
    handlers.Add<StarterPackPurchasedEvent>(this, &StarterPackOfferStoreScrollObject::OnStarterPackPurchased);
}

void StarterPackOfferStoreScrollObject::BindTimer() {
    // Follow first, then update: if the pack has already expired, UpdateTimer stops the ticker at
    // once. The other way round, an expired row would start ticking again. No requirements are
    // checked here, as the pack has its own timebox.
    FollowSeconds(true);
    UpdateTimer();
}

void StarterPackOfferStoreScrollObject::UpdateTimer() {
    const RemainingOffer remaining = RemainingOffer::OfStarterPack();
    ShowCloseToEnd(IsCloseToEnd(remaining));
    ShowTimeLeft(remaining.time);
    if (remaining.time > 0)
        return;
    FollowSeconds(false);
    SetCanBeBought(false);
    // Raised last, when the row can no longer be bought. For a pack that is already over, this
    // happens during the base setup, because BindTimer updates at once.
    StarterPackOfferExpiredAction.Raise();
}

void StarterPackOfferStoreScrollObject::OnStarterPackPurchased() {
    // One purchase is enough to close the row, so later events are no longer listened to.
    handlers.Remove();
    FollowSeconds(false);
    SetCanBeBought(false);
}

// --- Offers for a team ---

void TeamOfferStoreScrollObject::SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) {
    OfferStoreScrollObject::SetupWithData(newItem, itemIndex, asDummy);
    RefreshTeamReward();
}

void TeamOfferStoreScrollObject::RefreshTeamReward() {
    // Cleared before the early returns, so a reused row can't keep the team reward of the offer it
    // showed before.
    teamRewardData = nullptr;
    if (!GetStorePurchasable() || GetStorePurchasable()->Rewards.empty())
        return;
    teamRewardData = TryGetTeamReward();
    if (!teamRewardData || !teamReward)
        return;
    teamReward->ShowX = true;
    teamReward->Setup(*teamRewardData);
    teamReward->UpdateView(true, RewardHolderView::RewardTextFormat::RewardFormatter);
}

// Takes the running offer of type TEAMS and asks it for the reward that fits this row's
// requirements. A missing manager, offer or reward all end in the same logged error and null. The
// caller gets a clone of the reward.
std::shared_ptr<RewardModel> TeamOfferStoreScrollObject::TryGetTeamReward() const {
    const IOffersManager *offers = FindService<IOffersManager>();
    const auto *teams = offers ? dynamic_cast<const TeamOffer *>(offers->TryGetOffer(OfferType::TEAMS)) : nullptr;
    if (const auto reward = teams ? teams->TryGetTeamReward(Requirements()) : std::nullopt)
        return reward->Clone();
    Services::GetLogger<TeamOfferStoreScrollObject>().Error("Team offer missing reward data (product layout ID {0})",
                                                            OfferId());
    return nullptr;
}

std::shared_ptr<IPurchaseContextWithItem> TeamOfferStoreScrollObject::GetPurchaseContext() {
    // Setup may have found no reward, or not looked for one because the product had none of its
    // own, so it is tried again here. It can still be null afterwards.
    if (!teamRewardData)
        teamRewardData = TryGetTeamReward();
    // The parent's version isn't called, since it would create a context of another type. A field
    // that is added there has to be added here as well.
    const auto context = std::make_shared<TeamOfferPurchaseContext>();
    FillIn(*context);
    context->storeTitleKey = StoreTitleKey();
    context->OfferId = OfferId();
    context->TeamReward = teamRewardData;
    return context;
}

// --- A campaign's sale ---

// Designers write colours with or without a "#" before and a ";" behind.
static std::optional<Color> ReadHexColor(std::string_view text) {
    // "#FFAA00;" and "FFAA00" both end up as "#FFAA00". Text that can't be parsed gives nullopt,
    // and the callers then leave the colour alone.
    while (text.starts_with('#') || text.starts_with(';'))
        text.remove_prefix(1);
    while (text.ends_with('#') || text.ends_with(';'))
        text.remove_suffix(1);
    return Color::TryParse("#" + std::string(text));
}

static void LogSaleError(std::string_view message) {
    Services::GetLogger<TemplateSaleStoreScrollObject>().Error(std::string(message));
}

void TemplateSaleStoreScrollObject::SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) {
    // Must come before the base setup, which already binds the timer and the availability: a
    // reused row would otherwise show those of its former sale.
    setupTemplateSaleAction = nullptr;
    BundleLargeStoreScrollObject::SetupWithData(newItem, itemIndex, asDummy);
    const auto *campaigns = dynamic_cast<IStorefrontCampaigns *>(FindService<ICRMv3Manager>());
    if (!campaigns)
        return LogSaleError("TemplateSaleStoreScrollObject setup without valid crMv3Manager");
    const auto *layout = dynamic_cast<const TemplateSaleStoreProductLayout *>(&Layout());
    const auto sale = campaigns->CurrentTemplateSale();
    // The campaign's current sale must be the one that this layout was made for. If not, the
    // action stays null, so the row has no timer and no limit, and Purchase does nothing.
    if (!layout || !sale || sale->ActionId() != layout->ActionId)
        return LogSaleError("TemplateSaleStoreScrollObject setup without valid data");
    setupTemplateSaleAction = sale;
    ShowSale();
}

// Needs setupTemplateSaleAction to be set. The picture, banner colour and badge come from the
// sale, the title and border colours from the layout.
void TemplateSaleStoreScrollObject::ShowSale() {
    const ITemplateSaleAction &sale = *setupTemplateSaleAction;
    // The picture may arrive after the row has been reused or pooled. The check compares the sale
    // held then with the one held now, so a late picture isn't put on another sale's row. The
    // captured pointer is only compared, never followed.
    if (const std::string picture = sale.StoreProductLayoutBackgroundImage(); bgImage && !picture.empty())
        ImageExtensions::SafeSetSpriteFuture(
            bgImage.Get(), ServiceRef<ISpriteService>()->TryLoadSprite(picture, true),
            {this, [this, shown = setupTemplateSaleAction.get()] { return setupTemplateSaleAction.get() == shown; }});
    if (const auto color = ReadHexColor(sale.PopupBannerColor()); color && bgObj)
        bgObj->SetColor(*color);
    if (valueTextLabel) {
        const std::string badge = sale.PopupBadgeText();
        // A badge that is a whole number is a discount, so "30" reads as "-30%". Other text is
        // taken as a translation key.
        const auto percent = TryParse<int32_t>(badge);
        valueTextLabel->SetText(percent ? Format("-{0}%", *percent) : Translate(badge));
    }
    using Keys = Store::StoreLayoutFieldKeys;
    if (const auto color = ReadHexColor(Layout().Text(Keys::TitleHexColor)); color && titleLabel)
        titleLabel->SetColor(*color);
    // These were first called before the sale was known, so they are called again.
    BindTimer();
    BindAvailability();
    if (const auto color = ReadHexColor(Layout().Text(Keys::BorderHexColor)); color && borderImage)
        borderImage->SetColor(*color);
}

void TemplateSaleStoreScrollObject::BindTimer() {
    // The time is in milliseconds. During the base setup there is no sale yet, so the first call
    // just hides the timer; the call from ShowSale starts it.
    const bool runs = setupTemplateSaleAction && setupTemplateSaleAction->GetTimeRemaining() >= 1;
    if (timerObj)
        timerObj->SetActive(runs);
    if (runs)
        SecondTicker::Follow({this, &TemplateSaleStoreScrollObject::HandleOnSecond});
}

void TemplateSaleStoreScrollObject::HandleOnSecond() {
    // Without a sale, nothing is left, so a tick that comes late ends the timer.
    const int64_t left = setupTemplateSaleAction ? setupTemplateSaleAction->GetTimeRemaining() : 0;
    if (expirationLabel)
        expirationLabel->SetText(TimeFormat::MillisecondsToStdHumanReadableWithEnded(left));
    if (left > 0)
        return;
    SecondTicker::Leave({this, &TemplateSaleStoreScrollObject::HandleOnSecond});
    SetCanBeBought(false);
}

void TemplateSaleStoreScrollObject::BindAvailability() {
    if (!availabilityLabel)
        return;
    const int32_t limit = setupTemplateSaleAction ? setupTemplateSaleAction->GetPurchaseCountLimit() : 0;
    availabilityLabel->Host()->SetActive(limit >= 1);
    // With a limit of 5 and 3 purchases left, this reads "3/5" and the translated word. A limit of
    // at least 1 also proves that there is a sale to ask.
    if (limit >= 1)
        availabilityLabel->SetText(
            Format("{0}/{1} {2}", setupTemplateSaleAction->GetPurchaseCountRemaining(), limit, Translate("available")));
}

void TemplateSaleStoreScrollObject::Purchase() {
    // The button must exist because its name is handed to the campaign's action below, which takes
    // the place of the purchase service here.
    if (!setupTemplateSaleAction || IsInputBlocked() || !purchaseButton)
        return;
    TrackStorePurchaseClick();
    BeginPurchaseFlow();
    setupTemplateSaleAction->OnPurchaseButtonClicked(purchaseButton->Name());
}

RewardModels TemplateSaleStoreScrollObject::GetDisplayRewards() const {
    std::shared_ptr<HardStoreItem> bundle;
    // Only a hard item is accepted; an unknown product gives an empty list.
    return ServiceRef<IStoreItemProvider>()->TryGetItem(ProductId(), bundle) ? bundle->Rewards : RewardModels();
}

void TemplateSaleStoreScrollObject::ResetOnGettingPooled() {
    // Dropping the sale also makes the check fail for a picture that is still loading.
    setupTemplateSaleAction = nullptr;
    SecondTicker::Leave({this, &TemplateSaleStoreScrollObject::HandleOnSecond});
    BundleLargeStoreScrollObject::ResetOnGettingPooled();
}

// --- Descriptions ---

void OfferStoreScrollObject::Describe(TypeDescription<OfferStoreScrollObject> type) {
    type.Base<BundleLargeStoreScrollObject>();
}
void StarterPackOfferStoreScrollObject::Describe(TypeDescription<StarterPackOfferStoreScrollObject> type) {
    type.Base<OfferStoreScrollObject>();
}
void TeamOfferStoreScrollObject::Describe(TypeDescription<TeamOfferStoreScrollObject> type) {
    // teamRewardData isn't described, as setup works it out from the offer.
    type.Base<OfferStoreScrollObject>().Fields<&TeamOfferStoreScrollObject::teamReward>();
}
void TemplateSaleStoreScrollObject::Describe(TypeDescription<TemplateSaleStoreScrollObject> type) {
    type.Base<BundleLargeStoreScrollObject>()
        .Fields<&TemplateSaleStoreScrollObject::timerObj, &TemplateSaleStoreScrollObject::bgObj>();
}
DESCRIBED_TYPE(OfferStoreScrollObject, "Tarrowby.OfferStoreScrollObject")
DESCRIBED_TYPE(StarterPackOfferStoreScrollObject, "Tarrowby.StarterPackOfferStoreScrollObject")
DESCRIBED_TYPE(TeamOfferStoreScrollObject, "Tarrowby.TeamOfferStoreScrollObject")
DESCRIBED_TYPE(TemplateSaleStoreScrollObject, "Tarrowby.TemplateSaleStoreScrollObject")

}
