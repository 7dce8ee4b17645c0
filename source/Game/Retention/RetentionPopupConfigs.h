#pragma once

#include "Game/Achievements/AchievementPopupConfig.h"

namespace Tarrowby {

// Shows a day's gift of the older kind. The gift is earned by opening the popup.
struct LapsedUserPopupConfig : AchievementPopupConfig {
    LapsedUserPopupConfig() { type = CanvasViewType::LAPSED_USER_POPUP; }
    static void Describe(TypeDescription<LapsedUserPopupConfig> type);
};

// The page with all gifts of a returning player.
struct LapsedPlayerV2DailyPagePopupConfig : AchievementPopupConfig {
    LapsedPlayerV2DailyPagePopupConfig() { type = CanvasViewType::LAPSED_PLAYER_V2_DAILY_PAGE_POPUP; }
    static void Describe(TypeDescription<LapsedPlayerV2DailyPagePopupConfig> type);
};

}
