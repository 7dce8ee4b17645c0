#pragma once

#include "Game/Pets/PetDefinition.h"
#include "Game/Pets/Wardrobe/PetCostumeSimpleButton.h"
#include "Game/Pets/Wardrobe/WardrobeModule.h"

#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

// The parts of the pets' collection. Each is made from its template as often as it is needed.
namespace Tarrowby {

// The card of one pet. A tap opens the pet's wardrobe.
class PetCollectionCard final : public Component {
public:
    void Setup(const PetDefinition &pet, const Action &onChosen);
    static void Describe(TypeDescription<PetCollectionCard> type);

private:
    Ref<Image> portrait;
    Ref<Label> nameText;
    Ref<Button> button;
};

// One collection. A tap on its name chooses the whole collection, a tap on a piece only that piece.
class PetCostumeCollectionPanel final : public Component {
public:
    using Chosen = Delegate<void(Norvex::DataId &wearable)>;

    void Setup(WearableCollectionDefinition &newCollection, WardrobeModule &wardrobe, const CategorySprites &sprites,
               const std::shared_ptr<Norvex::SpriteLoader> &spriteLoader, const Chosen &onChosen);
    const WearableCollectionDefinition *Collection() const { return collection.Get(); }
    // Marks the chosen piece, or all pieces if `wearable` is the whole collection. Null removes the marks.
    void ShowChosen(const Norvex::DataId *wearable) const;

    static void Describe(TypeDescription<PetCostumeCollectionPanel> type);

private:
    Ref<Label> nameText;
    Ref<Image> background;
    Ref<Button> wholeButton;
    Ref<Transform> pieces;
    // The template must also have a Button, and a Looks component with the looks "plain" and "chosen".
    Ref<PetCostumeSimpleButton> pieceTemplate;

    Ref<WearableCollectionDefinition> collection;
};

}
