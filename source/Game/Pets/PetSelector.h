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

// Shows one pet at a time, with a pip for each. A tap selects the next pet, which the player then takes into the level.
class PetSelector final : public Component, public IPetSelector {
public:
    // The tutorial about changing the pet. It is completed once the player has done so.
    static constexpr const char *NEW_PET_SELECTION_TUTORIAL_ID = "newPetSelectionTutorial";
    static constexpr const char *NEW_PET_UNLOCKED_TEXT = "new";
    static constexpr const char *PET_SELECTION_TUTORIAL_TEXT = "tap_to_change_pet";

    // The scene objects that show one pet.
    struct PetContainer {
        static void Describe(TypeDescription<PetContainer> type);

        // Shown while the pet is selected.
        Ref<SceneObject> containerObject;
        Ref<Image> associatedPipImage;
        Ref<SceneObject> suggestPetBadge;
        Ref<Label> nameText;
        Ref<Image> objectiveImage;
        // Shown until the pet's view is ready.
        Ref<SceneObject> loadingImage;
        // Draws the pet on an image.
        Ref<Norvex::RenderToSprite> renderToSpriteManager;

        Ref<Tarrowby::AvatarView> AvatarView;
        Ref<Tarrowby::PetDefinition> PetDefinition;
    };

    void InitializePetSelector(SelectionModule &module, const std::vector<Ref<PetDefinition>> &suggestions,
                               bool hasPetUnlocked) override;
    void CycleToNextPet();
    // Empties the picker, but keeps the pets' views for the next time.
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
    // The animator controller that the pets' views get in this picker, instead of their own.
    Ref<AnimatorController> petAvatarViewOverrideRuntimeController;
    std::vector<PetContainer> petContainers;

    // The views by the pets' names. Null while a view is being created.
    std::map<std::string, Ref<AvatarView>> instantiatedPetAvatarViews;
    int32_t availablePetsCount = 0;
    int32_t currentSelectedPetIndex = -1;
    // Holds the selected pet. Belongs to the manager of pets. Null while the picker is empty.
    SelectionModule *petSelectionModule = nullptr;
};

}
