#pragma once

#include "Game/Achievements/AchievementPopupConfig.h"
#include "Game/UI/CanvasViewType.h"

namespace Tarrowby {

// Configures the popup that explains the pieces that go off at a tap.
struct ModPieceGameplayFtuePopupConfig : AchievementPopupConfig {
    explicit ModPieceGameplayFtuePopupConfig(std::string view = {}) : ftueType(std::move(view)) {
        type = CanvasViewType::MOD_PIECE_GAMEPLAY_FTUE;
        useOverlay = false;
    }
    static void Describe(TypeDescription<ModPieceGameplayFtuePopupConfig> type);

    // Whether the popup explains all special pieces, each in a view of its own. The button then leads to the next view.
    bool mainPopup = false;
    // The name of the view that the popup opens with.
    std::string ftueType;
};
using ScriptableModPieceMainPopupConfig = ScriptableEventPopupConfig<ModPieceGameplayFtuePopupConfig>;

}
