#pragma once

#include "Game/Pets/PetDefinition.h"
#include "Game/Pets/Wardrobe/PetCostumeSimpleButton.h"
#include "Game/Pets/Wardrobe/WardrobeModule.h"

#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

// What the collection of pets is put together from. Each is made from its template as often as it is needed.
namespace Tarrowby {

// One pet, to be dressed.
class PetCollectionCard final : public Component {
public:
    void Setup(const PetDefinition &pet, const Action &onChosen);
    static void Describe(TypeDescription<PetCollectionCard> type);

private:
    Ref<Image> portrait;
    Ref<Label> nameText;
    Ref<Button> button;
};

// One collection: a tap on its name chooses all of it, one on a piece that piece.
class PetCostumeCollectionPanel final : public Component {
public:
    using Chosen = Delegate<void(Norvex::DataId &wearable)>;

    void Setup(WearableCollectionDefinition &newCollection, WardrobeModule &wardrobe, const CategorySprites &sprites,
               const std::shared_ptr<Norvex::SpriteLoader> &spriteLoader, const Chosen &onChosen);
    const WearableCollectionDefinition *Collection() const { return collection.Get(); }
    // Marks the piece, or all of the collection. None takes the marks away.
    void ShowChosen(const Norvex::DataId *wearable) const;

    static void Describe(TypeDescription<PetCostumeCollectionPanel> type);

private:
    Ref<Label> nameText;
    Ref<Image> background;
    Ref<Button> wholeButton;
    Ref<Transform> pieces;
    // With a button beside it, and Looks for "plain" and "chosen".
    Ref<PetCostumeSimpleButton> pieceTemplate;

    Ref<WearableCollectionDefinition> collection;
};

}
