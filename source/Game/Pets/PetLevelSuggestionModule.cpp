/*
 * Suggests pets for a level and scores single pets against it. GetSuggested takes the designer's
 * list and turns to RankByBoard only if that leaves the list empty; GetLevelRanking likewise
 * prefers the designer's score. Both fall back on the same sum, the ranking that a pet's power
 * gives the board's goals plus the pet's bonus. GetAllSuggested needs neither a level nor the
 * services, as it scores the supplies that it is given.
 */
#include "Game/Pets/PetLevelSuggestionModule.h"

#include "BoardPowers/PowerManager.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Pets/AvatarSupply.h"
#include "Game/Pets/PetModules.h"
#include "Game/Powers/IPowerManagerService.h"

#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Foundation/Describe.h"
#include "MatchGame/Board/BoardDefinition.h"

namespace Tarrowby {

using MatchGame::BoardStateDefinition;
using MatchGame::IBoardRankable;

// Puts the highest score first. The sort is stable, so pets with equal scores keep the order in
// which they were added.
static void SortByScore(std::vector<PetLevelSuggestionModule::Ranking> &pets) {
    std::ranges::stable_sort(pets, std::greater(), &PetLevelSuggestionModule::Ranking::score);
}

static Ref<BoardStateDefinition> BoardOf(const ILevelDataPayload &level) {
    const LevelDefinition *definition = level.GetLevelDefinition();
    return definition ? definition->ActiveBoardState() : nullptr;
}

// Null for a pet without a power.
static const IBoardRankable *FindPower(const PetDefinition &pet) {
    const Norvex::ServiceRef<IPowerManagerService> powers;
    const BoardPowers::IPowerManager *manager = powers ? powers->Manager() : nullptr;
    return manager ? dynamic_cast<const IBoardRankable *>(manager->Get(pet)) : nullptr;
}

// The set of blockers is left empty, so the power is given only the board's goals to judge by. A
// ranking of 2 with a bonus of 0.5 gives 2.5.
static float Score(const IBoardRankable &power, const PetDefinition &pet, const BoardStateDefinition &board) {
    return power.GetBoardRanking({}, board.blockGoalSet) + pet.suggestionWeightBonus;
}

void PetLevelSuggestionModule::GetSuggested(std::vector<Ref<AvatarDefinition>> &avatars, const ILevelDataPayload &level,
                                            int32_t levelId, bool unlocked) try {
    // Cleared first, so that an early return or an exception doesn't leave the name from an
    // earlier call.
    MostRecentSuggested.clear();
    const auto *suggestions = dynamic_cast<const IAvatarLevelSuggestionData *>(&level);
    if (!suggestions)
        return;
    std::vector<Ref<DataAsset>> designed;
    suggestions->GetSuggestedAvatars(levelId, designed, unlocked);
    for (const Ref<DataAsset> &asset : designed)
        if (const auto avatar = DynamicCast<AvatarDefinition>(asset))
            avatars.push_back(avatar);
    // Avatars that the caller had already put into the list count too: with a list that isn't
    // empty at the start, nothing is ranked.
    if (avatars.empty())
        RankByBoard(avatars, level, unlocked);
    if (!avatars.empty())
        MostRecentSuggested = avatars.front()->Name();
} catch (...) {
    // What was added before the exception stays in the list.
    Norvex::CaughtExceptionLogger::Error<PetLevelSuggestionModule>();
}

void PetLevelSuggestionModule::RankByBoard(std::vector<Ref<AvatarDefinition>> &avatars, const ILevelDataPayload &level,
                                           bool unlocked) const {
    const auto *pets = dynamic_cast<const IPetAvatarManager *>(Owner());
    const Ref<BoardStateDefinition> board = BoardOf(level);
    if (!pets || !board)
        return;
    // Stays null if locked pets are wanted too, and the loop then skips the check.
    const auto *unlocks = unlocked ? pets->GetModule<PetUnlockModule>() : nullptr;
    std::vector<Ranking> ranking;
    for (const Ref<AvatarDefinition> &avatar : pets->AvatarDefinitions()) {
        auto *pet = dynamic_cast<PetDefinition *>(avatar.Get());
        if (!pet || (unlocks && !unlocks->IsPetUnlocked(pet)))
            continue;
        if (const IBoardRankable *power = FindPower(*pet))
            ranking.push_back({Score(*power, *pet, *board), pet});
    }
    SortByScore(ranking);
    for (const Ranking &each : ranking)
        avatars.emplace_back(each.pet);
}

float PetLevelSuggestionModule::GetLevelRanking(const ILevelDataPayload &level, const PetDefinition &pet,
                                                int32_t levelId) const {
    const auto *suggestions = dynamic_cast<const IAvatarLevelSuggestionData *>(&level);
    if (!suggestions)
        return 0;
    // A negative value means that the designer gave no score. A 0 is a score, so the power isn't
    // asked.
    const float designed = suggestions->GetLevelRanking(levelId, &pet);
    if (designed >= 0)
        return designed;
    const IBoardRankable *power = FindPower(pet);
    if (!power)
        return 0;
    const Ref<BoardStateDefinition> board = BoardOf(level);
    // Without a board the negative value is passed on. Like 0, it fails the test for a positive
    // score in PetUnlockModule.
    return board ? Score(*power, pet, *board) : designed;
}

// Entries that are already in the list are kept and sorted together with the new ones. Supplies
// that don't belong to a pet are left out.
void PetLevelSuggestionModule::GetAllSuggested(std::vector<Ranking> &suggested,
                                               const IBoardRankable::BlockerSet &blockCountHash,
                                               const MatchGame::BlockGoalSet &blockGoalSet,
                                               const BoardPowers::PowerManagerDefinition &powerManagerDef) {
    for (const Ref<BoardPowers::SupplyDefinition> &supply : powerManagerDef.SupplyDefinitions()) {
        const auto *avatarSupply = dynamic_cast<const AvatarSupplyDefinition *>(supply.Get());
        if (auto *pet = avatarSupply ? dynamic_cast<PetDefinition *>(avatarSupply->avatar.Get()) : nullptr)
            suggested.push_back(
                {supply->GetBoardRanking(blockCountHash, blockGoalSet) + pet->suggestionWeightBonus, pet});
    }
    SortByScore(suggested);
}

void PetLevelSuggestionModule::Describe(TypeDescription<PetLevelSuggestionModule>) {}
DESCRIBED_TYPE(PetLevelSuggestionModule, "Tarrowby.PetLevelSuggestionModule")

}
