/*
 * Names the events that tell how far the store's items and their prices have been loaded.
 */
#include "Game/Events/CatalogueEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(StoreItemsLoaded, "Tarrowby.StoreItemsLoaded")
DESCRIBED_TYPE(StoreConfigInitializedFromStore, "Tarrowby.StoreConfigInitializedFromStore")
DESCRIBED_TYPE(HardStoreItemPricesUpdatedEvent, "Tarrowby.HardStoreItemPricesUpdatedEvent")

}
