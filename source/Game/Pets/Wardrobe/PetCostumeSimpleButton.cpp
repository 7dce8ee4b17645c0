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
    Unbind();
    if (!wearable || !wardrobeModule)
        return;
    Show(wardrobeModule->Has(*wearable));
    wearableImage->Bind();
    Services::Event()->AddEventHandler<WearablePurchasedEvent>(this, &PetCostumeSimpleButton::OnPurchased);
}

void PetCostumeSimpleButton::Unbind() {
    if (const auto events = Services::Event())
        events->RemoveEventHandler<WearablePurchasedEvent>(this, &PetCostumeSimpleButton::OnPurchased);
}

void PetCostumeSimpleButton::OnPurchased(WearablePurchasedEvent &event) {
    if (wearable && event.WearablePurchased == wearable.Get())
        Show(true);
}

void PetCostumeSimpleButton::Show(bool isOwned) {
    bottomLipImage->SetEnabled(isOwned);
    bottomLogoImage->SetEnabled(isOwned);
    eyeImage->SetEnabled(!isOwned);
    if (!isOwned)
        return backgroundImage->SetSprite(sprites.ButtonDefaultBackground.Get());
    backgroundImage->SetSprite(sprites.ButtonOwnedBackground.Get());
    bottomLipImage->SetSprite(sprites.ButtonOwnedBottomLip.Get());
    bottomLogoImage->SetSprite(sprites.ButtonOwnedLogo.Get());
}

void CategorySprites::Describe(TypeDescription<CategorySprites> type) {
    type.Field<&CategorySprites::Category>("Category")
        .Field<&CategorySprites::GroupBackground>("GroupBackground")
        .Field<&CategorySprites::GroupHeaderBackground>("GroupHeaderBackground")
        .Field<&CategorySprites::ButtonDefaultBackground>("ButtonDefaultBackground")
        .Field<&CategorySprites::ButtonOwnedBackground>("ButtonOwnedBackground")
        .Field<&CategorySprites::ButtonLockedBottomLip>("ButtonLockedBottomLip")
        .Field<&CategorySprites::ButtonOwnedBottomLip>("ButtonOwnedBottomLip")
        .Field<&CategorySprites::ButtonLockedLogo>("ButtonLockedLogo")
        .Field<&CategorySprites::ButtonOwnedLogo>("ButtonOwnedLogo")
        .Field<&CategorySprites::ButtonDollarLogo>("ButtonDollarLogo");
}
void PetCostumeSimpleButton::Describe(TypeDescription<PetCostumeSimpleButton> type) {
    type.Base<AbstractBindableComponent>()
        .Field<&PetCostumeSimpleButton::backgroundImage>("backgroundImage")
        .Field<&PetCostumeSimpleButton::wearableImage>("wearableImage")
        .Field<&PetCostumeSimpleButton::bottomLipImage>("bottomLipImage")
        .Field<&PetCostumeSimpleButton::bottomLogoImage>("bottomLogoImage")
        .Field<&PetCostumeSimpleButton::eyeImage>("eyeImage");
}
DESCRIBED_TYPE(PetCostumeSimpleButton, "Tarrowby.PetCostumeSimpleButton")

}
