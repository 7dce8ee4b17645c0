#pragma once

#include "Foundation/Value.h"
#include "Game/Events/FlowEvent.h"

#include <memory>
#include <string>

namespace Norvex {
class IPurchasableItem;
class IRewardSource;
}

namespace Tarrowby {

class IPurchaseContextWithItem;

// Hard purchases are for money, soft ones for coins. The context belongs to the sender: don't keep it.
struct AbstractPurchaseSuccess : FlowEvent<AbstractPurchaseSuccess> {
    IPurchaseContextWithItem *Context = nullptr;
};
struct HardPurchaseStarted : FlowEvent<HardPurchaseStarted, AbstractPurchaseSuccess> {};
struct HardPurchaseFinished : FlowEvent<HardPurchaseFinished, AbstractPurchaseSuccess> {};
struct SoftPurchaseSuccess : FlowEvent<SoftPurchaseSuccess, AbstractPurchaseSuccess> {};

// Something that was bought for money was granted late, such as after a restart. The feature that has sold it acts as
// after any other purchase: PurchaseNote::Of(Item) tells what the purchase was for.
struct UnawaitedItemGranted : FlowEvent<UnawaitedItemGranted> {
    std::shared_ptr<const Norvex::IPurchasableItem> Item;
    // Rewards that a handler of this event grants with this source are shown together with the item. May be null.
    Norvex::IRewardSource *Source = nullptr;
    // Whether the sender reports the purchase to analytics. If not, a handler of this event does.
    bool IsReported = false;
};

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
