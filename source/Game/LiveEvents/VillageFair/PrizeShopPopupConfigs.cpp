/*
 * Registers PrizeShopPopupConfig as the described configuration of an event popup.
 */
#include "Game/LiveEvents/VillageFair/PrizeShopPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_EVENT_POPUP(PrizeShopPopupConfig)

}
