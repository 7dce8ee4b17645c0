#pragma once

#include "Game/Pets/IPetSelection.h"

#include "Hostside/Scene/Component.h"

namespace Tarrowby {

// Proposes pets for the level that is about to be played: one that is new in this level alone, else those that the
// level names before those that would help most.
class PetSuggester final : public Component, public IPetSuggester {
public:
    bool Suggest(IPetSelector *selector) const override;

    static void Describe(TypeDescription<PetSuggester> type);
};

}
