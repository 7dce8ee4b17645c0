#pragma once

#include "LevelEditor/Soak/SoakGameStats.h"
#include "MatchGame/Simulator/Simulator.h"

namespace LevelEditor {

// Takes down how a game goes that is played by itself, on the screen or without one.
class GameRecorder final : public Target {
public:
    using StatType = SoakGameStats::StatType;
    using Boards = std::vector<const MatchGame::Simulator *>;
    // Of a goal on a board on which the game has not been yet.
    static constexpr int32_t UNITIALIZED_GOAL_AMOUNT = -1;

    explicit GameRecorder(SoakGameStats &stats) : gameStats(stats) {}
    ~GameRecorder() override { EndLife(); }

    // Points and broken blocks count while it listens. It hears nothing of the clones on which moves are tried.
    void RegisterScores(MatchGame::Simulator &board);
    void UnregisterScores();
    void IncrementScore(int32_t points);

    // With the boards of the level, in their order. What each goal begins with is what there is now.
    void InitializeListForGoalAndBoardAmounts(const Boards &boards);
    void UpdateMultiGoalsLeft(const Boards &boards);

    void SetMoveInfoAfterLoad(int32_t finalMoveCount, const MatchGame::Simulator &board);
    // Of the level's own ones. Those that a booster has brought belong to them.
    void SetOwnMovesLeft(int32_t count);
    // After a move, with the board on which it was made; or once more, when the game is over.
    void HandleMoveEndStats(const Boards &boards, int32_t board, bool updateLast);
    // When the level's moves are used up.
    void AddLostGameGoalStats(const Boards &boards);
    void SetMovesLeftStat();

    // Counts a move, after which the level still has so many: whether it was the last one of the level's own.
    bool IncrementMovesMade(int32_t movesLeft);
    // Closes the record, with the board on which the game has ended.
    void EndGame(bool isWon, const Boards &boards, int32_t board);
    // Of everything that lies on it, for whoever compares games.
    static std::string HashOf(const MatchGame::Simulator &board);

    // Extra moves were granted: from here on the points belong to these.
    void BeginExtraMoves();
    bool ExtraMovesUsed() const { return extraMovesUsed; }
    int32_t CurrentScore() const;

    // By the move that is being made.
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
    // What breaks after it, such as at the end of a won game, doesn't count.
    int32_t piecesBrokenByLastMove = 0;
};

}
