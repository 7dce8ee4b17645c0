/*
 * Ranks the pets that suit a level and writes the ranking, like the editor version, into the
 * level's asset. RankPets loads the power manager and the pet manager, drops pets that have no
 * power or whose power the level doesn't feed, and scores the rest by goals, blockers and designer
 * overrides. SetSuggestedPets compares the result with the stored pets and writes only if they
 * differ, so an unchanged level isn't marked dirty. SetEditorVersion follows the same pattern, and
 * both return a status text that starts with the name of the step.
 */
#include "LevelEditor/Board/Checks/PexlarProjectHelpers_LevelEditing.h"

#include "BoardPowers/Modules/ChargingModule.h"
#include "BoardPowers/PowerManager.h"
#include "Game/Pets/AvatarSupply.h"
#include "Game/Pets/PetAvatarManager.h"
#include "Game/Pets/PetDefinition.h"
#include "LevelEditor/Board/Checks/BoardContents.h"
#include "LevelEditor/Board/Checks/LevelNames.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"

namespace LevelEditor {

using namespace MatchGame;
using Editing = PexlarProjectHelpers_LevelEditing;
using PetData = Tarrowby::SuggestedPet::PetData;

// Matches by address: the supply must point to this very definition, so a different pet with the
// same name isn't enough. Supplies of other types fail the cast and are passed over. The first
// match wins, and null means that the pet has no power.
static const BoardPowers::SupplyDefinition *PowerOf(const Tarrowby::PetDefinition &pet,
                                                    const BoardPowers::PowerManagerDefinition &powers) {
    for (const Ref<BoardPowers::SupplyDefinition> &supply : powers.SupplyDefinitions()) {
        const auto *const ofPet = dynamic_cast<const Tarrowby::AvatarSupplyDefinition *>(supply.Get());
        if (ofPet && ofPet->avatar.Get() == &pet)
            return ofPet;
    }
    return nullptr;
}

// Whether the level brings the pieces that charge the power.
static bool IsFed(const BoardPowers::SupplyDefinition &power, const BoardStateDefinition &state) {
    if (!power.powerDefinition || !state.colorFactory)
        return false;
    for (const auto &module : power.powerDefinition->modules) {
        const auto *const charging = dynamic_cast<const BoardPowers::ChargingModuleDefinition *>(module.Get());
        // A module that doesn't charge, or has no detector, makes no demand on the pieces.
        if (!charging || !charging->blockDetector)
            continue;
        const std::vector<FactoryBlock> pieces = BlocksOf(*state.colorFactory, false);
        // This returns out of the loop, so the first charging module with a detector decides
        // alone. One enabled piece that the detector accepts is enough, and a factory without
        // pieces gives false.
        return std::ranges::any_of(pieces, [&](const FactoryBlock &piece) {
            return piece.block->enabled && piece.block->blockDefinition &&
                   charging->blockDetector->Detect(piece.block->blockDefinition->Id(),
                                                   piece.block->FirstVariantIndex());
        });
    }
    // No module asked for pieces, so the pet stays in the ranking.
    return true;
}

// Counts by name: three blocks with the same name give one entry of 3. If no board can be created,
// the set stays empty.
IBoardRankable::BlockerSet Editing::GetBlockerCounts(const Tarrowby::LevelDefinition &level) {
    IBoardRankable::BlockerSet counts;
    if (const std::unique_ptr<BoardModel> board = TryCreateWholeBoard(level.ActiveBoardState()))
        board->ForEachBlock([&](const BlockModel &block) { ++counts[block.name]; });
    return counts;
}

// Compares place by place, so the same pets in another order count as a change.
static bool AreEqual(const std::vector<PetData> &a, const std::vector<PetData> &b) {
    return std::ranges::equal(a, b, [](const PetData &one, const PetData &other) {
        return one.definition == other.definition && one.score == other.score &&
               one.levelSuggestionScore == other.levelSuggestionScore;
    });
}

// The result is empty only if one of the two managers can't be loaded. A ranking without pets is a
// valid result and differs from that.
std::optional<Tarrowby::SuggestedPet> Editing::RankPets(const Tarrowby::LevelDefinition &level) {
    const HouseRules &rules = HouseRules::Current();
    const auto powers =
        PexlarAssetDatabase::LoadAssetAtPath<BoardPowers::PowerManagerDefinition>(rules.paths.powerManager);
    const auto pets =
        PexlarAssetDatabase::LoadAssetAtPath<Tarrowby::PetAvatarManagerDefinition>(rules.paths.petManager);
    if (!powers || !pets)
        return std::nullopt;

    const Tarrowby::LevelModel &model = level.modelPrototype;
    const Ref<BoardStateDefinition> state = level.ActiveBoardState();
    const int32_t number = LevelNames::GetLevelContainer(&level, false).levelIdx;
    // With petsFromLevel at 20, level 19 gets an empty ranking and level 20 is ranked. A negative
    // number is ranked whatever the threshold.
    const bool isDue = number < 0 || number >= rules.levels.petsFromLevel;
    // A level without a board of its own keeps the pets that its designer has chosen.
    Tarrowby::SuggestedPet ranking = state ? Tarrowby::SuggestedPet() : model.suggestedPets;
    if (state && isDue) {
        const IBoardRankable::BlockerSet blockers = GetBlockerCounts(level);
        for (const Ref<Tarrowby::PetDefinition> &pet : pets->avatars) {
            const BoardPowers::SupplyDefinition *const power = pet ? PowerOf(*pet, *powers) : nullptr;
            if (!power || !IsFed(*power, *state))
                continue;
            PetData data{.definition = pet};
            // An override's score depends only on its place in the list: the first name gets 100,
            // the second 99, the third 98. The pet must still have passed the power check above.
            const auto chosen = std::ranges::find(model.petsOverride, pet->Name());
            if (chosen != model.petsOverride.end())
                data.score = data.levelSuggestionScore = float(100 - (chosen - model.petsOverride.begin()));
            else {
                // The two scores differ only in the blockers: this one counts those on the board,
                // the other passes an empty set.
                data.score = power->GetBoardRanking(blockers, state->blockGoalSet) + pet->suggestionWeightBonus;
                data.levelSuggestionScore =
                    power->GetBoardRanking({}, state->blockGoalSet) + pet->suggestionWeightBonus;
            }
            ranking.suggested.push_back(std::move(data));
        }
        ranking.Sort();
    }
    return ranking;
}

std::string Editing::SetSuggestedPets(Tarrowby::LevelDefinition &level) {
    std::optional<Tarrowby::SuggestedPet> ranking = RankPets(level);
    if (!ranking)
        return "(SuggestedPets) Can't find PowerManager or PetAvatarManager; please check paths";
    Tarrowby::LevelModel &model = level.modelPrototype;
    std::string status = "No Changes";
    // A level without a board state comes back with a copy of its own pets, so it is equal and
    // stays untouched. For a level that isn't due, the empty ranking replaces any pets stored
    // earlier.
    if (!AreEqual(ranking->suggested, model.suggestedPets.suggested)) {
        model.suggestedPets = std::move(*ranking);
        PexlarAssetDatabase::SetAssetDirty(&level);
        status = "Modified";
    }
    return "(SuggestedPets) " + status + (model.petsOverride.empty() ? "" : "; Has Overrides");
}

std::string Editing::SetEditorVersion(Tarrowby::LevelDefinition &level) {
    constexpr int32_t current = PexlarConfigMain::PEXLAR_EDITOR_VERSION;
    // A reference into the model, so that the assignment below changes the level itself.
    int32_t &version = level.modelPrototype.editorVersion;
    if (version == current)
        return "(SetEditorVersion) No Changes on Editor Version";
    version = current;
    PexlarAssetDatabase::SetAssetDirty(&level);
    return "(SetEditorVersion) Editor Version is Modified to " + ToText(current);
}

std::string Editing::UpdateColorRatios(Tarrowby::LevelDefinition *, const DefinitionOf<RandomBlockModelFactory> &) {
    return {};
}

}
