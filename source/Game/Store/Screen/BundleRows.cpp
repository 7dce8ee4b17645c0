/*
 * Fills the store's rows for bundles, coin packs, boosters and lives. Rows are pooled, so
 * SetupWithData may run on a row that showed another item before; each override calls its base
 * first and then sets its own labels and pictures. Themes, sprites and the connection check answer
 * through callbacks, by which time a row may have been given another item or returned to the pool.
 * The rows that show coins can also refresh just the button colour and the amount when payment
 * links change. The rows for lives open a popup instead of starting a purchase.
 */
#include "Game/Store/Screen/BundleRows.h"

#include "Game/Friends/SendLivesPopup.h"
#include "Game/LiveEvents/HappyHour/IHappyHourHelper.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/Rewards/Strategies/BoosterRewards.h"
#include "Game/Themes/IThemeService.h"
#include "Game/Themes/StoreThemeData.h"
#include "Game/UI/PopupConfigs.h"
#include "Game/UI/Sprites/ISpriteService.h"
#include "Game/UI/Sprites/ImageExtensions.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;
using enum RewardHolderView::RewardTextFormat;

// --- Large bundles ---

void BundleLargeStoreScrollObject::SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) {
    StoreScrollObject::SetupWithData(newItem, itemIndex, asDummy);
    titleLabel->SetText(Services::Translation()->Translate(StoreTitleKey()));
    const RewardModels rewards = GetDisplayRewards();
    // Past this check the first reward exists, which the split below relies on.
    if (rewards.empty())
        return;
    BindCoinReward(rewards);
    // The first reward has its own view, and the rest go into the containers: of three rewards,
    // the containers get the last two. With a single reward they get an empty list.
    if (rewardItemContainers)
        rewardItemContainers->Initialize({rewards.begin() + 1, rewards.end()});
    BindValue();
}

void BundleLargeStoreScrollObject::BindCoinReward(const RewardModels &rewards) {
    // Checks for an empty list itself, because RefreshPaymentLinkVisuals calls it without
    // checking.
    if (!firstReward || rewards.empty())
        return;
    firstReward->Setup(rewards.front());
    firstReward->UpdateView(true, RewardFormatter);
    BindCoinAmountFontMaterial(*firstReward);
}

void BundleLargeStoreScrollObject::BindValue() const {
    if (!valueTextObj)
        return;
    const std::string key = Layout().ValueTextKey();
    // An empty key means that this layout has no value text, so the whole object is hidden and not
    // just left blank. That also clears what a reused row showed before.
    valueTextObj->SetActive(!key.empty());
    if (!key.empty() && valueTextLabel)
        valueTextLabel->SetText(Services::Translation()->Translate(key, Layout().ValueNumberText()));
}

void BundleLargeStoreScrollObject::RefreshPaymentLinkVisuals() {
    BindPurchaseButtonColor();
    // The display rewards are read again, since the amount may differ with payment links. Only the
    // first reward is bound again; the containers keep what SetupWithData gave them.
    BindCoinReward(GetDisplayRewards());
}

void ThemedBundleLargeStoreScrollObject::SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) {
    BundleLargeStoreScrollObject::SetupWithData(newItem, itemIndex, asDummy);
    // The base has already set a title, so the row is readable until the theme arrives and
    // OnThemeLoaded replaces it.
    ServiceRef<IThemeService>()->LoadThemeDataContainer<StoreBundleThemeData>(
        Delegate(this, &ThemedBundleLargeStoreScrollObject::OnThemeLoaded));
}

void ThemedBundleLargeStoreScrollObject::OnThemeLoaded(StoreBundleThemeData *theme) {
    themeData = theme;
    // Without a theme the row keeps the title and picture that it has, and the error goes to the
    // log.
    if (!theme) {
        Services::GetLogger<ThemedBundleLargeStoreScrollObject>().Error(
            "ProductBundleLargeThemedOffer themeData is null! Check that the expected theme so has data and an entry "
            "exists in the theme config root");
        return;
    }
    // Every payer type except NonPayer gets the payer's picture and title.
    const bool hasPaid = ServiceRef<User>()->GetComponent<Stats>()->Purchase().PayerType() != PayerType::NonPayer;
    if (bgImage)
        bgImage->SetSprite(hasPaid ? theme->PayerBundleSprite.Get() : theme->NonPayerBundleSprite.Get());
    titleLabel->SetText(
        Services::Translation()->Translate(hasPaid ? theme->PayerTitleTextKey : theme->NonPayerTitleTextKey));
}

void ThemedBundleLargeStoreScrollObject::ResetOnGettingPooled() {
    BundleLargeStoreScrollObject::ResetOnGettingPooled();
    // A pooled row lets go of its theme; the next SetupWithData asks for it again.
    themeData = nullptr;
}

// --- Small bundles ---

