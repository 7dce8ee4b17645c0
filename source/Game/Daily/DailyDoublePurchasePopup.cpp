/*
 * Runs the sale of the daily double from the first configured offer to the end of the purchase.
 * Setup copies the offer, and ShowPrice finds its store item and hands it to SetItem, which puts
 * the offer's rewards on it. A tap fixes the duration, listens for the purchase events and passes
 * this popup to the purchase service as the context. Every outcome goes through EndPurchase, which
 * clears the flag that blocks a second tap and the closing of the popup.
 */
#include "Game/Daily/DailyDoublePurchasePopup.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Daily/IDailyRewardService.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/Store/StoreContent.h"
#include "Game/UI/Text/PriceText.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

bool DailyDoublePurchasePopup::Setup() {
    rewardInfo.reset();
    item = nullptr;
    isInPurchaseFlow = false;
    const std::vector<DailyDoubleRewardInfo> &offers =
        Services::Config()->Get<DailyRewardConfig>()->DailyDoubleRewardList;
    // The popup still opens without an offer, but with no item its button does nothing.
    if (offers.empty())
        return true;

    rewardInfo = offers.front();
    // The rewards and the product id must be set before ShowPrice, which looks up the item by that
    // id and puts these rewards on it.
    rewards.assign(rewardInfo->Rewards.begin(), rewardInfo->Rewards.end());
    productId = rewardInfo->StoreItemId.value_or("");
    // Indexed by the value of PurchaseType, so the order must follow that enum.
    static constexpr const char *names[] = {"Free", "SoftStoreItem", "HardStoreItem"};
    context = names[size_t(rewardInfo->PurchaseType)];
    descriptionText->SetText(Services::Translation()->Translate(
        ServiceRef<IDailyRewardService>()->IsDailyDoubleRunning() ? "daily_double_description_3"
                                                                  : "daily_double_description_2"));
    ShowPrice();
    return true;
}

void DailyDoublePurchasePopup::ShowPrice() {
    std::shared_ptr<HardStoreItem> hard;
    std::shared_ptr<SoftStoreItem> soft;
    // If the lookup fails, the item and the button's text stay as they are; after Setup, this
    // means no item and a button without effect. An offer of the type "Free" takes the second
    // branch, like one for coins.
    if (IsForMoney() && HardPurchasableItemUiAccessor::TryGetHardPurchasableItem(productId, hard)) {
        // A clone, because SetItem overwrites the rewards of the item it gets.
        SetItem(hard->Clone());
        PriceText::Show(*purchaseButtonText, *hard);
    } else if (!IsForMoney() && ServiceRef<IStoreItemProvider>()->TryGetItem(productId, soft, true)) {
        SetItem(soft);
        purchaseButtonText->SetText(Format("{0}<sprite name=\"coin\">", soft->Cost));
    }
}

void DailyDoublePurchasePopup::SetItem(std::shared_ptr<IPurchasableItem> newItem) {
    if (newItem) {
        newItem->Rewards = rewards;
        if (!IsForMoney())
            newItem->BundleID = "DailyDouble";
    }
    IWendalPurchaseContextWithItem::SetItem(std::move(newItem));
}

// --- The purchase ---

// The duration in minutes. It lasts at least until the next daily reward, so that this is doubled too.
int32_t DailyDoublePurchasePopup::QuantityNow() const {
    const ServiceRef<IDailyRewardService> reward;
    const std::vector<int32_t> &usual = reward->DailyDoubleDefaultQuantityValues();
    // Taken from the offer and not from `rewards`, whose first quantity is overwritten at each
    // purchase; otherwise the added time would pile up from one attempt to the next.
    const int32_t quantity = rewardInfo->Rewards.front().Quantity;
    // With no wait for the next reward, there is nothing to bridge: the first usual value applies,
    // or the offer's own if there is none.
    if (reward->CanClaimReward() || reward->IsDailyDoubleRunning())
        return usual.empty() ? quantity : usual.front();
    // With 30 minutes offered and 7200 seconds left, the result is 30 + 120 = 150. Parts of a
    // minute are dropped.
    return quantity + int32_t(reward->TimeLeftToClaimInSeconds() / 60);
}

