/*
 * Fills a row of containers with the pets suggested for the current level and hands the tapped one
 * to the SelectionModule. Bind builds the list, reorders it twice and requests a view for each
 * container it can fill. The views arrive through callbacks, and ShowPet completes a container
 * only then. The binding counter ties each callback to the Bind that asked for it, so a late view
 * can't end up in a container that has since been given another pet. The file also holds two small
 * components, for a pet's name and picture and for a power button.
 */
#include "Game/Pets/PetSelectionBinder.h"

#include "Game/Levels/LevelDataPayload.h"
#include "Game/Map/Worlds/IIslandManager.h"
#include "Game/Map/Worlds/IWorld.h"
#include "Game/Pets/PetLevelSuggestionModule.h"
#include "Game/Pets/PetModules.h"
#include "Game/Pets/PetSuggester.h"
#include "Game/Pets/Wardrobe/PetAvatarViewOutfitComponent.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/Player/Worlds/RainbowRunLevelUtil.h"
#include "Game/UI/Controls/ButtonStateController.h"

#include "Engine/Services/EventBroker.h"
#include "Engine/UI/Pictures/RenderToSprite.h"
#include "Engine/UI/Tutorials/TutorialDefinition.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Text/Label.h"
#include "MatchGame/Presentation/Input/InputController.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

static ILevelProgressionManager *FindProgressionForPets() {
    const ServiceRef<User> user;
    return user ? user->GetComponent<ILevelProgressionManager>() : nullptr;
}

static SelectionModule *FindPetSelection() {
    const ServiceRef<IPetAvatarManager> manager;
    return manager ? manager->GetModule<SelectionModule>() : nullptr;
}

void PetSelectionBinder::OnCreated() {
    AbstractBindableComponent::OnCreated();
    // The handlers capture the index and look the container up on each click, so they see the view
    // and pet of the latest binding. They are added once here, not in Bind, which can run
    // repeatedly and would stack them.
    for (size_t i = 0; i < _containerRoots.size(); ++i) {
        const PetContainer &container = _containerRoots[i];
        container.playButton->Clicked.Add({this, [this, i] { Choose(_containerRoots[i]); }});
        // Unlike the play button, this one only sends the click event to the pet's view and
        // selects nothing.
        if (container.interactButton)
            container.interactButton->Clicked.Add({this, [this, i] { Tell(_containerRoots[i], clickEvent); }});
    }
}

// The broker sits on the pet's view, so an event can reach it only after ShowPet has stored the
// view. Without a view, a broker or an event nothing happens.
void PetSelectionBinder::Tell(const PetContainer &container, const Ref<Norvex::EventDefinition> &event) const {
    auto *broker = container.petView ? container.petView->GetComponent<Norvex::EventBroker>() : nullptr;
    if (broker && event)
        broker->HandleEvent(*event);
}

void PetSelectionBinder::Choose(const PetContainer &container) const {
    if (!container.petView)
        return;
    Tell(container, clickEvent);
    if (SelectionModule *selection = FindPetSelection())
        selection->SelectAvatar(container.chosenPet);
}

void PetSelectionBinder::Bind() {
    if (!Host()->IsActiveInHierarchy())
        return;
    // From here on, callbacks of earlier bindings no longer match and dispose of their views.
    ++binding;
    GatherPets();
    // The order matters: the new pet is moved last and so comes before the pets that the level
    // names.
    MovePetsOfLevelToFront();
    const bool isNewPetBinding = MoveNewPetToFront();

    for (size_t i = 0; i < _containerRoots.size(); ++i) {
        PetContainer &container = _containerRoots[i];
        // The view of the previous binding goes first, even if the container stays empty this
        // time.
        DiscardViewOf(container);
        // Containers beyond the end of the list get null and are hidden. With two pets and three
        // containers, the third is switched off. Pets beyond the last container are not shown.
        const auto pet = i < pets.size() ? DynamicCast<PetDefinition>(pets[i]) : nullptr;
        container.root->SetActive(bool(pet));
        if (!pet)
            continue;
        container.petRenderingRawImage->SetEnabled(false);
        container.petLoadingImage->SetActive(true);
        // Set before the view is requested, because ShowPet reads the pet from the container.
        container.chosenPet = pet;
        // The counter is captured by value as asked, while binding is read when the callback runs.
        // If a new pet leads the row, only container 0 can be played, otherwise all that get a
        // view.
        const auto onCreated = [this, i, pet, isNewPetBinding, asked = binding](AvatarView *view) {
            if (asked == binding)
                ShowPet(_containerRoots[i], !isNewPetBinding || i == 0, view);
            else if (view)
                view->Dispose();
        };
        pet->InstantiateTemplateAndGetAvatarView(*GetTransform(), {this, onCreated});
    }
}

