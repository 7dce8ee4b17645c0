/*
 * Gives each of the three popups a config type tied to its own canvas view; the start popup needs
 * a struct instead of an alias because it adds a field.
 */
#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"

namespace Tarrowby {

using BattleLeaderboardGemMainPopupConfig = PlainEventPopupConfig<CanvasViewType::BATTLE_LEADERBOARD_GEM_MAIN>;
using BattleLeaderboardGemInfoPopupConfig = PlainEventPopupConfig<CanvasViewType::BATTLE_LEADERBOARD_GEM_INFO>;

struct BattleLeaderboardGemStartPopupConfig : PlainEventPopupConfig<CanvasViewType::BATTLE_LEADERBOARD_GEM_START> {
    // Whether the main popup follows the invitation.
    bool CanAddMainPopupToUiFlow = false;

    static void Describe(TypeDescription<BattleLeaderboardGemStartPopupConfig> type);
};

}
