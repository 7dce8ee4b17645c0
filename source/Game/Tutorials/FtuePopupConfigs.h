#pragma once

#include "Game/Achievements/AchievementPopupConfig.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/UI/Screens/Popup.h"
#include "Foundation/Asset.h"

// The popups with which tutorials introduce pets and pieces.
namespace Tarrowby {

template <CanvasViewType::Id popupType>
struct PetFtuePopupConfig : Norvex::PopupConfig {
    explicit PetFtuePopupConfig(Ref<DataAsset> petDefinition) : Avatar(petDefinition) {
        type = popupType;
        useOverlay = false;
    }

    Ref<DataAsset> Avatar;
};
struct PetBoardFtuePopupConfig : PetFtuePopupConfig<CanvasViewType::PET_BOARD_FTUE> {
    using PetFtuePopupConfig::PetFtuePopupConfig;
};
struct PetChargedFtuePopupConfig : PetFtuePopupConfig<CanvasViewType::PET_CHARGED_FTUE> {
    using PetFtuePopupConfig::PetFtuePopupConfig;
};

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
