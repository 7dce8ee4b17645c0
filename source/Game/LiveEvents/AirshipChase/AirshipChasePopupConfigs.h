#pragma once

#include "Game/EventKit/Pvp/PVPPopupConfig.h"

namespace Tarrowby {

// The popup of the day race, a competition. The configs below are for the night race, a user event.
struct AirshipChaseProgressPopupConfig : PVPPopupConfig {
    AirshipChaseProgressPopupConfig() { type = CanvasViewType::AIRSHIP_CHASE_PVP_LEADERBOARD; }
    static void Describe(TypeDescription<AirshipChaseProgressPopupConfig> type);
};
struct AirshipChaseGemPvpProgressPopupConfig : PVPPopupConfig {
    AirshipChaseGemPvpProgressPopupConfig() { type = CanvasViewType::AIRSHIP_CHASE_GEM_PVP_PROGRESS; }
    static void Describe(TypeDescription<AirshipChaseGemPvpProgressPopupConfig> type);
};
using AirshipChaseGemPvpStartPopupConfig = PlainEventPopupConfig<CanvasViewType::AIRSHIP_CHASE_GEM_PVP_START>;
using AirshipChaseGemPvpInfoPopupConfig = PlainEventPopupConfig<CanvasViewType::AIRSHIP_CHASE_GEM_PVP_INFO>;

}
