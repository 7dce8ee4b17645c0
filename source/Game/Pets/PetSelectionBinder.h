#pragma once

#include "Game/Pets/PetDefinition.h"

#include "Engine/UI/Binding/ComponentBinder.h"

namespace Hostside {
class Button;
class CanvasGroup;
class Image;
class Label;
class RawImage;
}

namespace Norvex {
class EventBroker;
class EventDefinition;
class RenderToSprite;
}

// Components for screens on which pets are chosen. The card before a level uses the PetSelector instead.
namespace Tarrowby {

class SelectionModule;

// Shows the pets that suit the level side by side, each with a button of its own.
class PetSelectionBinder final : public Norvex::AbstractBindableComponent {
public:
    struct PetContainer {
        static void Describe(TypeDescription<PetContainer> type);

        Ref<SceneObject> root;
        Ref<Norvex::RenderToSprite> pet;
        Ref<RawImage> petRenderingRawImage;
        Ref<SceneObject> petLoadingImage;
        Ref<Image> objectiveImage;
        Ref<Button> playButton;
        // May be null.
        Ref<Button> interactButton;

        // The buttons do nothing while petView is null.
        Ref<AvatarView> petView;
        Ref<PetDefinition> chosenPet;
    };

    void Bind() override;
    void Unbind() override;
    // Whether the pet is unlocked at the level that the player has just reached.
    bool NewPet(const PetDefinition *pet) const;

    static void Describe(TypeDescription<PetSelectionBinder> type);

protected:
    void OnCreated() override;

private:
    void Tell(const PetContainer &container, const Ref<Norvex::EventDefinition> &event) const;
    void Choose(const PetContainer &container) const;
    void GatherPets();
    void MovePetsOfLevelToFront();
    bool MoveNewPetToFront();
    void ShowPet(PetContainer &container, bool canPlay, AvatarView *view);
    void DiscardViewOf(PetContainer &container);

    std::vector<PetContainer> _containerRoots;
    // Events that tell a pet's view that the pet is recommended, or was tapped.
    Ref<Norvex::EventDefinition> recommendedEvent;
    Ref<Norvex::EventDefinition> clickEvent;
    // The animator controller that the pets' views get on this screen, instead of their own.
    Ref<AnimatorController> petController;
    std::string randomSeedParameter = "random_seed";

    std::vector<Ref<AvatarDefinition>> pets;
    // Counts the bindings. Views that were requested by an earlier one are discarded.
    int32_t binding = 0;
};

// One pet with its name and picture.
class PetSelectorOption final : public Component {
public:
    void SetupPet(const AvatarDefinition &pet);
    void SetBadgeActive(bool isActive) { petBestBadge->SetActive(isActive); }
    void ShowPet(bool isShown);
    void Reset() {}

    static void Describe(TypeDescription<PetSelectorOption> type);

private:
    Ref<Norvex::RenderToSprite> petRender;
    Ref<RawImage> petRawImage;
    Ref<Image> petImage;
    Ref<Image> petGamePieceImage;
    Ref<Label> petNameText;
    Ref<SceneObject> petBestBadge;
    Ref<CanvasGroup> canvasGroup;
};

// A button in the level that passes a tap on to a power, while the board takes input.
class PetPowersButton final : public Component {
public:
    void OnButton();

    static void Describe(TypeDescription<PetPowersButton> type);

private:
    Ref<Norvex::EventBroker> eventBroker;
    Ref<Norvex::EventDefinition> eventDefinition;
};

}
