#pragma once

#include "Game/Pets/PetPopupConfigs.h"

#include "Engine/UI/Screens/PopupWatch.h"

namespace Tarrowby {

// Opens the collection of pets over the map, for a button there. The flow of the game waits until it has closed, and
// nothing to wear counts as new any more.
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
