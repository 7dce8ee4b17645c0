#pragma once

#include "Engine/Analytics/EventFields.h"
#include "Engine/Services/IGameEvent.h"
#include "Engine/Store/StoreItem.h"
#include "Foundation/Types.h"

// What the store front tells of purchases for money.
namespace Norvex {

// Analytics and the game's flow know each by its name ("Norvex.PurchaseSuccessEvent").
template <typename Self>
struct StoreFrontEvent : GameEvent<Self> {
    static void Describe(TypeDescription<Self> type) { type.template Interface<IGameEvent>(); }
};

// Asked for; nothing has been checked yet.
struct PurchaseInitiatedEvent : StoreFrontEvent<PurchaseInitiatedEvent> {
    std::string sku;
};

// --- Each of these ends a purchase ---

// What the player has bought has been handed to him.
struct PurchaseSuccessEvent : StoreFrontEvent<PurchaseSuccessEvent>, IBundleIDEvent {
    std::string BundleID() const override { return storeItem ? storeItem->BundleID : ""; }

    std::shared_ptr<const StoreItem> storeItem;
    std::string transactionID;
    std::string displayedPrice;
    std::string currency;
    double price = 0;
    // It was made outside the app, or before this start.
    bool wasExternalPurchase = false;
    // How, where it was not through the device's store.
    Dictionary data = nullptr;
};

struct PurchaseFailureEvent : StoreFrontEvent<PurchaseFailureEvent> {
    Kelvane::StorekitSdk::StorekitFailure failure;
    // May be none.
    Kelvane::StorekitSdk::StorekitProductPtr product;
    // Empty where the store doesn't say.
    std::string productSku;
};

// The device's store has taken it, and waits for the payment. It is granted when that arrives.
struct PurchasePendingEvent : StoreFrontEvent<PurchasePendingEvent> {
    std::string productSku;
};

// It has been paid, and could not be handed over yet.
struct PurchaseFulfillmentExceptionEvent : StoreFrontEvent<PurchaseFulfillmentExceptionEvent> {
    // May be none.
    std::shared_ptr<const StoreItem> storeItem;
    bool simulated = false;
};

// The store has reported a purchase that was granted before, and only needed to be closed.
struct PurchaseSettledEvent : StoreFrontEvent<PurchaseSettledEvent> {
    std::string sku;
    // As in StoreItem.
    std::optional<std::string> campaignPurchase;
};

// The device's store is not there, and a purchase has been asked of it all the same.
struct UninitializedStorePurchaseEvent : StoreFrontEvent<UninitializedStorePurchaseEvent> {};

// --- The store itself ---

struct SubscriptionUpdatedEvent : StoreFrontEvent<SubscriptionUpdatedEvent> {
    bool Subscribed() const { return !subscriptionSKU.empty(); }

    std::string subscriptionSKU;
};

// The device's store has answered.
struct StoreInitializedEvent : StoreFrontEvent<StoreInitializedEvent> {};
// This device cannot pay.
struct StorekitAndroidBillingUnavailable : StoreFrontEvent<StorekitAndroidBillingUnavailable> {};
// A refresh was asked of a store that is not there.
struct UninitializedStoreEvent : StoreFrontEvent<UninitializedStoreEvent> {};

}
