/*
 * Fills the popup from its config: the garment's picture, and three sprites in the style of its
 * category. A part that the config doesn't bring is left as it is, and Setup succeeds all the
 * same.
 */
#include "Game/Pets/Costumes/PetCostumeNotEnoughTicketsPopup.h"

#include "Game/Pets/Wardrobe/PetCostumeSimpleButton.h"
#include "Game/Pets/Wardrobe/Wearables.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

bool PetCostumeNotEnoughTicketsPopup::Setup() {
    // The config holds the definition under a more general type, so the cast decides whether there
    // is a picture to load.
    if (const auto *wearable = dynamic_cast<const WearableDefinition *>(Config().WearableDefinition.Get()))
        wearableSprite.Load(wearableImage.Get(), wearable->uiSprite);
    if (const auto &sprites = Config().CategorySprites) {
        backgroundImage->SetSprite(sprites->ButtonOwnedBackground.Get());
        bottomLipImage->SetSprite(sprites->ButtonOwnedBottomLip.Get());
        bottomLogoImage->SetSprite(sprites->ButtonOwnedLogo.Get());
    }
    return true;
}

void PetCostumeNotEnoughTicketsPopup::Describe(TypeDescription<PetCostumeNotEnoughTicketsPopup> type) {
    using Self = PetCostumeNotEnoughTicketsPopup;
    type.Base<BasePopup>()
        .Fields<&Self::backgroundImage, &Self::wearableImage, &Self::bottomLipImage, &Self::bottomLogoImage>();
}
DESCRIBED_TYPE(PetCostumeNotEnoughTicketsPopup, "Tarrowby.PetCostumeNotEnoughTicketsPopup")

}
