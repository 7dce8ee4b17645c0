#pragma once

#include "Game/Pets/IPetSuggester.h"

#include "Hostside/Scene/Component.h"

namespace Tarrowby {

// Proposes pets for the level that is about to be played: one that is new in this level alone, else those that the
// level names before those that would help most.
class PetSuggester final : public Component, public IPetSuggester {
public:
    bool Suggest(IPetSelector *selector) const override;
    // In the order of the names.
    static void MoveNamedToFront(std::vector<Ref<AvatarDefinition>> &avatars, const std::vector<std::string> &names);

    static void Describe(TypeDescription<PetSuggester> type);
};

}
