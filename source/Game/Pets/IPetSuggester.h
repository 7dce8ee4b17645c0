#pragma once

#include "Game/Player/Avatars/AvatarModules.h"

// How the player chooses a pet on the card before a level.
namespace Tarrowby {

class PetDefinition;

// Lets the player pick a pet on the card before a level.
class IPetSelector {
public:
    virtual ~IPetSelector() = default;
    // Shows the suggested pets, best first, and selects the first. With hasPetUnlocked the only suggestion is a new
    // pet.
    virtual void InitializePetSelector(SelectionModule &module, const std::vector<Ref<PetDefinition>> &suggestions,
                                       bool hasPetUnlocked) = 0;
    virtual void Reset() = 0;
};

// A component on the card before a level, which suggests pets for that level.
class IPetSuggester {
public:
    virtual ~IPetSuggester() = default;
    // Fills the picker and returns true if the player is to choose. Otherwise selects the best pet, if any, and returns
    // false.
    virtual bool Suggest(IPetSelector *selector) const = 0;
};

}
