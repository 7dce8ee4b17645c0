#pragma once

#include "LevelEditor/MoveAI/MoveAISettings.h"
#include "LevelEditor/Plugins/ValidationResult.h"
#include "LevelEditor/Soak/AggregatableStats.h"

#include <map>
#include <optional>
#include <string>

namespace LevelEditor {

// How the game stood after one move.
class SoakMoveStats : public AggregatableStats {
public:
    enum class StatType : int32_t {
        // Over all goals and boards.
        GOALS_LEFT,
        // Of each goal on the current board.
        GOALS_1,
        GOALS_2,
        GOALS_3,
        GOALS_4,
        GoalEnd = GOALS_4,
        // The same as a part of what there was: 1 at the start, 0 when it is done.
        GOALS_COMPLETE_RATIO_1,
        GOALS_COMPLETE_RATIO_2,
        GOALS_COMPLETE_RATIO_3,
        GOALS_COMPLETE_RATIO_4,
        // Those that the move has broken for good.
        PIECES_BROKEN,
        GAME_WON,
        Count
    };
    explicit SoakMoveStats(float defaultVal = -1) : AggregatableStats(int32_t(StatType::Count), defaultVal) {}
};

// What was missing on one board when the game was lost.
class SoakBoardStats : public AggregatableStats {
public:
    enum class StatType : int32_t { GOALS_1_LOSS, GOALS_2_LOSS, GOALS_3_LOSS, GOALS_4_LOSS, Count };
    explicit SoakBoardStats(float defaultVal = -1) : AggregatableStats(int32_t(StatType::Count), defaultVal) {}
};

// All that is known of one game that was played by itself.
class SoakGameStats : public AggregatableStats {
public:
    enum class StatType : int32_t {
        // With the level's own moves.
        GAME_WON,
        GAME_LOST,
        // With at least one extra move.
        GAME_WON_DB,
        SCORE,
        // With what the extra moves have brought.
        DB_SCORE,
        MOVES_MADE_EXCLUDING_EXTRA,
        MOVES_MADE,
        DB_EXTRA_MOVES_MADE,
        MOVES_LEFT,
        // After tuning, and as it was designed.
        LEVEL_MOVES,
        LEVEL_MOVES_ORIGINAL,
        TUNING_LVLDELTA_MOVE_COUNT,
        TUNING_LVLDELTA_MOVE_ADJ,
        // Nobody writes these three yet.
        TUNING_EHD_MOVE_MODIFIER,
        TUNING_EHD_MOVE_WINSTREAK_MODIFIER,
        TUNING_EHD_MOVE_LOSSES_MODIFIER,
        // All that was missing when the level's moves were used up.
        GOALS_LOSS,
        // All legal moves that there were before each move.
        AVAIL_MATCHES,
        NUM_SHUFFLES,
        POWER_1_USAGE,
        POWER_2_USAGE,
        POWER_3_USAGE,
        POWER_4_USAGE,
        // In seconds.
        TIME_TO_PLAY,
        MEM_USED,
        Count
    };
    static constexpr int32_t MAX_NUM_GOALS = 4;
    static constexpr int32_t MAX_NUM_POWERS = 4;
    static constexpr std::string_view SEPARATOR = ", ";

    // By goal, then by board.
    using GoalAmounts = std::vector<std::vector<int32_t>>;

    SoakGameStats() : AggregatableStats(int32_t(StatType::Count)) {}
    void Reset(float defaultVal = -1);

    // It was not won within the longest game.
    bool maxMovesReached = false;
    bool noValidMoveFound = false;
    // Moves that were made, but have left the board as it was.
    int32_t idleTurns = 0;
    // Of what has ended it.
    std::string errorString;
    MoveAISettings::AIQuality aiQuality = MoveAISettings::AIQuality::High;
    // What each goal began with on each board.
    GoalAmounts levelGoalCountMultiple;
    int32_t seed = 0;
    int32_t seedAI = 0;
    // Of the level and its boards.
    std::optional<PexlarError> validateResults;
    std::map<std::string, int32_t> blockUsageHistogram;
    // The place of each power among the four.
    std::map<std::string, int32_t> powersRegistry;
    std::vector<SoakMoveStats> perMoveStats;
    std::vector<SoakBoardStats> perBoardStats;

    bool gameWon() const { return GetStat(StatType::GAME_WON) > 0 || gameWonDB(); }
    bool gameWonDB() const { return GetStat(StatType::GAME_WON_DB) > 0; }
    bool gameComplete() const { return gameWon() || GetStat(StatType::GAME_LOST) > 0; }

    // It was used once more. One that has no place among the four isn't counted.
    void CountPower(const std::string &power);
    // Adds what else was found.
    void MergeValidationResults(const PexlarError &results);
    void AddMoveStats(SoakMoveStats moveStats) { perMoveStats.push_back(std::move(moveStats)); }
    // None for a move that wasn't made.
    const SoakMoveStats *GetMoveStats(int32_t moveNumber) const;
    // With what is left of the goals after a move; or the last record anew.
    void AddMoveEndStats(const GoalAmounts &goalsLeft, const GoalAmounts &goalStartingAmounts, int32_t piecesBroken,
                         int32_t board, bool updateLast);
    void InitGoalsPerBoardLeft(int32_t boards) { perBoardStats.resize(perBoardStats.size() + size_t(boards)); }
    void SetGoalsPerBoardStat(const GoalAmounts &goalsLeft);

    // Over several games

    // How many goals were left on average, counted back from the end of the longest game.
    struct GoalsLeftTexts {
        std::string absolute;
        // Of all that there was.
        std::string percent;
    };
    static GoalsLeftTexts GetGoalsLeftEach5Str(std::span<const SoakGameStats> games, int32_t movePeriod = 5);
    // The mean of what each game comes to.
    static std::string GetAggregatePerMoveStat(std::span<const SoakGameStats> games, SoakMoveStats::StatType stat,
                                               AggregateType aggregateType,
                                               const Predicate<SoakMoveStats> &predicate = {});
    // The mean for each board.
    static std::vector<float> GetAggregatePerBoardStat(std::span<const SoakGameStats> games,
                                                       SoakBoardStats::StatType stat, AggregateType aggregateType,
                                                       const std::function<bool(float)> &predicate = {});
};

}
