/*
 * Registers the start, info and main popup configs as described event popups, and describes the
 * start config as EventPopupConfig's fields plus one flag.
 */
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void BattleLeaderboardGemStartPopupConfig::Describe(TypeDescription<BattleLeaderboardGemStartPopupConfig> type) {
    type.Base<EventPopupConfig>().Fields<&BattleLeaderboardGemStartPopupConfig::CanAddMainPopupToUiFlow>();
}
DESCRIBED_EVENT_POPUP(BattleLeaderboardGemStartPopupConfig)
DESCRIBED_EVENT_POPUP(BattleLeaderboardGemInfoPopupConfig)
DESCRIBED_EVENT_POPUP(BattleLeaderboardGemMainPopupConfig)

}
