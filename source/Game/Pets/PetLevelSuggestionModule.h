#pragma once

#include "Game/Pets/PetDefinition.h"
#include "Game/Player/Avatars/AvatarModules.h"

#include "MatchGame/Effects/TargetRule.h"

namespace BoardPowers {
class PowerManagerDefinition;
}

namespace Tarrowby {

class ILevelDataPayload;

// Finds the pets that suit a level: those that its designer listed, otherwise all, sorted by how much their powers help
// with its goals.
class PetLevelSuggestionModule final : public AvatarModule {
public:
    // The name of the first pet in the latest suggestions.
    std::string MostRecentSuggested;

    // Adds the suggested pets; with "unlocked" only those that the player has.
    void GetSuggested(std::vector<Ref<AvatarDefinition>> &avatars, const ILevelDataPayload &level, int32_t levelId,
                      bool unlocked);
    // Returns the designer's score for the pet in this level, otherwise the score of the pet's power. A pet with a
    // positive score suits the level.
    float GetLevelRanking(const ILevelDataPayload &level, const PetDefinition &pet, int32_t levelId) const;

    struct Ranking {
        float score = 0;
        Ref<PetDefinition> pet;
    };
    // For tools that make levels: adds the pets of all powers in powerManagerDef, and sorts the list by score.
    static void GetAllSuggested(std::vector<Ranking> &suggested,
                                const MatchGame::IBoardRankable::BlockerSet &blockCountHash,
                                const MatchGame::BlockGoalSet &blockGoalSet,
                                const BoardPowers::PowerManagerDefinition &powerManagerDef);

    static void Describe(TypeDescription<PetLevelSuggestionModule> type);

private:
    void RankByBoard(std::vector<Ref<AvatarDefinition>> &avatars, const ILevelDataPayload &level, bool unlocked) const;
};

}
