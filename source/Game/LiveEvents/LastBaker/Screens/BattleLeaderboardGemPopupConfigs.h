#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"

namespace Tarrowby {

using BattleLeaderboardGemMainPopupConfig = PlainEventPopupConfig<CanvasViewType::BATTLE_LEADERBOARD_GEM_MAIN>;
using BattleLeaderboardGemInfoPopupConfig = PlainEventPopupConfig<CanvasViewType::BATTLE_LEADERBOARD_GEM_INFO>;

struct BattleLeaderboardGemStartPopupConfig : PlainEventPopupConfig<CanvasViewType::BATTLE_LEADERBOARD_GEM_START> {
    // The event's flow leads on to its main popup.
    bool CanAddMainPopupToUiFlow = false;

    static void Describe(TypeDescription<BattleLeaderboardGemStartPopupConfig> type);
};

}
