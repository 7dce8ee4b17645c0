#pragma once

#include "Game/Events/FlowEvent.h"

// Events about the loading of the store's items and of their prices.
namespace Tarrowby {

// The items are loaded, still with prices in dollars: the device's store may answer much later.
struct StoreItemsLoaded : FlowEvent<StoreItemsLoaded> {};
// The items are loaded, and have the prices of the device's store.
struct StoreConfigInitializedFromStore : FlowEvent<StoreConfigInitializedFromStore> {};
struct HardStoreItemPricesUpdatedEvent : FlowEvent<HardStoreItemPricesUpdatedEvent> {};

}
