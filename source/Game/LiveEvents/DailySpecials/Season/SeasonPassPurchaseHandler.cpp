#include "Game/LiveEvents/DailySpecials/Season/ISeasonPassPurchase.h"
#include "Game/Store/Purchases/FeaturePurchaseHandlers.h"

namespace Tarrowby {

using SeasonPassPurchaseHandler = PassPurchaseHandler<ISeasonPassPurchase>;
DESCRIBED_TYPE(SeasonPassPurchaseHandler, "Tarrowby.SeasonPassPurchaseHandler")

}
