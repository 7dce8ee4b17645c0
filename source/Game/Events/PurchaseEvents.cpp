/*
 * Describes the purchase events under their text names: outcomes of purchases for money and for
 * coins, late grants, and purchases of single offers. Success and failure are separate families,
 * each with an abstract base that carries the context pointer.
 */
#include "Game/Events/PurchaseEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The text name is written out by hand, so renaming the C++ type leaves the string as it was.
DESCRIBED_TYPE(AbstractPurchaseSuccess, "Tarrowby.AbstractPurchaseSuccess")
DESCRIBED_TYPE(HardPurchaseStarted, "Tarrowby.HardPurchaseStarted")
DESCRIBED_TYPE(HardPurchaseFinished, "Tarrowby.HardPurchaseFinished")
DESCRIBED_TYPE(SoftPurchaseSuccess, "Tarrowby.SoftPurchaseSuccess")
DESCRIBED_TYPE(AbstractPurchaseFailure, "Tarrowby.AbstractPurchaseFailure")
DESCRIBED_TYPE(HardPurchaseFailure, "Tarrowby.HardPurchaseFailure")
DESCRIBED_TYPE(SoftPurchaseFailure, "Tarrowby.SoftPurchaseFailure")
DESCRIBED_TYPE(UnawaitedItemGranted, "Tarrowby.UnawaitedItemGranted")
DESCRIBED_TYPE(StarterPackPurchasedEvent, "Tarrowby.StarterPackPurchasedEvent")
DESCRIBED_TYPE(DailyDoubleRewardPurchasedEvent, "Tarrowby.DailyDoubleRewardPurchasedEvent")
DESCRIBED_TYPE(PrizeShopPrizePurchased, "Tarrowby.PrizeShopPrizePurchased")

}
