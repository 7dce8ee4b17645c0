/*
 * Describes the events of the coin balance and the store under their text names.
 * DesperateBuyRequestStoreOpen derives from RequestStoreOpen, so it carries the same entry point,
 * target reward and completion actions besides its own callback.
 */
#include "Game/Events/StoreEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(CoinBalanceChanged, "Tarrowby.CoinBalanceChanged")
DESCRIBED_TYPE(RequestStoreOpen, "Tarrowby.RequestStoreOpen")
DESCRIBED_TYPE(DesperateBuyRequestStoreOpen, "Tarrowby.DesperateBuyRequestStoreOpen")
DESCRIBED_TYPE(InsufficientFundsEvent, "Tarrowby.InsufficientFundsEvent")
DESCRIBED_TYPE(TargetRewardBoughtEvent, "Tarrowby.TargetRewardBoughtEvent")
DESCRIBED_TYPE(StoreContentComplete, "Tarrowby.StoreContentComplete")
DESCRIBED_TYPE(StoreVideoAdWatched, "Tarrowby.StoreVideoAdWatched")
DESCRIBED_TYPE(RequestConnectToStorePopup, "Tarrowby.RequestConnectToStorePopup")
DESCRIBED_TYPE(LivesFullPopupClosedEvent, "Tarrowby.LivesFullPopupClosedEvent")

}
