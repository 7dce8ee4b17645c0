#pragma once

#include "Game/Map/Badges/AbstractBadge.h"
#include "Game/Pets/PetPopupConfigs.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Screens/PopupWatch.h"

namespace Tarrowby {

// Opens the collection of pets, for who has one and is on the rainbow run. Each loaded map has it look anew whether to
// be seen.
class PetCollectionBadge final : public AbstractBadge {
public:
    // Where it can, it also waits for the next pet, and then shows itself.
    bool CanShow();
    void Show() override { OpenCollectionPopup(); }
    void RemovePetAwardedHandler();

    static void Describe(TypeDescription<PetCollectionBadge> type);

protected:
    void OnCreated() override;

private:
    void OnLoadWorld();
    void ShowCollectionButton();
    void OpenCollectionPopup();
    void OnPopupGone();

    const std::shared_ptr<PetCollectionPopupConfig> petCollectionPopupConfig =
        std::make_shared<PetCollectionPopupConfig>();
    Norvex::PopupWatch popup;
    Norvex::BusHandlers handlers;
};

}
