/*
 * Declares a button for one wearable, together with the set of pictures that its category
 * supplies. The images are described fields, while the piece, wardrobe and sprites arrive through
 * Setup, and the event handlers exist only between Bind and Unbind.
 */
#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Pictures/SpriteLoader.h"
#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

class WardrobeModule;
class WearableCategoryDefinition;
class WearableDefinition;
struct WearablePurchasedEvent;

// The pictures of one kind of clothes.
struct CategorySprites {
    static void Describe(TypeDescription<CategorySprites> type);

    Ref<WearableCategoryDefinition> Category;
    Ref<Sprite> GroupBackground;
    Ref<Sprite> GroupHeaderBackground;
    Ref<Sprite> ButtonDefaultBackground;
    Ref<Sprite> ButtonOwnedBackground;
    Ref<Sprite> ButtonLockedBottomLip;
    Ref<Sprite> ButtonOwnedBottomLip;
    Ref<Sprite> ButtonLockedLogo;
    Ref<Sprite> ButtonOwnedLogo;
    Ref<Sprite> ButtonDollarLogo;
};

// One piece to wear, and whether the player owns it. Updates itself when the piece is bought.
class PetCostumeSimpleButton final : public Norvex::AbstractBindableComponent {
public:
    void Setup(WearableDefinition &newWearable, WardrobeModule &wardrobe, const CategorySprites &categorySprites,
               const std::shared_ptr<Norvex::SpriteLoader> &spriteLoader);
    void Bind() override;
    void Unbind() override;

    // Null until Setup has run.
    WearableDefinition *Wearable() const { return wearable.Get(); }

    static void Describe(TypeDescription<PetCostumeSimpleButton> type);

private:
    void OnPurchased(WearablePurchasedEvent &event);
    // Sets all parts that differ between the two states, so it can be called repeatedly and in
    // either direction.
    void Show(bool isOwned);

    Ref<Image> backgroundImage;
    Ref<Norvex::ImageSpriteBindingComponent> wearableImage;
    Ref<Image> bottomLipImage;
    Ref<Image> bottomLogoImage;
    Ref<Image> eyeImage;

    Ref<WardrobeModule> wardrobeModule;
    Ref<WearableDefinition> wearable;
    // A copy, so the caller's CategorySprites needn't outlive Setup.
    CategorySprites sprites;
    // Filled by Bind and emptied by Unbind.
    Norvex::BusHandlers handlers;
};

}
