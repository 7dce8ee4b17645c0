/*
 * Describes the config of the hunt's popup, with two fields on top of those of its base, and
 * registers it together with the three configs of the V2 popups.
 */
#include "Game/LiveEvents/TreasureHunt/TreasureHuntPopupConfig.h"

#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2PopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void TreasureHuntPopupConfig::Describe(TypeDescription<TreasureHuntPopupConfig> type) {
    type.Base<EventPopupConfig>().Fields<&TreasureHuntPopupConfig::boxIndex, &TreasureHuntPopupConfig::isNextIsland>();
}
DESCRIBED_EVENT_POPUP(TreasureHuntPopupConfig)

DESCRIBED_EVENT_POPUP(TreasureHuntV2CongratsPopupConfig)
DESCRIBED_EVENT_POPUP(TreasureHuntV2MainPopupConfig)
DESCRIBED_EVENT_POPUP(TreasureHuntV2StartEventPopupConfig)

}
