#pragma once

#include "Game/Pets/IPetSuggester.h"

#include "Hostside/Scene/Component.h"

namespace Tarrowby {

// Proposes pets for the level that is about to be played: only the new pet if there is one, otherwise first those that
// the level names, then those that would help most.
class PetSuggester final : public Component, public IPetSuggester {
public:
    bool Suggest(IPetSelector *selector) const override;
    // Moves the pets with these names to the front, in the order of the names.
    static void MoveNamedToFront(std::vector<Ref<AvatarDefinition>> &avatars, const std::vector<std::string> &names);

    static void Describe(TypeDescription<PetSuggester> type);
};

}
