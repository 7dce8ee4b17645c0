/*
 * Shows one piece of clothing in the look of its category and opens the wardrobe on it when
 * tapped. Setup stores the piece, the wardrobe and the sprites and loads the picture; Bind then
 * chooses the look by asking the wardrobe about ownership. A change of ownership shows only after
 * another Bind.
 */
#include "Game/Pets/Costumes/PetTokenRewardCostumeButton.h"

#include "Game/Pets/Costumes/PetShop.h"
#include "Game/Pets/Wardrobe/WardrobeModule.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void PetTokenRewardCostumeButton::Setup(WearableDefinition &newWearable, WardrobeModule &wardrobe,
                                        const CategorySprites &sprites) {
    wearable = &newWearable;
    wardrobeModule = &wardrobe;
    categorySprites = sprites;
    // Looked up once here and kept for HandleClick.
    wearableCollection = wardrobe.GetCollectionFromWearable(newWearable);
    wearableSprite.Load(wearableImage.Get(), newWearable.uiSprite);
}

void PetTokenRewardCostumeButton::Bind() {
    // Before Setup there is nothing to ask about, so the images stay as they are.
    if (!wearable || !wardrobeModule)
        return;
    const bool isOwned = wardrobeModule->Has(*wearable);
    // Set in both cases, so that binding again also hides what an earlier Bind has shown.
    bottomLipImage->SetEnabled(isOwned);
    bottomLogoImage->SetEnabled(isOwned);
    if (!isOwned)
        return backgroundImage->SetSprite(categorySprites.ButtonDefaultBackground.Get());
    backgroundImage->SetSprite(categorySprites.ButtonOwnedBackground.Get());
    bottomLipImage->SetSprite(categorySprites.ButtonOwnedBottomLip.Get());
    bottomLogoImage->SetSprite(categorySprites.ButtonOwnedLogo.Get());
}

void PetTokenRewardCostumeButton::HandleClick() {
    // Passes just this one piece, together with its collection and category for the wardrobe.
    if (wearable)
        PetShop::OpenWardrobe(wearableCollection, categorySprites.Category, {wearable});
}

void PetTokenRewardCostumeButton::Describe(TypeDescription<PetTokenRewardCostumeButton> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&PetTokenRewardCostumeButton::backgroundImage, &PetTokenRewardCostumeButton::wearableImage,
                &PetTokenRewardCostumeButton::bottomLipImage, &PetTokenRewardCostumeButton::bottomLogoImage>()
        .Methods<&PetTokenRewardCostumeButton::HandleClick>();
}
DESCRIBED_TYPE(PetTokenRewardCostumeButton, "Tarrowby.PetTokenRewardCostumeButton")

}
