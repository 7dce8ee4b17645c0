#pragma once

#include "Game/Events/FlowEvent.h"

// How the store's items come by their prices.
namespace Tarrowby {

// The device's store has answered.
struct StoreInitializedEvent : Norvex::ContextlessEvent {};
// The items are loaded, and have the prices of the device's store.
struct StoreConfigInitializedFromStore : FlowEvent<StoreConfigInitializedFromStore> {};
struct HardStoreItemPricesUpdatedEvent : FlowEvent<HardStoreItemPricesUpdatedEvent> {};

}
