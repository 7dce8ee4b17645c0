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

// Hard purchases are for money, soft ones for coins. The context is the asker's, and is not to be kept.
struct AbstractPurchaseSuccess : FlowEvent<AbstractPurchaseSuccess> {
    IPurchaseContextWithItem *Context = nullptr;
};
struct HardPurchaseStarted : FlowEvent<HardPurchaseStarted, AbstractPurchaseSuccess> {};
struct HardPurchaseFinished : FlowEvent<HardPurchaseFinished, AbstractPurchaseSuccess> {};
struct SoftPurchaseSuccess : FlowEvent<SoftPurchaseSuccess, AbstractPurchaseSuccess> {};

// Something for money was granted when nobody waited for it any more, such as after a restart. Whoever has sold it acts
// as after any other purchase: the item has its PurchaseNote.
struct UnawaitedItemGranted : FlowEvent<UnawaitedItemGranted> {
    std::shared_ptr<const Norvex::IPurchasableItem> Item;
    // What is granted with this one now is shown along. May be none.
    Norvex::IRewardSource *Source = nullptr;
    // Its context tells analytics of it.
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
