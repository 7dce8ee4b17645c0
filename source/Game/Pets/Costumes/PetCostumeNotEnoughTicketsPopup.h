#pragma once

#include "Game/Pets/PetPopupConfigs.h"
#include "Game/UI/BasePopup.h"
#include "Game/UI/Sprites/ImageExtensions.h"

namespace Tarrowby {

// Shows the piece of clothing for which the player has too few tickets.
class PetCostumeNotEnoughTicketsPopup final : public BasePopup<PetCostumeNotEnoughTicketsPopupConfig> {
public:
    static void Describe(TypeDescription<PetCostumeNotEnoughTicketsPopup> type);

protected:
    bool Setup() override;

private:
    Ref<Image> backgroundImage;
    Ref<Image> wearableImage;
    Ref<Image> bottomLipImage;
    Ref<Image> bottomLogoImage;
    LatestSprite wearableSprite;
};

}
