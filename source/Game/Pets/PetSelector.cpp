/*
 * Shows the suggested pets in a fixed set of containers, of which only the selected one is
 * visible, and reports each selection to the SelectionModule. SetupView fills the containers and
 * then selects the first. The views are created on demand and kept in a map by pet name, so a pet
 * that comes back needs no new one. A view that arrives late runs its container's setup again,
 * which draws the pet if it is selected by then. Reset empties the containers but leaves the map
 * alone.
 */
#include "Game/Pets/PetSelector.h"

#include "Game/Pets/Wardrobe/PetAvatarViewOutfitComponent.h"
#include "Game/Player/Tutorials.h"
#include "Game/Player/User.h"

#include "Engine/UI/Pictures/RenderToSprite.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// Needs a User with a Tutorials component, as neither is checked.
static Tutorials &TutorialsOfPlayer() { return *ServiceRef<User>()->GetComponent<Tutorials>(); }

void PetSelector::InitializePetSelector(SelectionModule &module, const std::vector<Ref<PetDefinition>> &suggestions,
                                        bool hasPetUnlocked) {
    // Stored first, because SetupView ends by selecting a pet and reports it to this module. The
    // module has to outlive its use here, until Reset or the next call replaces the pointer.
    petSelectionModule = &module;
    SetupView(suggestions, hasPetUnlocked);
}

void PetSelector::SetupView(const std::vector<Ref<PetDefinition>> &suggestions, bool hasPetUnlocked) {
    if (suggestions.empty())
        return Reset();
    // Limits the selectable indices to existing containers: five suggestions for three containers
    // give 3.
    availablePetsCount = int32_t(std::min(suggestions.size(), petContainers.size()));
    // With nothing selected, the loop below draws no pet, even one whose view is known. Drawing is
    // left to SelectPetSuggestion at the end.
    Deselect();
    for (size_t i = 0; i < petContainers.size(); ++i) {
        PetContainer &container = petContainers[i];
        const bool isUsed = i < suggestions.size();
        // A single pet gets no pip, since there is nothing to switch to.
        container.associatedPipImage->Host()->SetActive(isUsed && availablePetsCount > 1);
        if (!isUsed) {
            ResetPetContainer(container);
            continue;
        }
        container.associatedPipImage->SetColor(unselectedPetPipColor);
        SetupContainerForDefinition(container, suggestions[i], i == 0);
    }

    tutorialTooltip->SetActive(false);
    // A new pet takes precedence over the hint about tapping, which needs at least two pets and an
    // open tutorial.
    if (hasPetUnlocked)
        ShowTooltip(NEW_PET_UNLOCKED_TEXT);
    else if (availablePetsCount > 1 && !TutorialsOfPlayer().HasCompleted(NEW_PET_SELECTION_TUTORIAL_ID))
        ShowTooltip(PET_SELECTION_TUTORIAL_TEXT);
    // Comes last because it needs the count and the filled containers.
    SelectPetSuggestion(0);
}

void PetSelector::ShowTooltip(const char *textKey) {
    tutorialTooltipText->SetText(Services::Translation()->Translate(textKey));
    tutorialTooltip->SetActive(true);
}

// Runs when the picker is filled and again when the pet's view has arrived, so it must be
// repeatable for the same pet.
void PetSelector::SetupContainerForDefinition(PetContainer &container, const Ref<PetDefinition> &pet,
                                              bool isSuggestedPet) {
    // With only one pet there is nothing to suggest.
    container.suggestPetBadge->SetActive(isSuggestedPet && availablePetsCount > 1);
    if (!pet)
        return ResetPetContainer(container);
    container.nameText->SetText(Services::Translation()->Translate(pet->AvatarName));
    container.objectiveImage->SetSprite(pet->uiObjectiveThumbNail.Get());
    // Set before a view is requested, since OnViewCreated finds the container by this field.
    container.PetDefinition = pet;

    // A missing entry and a null one, for a view still being created, both lead to the loading
    // picture. The call below then starts only what isn't under way.
    const auto known = instantiatedPetAvatarViews.find(pet->Name());
    container.AvatarView = known == instantiatedPetAvatarViews.end() ? nullptr : known->second;
    container.loadingImage->SetActive(!container.AvatarView);
    if (!container.AvatarView)
        InstantiateAvatarViewForDefinitionAndRefresh(pet);
    else if (IsSelected(container))
        DrawPet(container);
}

// Called for the selected pet only: the others aren't drawn.
void PetSelector::DrawPet(const PetContainer &container) {
    // OnViewCreated leaves the view's object inactive, so it is switched on here before it is
    // drawn.
    container.AvatarView->Host()->SetActive(true);
    container.AvatarView->Show();
    container.AvatarView->DrawInto(*container.renderToSpriteManager);
    // The card binds only what is active when it opens, so a picture that is switched on later is bound here.
    if (container.containerObject->IsActiveInHierarchy())
        container.renderToSpriteManager->Bind();
    container.AvatarView->SetTrigger("wave");
}

void PetSelector::HidePet(const PetContainer &container) {
    // Detaches the view from the picture but keeps it in the container, so the pet can be drawn
    // again at once when it is next selected.
    container.renderToSpriteManager->SetSubjectInstance(nullptr, nullptr);
    container.containerObject->SetActive(false);
}

