/*
 * Registers the store's events with the type system under their full names, by which other parts
 * of the game recognise them. The name strings are therefore a contract: renaming one breaks
 * whatever refers to it. The event of a completed campaign purchase is declared in another header,
 * but registered here with the rest.
 */
#include "Engine/Store/StoreFrontEvents.h"

#include "Engine/Store/CampaignPurchaseEvents.h"
#include "Foundation/Describe.h"

namespace Norvex {

DESCRIBED_TYPE(PurchaseInitiatedEvent, "Norvex.PurchaseInitiatedEvent")
DESCRIBED_TYPE(PurchaseSuccessEvent, "Norvex.PurchaseSuccessEvent")
DESCRIBED_TYPE(PurchaseFailureEvent, "Norvex.PurchaseFailureEvent")
DESCRIBED_TYPE(PurchasePendingEvent, "Norvex.PurchasePendingEvent")
DESCRIBED_TYPE(PurchaseFulfillmentExceptionEvent, "Norvex.PurchaseFulfillmentExceptionEvent")
DESCRIBED_TYPE(PurchaseSettledEvent, "Norvex.PurchaseSettledEvent")
DESCRIBED_TYPE(CampaignPurchaseCompletedEvent, "Norvex.CampaignPurchaseCompletedEvent")
DESCRIBED_TYPE(UninitializedStorePurchaseEvent, "Norvex.UninitializedStorePurchaseEvent")
DESCRIBED_TYPE(SubscriptionUpdatedEvent, "Norvex.SubscriptionUpdatedEvent")
DESCRIBED_TYPE(StoreInitializedEvent, "Norvex.StoreInitializedEvent")
DESCRIBED_TYPE(StorekitAndroidBillingUnavailable, "Norvex.StorekitAndroidBillingUnavailable")
DESCRIBED_TYPE(UninitializedStoreEvent, "Norvex.UninitializedStoreEvent")

}
