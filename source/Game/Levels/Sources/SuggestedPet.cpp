/*
 * Sorts the suggested pets by score alone and describes their fields.
 */
#include "Game/Levels/Sources/SuggestedPet.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The sort is stable, so pets with equal scores keep their order from before.
void SuggestedPet::Sort() { std::ranges::stable_sort(suggested, std::greater(), &PetData::score); }

void SuggestedPet::PetData::Describe(TypeDescription<PetData> type) {
    type.Fields<&PetData::score, &PetData::levelSuggestionScore, &PetData::definition>();
}

void SuggestedPet::Describe(TypeDescription<SuggestedPet> type) { type.Fields<&SuggestedPet::suggested>(); }

}
