/*
 * Defines one popup config for a pet as a template over the popup's type, and names its two uses.
 */
#pragma once

#include "Game/UI/CanvasViewType.h"

#include "Engine/UI/Screens/Popup.h"
#include "Foundation/Asset.h"

// The popups with which tutorials introduce pets and pieces.
namespace Tarrowby {

// Each popup type makes a class of its own, so the two can be registered under different names
// though they share all code.
template <CanvasViewType::Id popupType>
struct PetFtuePopupConfig : Norvex::PopupConfig {
    // The default lets a config be made before its pet is known.
    explicit PetFtuePopupConfig(Ref<DataAsset> petDefinition = {}) : Avatar(petDefinition) {
        type = popupType;
        useOverlay = false;
    }
    static void Describe(TypeDescription<PetFtuePopupConfig> type) {
        type.template Base<Norvex::PopupConfig>().template Field<&PetFtuePopupConfig::Avatar>("Avatar");
    }

    Ref<DataAsset> Avatar;
};
using PetBoardFtuePopupConfig = PetFtuePopupConfig<CanvasViewType::PET_BOARD_FTUE>;
using PetChargedFtuePopupConfig = PetFtuePopupConfig<CanvasViewType::PET_CHARGED_FTUE>;

}
