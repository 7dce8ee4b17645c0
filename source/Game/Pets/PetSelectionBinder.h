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

// Pieces for screens on which pets are chosen. The card before a level uses the PetSelector instead.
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
        // It may be none.
        Ref<Button> interactButton;

        // While it is there, the buttons do something.
        Ref<AvatarView> petView;
        Ref<PetDefinition> chosenPet;
    };

    void Bind() override;
    void Unbind() override;
    // It comes at the level that the player has just reached.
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
    // Both go to the view of a pet: that of the best one, and that of the one that was tapped.
    Ref<Norvex::EventDefinition> recommendedEvent;
    Ref<Norvex::EventDefinition> clickEvent;
    // In place of the views' own.
    Ref<AnimatorController> petController;
    std::string randomSeedParameter = "random_seed";

    std::vector<Ref<AvatarDefinition>> pets;
    // Pets that were asked for by an earlier binding are not shown any more.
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

// A button in the level that tells a power of its tap, while the board takes input.
class PetPowersButton final : public Component {
public:
    void OnButton();

    static void Describe(TypeDescription<PetPowersButton> type);

private:
    Ref<Norvex::EventBroker> eventBroker;
    Ref<Norvex::EventDefinition> eventDefinition;
};

}
