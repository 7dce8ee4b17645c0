/*
 * Takes the game controller into the state for the collection, shows the popup, and takes the
 * controller out again when the popup is gone. OnPopupGone is the way out in both cases: through
 * the watch, or directly if the popup can't be displayed.
 */
#include "Game/Pets/Popups/PetCollectionDoor.h"

#include "Game/Events/PetEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Pets/Costumes/CostumeLookup.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

void PetCollectionDoor::Open() {
    ServiceRef<IGameController>()->StateAnimator().SetTrigger(GameControllerState::PET_COLLECTION);
    // The watch begins before the popup is displayed, so it is already in place if the popup ends
    // at once.
    popup.Begin(petCollectionPopupConfig, {this, [this](bool) { OnPopupGone(); }});
    // A popup that wasn't displayed has no end to wait for, so the state must be completed here.
    if (!Services::Popup()->DisplayImmediate(petCollectionPopupConfig))
        OnPopupGone();
    if (CostumeLookup::HasAnyPet()) {
        if (WardrobeModule *wardrobe = WardrobeModule::Find())
            wardrobe->ClearNewlyUnlockedWearables();
        // PetCollectionMapButton listens for this event and hides its mark when Cleared is set.
        PetNewWearableStateChange change;
        change.Cleared = true;
        Services::Event()->Dispatch(change);
    }
    LoadingEvent loading;
    loading.LoadingEventName = "MapScene";
    Services::Event()->Dispatch(loading);
}

void PetCollectionDoor::OnPopupGone() {
    popup.Cancel();
    ServiceRef<IGameController>()->StateAnimator().SetTrigger(GameControllerState::PET_COLLECTION_COMPLETE);
}

}
