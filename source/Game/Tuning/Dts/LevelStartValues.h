#pragma once

#include "Game/Tuning/Dts/SessionHistory.h"

#include <array>

namespace MatchGame {
class AbstractLevelDefinition;
class BoardStateDefinition;
}

namespace Tarrowby {

// What the tuning server is told about the level and the player. Its answer changes moveCountInt and chargeScaleFloat.
struct LevelStartFacts {
    int32_t levelIndex = 0;
    // The highest unlocked level.
    int32_t levelCD = 0;
    int32_t levelRevision = 0;
    bool isEoc = false;
    int32_t boardCount = 0;
    int32_t designMoveCountInt = 0;
    int32_t moveCountInt = 0;
    float chargeScaleFloat = 0;
    // Attempts at the level: all, and the failed ones since its last win.
    int32_t roundTotal = 0;
    int32_t roundIndex = 0;
    // The player's items with their quantities. hcBal counts his coins, livesBal his hearts.
    Dictionary vcBal;
    int32_t hcBal = 0;
    int32_t livesBal = 0;
    Dictionary pgbSelection;
    List powerSelection;
    int32_t winStreakTier = 0;
};

// One exchange with the tuning server at the start of a level: writes the request, and reads the answer.
class LevelStartValues : public LevelStartFacts {
public:
    static constexpr int32_t MAX_BOARDS = 3;
    // The colours that the tuning server knows.
    static constexpr std::array<std::string_view, 6> COLORS{"Blue", "Green", "Orange", "Purple", "Red", "Yellow"};

    // Converts a board's colour weights into fractions of their sum, and back.
    class PerBoardColorWeights {
    public:
        // In the order of COLORS.
        std::array<float, COLORS.size()> fractions{};

        void Reset(const MatchGame::BoardStateDefinition *state);
        int32_t GetBlocksTotalColorWeight() const;
        void NormalizeColorWeight();
        // Colours that the server doesn't know are ignored, and left out of GetColorWeights.
        void SetColorWeight(int32_t variantIndex, float weight);
        std::vector<int32_t> GetColorWeights() const;

    private:
        struct Block {
            int32_t variantIndex;
            int32_t weight;
        };

        // For each colour of the board, its index in COLORS; empty if the server doesn't know the colour.
        std::vector<std::optional<size_t>> colorSet;
        // The enabled blocks.
        std::vector<Block> blocks;
    };

    // Settings of the difficulty controller. Reset doesn't change them.
    float alpha = 0;
    float beta = 0;
    float kp = 0;
    float targetCompletion = 0;

    // Sets all LevelStartFacts to their defaults, and takes the colour weights from the level.
    void Reset(const MatchGame::AbstractLevelDefinition &levelDefinition);
    void NormalizeColorWeight();
    void AddSessionStatsEntry();
    void CapSessionHistory(int32_t cap) { sessionStats.sessionHistoryCap = cap; }

    Dictionary ToDictionary() const;
    Dictionary CurrentRoundStateToDictionary() const;
    Dictionary CustomClientTagsToDictionary() const;
    Dictionary DefaultLevelParamsToDictionary() const;
    Dictionary InitDtsParamsToDictionary() const;

    // Stops and returns false at the first key that is missing or not a number; what was read before it stays.
    bool FromDictionary(const Dictionary &response);
    void ParseBoardColorWeights(const Dictionary &response, int32_t boardIndex);
    // In the order of the board's colours. A board beyond the third throws an OutOfRangeError.
    std::vector<int32_t> GetColorWeights(int32_t board) const;

private:
    Dts::SessionStats sessionStats;
    std::array<PerBoardColorWeights, MAX_BOARDS> perBoardColorWeights;
};

}
