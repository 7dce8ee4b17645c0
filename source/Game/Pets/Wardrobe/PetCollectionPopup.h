#pragma once

#include "Game/Pets/PetPopupConfigs.h"
#include "Game/Pets/Popups/RenderedPet.h"
#include "Game/Pets/Wardrobe/PetCollectionParts.h"
#include "Game/Pets/Wardrobe/WearableSourcePurchaser.h"
#include "Game/UI/BasePopup.h"

#include "Engine/UI/Controls/Looks.h"

namespace Tarrowby {

class Outfit;

// The player's pets, and the wardrobe of each. What he taps there is tried on, and can then be worn, taken off or
// bought. What is only tried on comes off again when he leaves.
class PetCollectionPopup final : public BasePopup<PetCollectionPopupConfig> {
public:
    void Display() override;
    void OnHideComplete() override;
    // In the wardrobe. It tries on the same.
    void ShowNextPet() { ShowPetBeside(1); }
    void ShowPreviousPet() { ShowPetBeside(-1); }
    // Does what the button below the pet says.
    void UseChosen();

    static void Describe(TypeDescription<PetCollectionPopup> type);

protected:
    bool Setup() override;
    void OnDestroyed() override;

private:
    using Purchaser = WearableSourcePurchaser<IPetAvatarManager>;

    // What can be had, and what is bought to have it: the piece, or the collection that it comes in.
    struct Offer {
        const WearableSource *source = nullptr;
        Ref<Norvex::DataId> item;
    };

    void ShowPets();
    void ListPets();
    void ListCostumes();
    void ShowPetBeside(int32_t steps);
    // The pet tries on what is wanted, if anything.
    void ShowWardrobe(PetDefinition &pet, const Ref<Norvex::DataId> &wanted = {});
    void OpenWhatIsAskedFor();
    // Where it stands first among what is seen.
    void ScrollTo(const Ref<DataAsset> &collection) const;

    Tarrowby::Outfit *Outfit() const;
    void TryOn(Norvex::DataId &wearable);
    void StopTrying();
    void UpdateOffer();
    // Such as one that he pays later.
    void OnNewWearable();
    bool OwnsChosen() const;
    bool WearsChosen() const;
    Offer FindOffer() const;
    // What to say of something that isn't for sale.
    std::string KeyOfEvent(const Offer &offer) const;
    void Buy(const Offer &offer);
    void OnBought(const Ref<Norvex::DataId> &bought);

    // "pets" and "wardrobe".
    Ref<Norvex::Looks> screens;
    // "filled" and "empty".
    Ref<Norvex::Looks> petList;
    Ref<Transform> petCards;
    Ref<PetCollectionCard> petCardTemplate;

    Ref<Norvex::RenderToSprite> petRenderer;
    Ref<Label> petNameText;
    // For who has more than one.
    std::vector<Ref<SceneObject>> petArrows;
    Ref<Transform> costumes;
    // Its first text is the name of the category.
    Ref<SceneObject> categoryTemplate;
    Ref<PetCostumeCollectionPanel> collectionTemplate;
    std::vector<CategorySprites> categorySprites;

    // "hint", "wear", "coins", "money" and "event".
    Ref<Norvex::Looks> offerLooks;
    Ref<Label> wearText;
    Ref<Label> coinsText;
    Ref<Label> moneyText;
    Ref<Label> eventText;

    Ref<PetDefinition> dressedPet;
    RenderedPet renderedPet;
    // A WearableDefinition or a WearableCollectionDefinition.
    Ref<Norvex::DataId> chosen;
    std::unique_ptr<Purchaser> purchaser;
    const std::shared_ptr<Norvex::SpriteLoader> spriteLoader = std::make_shared<Norvex::SpriteLoader>();
};

}
