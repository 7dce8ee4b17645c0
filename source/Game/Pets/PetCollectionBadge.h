#pragma once

#include "Game/Map/Badges/AbstractBadge.h"
#include "Game/Pets/Popups/PetCollectionDoor.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

// Opens the collection of pets, for who has one and is on the rainbow run. Each loaded map has it look anew whether to
// be seen.
class PetCollectionBadge final : public AbstractBadge {
public:
    // Where it can, it also waits for the next pet, and then shows itself.
    bool CanShow();
    void Show() override { collection.Open(); }
    void RemovePetAwardedHandler();

    static void Describe(TypeDescription<PetCollectionBadge> type);

protected:
    void OnCreated() override;

private:
    void OnLoadWorld();
    void ShowCollectionButton();

    PetCollectionDoor collection;
    Norvex::BusHandlers handlers;
};

}
