#pragma once

#include "Game/Achievements/AchievementPopupConfig.h"
#include "Game/UI/CanvasViewType.h"

namespace Tarrowby {

// The ID is that of the model that shows the popup.
struct ModPieceGameplayFtuePopupConfig : AchievementPopupConfig {
    explicit ModPieceGameplayFtuePopupConfig(std::string view = {}) : ftueType(std::move(view)) {
        type = CanvasViewType::MOD_PIECE_GAMEPLAY_FTUE;
        useOverlay = false;
    }
    static void Describe(TypeDescription<ModPieceGameplayFtuePopupConfig> type);

    // Whether the popup leads through all pieces, one for each press of the button.
    bool mainPopup = false;
    // The name of the view that comes first.
    std::string ftueType;
};
using ScriptableModPieceMainPopupConfig = ScriptableEventPopupConfig<ModPieceGameplayFtuePopupConfig>;

}
