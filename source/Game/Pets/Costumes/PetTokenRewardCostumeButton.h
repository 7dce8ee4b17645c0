#pragma once

#include "Game/Pets/Wardrobe/PetCostumeSimpleButton.h"
#include "Game/UI/Sprites/ImageExtensions.h"

namespace Tarrowby {

class WearableCollectionDefinition;

// Shows a piece of clothing, and whether the player owns it. A tap opens the pets' wardrobe on this piece. Has to be
// set up before it is bound.
class PetTokenRewardCostumeButton final : public Norvex::AbstractBindableComponent {
public:
    void Setup(WearableDefinition &newWearable, WardrobeModule &wardrobe, const CategorySprites &sprites);
    void Bind() override;
    void Unbind() override {}
    void HandleClick();

    static void Describe(TypeDescription<PetTokenRewardCostumeButton> type);

private:
    Ref<Image> backgroundImage;
    Ref<Image> wearableImage;
    // Shown only on clothes that the player owns.
    Ref<Image> bottomLipImage;
    Ref<Image> bottomLogoImage;

    Ref<WardrobeModule> wardrobeModule;
    Ref<WearableDefinition> wearable;
    Ref<WearableCollectionDefinition> wearableCollection;
    CategorySprites categorySprites;
    LatestSprite wearableSprite;
};

}
