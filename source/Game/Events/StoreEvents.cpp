#include "Game/Events/StoreEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(CoinBalanceChanged, "Tarrowby.CoinBalanceChanged")
DESCRIBED_TYPE(RequestStoreOpen, "Tarrowby.RequestStoreOpen")
DESCRIBED_TYPE(StorekitAndroidBillingUnavailable, "Tarrowby.StorekitAndroidBillingUnavailable")

}
