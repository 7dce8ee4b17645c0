/*
 * Gathers the facts about a level start into nested dictionaries for the request, and reads a flat
 * dictionary back as the answer. Colour weights make a round trip: Reset copies a board's integer
 * weights, NormalizeColorWeight turns them into fractions, the answer may replace the fractions,
 * and GetColorWeights multiplies them by the board's original total. The colours and blocks taken
 * by Reset must therefore stay untouched until the weights have been read back.
 */
#include "Game/Tuning/Dts/LevelStartValues.h"

#include "MatchGame/Board/ColorSet.h"
#include "MatchGame/Board/RandomBlockModelFactory.h"
#include "MatchGame/Levels/LevelDefinition.h"

#include "Engine/Services/Logging/LoggingService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Conversion.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

namespace Tarrowby {

// "blueColorWeightFloat", and for further boards "b1blueColorWeightFloat".
static std::string ColorWeightKey(int32_t board, size_t color) {
    // Only the key is in lower case. COLORS keeps its capitals because Reset compares it with the
    // board's own colour names.
    return Format(board == 0 ? "{1}ColorWeightFloat" : "b{0}{1}ColorWeightFloat", board,
                  ToLower(LevelStartValues::COLORS[color]));
}

// Clears everything first, so a null state or a board without a colour set leaves no colours, no
// blocks and fractions of 0.
void LevelStartValues::PerBoardColorWeights::Reset(const MatchGame::BoardStateDefinition *state) {
    *this = {};
    if (!state || !state->boardDefinition || !state->boardDefinition->colorSet)
        return;
    for (const MatchGame::ColorSet::Color &color : state->boardDefinition->colorSet->colors) {
        const auto known = std::ranges::find(COLORS, color.name);
        // An unknown colour still takes a place, since a block's variantIndex counts the board's
        // own colours. The colours Red, Pink, Blue become 4, empty, 0, and variant 2 still leads
        // to Blue.
        colorSet.push_back(known != COLORS.end() ? std::optional<size_t>(known - COLORS.begin()) : std::nullopt);
    }
    using RandomColors = MatchGame::BlockModelFactoryDefinitionOf<MatchGame::RandomBlockModelFactory>;
    // With any other colour factory, or none, the cast gives null and the board has no blocks,
    // hence a total of 0.
    if (const auto *colors = dynamic_cast<const RandomColors *>(state->colorFactory.Get())) {
        for (const auto &entry : colors->prototype.blocks) {
            if (entry.block.enabled)
                blocks.push_back({entry.block.FirstVariantIndex(), entry.weight});
        }
    }
}

// Includes blocks whose colour the server doesn't know. Both directions of the conversion use this
// same total, so an unchanged fraction gives the old weight again.
int32_t LevelStartValues::PerBoardColorWeights::GetBlocksTotalColorWeight() const {
    int32_t total = 0;
    for (const Block &block : blocks)
        total += block.weight;
    return total;
}

void LevelStartValues::PerBoardColorWeights::NormalizeColorWeight() {
    const auto total = static_cast<float>(GetBlocksTotalColorWeight());
    // Weights of 30 and 10 become 0.75 and 0.25. If the 10 belongs to an unknown colour, only the
    // 0.75 is stored, so the fractions needn't add up to 1. A total of 0 gives 0 rather than a
    // division by zero.
    for (const Block &block : blocks)
        SetColorWeight(block.variantIndex, total != 0 ? static_cast<float>(block.weight) / total : 0);
}

void LevelStartValues::PerBoardColorWeights::SetColorWeight(int32_t variantIndex, float weight) {
    if (MatchGame::IsInside(variantIndex, static_cast<int>(colorSet.size())) && colorSet[variantIndex])
        fractions[*colorSet[variantIndex]] = weight;
}

std::vector<int32_t> LevelStartValues::PerBoardColorWeights::GetColorWeights() const {
    std::vector<int32_t> weights;
    for (const std::optional<size_t> &color : colorSet) {
        // With a total of 40, a fraction that the answer has changed from 0.75 to 0.5 gives 20.
        // Rounding matters because a float product can fall just short of the whole number.
        if (color)
            weights.push_back(Math::RoundToInt(static_cast<float>(GetBlocksTotalColorWeight()) * fractions[*color]));
    }
    return weights;
}

void LevelStartValues::Reset(const MatchGame::AbstractLevelDefinition &levelDefinition) {
    // Assigns only the base part. Assigning to the whole object would also discard the session
    // history and the controller settings.
    static_cast<LevelStartFacts &>(*this) = {};
    const auto *ofBoards = dynamic_cast<const MatchGame::LevelDefinition *>(&levelDefinition);
    for (size_t i = 0; i < perBoardColorWeights.size(); i++) {
        const bool hasBoard = ofBoards && i < ofBoards->boardSimulatorPrototypes.size();
        // Places beyond the level's boards take the active board's state: with two boards, the
        // third place is filled from it. A definition of another class uses it for all three.
        perBoardColorWeights[i].Reset(hasBoard ? ofBoards->boardSimulatorPrototypes[i].boardStateDefinition.Get()
                                               : levelDefinition.ActiveBoardState().Get());
    }
}

void LevelStartValues::NormalizeColorWeight() {
    for (PerBoardColorWeights &board : perBoardColorWeights)
        board.NormalizeColorWeight();
}

// Takes the facts as they are now, so they have to be complete before the call. The clones keep
// the stored entry apart from the live dictionaries.
void LevelStartValues::AddSessionStatsEntry() {
    sessionStats.AddRoundEntry(levelIndex, {{"level_index", levelIndex},
                                            {"round_index", roundIndex},
                                            {"level_cd", levelCD},
                                            {"hc_bal", hcBal},
                                            {"vc_bal", Value(vcBal).Clone()},
                                            {"pgb_selection", Value(pgbSelection).Clone()},
                                            {"powerSelection", Value(powerSelection).Clone()}});
}

Dictionary LevelStartValues::ToDictionary() const {
    return {{"current_round_state", CurrentRoundStateToDictionary()},
            {"session_history_sequence_dicts", sessionStats.SessionHistorySequenceToDictionary()},
            {"default_level_parameters", DefaultLevelParamsToDictionary()},
            {"init_dts_params", InitDtsParamsToDictionary()}};
}

Dictionary LevelStartValues::CurrentRoundStateToDictionary() const {
    return {{"level_index", levelIndex},
            {"level_cd", levelCD},
            {"round_index", roundIndex},
            {"round_total", roundTotal},
            {"hc_bal", hcBal},
            {"vc_bal", vcBal},
            {"is_eoc", isEoc},
            {"lives_bal", livesBal},
            {"pgb_selection", pgbSelection},
            {"custom_client_tags", CustomClientTagsToDictionary()}};
}

Dictionary LevelStartValues::CustomClientTagsToDictionary() const {
    return {{"win_streak_tier", winStreakTier},
            {"level_revision", levelRevision},
            {"powerSelection", powerSelection},
            {"chargeScaleFloat", chargeScaleFloat}};
}

// Writes all three boards whatever boardCount says, so the request has 3 * 6 = 18 colour keys.
Dictionary LevelStartValues::DefaultLevelParamsToDictionary() const {
    const Dictionary parameters{
        {"boardCount", boardCount}, {"moveCountInt", moveCountInt}, {"designMoveCountInt", designMoveCountInt}};
    for (int32_t board = 0; board < MAX_BOARDS; board++) {
        for (size_t color = 0; color < COLORS.size(); color++)
            parameters.Set(ColorWeightKey(board, color), perBoardColorWeights[board].fractions[color]);
    }
    return parameters;
}

// FromDictionary reads these same four keys, though at the top level of the answer instead of in a
// section.
Dictionary LevelStartValues::InitDtsParamsToDictionary() const {
    return {{"pidTargetCompletionFraction", targetCompletion},
            {"pidBetaDistAlpha", alpha},
            {"pidBetaDistBeta", beta},
            {"pidKp", kp}};
}

// The charge scale, the moves and the four controller settings are required; colour fractions are
// optional. Since a failure can leave old and new values mixed, the values count as an answer only
// if this returns true.
bool LevelStartValues::FromDictionary(const Dictionary &response) {
    try {
        chargeScaleFloat = Convert<float>(response["chargeScaleFloat"]);
        moveCountInt = Convert<int32_t>(response["moveCountInt"]);
        for (int32_t board = 0; board < MAX_BOARDS; board++)
            ParseBoardColorWeights(response, board);
        alpha = Convert<float>(response["pidBetaDistAlpha"]);
        beta = Convert<float>(response["pidBetaDistBeta"]);
        kp = Convert<float>(response["pidKp"]);
        targetCompletion = Convert<float>(response["pidTargetCompletionFraction"]);
        return true;
    } catch (const Error &) {
        Norvex::Services::GetLogger<LevelStartValues>().Error("Unable to parse DTS response!");
        return false;
    }
}

void LevelStartValues::ParseBoardColorWeights(const Dictionary &response, int32_t boardIndex) {
    for (size_t color = 0; color < COLORS.size(); color++) {
        // A colour missing from the answer keeps the fraction that was sent.
        if (const Value *fraction = response.Find(ColorWeightKey(boardIndex, color)))
            perBoardColorWeights.at(boardIndex).fractions[color] = Convert<float>(*fraction);
    }
}

std::vector<int32_t> LevelStartValues::GetColorWeights(int32_t board) const {
    if (!MatchGame::IsInside(board, MAX_BOARDS))
        throw OutOfRangeError("The tuning server knows three boards");
    return perBoardColorWeights[board].GetColorWeights();
}

}
