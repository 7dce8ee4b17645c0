#pragma once

#include "Foundation/Value.h"
#include "Game/Events/FlowEvent.h"

#include <memory>
#include <string>

namespace Norvex {
class IPurchasableItem;
}

namespace Tarrowby {

class IPurchaseContextWithItem;

// Hard purchases are for money, soft ones for coins. The context is the asker's, and is not to be kept.
struct AbstractPurchaseSuccess : FlowEvent<AbstractPurchaseSuccess> {
    IPurchaseContextWithItem *Context = nullptr;
};
struct HardPurchaseStarted : FlowEvent<HardPurchaseStarted, AbstractPurchaseSuccess> {};
struct HardPurchaseFinished : FlowEvent<HardPurchaseFinished, AbstractPurchaseSuccess> {};
struct SoftPurchaseSuccess : FlowEvent<SoftPurchaseSuccess, AbstractPurchaseSuccess> {};

// Something for money was granted when nobody waited for it any more, such as after a restart.
struct UnawaitedItemGranted : FlowEvent<UnawaitedItemGranted> {
    std::shared_ptr<const Norvex::IPurchasableItem> Item;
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
