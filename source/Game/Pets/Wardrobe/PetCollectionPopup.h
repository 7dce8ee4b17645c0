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
    // Switches to the neighbouring pet, which then tries on the same clothes.
    void ShowNextPet() { ShowPetBeside(1); }
    void ShowPreviousPet() { ShowPetBeside(-1); }
    // Called by the button below the pet: buys the chosen clothes, puts them on or takes them off.
    void UseChosen();

    static void Describe(TypeDescription<PetCollectionPopup> type);

protected:
    bool Setup() override;
    void OnDestroyed() override;

private:
    using Purchaser = WearableSourcePurchaser<IPetAvatarManager>;

    // How the player can get the chosen clothes: `item` is the chosen garment or a whole collection, `source` the store
    // item or event that it comes from.
    struct Offer {
        const WearableSource *source = nullptr;
        Ref<Norvex::DataId> item;
    };

    void ShowPets();
    void ListPets();
    void ListCostumes();
    void ShowPetBeside(int32_t steps);
    // Opens the wardrobe of the pet, which tries on the wanted clothes, if any.
    void ShowWardrobe(PetDefinition &pet, const Ref<Norvex::DataId> &wanted = {});
    void OpenWhatIsAskedFor();
    // Scrolls so that the collection is the first one in view.
    void ScrollTo(const Ref<DataAsset> &collection) const;

    Tarrowby::Outfit *Outfit() const;
    void TryOn(Norvex::DataId &wearable);
    void StopTrying();
    void UpdateOffer();
    // Called when the player gets clothes, such as those whose payment came late.
    void OnNewWearable();
    bool OwnsChosen() const;
    bool WearsChosen() const;
    Offer FindOffer() const;
    // The key of the text that tells why the chosen clothes aren't for sale, such as the event that hands them out.
    std::string KeyOfEvent(const Offer &offer) const;
    void Buy(const Offer &offer);
    void OnBought(const Ref<Norvex::DataId> &bought);

    // Has the looks "pets" and "wardrobe".
    Ref<Norvex::Looks> screens;
    // Has the looks "filled" and "empty".
    Ref<Norvex::Looks> petList;
    Ref<Transform> petCards;
    Ref<PetCollectionCard> petCardTemplate;

    Ref<Norvex::RenderToSprite> petRenderer;
    Ref<Label> petNameText;
    // Only shown if the player has several pets.
    std::vector<Ref<SceneObject>> petArrows;
    Ref<Transform> costumes;
    // The template's first label shows the category's name.
    Ref<SceneObject> categoryTemplate;
    Ref<PetCostumeCollectionPanel> collectionTemplate;
    std::vector<CategorySprites> categorySprites;

    // Has the looks "hint", "wear", "coins", "money" and "event".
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