void BundleSmallStoreScrollObject::SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) {
    StoreScrollObject::SetupWithData(newItem, itemIndex, asDummy);
    const auto sold = GetStorePurchasable();
    if (!sold)
        return;
    // The quantity of this reward is in minutes: 90 shows as an hour and a half in the format of
    // TimeFormat. Without the reward the time is 0, which hides the hearts below, including those
    // left by an earlier item.
    const auto hearts = std::ranges::find(sold->Rewards, "UnlimitedLives", &RewardModel::Key);
    // Set even if the row has no hearts object, so the field always fits the item sold.
    unlimitedHeartsTime = hearts != sold->Rewards.end() ? hearts->Quantity : 0;
    if (!unlimitedHearts)
        return;
    unlimitedHearts->SetActive(unlimitedHeartsTime > 0);
    if (unlimitedHeartsTime > 0)
        unlimitedHeartsText->SetText(TimeFormat::MinutesToStandardizedHumanReadable(unlimitedHeartsTime));
}

void CoinPackStoreScrollObject::SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) {
    BundleSmallStoreScrollObject::SetupWithData(newItem, itemIndex, asDummy);
    BindCoinReward();
    const std::string picture = Layout().ProductSpriteKey();
    // The sprite may arrive after the row has been reused. The condition compares the key asked
    // for with the layout's present one: if the row has moved from pack A to pack B, A's late
    // picture is dropped and doesn't cover B's.
    if (productImage && !picture.empty())
        ImageExtensions::SafeSetSpriteFuture(
            productImage.Get(), ServiceRef<ISpriteService>()->TryLoadSprite(picture, true),
            {this, [this, picture] { return Layout().ProductSpriteKey() == picture; }});
}

void CoinPackStoreScrollObject::BindCoinReward() {
    const RewardModels rewards = GetDisplayRewards();
    // The coin amount is taken from the first reward, so a pack must list its coins first.
    if (!coinRewardLabel || rewards.empty())
        return;
    coinRewardLabel->SetText(ToText(rewards.front().Quantity));
    BindCoinAmountFontMaterial(coinRewardLabel.Get());
}

void CoinPackStoreScrollObject::RefreshPaymentLinkVisuals() {
    // The picture and the hearts don't change with payment links, so only the button and the
    // amount are bound again.
    BindPurchaseButtonColor();
    BindCoinReward();
}

// --- Boosters ---

void BoosterStoreScrollObject::SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) {
    StoreScrollObject::SetupWithData(newItem, itemIndex, asDummy);
    const RewardModels rewards = GetDisplayRewards();
    if (rewards.empty())
        return;
    // Only the first reward is shown, so a row of this kind fits products with a single reward.
    const RewardModel &reward = rewards.front();
    const bool isBooster = dynamic_cast<BoosterReward *>(ServiceRef<IRewardService>()->GetReward(reward.Key));
    // The inventory is asked only for keys whose reward is a BoosterReward. Other rewards, and
    // boosters for which it returns null, get an empty label, which also clears the number from an
    // earlier item.
    const IBooster *owned = isBooster ? ServiceRef<User>()->GetComponent<Inventory>()->Boosters()[reward.Key] : nullptr;
    boostersOwnedLabel->SetText(
        owned ? Services::Translation()->Translate("unified_store_booster_own_amount", owned->Quantity()) : "");
    rewardItem->Setup(reward);
    rewardItem->UpdateView(true, RewardFormatter);
}

void HappyHourStoreScrollObject::SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) {
    BoosterStoreScrollObject::SetupWithData(newItem, itemIndex, asDummy);
    const ServiceRef<IHappyHourHelper> sale;
    // Set to true or false each time, so a reused row loses the overlay of the item before.
    // Without the helper there is no sale.
    happyHourOverlay->SetActive(sale && sale->IsHappyHourActive() &&
                                std::ranges::count(sale->SaleProductIds(), ProductId()) > 0);
}

// --- Lives for friends, and from them ---

void SendReceiveLivesStoreScrollObject::SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) {
    StoreScrollObject::SetupWithData(newItem, itemIndex, asDummy);
    // Any product other than SEND_PRODUCT counts as asking for lives. OnConnectionChecked makes
    // the same choice for the popup.
    const bool isSend = Layout().storeProductId == SEND_PRODUCT;
    buttonLabel->SetText(Services::Translation()->Translate(isSend ? "send" : "ask"));
    // ShowPopup disables the button, and the row may have gone to the pool in that state.
    showPopupButton->SetInteractable(true);
    // Used only in the warning of OnConnectionChecked, to tell whether the row was in the pool at
    // the time.
    resetToPool = false;
}

void SendReceiveLivesStoreScrollObject::ResetOnGettingPooled() {
    StoreScrollObject::ResetOnGettingPooled();
    resetToPool = true;
}

void SendReceiveLivesStoreScrollObject::ShowPopup() {
    // Disabled until the popup has been dealt with, so that a second tap during the connection
    // check doesn't start another.
    showPopupButton->SetInteractable(false);
    PopupClickEvent event;
    event.Popup = Services::Popup()->CurrentPopup();
    // The click is reported against the current popup, or against the current view if no popup is
    // open.
    event.CanvasView = event.Popup ? event.Popup : ServiceRef<IUserInterfaceService>()->CurrentView();
    event.Identifier = Name();
    Services::Event()->Dispatch(event);
    ServiceRef<IConnectionService>()->Ping(Delegate(this, &SendReceiveLivesStoreScrollObject::OnConnectionChecked));
}

