/*
 * Controls the map's button for the collection of pets: whether it is shown, whether it carries
 * the mark for new clothes, and when a press opens the collection. OnCreated sets the mark and
 * subscribes to changes of clothes and costume settings, and Bind refreshes the visibility. A
 * press goes to PetCollectionDoor, whose event about cleared clothes comes back to OnNewWearable
 * and removes the mark.
 */
#include "Game/Pets/Popups/PetCollectionMapButton.h"

#include "Game/Events/PetEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Pets/Costumes/CostumeLookup.h"
#include "Game/Pets/PetAvatarManager.h"
#include "Game/RainbowRun/IRainbowRunTrackerModel.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/CanvasView.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

static bool HasNewWearables() {
    const WardrobeModule *wardrobe = WardrobeModule::Find();
    return wardrobe && wardrobe->HasNewlyUnlockedWearable();
}

// EnableCostumes is called on the concrete PetAvatarManager, hence the cast. A missing manager, or
// another implementation of the interface, counts as not allowing costumes.
static bool MayBeDressed() {
    const ServiceRef<IPetAvatarManager> pets;
    const auto *manager = pets ? dynamic_cast<const PetAvatarManager *>(&*pets) : nullptr;
    return manager && manager->EnableCostumes();
}

void PetCollectionMapButton::OnCreated() {
    AbstractBindableComponent::OnCreated();
    // Runs before the handlers are added: HasAnyPet may create the manager of pets, which sends a
    // PetEnableCostumeConfigChangedEvent at once.
    if (CostumeLookup::HasAnyPet())
        notificationObject->SetActive(HasNewWearables());
    // These two subscriptions aren't kept in the handlers member, so Unbind leaves them in place
    // and the mark and visibility still follow changes.
    Services::Event()->AddEventHandler<PetNewWearableStateChange>(this, &PetCollectionMapButton::OnNewWearable);
    Services::Event()->AddEventHandler<PetEnableCostumeConfigChangedEvent>(this,
                                                                           &PetCollectionMapButton::UpdateViewState);
}

void PetCollectionMapButton::Bind() {
    UpdateViewState();
    // Only a player without a pet needs this handler, because the first award is what reveals the
    // button.
    if (!CostumeLookup::HasAnyPet())
        handlers.Add<PetAwarded>(this, &PetCollectionMapButton::OnPetAwarded);
}

void PetCollectionMapButton::Unbind() { handlers.Remove(); }

void PetCollectionMapButton::UpdateViewState() {
    // All three conditions must hold: a player with a pet still sees no button while costumes are
    // off or a Rainbow Run is active.
    SetShown(MayBeDressed() && CostumeLookup::HasAnyPet() && !IRainbowRunTrackerModel::IsAnyActive());
}

void PetCollectionMapButton::SetShown(bool isShown) {
    if (isShown)
        collectionButtonView->ShowView();
    else
        collectionButtonView->HideView();
}

void PetCollectionMapButton::OnPetAwarded() {
    // One award is enough, so the subscription ends here and later awards don't call this method.
    handlers.Remove();
    SetShown(true);
}

// A press at any other time is dropped, not kept for later.
void PetCollectionMapButton::OpenCollectionPopup() {
    // Opens the collection only once the map waits for input. Before that, popups that greet the player would open over
    // it.
    if (!Services::Blockade()->IsBlocked(BlockadeType::Input) &&
        ServiceRef<IGameController>()->IsInState(GameControllerState::WAIT_FOR_INPUT_STATE))
        collection.Open();
}

void PetCollectionMapButton::OnNewWearable(PetNewWearableStateChange &change) {
    // An event without Cleared announces new clothes and turns the mark on.
    if (notificationObject)
        notificationObject->SetActive(!change.Cleared);
}

void PetCollectionMapButton::Describe(TypeDescription<PetCollectionMapButton> type) {
    // OpenCollectionPopup is listed because the button reaches it through the designers' wiring.
    type.Base<AbstractBindableComponent>()
        .Fields<&PetCollectionMapButton::collectionButtonView, &PetCollectionMapButton::notificationObject>()
        .Methods<&PetCollectionMapButton::OpenCollectionPopup>();
}
DESCRIBED_TYPE(PetCollectionMapButton, "Tarrowby.PetCollectionMapButton")

}
