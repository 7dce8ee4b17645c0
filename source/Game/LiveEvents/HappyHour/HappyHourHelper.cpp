/*
 * Tracks the happy hour timebox and answers which store products and boosters are on sale. The
 * constructor subscribes to the timebox events and reads a happy hour that is already there. Each
 * start or update reloads the product ids, and the end clears them. The queries resolve these ids
 * through the store when they are asked, and the purchase handlers note whether something from the
 * sale was bought.
 */
#include "Game/LiveEvents/HappyHour/HappyHourHelper.h"

#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Configuration/Constants/TimeboxNames.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Store/IPurchaseContext.h"
#include "Game/Store/IPurchaseService.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

using namespace Norvex;

// Null for an id that the store doesn't know.
static std::shared_ptr<SoftStoreItem> ProductFor(std::string_view id) {
    // Both a missing store service and an unknown id end as null, so the callers skip such a
    // product instead of failing.
    const ServiceRef<IStoreItemProvider> store;
    std::shared_ptr<SoftStoreItem> item;
    return store && store->TryGetItem(id, item) ? item : nullptr;
}

HappyHourHelper::HappyHourHelper() {
    EventService &bus = *Services::Event();
    bus.AddEventHandler<TimeboxEventStartedEvent>(this, &HappyHourHelper::OnTimeboxStartedOrUpdated);
    bus.AddEventHandler<TimeboxEventUpdatedEvent>(this, &HappyHourHelper::OnTimeboxStartedOrUpdated);
    bus.AddEventHandler<TimeboxEventFinishedEvent>(this, &HappyHourHelper::OnTimeboxFinished);
    // A happy hour may have started before this object existed, and its start event would not come
    // again.
    InitializeTimeboxEvent();
}

void HappyHourHelper::InitializeTimeboxEvent() {
    happyHourConfig = ServiceRef<ITimeboxService>()->GetEvent(TimeboxEventType::HAPPY_HOUR);
    // Without an active happy hour the lists are left as they are; OnTimeboxFinished is what
    // empties them.
    if (!IsHappyHourActive())
        return;
    saleProductIds.clear();
    // This list is derived from the product ids, so it must be emptied with them. Otherwise the
    // old reward keys would be returned for the new products.
    happyHourBoosterTargetRewardKeys.clear();
    // If the list is missing or can't be read as a list, nothing is on sale, but the happy hour
    // itself goes on.
    for (const Value &product : Lenient<List>(happyHourConfig->Data(), SALE_PRODUCTS_IDS).value_or(List()))
        saleProductIds.push_back(Convert<std::string>(product));
}

void HappyHourHelper::OnTimeboxStartedOrUpdated(AbstractTimeboxEventEvent &event) {
    // The events arrive for all timeboxes, so those of other types are ignored.
    if (event.Model->Id() != TimeboxEventType::HAPPY_HOUR)
        return;
    InitializeTimeboxEvent();
    handlers.Add<PurchaseSuccessEvent>(this, &HappyHourHelper::OnPurchaseSuccess);
    handlers.Add<SoftPurchaseSuccess>(this, &HappyHourHelper::OnSoftPurchaseSuccess);
}

void HappyHourHelper::OnTimeboxFinished(TimeboxEventFinishedEvent &event) {
    if (event.Model->Id() != TimeboxEventType::HAPPY_HOUR)
        return;
    try {
        // Raised before the data is cleared, so listeners can still ask which products were on
        // sale.
        RaiseHappyHourEnded();
        happyHourConfig = nullptr;
        saleProductIds.clear();
        happyHourBoosterTargetRewardKeys.clear();
        // Ends the handling of purchases that started with OnTimeboxStartedOrUpdated, so later
        // purchases don't set the flag.
        handlers.Remove();
    } catch (...) {
        CaughtExceptionLogger::Error<HappyHourHelper>();
    }
}

// --- Products on sale ---

