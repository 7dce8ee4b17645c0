/*
 * Defines yes-or-no conditions about the player's pets, the pet token events and the wardrobe.
 * Those about unlocked pets share FindPetUnlocks, and each looks up the current state anew when it
 * is evaluated.
 */
#include "Game/EventKit/EventValidators.h"
#include "Game/Pets/PetModules.h"
#include "Game/Pets/Wardrobe/WardrobeModule.h"

namespace Tarrowby {

using namespace Norvex;

// Null if either the service or its module is absent. Callers test the result before they use it,
// and the conditions that need it then don't hold.
static const PetUnlockModule *FindPetUnlocks() {
    const auto pets = FindService<IPetAvatarManager>();
    return pets ? pets->GetModule<PetUnlockModule>() : nullptr;
}

RULE_VALIDATOR(PetUnlockedValidator, PlainRule, ) { return FindPetUnlocks() && FindPetUnlocks()->IsAnyPetUnlocked(); }

// Holds while the player has no pet, and also if the game has none.
RULE_VALIDATOR(WelcomeFeaturedPetsLockedValidator, PlainRule, ) { return !PetUnlockedValidator::Holds(); }

RULE_VALIDATOR(WelcomeFeaturedPetsTokenValidator, PlainRule, ) {
    // One active event is enough, even beside inactive ones. With no events at all the condition
    // doesn't hold.
    return std::ranges::any_of(FindEvents<IPetsTokenQuestModel>(),
                               [](const IEventModel *model) { return model->IsActive(); });
}

RULE_VALIDATOR(PetClaimSequencedPopupValidator, PlainRule, ) {
    return FindPetUnlocks() && FindPetUnlocks()->CanUnlockPet(PlayersUnlockedLevel());
}

// Holds while the player lacks some of the collection's clothes.
class PetCollectionAvailableValidator final : public AssetValidator {
public:
    bool IsValid() override {
        const WardrobeModule *wardrobe = WardrobeModule::Find();
        const auto *collection = wardrobe ? wardrobe->GetCollection(collectionId) : nullptr;
        // An id that matches no collection makes the condition fail, just as a collection that the
        // player already has does.
        return collection && !wardrobe->Has(*collection);
    }

    static void Describe(TypeDescription<PetCollectionAvailableValidator> type) {
        type.Base<AssetValidator>().Fields<&PetCollectionAvailableValidator::collectionId>();
    }

private:
    std::string collectionId;
};
DESCRIBED_TYPE(PetCollectionAvailableValidator, "Tarrowby.PetCollectionAvailableValidator")

}
