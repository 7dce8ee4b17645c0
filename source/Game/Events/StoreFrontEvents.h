#pragma once

#include "Game/Events/FlowEvent.h"

#include <string>

// What keeps a purchase for money from going through.
namespace Tarrowby {

// The device's store has taken it, and waits for the payment.
struct PurchasePendingEvent : FlowEvent<PurchasePendingEvent> {
    std::string productSku;
};
struct PurchaseFailureEvent : FlowEvent<PurchaseFailureEvent> {
    // Empty where the store doesn't say.
    std::string productSku;
};

// The device's store is not there; and a purchase has been asked of it all the same.
struct UninitializedStoreEvent : FlowEvent<UninitializedStoreEvent> {};
struct UninitializedStorePurchaseEvent : FlowEvent<UninitializedStorePurchaseEvent> {};

}
