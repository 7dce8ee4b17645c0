#pragma once

#include "Game/UI/PopupConfigs.h"

namespace Tarrowby {

// Of the screen with all pets and what they can wear.
struct PetCollectionPopupConfig : Norvex::PopupConfig {
    PetCollectionPopupConfig() {
        type = CanvasViewType::PET_COLLECTION;
        useOverlay = false;
        useSnapshotBackground = true;
        isFullScreen = true;
    }
    static void Describe(TypeDescription<PetCollectionPopupConfig> type);

    bool OpenCustomizationScreen = false;
};

}
