/*
 * Fits the shared pass purchase handler to this pass's premium purchase context and registers it
 * by name.
 */
#include "Game/LiveEvents/IslandPass/BattlePassMainQuestModel.h"
#include "Game/Store/Purchases/FeaturePurchaseHandlers.h"

namespace Tarrowby {

using BattlePassPurchaseHandler = PassPurchaseHandler<BattlePassMainQuestModel::PremiumPurchaseContext>;
DESCRIBED_TYPE(BattlePassPurchaseHandler, "Tarrowby.BattlePassPurchaseHandler")

}