const std::vector<std::string> &HappyHourHelper::HappyHourBoosterTargetRewardKeys() const {
    // Filled at the first request and then reused until the product ids change. Two products with
    // the rewards A and B, and A, give A, B, A: duplicates stay, which doesn't matter to callers
    // that only look for a key. The result is a reference to the member, so it changes when the
    // happy hour is reloaded or ends.
    if (IsHappyHourActive() && happyHourBoosterTargetRewardKeys.empty())
        for (const std::string &id : saleProductIds)
            if (const auto product = ProductFor(id))
                std::ranges::transform(product->Rewards, std::back_inserter(happyHourBoosterTargetRewardKeys),
                                       &RewardModel::Key);
    return happyHourBoosterTargetRewardKeys;
}

bool HappyHourHelper::IsProductOnSale(std::string_view productName) const {
    // Compares product ids, not the boosters inside; IsBoosterItemOnSale looks at the rewards.
    return std::ranges::count(saleProductIds, productName) > 0;
}

bool HappyHourHelper::IsBoosterItemOnSale(std::string_view itemName) const {
    return GetHappyHourProductByBoosterAndQuantity(itemName, ANY_QUANTITY) != nullptr;
}

std::shared_ptr<SoftStoreItem> HappyHourHelper::GetHappyHourProductByBoosterAndQuantity(std::string_view itemName,
                                                                                        int32_t quantity) const {
    // The key and the quantity must match in the same reward. A product with 3 of A and 1 of B
    // doesn't fit a request for 1 of A.
    const auto fits = [&](const RewardModel &reward) {
        return reward.Key == itemName && (quantity == ANY_QUANTITY || reward.Quantity == quantity);
    };
    // The first fitting product in the configured order wins, so that order decides the price if
    // several contain the same booster.
    for (const std::string &id : saleProductIds)
        if (auto product = ProductFor(id); product && std::ranges::any_of(product->Rewards, fits))
            return product;
    return nullptr;
}

int32_t HappyHourHelper::GetItemSalePrice(std::string_view itemName, int32_t quantity) const {
    const auto product = GetHappyHourProductByBoosterAndQuantity(itemName, quantity);
    // -1 means that no product fits, which keeps it apart from a price of 0.
    return product ? product->Cost : -1;
}

bool HappyHourHelper::DoesPurchasableContainHappyHourItems(const IPurchasableItem &purchasable) const {
    return IsHappyHourActive() && std::ranges::any_of(purchasable.Rewards, [this](const RewardModel &reward) {
               // One shared reward key is enough, and quantities are not compared. The purchasable
               // itself doesn't have to be on sale.
               return std::ranges::count(HappyHourBoosterTargetRewardKeys(), reward.Key) > 0;
           });
}

std::map<std::string, RewardModel> HappyHourHelper::GetStoreRewardsFromStoreItem(const IPurchasableItem &storeItem) {
    std::map<std::string, RewardModel> rewards;
    // Adds up rewards with the same key: 2 of A and 3 of A become one entry with 5. A new entry
    // starts at 0, and try_emplace leaves an existing one untouched, so the addition works for
    // both.
    for (const RewardModel &reward : storeItem.Rewards)
        rewards.try_emplace(reward.Key, reward.Key, 0).first->second.Quantity += reward.Quantity;
    return rewards;
}

void HappyHourHelper::OpenStore(std::vector<Action> completeActions) {
    RequestStoreOpen request;
    request.Type = Store::Type::MAIN;
    request.EntryPoint = Store::StoreEntryPoints::PREGAME_BOOSTER;
    request.TargetSectionId = HAPPY_HOUR_SECTION_ID;
    // The actions are moved into the request, which carries them to the store.
    request.CompleteActions = std::move(completeActions);
    Services::Event()->Dispatch(request);
}

// --- Purchases ---

void HappyHourHelper::OnPurchaseSuccess(PurchaseSuccessEvent &event) {
    if (IsBoosterItemOnSale(event.BundleID()))
        PurchasedHHBoostersThisSession = true;
}

void HappyHourHelper::OnSoftPurchaseSuccess(SoftPurchaseSuccess &event) {
    // The context and its item can be null, so both are checked before the product id is read.
    if (event.Context && event.Context->Item() && IsProductOnSale(event.Context->Item()->ProductId))
        PurchasedHHBoostersThisSession = true;
}

void HappyHourHelper::Describe(TypeDescription<HappyHourHelper> type) {
    type.Interface<IHappyHourHelper>().Constructor<>();
}
DESCRIBED_TYPE(HappyHourHelper, "Tarrowby.HappyHourHelper")

}
