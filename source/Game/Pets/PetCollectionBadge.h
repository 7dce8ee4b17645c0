#pragma once

#include "Game/Map/Badges/AbstractBadge.h"
#include "Game/Pets/Popups/PetCollectionDoor.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

// Opens the collection of pets. The badge is seen only during the rainbow run, by players who have a pet, and checks
// this each time a map is loaded.
class PetCollectionBadge final : public AbstractBadge {
public:
    // Whether the badge may be seen. If so, this also subscribes to PetAwarded, which activates the badge.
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
