#pragma once

#include "Game/Pets/IPetSuggester.h"
#include "Game/Pets/PetDefinition.h"

#include <map>

namespace Hostside {
class Image;
class Label;
}

namespace Norvex {
class RenderToSprite;
}

namespace Tarrowby {

class User;

// Shows one pet at a time, with a pip for each. A tap goes on to the next one, which then comes along into the level.
class PetSelector final : public Component, public IPetSelector {
public:
    // Of the player's record: he knows how to choose.
    static constexpr const char *NEW_PET_SELECTION_TUTORIAL_ID = "newPetSelectionTutorial";
    static constexpr const char *NEW_PET_UNLOCKED_TEXT = "new";
    static constexpr const char *PET_SELECTION_TUTORIAL_TEXT = "tap_to_change_pet";

    // The place of one pet.
    struct PetContainer {
        static void Describe(TypeDescription<PetContainer> type);

        // Shown while the pet is selected.
        Ref<SceneObject> containerObject;
        Ref<Image> associatedPipImage;
        Ref<SceneObject> suggestPetBadge;
        Ref<Label> nameText;
        Ref<Image> objectiveImage;
        // Until the pet can be seen.
        Ref<SceneObject> loadingImage;
        // With the image that it draws on.
        Ref<Norvex::RenderToSprite> renderToSpriteManager;

        Ref<Tarrowby::AvatarView> AvatarView;
        Ref<Tarrowby::PetDefinition> PetDefinition;
    };

    void InitializePetSelector(SelectionModule &module, const std::vector<Ref<PetDefinition>> &suggestions,
                               bool hasPetUnlocked) override;
    void CycleToNextPet();
    // The pets' views are kept for the next time.
    void Reset() override;

    static void Describe(TypeDescription<PetSelector> type);

private:
    void SetupView(const std::vector<Ref<PetDefinition>> &suggestions, bool hasPetUnlocked);
    void ShowTooltip(const char *textKey);
    void SetupContainerForDefinition(PetContainer &container, const Ref<PetDefinition> &pet, bool isSuggestedPet);
    void ResetPetContainer(PetContainer &container);
    void InstantiateAvatarViewForDefinitionAndRefresh(const Ref<PetDefinition> &pet);
    void OnViewCreated(const Ref<PetDefinition> &pet, AvatarView *view);
    void DrawPet(const PetContainer &container);
    void HidePet(const PetContainer &container);
    bool IsSelected(const PetContainer &container) const;
    void Deselect();
    void SelectPetSuggestion(int32_t index);

    Ref<Label> tutorialTooltipText;
    Ref<SceneObject> tutorialTooltip;
    Color selectedPetPipColor;
    Color unselectedPetPipColor;
    // In place of the views' own.
    Ref<AnimatorController> petAvatarViewOverrideRuntimeController;
    std::vector<PetContainer> petContainers;

    // By the names of their pets. Empty while it is being made.
    std::map<std::string, Ref<AvatarView>> instantiatedPetAvatarViews;
    int32_t availablePetsCount = 0;
    int32_t currentSelectedPetIndex = -1;
    // It lasts as long as the manager of pets. None while the picker is empty.
    SelectionModule *petSelectionModule = nullptr;
};

}
