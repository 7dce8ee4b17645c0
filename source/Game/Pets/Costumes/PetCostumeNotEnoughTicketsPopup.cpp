#include "Game/Pets/Costumes/PetCostumeNotEnoughTicketsPopup.h"

#include "Game/Pets/Wardrobe/PetCostumeSimpleButton.h"
#include "Game/Pets/Wardrobe/Wearables.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

bool PetCostumeNotEnoughTicketsPopup::Setup() {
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
    type.Base<BasePopup>()
        .Field<&PetCostumeNotEnoughTicketsPopup::backgroundImage>("backgroundImage")
        .Field<&PetCostumeNotEnoughTicketsPopup::wearableImage>("wearableImage")
        .Field<&PetCostumeNotEnoughTicketsPopup::bottomLipImage>("bottomLipImage")
        .Field<&PetCostumeNotEnoughTicketsPopup::bottomLogoImage>("bottomLogoImage");
}
DESCRIBED_TYPE(PetCostumeNotEnoughTicketsPopup, "Tarrowby.PetCostumeNotEnoughTicketsPopup")

}