// Drops only the container's references. The view remains in the map for a later setup.
void PetSelector::ResetPetContainer(PetContainer &container) {
    container.nameText->SetText("");
    container.objectiveImage->SetSprite(nullptr);
    container.loadingImage->SetActive(true);
    container.AvatarView = nullptr;
    container.PetDefinition = nullptr;
}

// --- The views of pets ---

void PetSelector::InstantiateAvatarViewForDefinitionAndRefresh(const Ref<PetDefinition> &pet) {
    // The null entry marks the request as running. While it or a finished view is in the map,
    // emplace inserts nothing and no second view is created.
    const bool isNew = instantiatedPetAvatarViews.emplace(pet->Name(), nullptr).second;
    if (isNew)
        pet->InstantiateTemplateAndGetAvatarView(*GetTransform(),
                                                 {this, [this, pet](AvatarView *view) { OnViewCreated(pet, view); }});
}

void PetSelector::OnViewCreated(const Ref<PetDefinition> &pet, AvatarView *view) {
    if (!view) {
        // Without this the null entry would stay and block every later attempt to create the view.
        instantiatedPetAvatarViews.erase(pet->Name());
        return;
    }
    PetAvatarViewOutfitComponent::Dress(*view);
    if (petAvatarViewOverrideRuntimeController)
        view->SetRuntimeAnimatorController(petAvatarViewOverrideRuntimeController.Get());
    view->SetInteger("random_seed", NameHash(pet->Name()).value);
    // Has to precede the setup below, which reads the view from this map.
    instantiatedPetAvatarViews[pet->Name()] = view;

    view->Host()->SetActive(false);
    // The picker may have been filled with other pets in the meantime. Then no container matches,
    // and the view waits in the map, hidden.
    const auto container = std::ranges::find(petContainers, pet, &PetContainer::PetDefinition);
    if (container != petContainers.end())
        SetupContainerForDefinition(*container, pet, container == petContainers.begin());
}

// --- Choosing ---

bool PetSelector::IsSelected(const PetContainer &container) const {
    // Compares addresses, so the container must be the element of petContainers itself and not a
    // copy.
    return currentSelectedPetIndex >= 0 && &petContainers[size_t(currentSelectedPetIndex)] == &container;
}

void PetSelector::Deselect() {
    if (currentSelectedPetIndex < 0)
        return;
    // The index becomes -1 before the container is hidden, so a second call returns early.
    const PetContainer &former = petContainers[size_t(std::exchange(currentSelectedPetIndex, -1))];
    former.associatedPipImage->SetColor(unselectedPetPipColor);
    HidePet(former);
}

void PetSelector::SelectPetSuggestion(int32_t index) {
    // The upper limit is the number of pets, not of containers, so an empty container can't be
    // selected.
    if (index < 0 || index >= availablePetsCount)
        return;
    Deselect();
    currentSelectedPetIndex = index;
    const PetContainer &container = petContainers[size_t(index)];
    container.containerObject->SetActive(true);
    container.associatedPipImage->SetColor(selectedPetPipColor);
    // If the view is still missing, OnViewCreated draws the pet later, because the index is
    // already set.
    if (container.AvatarView)
        DrawPet(container);
    if (petSelectionModule && container.PetDefinition)
        petSelectionModule->SelectAvatar(container.PetDefinition);
}

void PetSelector::CycleToNextPet() {
    if (availablePetsCount < 2)
        return;
    // Wraps around: with three pets, index 2 leads to (2 + 1) % 3 = 0.
    SelectPetSuggestion((currentSelectedPetIndex + 1) % availablePetsCount);
    tutorialTooltip->SetActive(false);
    // Marked on each change, which keeps SetupView from showing the tapping hint again.
    TutorialsOfPlayer().MarkCompleted(NEW_PET_SELECTION_TUTORIAL_ID);
}

void PetSelector::Reset() {
    // With a count of 0, taps and selections have no effect until the picker is filled again.
    availablePetsCount = 0;
    Deselect();
    tutorialTooltip->SetActive(false);
    for (PetContainer &container : petContainers) {
        ResetPetContainer(container);
        container.containerObject->SetActive(false);
        container.associatedPipImage->Host()->SetActive(false);
    }
    petSelectionModule = nullptr;
}

// AvatarView and PetDefinition are left out, as they are set while the picker runs.
void PetSelector::PetContainer::Describe(TypeDescription<PetContainer> type) {
    type.Fields<&PetContainer::containerObject, &PetContainer::associatedPipImage, &PetContainer::suggestPetBadge,
                &PetContainer::nameText, &PetContainer::objectiveImage, &PetContainer::loadingImage,
                &PetContainer::renderToSpriteManager>();
}
// CycleToNextPet is the one method exposed through the description, and the map of views and the
// selection are not part of it.
void PetSelector::Describe(TypeDescription<PetSelector> type) {
    type.Base<Component>()
        .Interface<IPetSelector>()
        .Fields<&PetSelector::tutorialTooltipText, &PetSelector::tutorialTooltip, &PetSelector::selectedPetPipColor,
                &PetSelector::unselectedPetPipColor, &PetSelector::petAvatarViewOverrideRuntimeController,
                &PetSelector::petContainers>()
        .Methods<&PetSelector::CycleToNextPet>();
}
DESCRIBED_TYPE(PetSelector, "Tarrowby.PetSelector")

}