void SendReceiveLivesStoreScrollObject::OnConnectionChecked(bool isConnected) {
    // Read only now, after the check, since the row may have changed since the tap. An empty ID
    // means that it no longer has an item, and there is no popup to choose.
    const std::string productId = Layout().storeProductId;
    std::shared_ptr<PopupConfig> popup;
    // Being offline comes first: the message is shown whatever the row holds.
    if (!isConnected) {
        const auto message = BasicMessagePopupConfig::Trouble("clubs_check_connection");
        message->hasCloseButton = true;
        popup = message;
    } else if (!productId.empty()) {
        const auto current = Services::Popup()->CurrentPopupConfig();
        // The popup for lives is already open, so a second one isn't put on top of it.
        if (current && current->type == CanvasViewType::SEND_RECEIVE_LIVES)
            return;
        popup = std::make_shared<SendReceivePopupConfig>(productId == SEND_PRODUCT);
    } else {
        Services::GetLogger<SendReceiveLivesStoreScrollObject>().Warn(
            "SendReceiveLivesStoreScrollObject has null storeScrollObjectData! From Reset to Pool? {0}", resetToPool);
        return;
    }
    const Action enable = Delegate(this, &SendReceiveLivesStoreScrollObject::OnPopupClosed);
    // Added to both lists, because the player may leave by closing the popup or by its main
    // button. This must happen before the popup is displayed.
    popup->closeActions.push_back(enable);
    popup->affirmativeActions.push_back(enable);
    Services::Popup()->DisplayImmediate(popup);
}

// --- Descriptions ---

void BundleLargeStoreScrollObject::Describe(TypeDescription<BundleLargeStoreScrollObject> type) {
    using Self = BundleLargeStoreScrollObject;
    type.Base<StoreScrollObject>()
        .Fields<&Self::titleLabel, &Self::firstReward, &Self::rewardItemContainers, &Self::valueTextObj,
                &Self::valueTextLabel>();
}
void ThemedBundleLargeStoreScrollObject::Describe(TypeDescription<ThemedBundleLargeStoreScrollObject> type) {
    // Adds no fields of its own: the theme is loaded while running, and the views come from the
    // base.
    type.Base<BundleLargeStoreScrollObject>();
}
void BundleSmallStoreScrollObject::Describe(TypeDescription<BundleSmallStoreScrollObject> type) {
    type.Base<StoreScrollObject>()
        .Fields<&BundleSmallStoreScrollObject::unlimitedHearts, &BundleSmallStoreScrollObject::unlimitedHeartsText>();
}
void CoinPackStoreScrollObject::Describe(TypeDescription<CoinPackStoreScrollObject> type) {
    type.Base<BundleSmallStoreScrollObject>()
        .Fields<&CoinPackStoreScrollObject::coinRewardLabel, &CoinPackStoreScrollObject::productImage>();
}
void BoosterStoreScrollObject::Describe(TypeDescription<BoosterStoreScrollObject> type) {
    type.Base<StoreScrollObject>()
        .Fields<&BoosterStoreScrollObject::boostersOwnedLabel, &BoosterStoreScrollObject::rewardItem>();
}
void HappyHourStoreScrollObject::Describe(TypeDescription<HappyHourStoreScrollObject> type) {
    type.Base<BoosterStoreScrollObject>().Fields<&HappyHourStoreScrollObject::happyHourOverlay>();
}
void SendReceiveLivesStoreScrollObject::Describe(TypeDescription<SendReceiveLivesStoreScrollObject> type) {
    using Self = SendReceiveLivesStoreScrollObject;
    // ShowPopup is described as a method too, next to the button that it disables.
    type.Base<StoreScrollObject>().Fields<&Self::buttonLabel, &Self::showPopupButton>().Methods<&Self::ShowPopup>();
}
// Each class is registered under its full name, including those that add only one field or none.
DESCRIBED_TYPE(BundleLargeStoreScrollObject, "Tarrowby.BundleLargeStoreScrollObject")
DESCRIBED_TYPE(ThemedBundleLargeStoreScrollObject, "Tarrowby.ThemedBundleLargeStoreScrollObject")
DESCRIBED_TYPE(BundleSmallStoreScrollObject, "Tarrowby.BundleSmallStoreScrollObject")
DESCRIBED_TYPE(CoinPackStoreScrollObject, "Tarrowby.CoinPackStoreScrollObject")
DESCRIBED_TYPE(BoosterStoreScrollObject, "Tarrowby.BoosterStoreScrollObject")
DESCRIBED_TYPE(HappyHourStoreScrollObject, "Tarrowby.HappyHourStoreScrollObject")
DESCRIBED_TYPE(SendReceiveLivesStoreScrollObject, "Tarrowby.SendReceiveLivesStoreScrollObject")

}
