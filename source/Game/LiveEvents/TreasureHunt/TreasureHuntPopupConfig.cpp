#include "Game/LiveEvents/TreasureHunt/TreasureHuntPopupConfig.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void TreasureHuntPopupConfig::Describe(TypeDescription<TreasureHuntPopupConfig> type) {
    type.Base<EventPopupConfig>().Fields<&TreasureHuntPopupConfig::boxIndex, &TreasureHuntPopupConfig::isNextIsland>();
}
DESCRIBED_EVENT_POPUP(TreasureHuntPopupConfig)

PLAIN_EVENT_POPUP(TreasureHuntV2CongratsPopupConfig, TREASURE_HUNT_V2_CONGRATS_POPUP)
PLAIN_EVENT_POPUP(TreasureHuntV2MainPopupConfig, TREASURE_HUNT_V2_MAIN_POPUP)
PLAIN_EVENT_POPUP(TreasureHuntV2StartEventPopupConfig, TREASURE_HUNT_V2_START_EVENT_POPUP)

}
