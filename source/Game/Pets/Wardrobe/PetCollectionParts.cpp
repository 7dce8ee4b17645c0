/*
 * Fills the cards and panels of the pets' collection from their definitions, and reports taps
 * through the callbacks that Setup receives. A costume panel makes one button for each available
 * piece, and passes on the id of either the piece or the whole collection. ShowChosen later
 * compares the same ids to mark the buttons, so it relies on Setup having run.
 */
#include "Game/Pets/Wardrobe/PetCollectionParts.h"

#include "Engine/UI/Controls/Looks.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using Norvex::Services;

void PetCollectionCard::Setup(const PetDefinition &pet, const Action &onChosen) {
    portrait->SetSprite(pet.uiThumbNail.Get());
    nameText->SetText(Services::Translation()->Translate(pet.AvatarName));
    button->Clicked.Add(onChosen);
}

void PetCostumeCollectionPanel::Setup(WearableCollectionDefinition &newCollection, WardrobeModule &wardrobe,
                                      const CategorySprites &sprites,
                                      const std::shared_ptr<Norvex::SpriteLoader> &spriteLoader,
                                      const Chosen &onChosen) {
    collection = &newCollection;
    nameText->SetText(Services::Translation()->Translate(newCollection.nameKey));
    background->SetSprite(sprites.GroupBackground.Get());
    // The action keeps its own copy of `onChosen` and a Ref to the id, because it runs long after
    // Setup's arguments are gone. Only `choose` itself captures by reference, and it doesn't
    // outlive this call.
    const auto choose = [&](Norvex::DataId &wearable) {
        return Action(this, [onChosen, chosen = Ref<Norvex::DataId>(&wearable)] {
            if (chosen)
                onChosen(*chosen);
        });
    };
    wholeButton->Clicked.Add(choose(newCollection));
    for (const Ref<WearableDefinition> &wearable : newCollection.wearables) {
        // Pieces that aren't available get no button here, but they stay in the collection's own
        // list.
        if (!wearable || !wearable->available)
            continue;
        auto *piece = Instantiate(pieceTemplate, pieces.Get());
        piece->Host()->SetName(wearable->Name());
        piece->Setup(*wearable, wardrobe, sprites, spriteLoader);
        piece->Bind();
        piece->GetComponent<Button>()->Clicked.Add(choose(*wearable));
    }
}

void PetCostumeCollectionPanel::ShowChosen(const Norvex::DataId *wearable) const {
    for (const PetCostumeSimpleButton *piece : pieces->GetComponentsInChildren<PetCostumeSimpleButton>(true)) {
        // Ids are compared by address. In a collection of a hat and a coat, the hat's id marks
        // only the hat, the collection's id marks both, and null marks neither.
        const bool isChosen = wearable && (wearable == piece->Wearable() || wearable == collection.Get());
        piece->GetComponent<Norvex::Looks>()->Show(isChosen ? "chosen" : "plain");
    }
}

void PetCollectionCard::Describe(TypeDescription<PetCollectionCard> type) {
    type.Base<Component>()
        .Fields<&PetCollectionCard::portrait, &PetCollectionCard::nameText, &PetCollectionCard::button>();
}
void PetCostumeCollectionPanel::Describe(TypeDescription<PetCostumeCollectionPanel> type) {
    using Self = PetCostumeCollectionPanel;
    type.Base<Component>()
        .Fields<&Self::nameText, &Self::background, &Self::wholeButton, &Self::pieces, &Self::pieceTemplate>();
}
DESCRIBED_TYPE(PetCollectionCard, "Tarrowby.PetCollectionCard")
DESCRIBED_TYPE(PetCostumeCollectionPanel, "Tarrowby.PetCostumeCollectionPanel")

}
