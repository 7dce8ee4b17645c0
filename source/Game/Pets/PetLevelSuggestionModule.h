#pragma once

#include "Game/Pets/PetDefinition.h"
#include "Game/Player/Avatars/AvatarModules.h"

#include "MatchGame/Effects/TargetRule.h"

namespace BoardPowers {
class PowerManagerDefinition;
}

namespace Tarrowby {

class ILevelDataPayload;

// Which pets suit a level: those that its designer listed, in that order, else all, by how much their powers help with
// its goals.
class PetLevelSuggestionModule final : public AvatarModule {
public:
    // The first of the last suggestions, by its name.
    std::string MostRecentSuggested;

    // Adds them to the list: all, or those that the player has.
    void GetSuggested(std::vector<Ref<AvatarDefinition>> &avatars, const ILevelDataPayload &level, int32_t levelId,
                      bool unlocked);
    // What the designer gave the pet, else what its power is worth; negative for none.
    float GetLevelRanking(const ILevelDataPayload &level, const PetDefinition &pet, int32_t levelId) const;

    struct Ranking {
        float score = 0;
        Ref<PetDefinition> pet;
    };
    // For tools that make levels: adds all pets of these powers, and sorts the list by its scores.
    static void GetAllSuggested(std::vector<Ranking> &suggested,
                                const MatchGame::IBoardRankable::BlockerSet &blockCountHash,
                                const MatchGame::BlockGoalSet &blockGoalSet,
                                const BoardPowers::PowerManagerDefinition &powerManagerDef);

    static void Describe(TypeDescription<PetLevelSuggestionModule> type);

private:
    void RankByBoard(std::vector<Ref<AvatarDefinition>> &avatars, const ILevelDataPayload &level, bool unlocked) const;
};

}