void PetSelectionBinder::GatherPets() {
    // Cleared before the services are checked, so a missing one leaves the list empty and Bind
    // hides all containers.
    pets.clear();
    const ServiceRef<IPetAvatarManager> manager;
    const ServiceRef<ILevelDataPayload> level;
    auto *suggestions = manager ? manager->GetModule<PetLevelSuggestionModule>() : nullptr;
    if (!suggestions || !level)
        return;
    const ServiceRef<IIslandManager> islands;
    const AbstractWorld *world = islands ? islands->CurrentIsland() : nullptr;
    // Without an island manager or a current island, the level number is used as it is.
    const bool isRainbowRun = world && world->Type() == WorldType::RAINBOW_RUN;
    const int32_t levelId =
        isRainbowRun ? RainbowRunLevelUtil::GetRealLevelId(level->CurrentLevel()) : level->CurrentLevel();
    suggestions->GetSuggested(pets, *level, levelId, true);
}

void PetSelectionBinder::MovePetsOfLevelToFront() {
    const ServiceRef<ILevelDataPayload> level;
    if (const LevelDefinition *definition = level ? level->GetLevelDefinition() : nullptr)
        PetSuggester::MoveNamedToFront(pets, definition->modelPrototype.petsOverride);
}

// Puts the first pet in front that was unlocked at the current level and whose tutorial is not
// completed yet. Returns whether there was one, which makes Bind lock the other play buttons. A
// pet without a tutorial never counts as new here.
bool PetSelectionBinder::MoveNewPetToFront() {
    const ServiceRef<User> user;
    const ServiceRef<Norvex::ITutorialManager> tutorials;
    const auto *progression = FindProgressionForPets();
    const auto *unlocks = user ? user->GetModule<AvatarUnlockStorage>() : nullptr;
    if (!progression || !tutorials || !unlocks)
        return false;
    const auto isNew = [&](const Ref<AvatarDefinition> &avatar) {
        const auto *pet = dynamic_cast<const PetDefinition *>(avatar.Get());
        return pet && pet->tutorial && !tutorials->HasCompleted(pet->tutorial->Name()) &&
               unlocks->GetAvatarUnlockLevel(*pet) == progression->CurrentLevel();
    };
    const auto found = std::ranges::find_if(pets, isNew);
    if (found == pets.end())
        return false;
    // Keeps the order of the others: with the new pet C, the list A, B, C becomes C, A, B.
    std::rotate(pets.begin(), found, found + 1);
    return true;
}

// Completes a container once its view has arrived. If the view is null, the loading picture stays
// and the play button selects nothing, as petView is still null.
void PetSelectionBinder::ShowPet(PetContainer &container, bool canPlay, AvatarView *view) {
    if (!view)
        return;
    // Must come before Tell further down, which finds the event broker through petView.
    container.petView = view;
    container.petRenderingRawImage->SetEnabled(true);
    container.petLoadingImage->SetActive(false);
    PetAvatarViewOutfitComponent::Dress(*view);
    view->DrawInto(*container.pet);
    // The controller is replaced before the seed and the trigger are set, so both go to the
    // controller that the view keeps.
    if (petController)
        view->SetRuntimeAnimatorController(petController.Get());
    // The seed comes from the name, so a pet gets the same one each time it is shown.
    if (!randomSeedParameter.empty())
        view->SetInteger(randomSeedParameter, NameHash(container.chosenPet->Name()).value);

    // Only the first container is recommended, which after the reordering holds the new pet or one
    // that the level names, if there are any.
    if (&container == &_containerRoots.front())
        Tell(container, recommendedEvent);
    container.objectiveImage->SetSprite(container.chosenPet->uiObjectiveThumbNail.Get());
    view->SetTrigger("wave");

    container.playButton->SetInteractable(canPlay);
    if (auto *states = container.playButton->GetComponent<ButtonStateController>())
        states->SetInteractable(canPlay);
}

