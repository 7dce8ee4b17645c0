#include "Game/Pets/PetCollectionBadge.h"

#include "Game/Events/MapEvents.h"
#include "Game/Events/PetEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Pets/Costumes/CostumeLookup.h"
#include "Game/Pets/Wardrobe/WardrobeModule.h"
#include "Game/RainbowRun/IRainbowRunTrackerModel.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;

static bool IsRunTracked() {
    const ServiceRef<IAchievementModelManager> achievements;
    const auto tracker = achievements ? achievements->GetFirst<IRainbowRunTrackerModel>() : nullptr;
    return tracker && tracker->IsActive();
}

void PetCollectionBadge::OnCreated() {
    AbstractBadge::OnCreated();
    Services::Event()->AddEventHandler<LoadWorld>(this, &PetCollectionBadge::OnLoadWorld);
    Deactivate();
}

void PetCollectionBadge::OnLoadWorld() {
    if (CanShow())
        Activate();
    else
        Deactivate();
}

bool PetCollectionBadge::CanShow() {
    if (!CostumeLookup::HasAnyPet() || !IsRunTracked())
        return false;
    handlers.Add<PetAwarded>(this, &PetCollectionBadge::ShowCollectionButton);
    return true;
}

void PetCollectionBadge::RemovePetAwardedHandler() { handlers.Remove(); }

void PetCollectionBadge::ShowCollectionButton() {
    RemovePetAwardedHandler();
    if (IsRunTracked())
        Host()->SetActive(true);
}

void PetCollectionBadge::OpenCollectionPopup() {
    ServiceRef<IGameController>()->StateAnimator().SetTrigger(GameControllerState::PET_COLLECTION);
    popup.Begin(petCollectionPopupConfig, {this, [this](bool) { OnPopupGone(); }});
    if (!Services::Popup()->DisplayImmediate(petCollectionPopupConfig))
        OnPopupGone();

    if (CostumeLookup::HasAnyPet()) {
        if (WardrobeModule *wardrobe = WardrobeModule::Find())
            wardrobe->ClearNewlyUnlockedWearables();
        PetNewWearableStateChange change;
        change.Cleared = true;
        Services::Event()->Dispatch(change);
    }
    LoadingEvent loading;
    loading.LoadingEventName = "MapScene";
    Services::Event()->Dispatch(loading);
}

void PetCollectionBadge::OnPopupGone() {
    popup.Cancel();
    ServiceRef<IGameController>()->StateAnimator().SetTrigger(GameControllerState::PET_COLLECTION_COMPLETE);
}

void PetCollectionBadge::Describe(TypeDescription<PetCollectionBadge> type) { type.Base<AbstractBadge>(); }
DESCRIBED_TYPE(PetCollectionBadge, "Tarrowby.PetCollectionBadge")

}
