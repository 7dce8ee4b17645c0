#pragma once

#include "Game/Achievements/AchievementPopupConfig.h"

namespace Tarrowby {

// The popup with the day's gift for a returning player. Opening the popup grants the gift.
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
