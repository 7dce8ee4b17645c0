#pragma once

#include "Engine/Analytics/EventFields.h"
#include "Engine/Services/IGameEvent.h"
#include "Engine/Store/StoreItem.h"
#include "Foundation/Types.h"

// Events of the store service about purchases for money.
namespace Norvex {

// The base class of the store service's events. Analytics and the game's flow know each event by its name
// ("Norvex.PurchaseSuccessEvent").
template <typename Self>
struct StoreFrontEvent : GameEvent<Self> {
    static void Describe(TypeDescription<Self> type) { type.template Interface<IGameEvent>(); }
};

// The player wants to buy; nothing has been checked yet.
struct PurchaseInitiatedEvent : StoreFrontEvent<PurchaseInitiatedEvent> {
    std::string sku;
};

// --- Each of these ends a purchase ---

// The player has got what he bought.
struct PurchaseSuccessEvent : StoreFrontEvent<PurchaseSuccessEvent>, IBundleIDEvent {
    std::string BundleID() const override { return storeItem ? storeItem->BundleID : ""; }

    std::shared_ptr<const StoreItem> storeItem;
    std::string transactionID;
    std::string displayedPrice;
    std::string currency;
    double price = 0;
    // Whether the purchase was made outside the app, or before this start.
    bool wasExternalPurchase = false;
    // The data of a payment that was not made through the device's store.
    Dictionary data = nullptr;
};

struct PurchaseFailureEvent : StoreFrontEvent<PurchaseFailureEvent> {
    Kelvane::StorekitSdk::StorekitFailure failure;
    // May be null.
    Kelvane::StorekitSdk::StorekitProductPtr product;
    // Empty if the store doesn't name the product.
    std::string productSku;
};

// The device's store has accepted the purchase, and waits for the payment. It is granted when that arrives.
struct PurchasePendingEvent : StoreFrontEvent<PurchasePendingEvent> {
    std::string productSku;
};

// The purchase has been paid, but could not be granted yet.
struct PurchaseFulfillmentExceptionEvent : StoreFrontEvent<PurchaseFulfillmentExceptionEvent> {
    // May be null.
    std::shared_ptr<const StoreItem> storeItem;
    bool simulated = false;
};

// The store has reported a purchase that was granted before, and only had to be closed.
struct PurchaseSettledEvent : StoreFrontEvent<PurchaseSettledEvent> {
    std::string sku;
    // The id of the campaign's purchase, as StoreItem::CampaignPurchase returns it.
    std::optional<std::string> campaignPurchase;
};

// A purchase was requested, although the device's store is not available.
struct UninitializedStorePurchaseEvent : StoreFrontEvent<UninitializedStorePurchaseEvent> {};

// --- The device's store ---

struct SubscriptionUpdatedEvent : StoreFrontEvent<SubscriptionUpdatedEvent> {
    bool Subscribed() const { return !subscriptionSKU.empty(); }

    std::string subscriptionSKU;
};

// The device's store is ready.
struct StoreInitializedEvent : StoreFrontEvent<StoreInitializedEvent> {};
// This device can't make payments.
struct StorekitAndroidBillingUnavailable : StoreFrontEvent<StorekitAndroidBillingUnavailable> {};
// A refresh of the purchases was requested, although the device's store is not available.
struct UninitializedStoreEvent : StoreFrontEvent<UninitializedStoreEvent> {};

}
