/*
 * Registers the config types of the pass's three popups with the type descriptions.
 */
#include "Game/LiveEvents/IslandPass/BattlePassPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_EVENT_POPUP(BattlePassPopupConfig)
DESCRIBED_EVENT_POPUP(BattlePassEndPopupConfig)
DESCRIBED_EVENT_POPUP(BattlePassPremiumPurchasePopupConfig)

}
