#pragma once

#include "LevelEditor/MoveAI/MoveAISettings.h"
#include "LevelEditor/Plugins/ValidationResult.h"
#include "LevelEditor/Soak/AggregatableStats.h"

#include <map>
#include <optional>
#include <string>

namespace LevelEditor {

// The state of the game after one move.
class SoakMoveStats : public AggregatableStats {
public:
    enum class StatType : int32_t {
        // What is left of all goals on all boards.
        GOALS_LEFT,
        // What is left of each goal on the current board.
        GOALS_1,
        GOALS_2,
        GOALS_3,
        GOALS_4,
        GoalEnd = GOALS_4,
        // What is left of each goal on the current board, as a share: 1 at the start, 0 when the goal is reached.
        GOALS_COMPLETE_RATIO_1,
        GOALS_COMPLETE_RATIO_2,
        GOALS_COMPLETE_RATIO_3,
        GOALS_COMPLETE_RATIO_4,
        // The number of pieces that the move has broken for good.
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

// The record of one game that was played by the program.
class SoakGameStats : public AggregatableStats {
public:
    enum class StatType : int32_t {
        // Won with the level's own moves.
        GAME_WON,
        GAME_LOST,
        // Won with at least one extra move.
        GAME_WON_DB,
        SCORE,
        // The whole score of a game in which extra moves were used.
        DB_SCORE,
        MOVES_MADE_EXCLUDING_EXTRA,
        MOVES_MADE,
        DB_EXTRA_MOVES_MADE,
        MOVES_LEFT,
        // The moves of the level, after tuning and as designed.
        LEVEL_MOVES,
        LEVEL_MOVES_ORIGINAL,
        TUNING_LVLDELTA_MOVE_COUNT,
        TUNING_LVLDELTA_MOVE_ADJ,
        // Nothing sets these three yet.
        TUNING_EHD_MOVE_MODIFIER,
        TUNING_EHD_MOVE_WINSTREAK_MODIFIER,
        TUNING_EHD_MOVE_LOSSES_MODIFIER,
        // What was left of all goals when the level's own moves were used up.
        GOALS_LOSS,
        // The number of possible moves, added up over all turns.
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

    // Amounts by the index of the goal, then by the index of the board.
    using GoalAmounts = std::vector<std::vector<int32_t>>;

    SoakGameStats() : AggregatableStats(int32_t(StatType::Count)) {}
    void Reset(float defaultVal = -1);

    // Whether the game has taken more moves than allowed without being won.
    bool maxMovesReached = false;
    bool noValidMoveFound = false;
    // The number of moves that have left the board unchanged.
    int32_t idleTurns = 0;
    // The error that has ended the game; empty if there was none.
    std::string errorString;
    MoveAISettings::AIQuality aiQuality = MoveAISettings::AIQuality::High;
    // The amount of each goal at the start, on each board.
    GoalAmounts levelGoalCountMultiple;
    int32_t seed = 0;
    int32_t seedAI = 0;
    // What the checks of the level and its boards have found.
    std::optional<PexlarError> validateResults;
    std::map<std::string, int32_t> blockUsageHistogram;
    // The index of each power, by its name. Only the first four are counted, in POWER_1_USAGE and the next three.
    std::map<std::string, int32_t> powersRegistry;
    std::vector<SoakMoveStats> perMoveStats;
    std::vector<SoakBoardStats> perBoardStats;

    bool gameWon() const { return GetStat(StatType::GAME_WON) > 0 || gameWonDB(); }
    bool gameWonDB() const { return GetStat(StatType::GAME_WON_DB) > 0; }
    bool gameComplete() const { return gameWon() || GetStat(StatType::GAME_LOST) > 0; }

    // Counts one more use of the power. Only the first four powers of a game are counted.
    void CountPower(const std::string &power);
    void MergeValidationResults(const PexlarError &results);
    void AddMoveStats(SoakMoveStats moveStats) { perMoveStats.push_back(std::move(moveStats)); }
    // Null if the game didn't last until this move.
    const SoakMoveStats *GetMoveStats(int32_t moveNumber) const;
    // Adds a record of what is left of the goals after a move. With updateLast, the last record is updated instead.
    void AddMoveEndStats(const GoalAmounts &goalsLeft, const GoalAmounts &goalStartingAmounts, int32_t piecesBroken,
                         int32_t board, bool updateLast);
    void InitGoalsPerBoardLeft(int32_t boards) { perBoardStats.resize(perBoardStats.size() + size_t(boards)); }
    void SetGoalsPerBoardStat(const GoalAmounts &goalsLeft);

    // --- Statistics of several games ---

    // How much of all goals was left, as an average of the games. There is one number for every few moves, the latest
    // first.
    struct GoalsLeftTexts {
        std::string absolute;
        // The averages of `absolute`, in percent of what all goals together asked for at the start.
        std::string percent;
    };
    static GoalsLeftTexts GetGoalsLeftEach5Str(std::span<const SoakGameStats> games, int32_t movePeriod = 5);
    // Aggregates the number over the moves of each game, and returns the average of the games.
    static std::string GetAggregatePerMoveStat(std::span<const SoakGameStats> games, SoakMoveStats::StatType stat,
                                               AggregateType aggregateType,
                                               const Predicate<SoakMoveStats> &predicate = {});
    // Returns the stat's average for each board, whatever the aggregateType.
    static std::vector<float> GetAggregatePerBoardStat(std::span<const SoakGameStats> games,
                                                       SoakBoardStats::StatType stat, AggregateType aggregateType,
                                                       const std::function<bool(float)> &predicate = {});
};

}
