#pragma once

#include "Game/Pets/PetPopupConfigs.h"

#include "Engine/UI/Screens/PopupWatch.h"

namespace Tarrowby {

// Opens the collection of pets over the map, and marks all clothes as seen. The game's flow waits until the collection
// has closed.
class PetCollectionDoor final : public Target {
public:
    void Open();

private:
    void OnPopupGone();

    const std::shared_ptr<PetCollectionPopupConfig> petCollectionPopupConfig =
        std::make_shared<PetCollectionPopupConfig>();
    Norvex::PopupWatch popup;
};

}
