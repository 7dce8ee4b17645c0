#pragma once

#include "Game/Events/FlowEvent.h"

// How the store's items come by their prices.
namespace Tarrowby {

// The items are loaded, with prices in dollars. The device's store may say nothing for long.
struct StoreItemsLoaded : FlowEvent<StoreItemsLoaded> {};
// The items are loaded, and have the prices of the device's store.
struct StoreConfigInitializedFromStore : FlowEvent<StoreConfigInitializedFromStore> {};
struct HardStoreItemPricesUpdatedEvent : FlowEvent<HardStoreItemPricesUpdatedEvent> {};

}
