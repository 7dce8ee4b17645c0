#pragma once

#include "Game/Player/Avatars/AvatarModules.h"

// How the card before a level has a pet chosen.
namespace Tarrowby {

class PetDefinition;

// The picker on that card.
class IPetSelector {
public:
    virtual ~IPetSelector() = default;
    // Shows the pets, the best first, and selects that one. With a new pet there is only that.
    virtual void InitializePetSelector(SelectionModule &module, const std::vector<Ref<PetDefinition>> &suggestions,
                                       bool hasPetUnlocked) = 0;
    virtual void Reset() = 0;
};

// A component beside the card, which knows the pets that fit the level.
class IPetSuggester {
public:
    virtual ~IPetSuggester() = default;
    // Fills the picker, and answers whether the player is to choose. Otherwise the best pet has been selected, if any.
    virtual bool Suggest(IPetSelector *selector) const = 0;
};

}
