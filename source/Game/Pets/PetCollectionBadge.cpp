/*
 * Shows or hides the map's badge for the pet collection. Each LoadWorld event repeats the check in
 * CanShow. If it passes, the badge is activated and a PetAwarded handler is added, which removes
 * itself when it runs and switches the host object on if a rainbow run is still active.
 */
#include "Game/Pets/PetCollectionBadge.h"

#include "Game/Events/MapEvents.h"
#include "Game/Events/PetEvents.h"
#include "Game/Pets/Costumes/CostumeLookup.h"
#include "Game/RainbowRun/IRainbowRunTrackerModel.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;

void PetCollectionBadge::OnCreated() {
    AbstractBadge::OnCreated();
    Services::Event()->AddEventHandler<LoadWorld>(this, &PetCollectionBadge::OnLoadWorld);
    // Hidden until the first LoadWorld event has been checked.
    Deactivate();
}

void PetCollectionBadge::OnLoadWorld() {
    if (CanShow())
        Activate();
    else
        Deactivate();
}

bool PetCollectionBadge::CanShow() {
    // Returns before subscribing, so a failed check adds no handler.
    if (!CostumeLookup::HasAnyPet() || !IRainbowRunTrackerModel::IsAnyActive())
        return false;
    handlers.Add<PetAwarded>(this, &PetCollectionBadge::ShowCollectionButton);
    return true;
}

void PetCollectionBadge::RemovePetAwardedHandler() { handlers.Remove(); }

void PetCollectionBadge::ShowCollectionButton() {
    RemovePetAwardedHandler();
    if (IRainbowRunTrackerModel::IsAnyActive())
        Host()->SetActive(true);
}

void PetCollectionBadge::Describe(TypeDescription<PetCollectionBadge> type) { type.Base<AbstractBadge>(); }
DESCRIBED_TYPE(PetCollectionBadge, "Tarrowby.PetCollectionBadge")

}
