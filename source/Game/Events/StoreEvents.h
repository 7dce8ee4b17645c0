#pragma once

#include "Game/Events/FlowEvent.h"

#include <string>

// The player's coins, and the store.
namespace Tarrowby {

struct CoinBalanceChanged : FlowEvent<CoinBalanceChanged> {
    int32_t PreviousBalance = 0;
    int32_t CurrentBalance = 0;
};
struct RequestStoreOpen : FlowEvent<RequestStoreOpen> {
    std::string EntryPoint;
};
// This device cannot pay.
struct StorekitAndroidBillingUnavailable : FlowEvent<StorekitAndroidBillingUnavailable> {};

}
