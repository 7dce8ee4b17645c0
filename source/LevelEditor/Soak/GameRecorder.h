#pragma once

#include "LevelEditor/Soak/SoakGameStats.h"
#include "MatchGame/Simulator/Simulator.h"

namespace LevelEditor {

// Records the statistics of a game that plays itself, on the screen or without one.
class GameRecorder final : public Target {
public:
    using StatType = SoakGameStats::StatType;
    using Boards = std::vector<const MatchGame::Simulator *>;
    // Stands for the amount of a goal whose board the game hasn't reached yet. Unused.
    static constexpr int32_t UNITIALIZED_GOAL_AMOUNT = -1;

    explicit GameRecorder(SoakGameStats &stats) : gameStats(stats) {}
    ~GameRecorder() override { EndLife(); }

    // Counts points and broken blocks on this board from now on, but not on the clones that are used for trying out
    // moves.
    void RegisterScores(MatchGame::Simulator &board);
    void UnregisterScores();
    void IncrementScore(int32_t points);

    // Stores the current amount of each goal as its starting amount. The boards are those of the level, in their order.
    void InitializeListForGoalAndBoardAmounts(const Boards &boards);
    void UpdateMultiGoalsLeft(const Boards &boards);

    void SetMoveInfoAfterLoad(int32_t finalMoveCount, const MatchGame::Simulator &board);
    // Sets how many of the level's own moves are left, including those that a booster has added.
    void SetOwnMovesLeft(int32_t count);
    // Records a move on the board with this index. With updateLast, updates the record of the last move instead, as at
    // the end of the game.
    void HandleMoveEndStats(const Boards &boards, int32_t board, bool updateLast);
    // Stores how much of the goals is left. Called when the level's moves are used up.
    void AddLostGameGoalStats(const Boards &boards);
    void SetMovesLeftStat();

    // Counts a move, after which the level has movesLeft moves. Returns true for the last one of the level's own moves.
    bool IncrementMovesMade(int32_t movesLeft);
    // Completes the record. The index is that of the board on which the game has ended.
    void EndGame(bool isWon, const Boards &boards, int32_t board);
    // A hash of everything that lies on the board, for comparing games.
    static std::string HashOf(const MatchGame::Simulator &board);

    // Called when extra moves were granted. From then on, points are also counted separately.
    void BeginExtraMoves();
    bool ExtraMovesUsed() const { return extraMovesUsed; }
    int32_t CurrentScore() const;

    // The number of pieces that the current move has broken.
    int32_t piecesBrokenPerMove = 0;
    SoakGameStats::GoalAmounts MultiGoalsLeft;
    SoakGameStats::GoalAmounts MultiGoalStartingAmounts;

private:
    void IncrementBlocksBroken(MatchGame::BreakContext &context, uint32_t delay, MatchGame::Queue &queue);
    void OnScoreDelta(int32_t points, MatchGame::Queue &queue) { IncrementScore(points); }

    SoakGameStats &gameStats;
    MatchGame::Simulator *board = nullptr;
    bool extraMovesUsed = false;
    bool areMovesUsedUp = false;
    int32_t ownMovesLeft = 0;
    // The number of pieces that the last move has broken. What breaks after it, such as at the end of a won game,
    // doesn't count.
    int32_t piecesBrokenByLastMove = 0;
};

}
