#pragma once

#include "Game/Pets/PetPopupConfigs.h"
#include "Game/Pets/Popups/RenderedPet.h"
#include "Game/Tutorials/FtuePopupConfigs.h"
#include "Game/UI/BasePopup.h"

#include "BoardPowers/IPower.h"

#include "Engine/Services/BusHandlers.h"

namespace Hostside {
class CanvasGroup;
class Image;
class Label;
}
namespace Norvex {
class SlicedFilledImage;
class Tweener;
class View;
}

// The popups that introduce a pet: on the map when the player has got it, and in the first level into which he takes
// it.
namespace Tarrowby {

// A new pet says hello, and jumps when the popup closes. By default it is the pet that was unlocked last.
class PetsNewPetMapFtuePopup final : public BasePopup<PetMapFtuePopupConfig> {
public:
    static constexpr std::string_view BLURB_TEXT_KEY = "pet_ftue_text";
    static constexpr std::string_view BUTTON_TEXT_KEY = "pet_ftue_button_text";

    Label *BlurbTextElement() const { return m_BlurbTextElement.Get(); }
    Label *ButtonTextElement() const { return m_ButtonTextElement.Get(); }
    Norvex::RenderToSprite *PetRenderer() const { return m_PetRenderer.Get(); }
    AvatarView *PetView() const { return pet.View(); }

    void Display() override;
    void Close() override;
    void OnHideComplete() override;

    static void Describe(TypeDescription<PetsNewPetMapFtuePopup> type);

protected:
    bool Setup() override;

private:
    Ref<Label> m_BlurbTextElement;
    Ref<Label> m_ButtonTextElement;
    Ref<Norvex::RenderToSprite> m_PetRenderer;

    Ref<PetDefinition> petDefinition;
    RenderedPet pet;
};

// Introduces a pet on the map. All that it shows is in its template.
class PetMapFtuePopup final : public BasePopup<PetMapFtuePopupConfig> {
public:
    static void Describe(TypeDescription<PetMapFtuePopup> type);

protected:
    bool Setup() override;
};

// A step of a tutorial. Shows the pet, how far it is charged, and what charges it. Then the pet flies to its place
// beside the board, and the tutorial goes on.
class PetBoardFtuePopup final : public BasePopup<PetBoardFtuePopupConfig> {
public:
    void Display() override;
    void OnHideComplete() override;
    // Lets the pet fly to its place. Called by a button in the popup's template.
    void TweenPowerView();

    static void Describe(TypeDescription<PetBoardFtuePopup> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;
    bool Setup() override;

private:
    void ShowPower();
    // Called when the pet has reached its place, or if it can't fly there.
    void OnArrival();
    void ForgetPet();

    Ref<CanvasGroup> petViewCanvasGroup;
    Ref<Norvex::RenderToSprite> petRenderer;
    Ref<Norvex::SlicedFilledImage> progressBar;
    Ref<Image> objectiveIcon;
    Ref<Norvex::Tweener> powerViewTweener;
    Ref<BoardPowers::PowerViewId> petPowerMainViewId;
    Ref<BoardPowers::PowerGroupId> petPowerGroupId;

    Ref<PetDefinition> currentAvatarDefinition;
    RenderedPet pet;
    Ref<Norvex::View> petPowerMainView;
    Vector3 initialTweenerPos;
    // Whether the tutorial still waits for the pet's arrival.
    bool isToArrive = false;
};

// Tells the player that the pet is charged. Closes when any power is used.
class PetChargedFtuePopup final : public BasePopup<PetChargedFtuePopupConfig> {
public:
    void BindComponents() override;
    void UnbindComponents() override;

    static void Describe(TypeDescription<PetChargedFtuePopup> type);

protected:
    bool Setup() override;

private:
    void OnPowerActivated() { Close(); }

    Ref<Label> text;
    // The key of the text, which has a placeholder for the pet's name.
    std::string stringKey;
    Norvex::BusHandlers handlers;
};

// Whether the popup's configuration names a pet. Without one the popup doesn't open, and the code that waits for its
// end goes on.
bool HasPet(const Ref<DataAsset> &avatar);

}
