/*
 * Describes, under their text names, the events for purchases that are pending, have failed or
 * meet an absent store.
 */
#include "Game/Events/StoreFrontEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(PurchasePendingEvent, "Tarrowby.PurchasePendingEvent")
DESCRIBED_TYPE(PurchaseFailureEvent, "Tarrowby.PurchaseFailureEvent")
DESCRIBED_TYPE(UninitializedStoreEvent, "Tarrowby.UninitializedStoreEvent")
DESCRIBED_TYPE(UninitializedStorePurchaseEvent, "Tarrowby.UninitializedStorePurchaseEvent")

}
