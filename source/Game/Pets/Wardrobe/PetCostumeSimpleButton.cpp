/*
 * Draws one wardrobe piece as owned or not owned and keeps that picture current while bound. Setup
 * hands over the piece, the wardrobe and the pictures, and has to come before Bind, which
 * otherwise returns early. Bind asks the wardrobe once; after that a purchase event switches the
 * look, until Unbind drops the handler.
 */
#include "Game/Pets/Wardrobe/PetCostumeSimpleButton.h"

#include "Game/Events/PetEvents.h"
#include "Game/Pets/Wardrobe/WardrobeModule.h"

#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

void PetCostumeSimpleButton::Setup(WearableDefinition &newWearable, WardrobeModule &wardrobe,
                                   const CategorySprites &categorySprites,
                                   const std::shared_ptr<Norvex::SpriteLoader> &spriteLoader) {
    wearable = &newWearable;
    wardrobeModule = &wardrobe;
    sprites = categorySprites;
    wearableImage->SpriteLoader = spriteLoader;
    wearableImage->Sprite = newWearable.uiSprite;
}

void PetCostumeSimpleButton::Bind() {
    // Dropping the old handler first keeps a second Bind from registering OnPurchased twice.
    Unbind();
    if (!wearable || !wardrobeModule)
        return;
    Show(wardrobeModule->Has(*wearable));
    wearableImage->Bind();
    handlers.Add<WearablePurchasedEvent>(this, &PetCostumeSimpleButton::OnPurchased);
}

// Leaves the piece and its pictures in place, so Bind can follow again without a new Setup.
void PetCostumeSimpleButton::Unbind() { handlers.Remove(); }

void PetCostumeSimpleButton::OnPurchased(WearablePurchasedEvent &event) {
    // The event may be about another piece, so the two are compared by identity. The null test
    // keeps a button without a piece from matching an event without one.
    if (wearable && event.WearablePurchased == wearable.Get())
        Show(true);
}

void PetCostumeSimpleButton::Show(bool isOwned) {
    bottomLipImage->SetEnabled(isOwned);
    bottomLogoImage->SetEnabled(isOwned);
    eyeImage->SetEnabled(!isOwned);
    // The lip and the logo are hidden in this state, so only the background needs a picture.
    if (!isOwned)
        return backgroundImage->SetSprite(sprites.ButtonDefaultBackground.Get());
    backgroundImage->SetSprite(sprites.ButtonOwnedBackground.Get());
    bottomLipImage->SetSprite(sprites.ButtonOwnedBottomLip.Get());
    bottomLogoImage->SetSprite(sprites.ButtonOwnedLogo.Get());
}

void CategorySprites::Describe(TypeDescription<CategorySprites> type) {
    using Self = CategorySprites;
    type.Fields<&Self::Category, &Self::GroupBackground, &Self::GroupHeaderBackground, &Self::ButtonDefaultBackground,
                &Self::ButtonOwnedBackground, &Self::ButtonLockedBottomLip, &Self::ButtonOwnedBottomLip,
                &Self::ButtonLockedLogo, &Self::ButtonOwnedLogo, &Self::ButtonDollarLogo>();
}
// Lists just the five image components. The piece, the wardrobe and the category's sprites are
// left out, since Setup supplies them.
void PetCostumeSimpleButton::Describe(TypeDescription<PetCostumeSimpleButton> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&PetCostumeSimpleButton::backgroundImage, &PetCostumeSimpleButton::wearableImage,
                &PetCostumeSimpleButton::bottomLipImage, &PetCostumeSimpleButton::bottomLogoImage,
                &PetCostumeSimpleButton::eyeImage>();
}
DESCRIBED_TYPE(PetCostumeSimpleButton, "Tarrowby.PetCostumeSimpleButton")

}
