/*
 * Answers questions about what the store sells by searching StoreConfig, which is fetched again
 * for each request. Hard and soft items are found by their catalogue id, while StoreItem, prices
 * and product details are found by SKU through a linear search. A pending purchase that hasn't
 * been consumed takes precedence over the catalogue when a StoreItem is asked for. The accessor at
 * the end serves screens: it asks for a copy with the free lives added, and reports that a
 * purchasable item was seen.
 */
#include "Game/Store/StoreItemProvider.h"

#include "Game/Configuration/Economy/StoreConfig.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/Player/Records/PurchaseHistory.h"
#include "Game/Store/FreeUnlimitedLivesOnPurchaseHelper.h"
#include "Game/Store/IPurchaseDataSource.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Store/IPendingPurchases.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"

#include <regex>

namespace Tarrowby {

using namespace Norvex;
using Kelvane::StorekitSdk::StorekitProductList;

// The callers here use the result without a null check, so StoreConfig has to be available before
// any of them runs.
static StoreConfig *Catalogue() { return Services::Config()->Get<StoreConfig>(); }

// Finds an item by its SKU in the device's store.
static std::shared_ptr<HardStoreItem> FindByStorekitSku(std::string_view sku) {
    // The dictionary is keyed by id and not by SKU, so every item may have to be looked at. If two
    // items share a SKU, the first one in the dictionary's order wins.
    for (const auto &[id, item] : Catalogue()->hardStoreItemsDictionary) {
        if (item->storekitSku == sku)
            return item;
    }
    return nullptr;
}

// Changes the item in place, so it must only get a clone. With 30 free minutes, an item that
// already has 60 of "UnlimitedLives" ends up with 90, and an item without that reward gets a new
// one of 30. Without a helper, or with 0 minutes or fewer, nothing changes.
static void AddFreeLives(HardStoreItem &item) {
    const ServiceRef<FreeUnlimitedLivesOnPurchaseHelper> helper;
    const int32_t minutes = helper ? helper->GetFreeUnlimitedLives(item) : 0;
    if (minutes <= 0)
        return;
    const auto own = std::ranges::find(item.Rewards, "UnlimitedLives", &RewardModel::Key);
    if (own != item.Rewards.end())
        own->Quantity += minutes;
    else
        item.Rewards.emplace_back("UnlimitedLives", minutes);
}

bool StoreItemProvider::TryGetItem(std::string_view id, std::shared_ptr<HardStoreItem> &item, bool clone) const {
    if (!Catalogue()->TryGetItem(id, item))
        return false;
    // The pointer found is the catalogue's own item. Adding the minutes there would change it for
    // everybody, and add them again on each call, so they go only to the copy. Without `clone` the
    // caller sees the item without free lives.
    if (clone) {
        item = item->Clone();
        AddFreeLives(*item);
    }
    return true;
}

bool StoreItemProvider::TryGetItem(std::string_view id, std::shared_ptr<SoftStoreItem> &item, bool clone) const {
    if (!Catalogue()->TryGetItem(id, item))
        return false;
    if (clone)
        item = item->Clone();
    return true;
}

bool StoreItemProvider::TryGetItems(std::vector<std::shared_ptr<HardStoreItem>> &items) const {
    items.clear();
    // These are the catalogue's own items, not copies, and free lives aren't added to them.
    for (const auto &[id, item] : Catalogue()->hardStoreItemsDictionary)
        items.push_back(item);
    return !items.empty();
}

std::shared_ptr<HardStoreItem> StoreItemProvider::TryGetGenericHardPurchasableItemForPrice(float price) const {
    // The ids of the generic products, such as "com.pelloq.tarrowby.4_99".
    static const std::regex generic("com\\.pelloq\\.tarrowby\\.\\d+_\\d\\d");
    // Both prices are compared as whole cents, because two floats for the same price may differ
    // slightly.
    const int32_t cents = PricePointHistory::PriceToCentValue(price);
    for (const auto &[id, item] : Catalogue()->hardStoreItemsDictionary) {
        // The id must match the pattern from start to end: an ending such as 4_99 passes, but 4_9
        // or 4_99_sale doesn't.
        if (PricePointHistory::PriceToCentValue(item->Price()) == cents && std::regex_match(id, generic))
            return item;
    }
    return nullptr;
}

bool StoreItemProvider::TryGetItem(std::string_view sku, std::shared_ptr<StoreItem> &item) const {
    const IPendingPurchases *purchases = Services::Container().ResolveOpt<IPendingPurchases>();
    // Ignores purchases that another device has asked its own store for.
    const std::optional<PendingStoreItem> pending =
        purchases && purchases->Contains(sku) ? purchases->Get(sku) : std::nullopt;
    // Once the purchase is consumed, the stored item no longer counts, and the SKU is looked up in
    // the catalogue like any other.
    if (pending && pending->StoreItem && !purchases->HasConsumed(sku)) {
        item = pending->StoreItem;
        return true;
    }
    const std::shared_ptr<HardStoreItem> found = FindByStorekitSku(sku);
    // If nothing is found, `item` is set to null, so the caller doesn't keep an older value.
    item = found ? found->GenerateStoreItem() : nullptr;
    return item != nullptr;
}

bool StoreItemProvider::TryGetItems(std::vector<std::shared_ptr<StoreItem>> &items) const {
    items.clear();
    for (const auto &[id, item] : Catalogue()->hardStoreItemsDictionary)
        items.push_back(item->GenerateStoreItem());
    return !items.empty();
}

StorekitProductList StoreItemProvider::GetProducts() const {
    const StoreConfig *catalogue = Catalogue();
    StorekitProductList products;
    for (const std::string &sku : catalogue->Skus)
        products[sku] = StorekitProductType::Consumable;
    // Runs after the consumables, so a SKU that is in both lists ends up as a subscription.
    for (const std::string &sku : catalogue->SubscriptionSkus)
        products[sku] = StorekitProductType::Subscription;
    return products;
}

std::string StoreItemProvider::GetLocalizedPriceStringForSKU(std::string_view sku) const {
    const std::shared_ptr<HardStoreItem> item = FindByStorekitSku(sku);
    return item ? item->StorekitPrice : "";
}

float StoreItemProvider::GetUSDPriceForSKU(std::string_view sku) const {
    const std::shared_ptr<HardStoreItem> item = FindByStorekitSku(sku);
    return item ? item->Price() : 0;
}

std::shared_ptr<StorekitProductDetails> StoreItemProvider::GetProductDetails(std::string_view productId) const {
    std::shared_ptr<StoreItem> item;
    // The type of `item` picks the overload that searches by SKU, so `productId` has to be a SKU
    // here, and a pending purchase gives the rewards it was bought with.
    if (TryGetItem(productId, item))
        return GetProductDetails(*item);
    Services::GetLogger<StoreItemProvider>().Error("StoreItem not found for {0}", productId);
    return nullptr;
}

std::shared_ptr<StorekitProductDetails> StoreItemProvider::GetProductDetails(const StoreItem &item) const {
    const auto details = std::make_shared<StorekitProductDetails>();
    const IPurchaseDataSource &place = *ServiceRef<IPurchaseDataSource>();
    details->LevelCode = ToText(place.LevelCD());
    details->RoomId = Convert<std::string>(place.RoomID());
    // A player may be outside a round. RoundId then keeps its default.
    if (const std::optional<int32_t> round = place.RoundID())
        details->RoundId = ToText(*round);
    for (const RewardModel &reward : item.Rewards)
        details->itemDetails.push_back(place.DetailsOf(reward));
    return details;
}

std::string StoreItemProvider::GetProductBundleId(std::string_view productId) const {
    std::shared_ptr<StoreItem> item;
    return TryGetItem(productId, item) ? item->BundleID : "";
}

void StoreItemProvider::Describe(TypeDescription<StoreItemProvider> type) {
    type.Interface<IStoreItemProvider>().Interface<Norvex::IStoreItemProvider>().Constructor<>();
}
DESCRIBED_TYPE(StoreItemProvider, "Tarrowby.StoreItemProvider")

// --- Items for screens ---

bool HardPurchasableItemUiAccessor::TryGetHardPurchasableItem(std::string_view productId,
                                                              std::shared_ptr<HardStoreItem> &item) {
    item = nullptr;
    // An empty id fails without a search. The clone lets the screen change its item, and brings in
    // the free lives.
    if (productId.empty() || !ServiceRef<IStoreItemProvider>()->TryGetItem(productId, item, true))
        return false;
    Services::Event()->Dispatch<PurchasableUiSeenEvent>();
    return true;
}

// Puts `time`, as UTC seconds, into the value shared by all hard items, runs the usual lookup and
// then puts the former value back. The restore comes after the lookup whether or not an item was
// found, so later lookups aren't bound to this time.
bool HardPurchasableItemUiAccessor::TryGetHardPurchasableItemAtTime(std::string_view productId, const DateTime &time,
                                                                    std::shared_ptr<HardStoreItem> &item) {
    const auto bound = std::exchange(HardStoreItem::timeWhichAllElementsAreBound.Get(), time.ToUtc().UnixSeconds());
    const bool isFound = TryGetHardPurchasableItem(productId, item);
    HardStoreItem::timeWhichAllElementsAreBound.Get() = bound;
    return isFound;
}

}
