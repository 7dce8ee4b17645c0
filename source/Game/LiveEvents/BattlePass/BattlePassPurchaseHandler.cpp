/*
 * Binds the shared pass purchase handler to contexts marked IBattlePassPremiumPurchase and
 * registers it by name.
 */
#include "Game/LiveEvents/BattlePass/IBattlePassPremiumPurchase.h"
#include "Game/Store/Purchases/FeaturePurchaseHandlers.h"

namespace Tarrowby {

using BattlePassPurchaseHandler = PassPurchaseHandler<IBattlePassPremiumPurchase>;
DESCRIBED_TYPE(BattlePassPurchaseHandler, "Tarrowby.BattlePassPurchaseHandler")

}
