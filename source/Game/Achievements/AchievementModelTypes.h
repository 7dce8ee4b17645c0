/*
 * Gives names to the model types, so that code can refer to them without repeating the strings.
 * AchievementModelManager looks for the template whose type equals the name in the achievement's
 * record.
 */
#pragma once

#include <string_view>

namespace Tarrowby {

// The names that link a model's template with its entry in the configuration.
struct AchievementModelTypes {
    // The spelling matters to the letter, since the comparison is exact. A name that fits no
    // template leads to an error in the log and no model.
    static constexpr std::string_view RAINBOW_RUN_TRACKER_MODEL = "RainbowRunTrackerModel";
    static constexpr std::string_view ZIVOZIR_JAR_POMBLE_MODEL = "ZivozirJarPombleModel";
    static constexpr std::string_view FTUE_MOD_PIECE_GAMEPLAY_MODEL = "FtueModPieceGameplayModel";
    static constexpr std::string_view LEAGUES_ACHIEVEMENT_MODEL = "LeaguesAchievementModel";
    static constexpr std::string_view LEAGUES_MODEL = "LeaguesModel";
    static constexpr std::string_view INVITE_FLOW_MODEL = "InviteFlowModel";
    static constexpr std::string_view CRMV3_MODEL = "CRMv3Model";
    static constexpr std::string_view BLOCK_SWAPPER_MODEL = "BlockSwapperModel";
    static constexpr std::string_view DESPERATE_BUY_FTUE_MODEL = "DesperateBuyFtueModel";
};

}
