/*
 * Registers the ranking's start, info and main popup configs with the type descriptions.
 */
#include "Game/LiveEvents/Leaderboards/LeaderboardEventPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_EVENT_POPUP(LeaderboardEventGemPvpStartPopupConfig)
DESCRIBED_EVENT_POPUP(LeaderboardEventGemPvpInfoPopupConfig)
DESCRIBED_EVENT_POPUP(LeaderboardEventGemPvpMainPopupConfig)

}