void DailyDoublePurchasePopup::OnPurchaseButtonClicked() {
    if (isInPurchaseFlow || !item)
        return;
    // A changed price is only shown. The player has to tap again to buy at it.
    if (StoreContentContext::HasNewPrice(item.get()))
        return ShowPrice();
    isInPurchaseFlow = true;
    // `rewards` is a copy of the offer's list, so this test also covers QuantityNow, which reads
    // the first reward of the offer.
    if (!rewards.empty())
        rewards.front().Quantity = QuantityNow();
    // SetItem gave the item its rewards before the duration was known, so they are set again.
    item->Rewards = rewards;
    // Must come before Purchase, so that an event sent during that call is heard.
    AddPurchaseEventHandlers();
    ServiceRef<IPurchaseService>()->Purchase(*this);
}

void DailyDoublePurchasePopup::AddPurchaseEventHandlers() {
    using Self = DailyDoublePurchasePopup;
    if (IsForMoney()) {
        handlers.Add<PurchaseSuccessEvent>(this, &Self::OnPurchaseSuccessEvent);
        // A pending purchase also ends the flow, so that the popup can be closed while the payment
        // is undecided.
        handlers.Add<PurchasePendingEvent>(this, &Self::OnHardPurchaseFailureEvent);
        handlers.Add<PurchaseFailureEvent>(this, &Self::OnHardPurchaseFailureEvent);
        handlers.Add<HardPurchaseFailure>(this, &Self::OnHardPurchaseFailureEvent);
    } else {
        handlers.Add<SoftPurchaseSuccess>(this, &Self::OnPurchaseSuccessEvent);
        handlers.Add<InsufficientFundsEvent>(this, &Self::HandleInsufficientCurrencyEvent);
    }
}

void DailyDoublePurchasePopup::RemovePurchaseEventHandlers() { handlers.Remove(); }

// May run more than once for a purchase, for instance on its event, in HandleOnComplete and when
// the popup is hidden, so it must stay harmless when repeated.
void DailyDoublePurchasePopup::EndPurchase() {
    RemovePurchaseEventHandlers();
    isInPurchaseFlow = false;
}

void DailyDoublePurchasePopup::HandleInsufficientCurrencyEvent() {
    EndPurchase();
    RequestStoreOpen request;
    request.Type = "main_store";
    request.EntryPoint = Store::StoreEntryPoints::COINS;
    // The target is the full price, not what the player lacks: for an item of 900 coins, it is
    // 900.
    if (const auto *sold = dynamic_cast<const SoftStoreItem *>(item.get()))
        request.TargetReward = std::make_shared<RewardModel>(std::string(Store::Currencies::COINS), sold->Cost);
    Services::Event()->Dispatch(request);
}

void DailyDoublePurchasePopup::HandleOnComplete(bool success) {
    // Must come first, since Close does nothing while the flag is set.
    EndPurchase();
    if (!success)
        return;
    Services::Event()->Dispatch<DailyDoubleRewardPurchasedEvent>();
    if (IsForMoney())
        Close();
}

void DailyDoublePurchasePopup::Close() {
    if (!isInPurchaseFlow)
        BasePopup::Close();
}

void DailyDoublePurchasePopup::OnHideComplete() {
    // Drops the handlers however the popup was hidden, so that a late purchase event doesn't reach
    // it.
    EndPurchase();
    BasePopup::OnHideComplete();
}

void DailyDoublePurchasePopup::Describe(TypeDescription<DailyDoublePurchasePopup> type) {
    type.Base<BasePopup>()
        .Fields<&DailyDoublePurchasePopup::purchaseButtonText, &DailyDoublePurchasePopup::descriptionText>()
        .Methods<&DailyDoublePurchasePopup::OnPurchaseButtonClicked>();
}
DESCRIBED_TYPE(DailyDoublePurchasePopup, "Tarrowby.DailyDoublePurchasePopup")

}
