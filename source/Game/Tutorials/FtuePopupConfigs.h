#pragma once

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

}
