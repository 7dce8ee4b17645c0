#pragma once

#include "Game/Achievements/AchievementPopupConfig.h"
#include "Game/UI/CanvasViewType.h"

namespace Tarrowby {

// Its ID is that of the model that has it shown.
struct ModPieceGameplayFtuePopupConfig : AchievementPopupConfig {
    explicit ModPieceGameplayFtuePopupConfig(std::string view = {}) : ftueType(std::move(view)) {
        type = CanvasViewType::MOD_PIECE_GAMEPLAY_FTUE;
        useOverlay = false;
    }
    static void Describe(TypeDescription<ModPieceGameplayFtuePopupConfig> type);

    // It leads through all pieces, one for each press of its button.
    bool mainPopup = false;
    // The name of the view that comes first.
    std::string ftueType;
};
using ScriptableModPieceMainPopupConfig = ScriptableEventPopupConfig<ModPieceGameplayFtuePopupConfig>;

}