void PetSelectionBinder::DiscardViewOf(PetContainer &container) {
    if (!container.petView)
        return;
    // The picture lets go of the view before it is disposed of, so it doesn't keep drawing a view
    // that is gone.
    container.pet->SetSubjectInstance(nullptr, nullptr);
    // petView is already null while Dispose runs. chosenPet stays until the next Bind replaces it.
    std::exchange(container.petView, nullptr)->Dispose();
}

void PetSelectionBinder::Unbind() {
    // Views that are still being created would otherwise pass the check in Bind and fill
    // containers that are no longer bound.
    ++binding;
    for (PetContainer &container : _containerRoots)
        DiscardViewOf(container);
    pets.clear();
}

// Compares the pet's own UnlockLevel with UnlockedLevel, whereas MoveNewPetToFront compares the
// stored unlock level with CurrentLevel. The two can therefore differ. A null pet is not new.
bool PetSelectionBinder::NewPet(const PetDefinition *pet) const {
    const auto *progression = FindProgressionForPets();
    return pet && progression && pet->UnlockLevel() == progression->UnlockedLevel();
}

// --- Pet options and powers ---

void PetSelectorOption::SetupPet(const AvatarDefinition &pet) {
    petNameText->SetText(pet.AvatarName);
    petImage->SetSprite(pet.uiThumbNail.Get());
}

// Changes only the opacity, so the object stays active while it can't be seen.
void PetSelectorOption::ShowPet(bool isShown) { canvasGroup->SetAlpha(isShown ? 1 : 0); }

void PetPowersButton::OnButton() {
    const ServiceRef<MatchGame::IInputControllerService> input;
    // The tap is dropped, not kept for later, if the input state can't be set at that moment.
    if (input && input->InputController().CanSetInputState() && eventDefinition && eventBroker)
        eventBroker->HandleEvent(*eventDefinition);
}

// --- Descriptions ---

void PetSelectionBinder::PetContainer::Describe(TypeDescription<PetContainer> type) {
    type.Fields<&PetContainer::root, &PetContainer::pet, &PetContainer::petRenderingRawImage,
                &PetContainer::petLoadingImage, &PetContainer::objectiveImage, &PetContainer::playButton,
                &PetContainer::interactButton>();
}
void PetSelectionBinder::Describe(TypeDescription<PetSelectionBinder> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&PetSelectionBinder::_containerRoots, &PetSelectionBinder::recommendedEvent,
                &PetSelectionBinder::clickEvent, &PetSelectionBinder::petController,
                &PetSelectionBinder::randomSeedParameter>();
}
void PetSelectorOption::Describe(TypeDescription<PetSelectorOption> type) {
    type.Base<Component>()
        .Fields<&PetSelectorOption::petRender, &PetSelectorOption::petRawImage, &PetSelectorOption::petImage,
                &PetSelectorOption::petGamePieceImage, &PetSelectorOption::petNameText,
                &PetSelectorOption::petBestBadge, &PetSelectorOption::canvasGroup>();
}
void PetPowersButton::Describe(TypeDescription<PetPowersButton> type) {
    using Self = PetPowersButton;
    type.Base<Component>().Fields<&Self::eventBroker, &Self::eventDefinition>().Methods<&Self::OnButton>();
}
DESCRIBED_TYPE(PetSelectionBinder, "Tarrowby.PetSelectionBinder")
DESCRIBED_TYPE(PetSelectorOption, "Tarrowby.PetSelectorOption")
DESCRIBED_TYPE(PetPowersButton, "Tarrowby.PetPowersButton")

}
