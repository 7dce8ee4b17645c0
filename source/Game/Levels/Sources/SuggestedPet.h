#pragma once

#include "Foundation/Asset.h"

#include <vector>

namespace Tarrowby {

// A list of the pets that would help in a level, as the level editor has found them.
struct SuggestedPet {
    struct PetData {
        static void Describe(TypeDescription<PetData> type);

        float score = 0;
        float levelSuggestionScore = 0;
        Ref<DataAsset> definition;
    };

    // Puts the highest score first.
    void Sort();
    static void Describe(TypeDescription<SuggestedPet> type);

    std::vector<PetData> suggested;
};

}
