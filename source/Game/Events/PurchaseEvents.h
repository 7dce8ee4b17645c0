#pragma once

#include "Foundation/Value.h"
#include "Game/Events/FlowEvent.h"

#include <memory>
#include <string>

namespace Tarrowby {

class IPurchaseContextWithItem;

// Hard purchases are for money, soft ones for coins. The context is the asker's, and is not to be kept.
struct AbstractPurchaseSuccess : FlowEvent<AbstractPurchaseSuccess> {
    IPurchaseContextWithItem *Context = nullptr;
};
struct HardPurchaseStarted : FlowEvent<HardPurchaseStarted, AbstractPurchaseSuccess> {};
struct HardPurchaseFinished : FlowEvent<HardPurchaseFinished, AbstractPurchaseSuccess> {};
struct SoftPurchaseSuccess : FlowEvent<SoftPurchaseSuccess, AbstractPurchaseSuccess> {};

struct AbstractPurchaseFailure : FlowEvent<AbstractPurchaseFailure> {
    IPurchaseContextWithItem *Context = nullptr;
};
struct HardPurchaseFailure : FlowEvent<HardPurchaseFailure, AbstractPurchaseFailure> {};
struct SoftPurchaseFailure : FlowEvent<SoftPurchaseFailure, AbstractPurchaseFailure> {};

struct StarterPackPurchasedEvent : FlowEvent<StarterPackPurchasedEvent> {};
struct DailyDoubleRewardPurchasedEvent : FlowEvent<DailyDoubleRewardPurchasedEvent> {};
struct PrizeShopPrizePurchased : FlowEvent<PrizeShopPrizePurchased> {
    int32_t Slot = 0;
};

}
