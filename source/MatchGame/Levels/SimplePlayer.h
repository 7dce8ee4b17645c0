#pragma once

#include "MatchGame/Levels/LevelDefinition.h"
#include "MatchGame/Mechanics/Matching/MatchMaker.h"
#include "MatchGame/Simulator/Simulator.h"

namespace MatchGame {

// Chooses the moves of a game without a screen.
class IGamePlayer {
public:
    virtual ~IGamePlayer() = default;
    // Called when the game has come to a board, or goes on there with extra moves.
    virtual void Enter(Simulator &) {}
    virtual bool CanMove(Simulator &board) = 0;
    // Returns nullopt when no move is possible.
    virtual std::optional<MatchMaker::Move> ChooseMove(Simulator &board) = 0;
};

// Plays in place of a person. The greedy kind tries every move on a clone of the board and makes the one that leaves
// the least to do; the hopeless kind makes the one that leaves the most.
class SimplePlayer final : public IGamePlayer {
public:
    enum Kind : int32_t { Random, Greedy, Hopeless };

    SimplePlayer(Kind kind, int32_t seed);

    bool CanMove(Simulator &board) override { return !FindMoves(board).empty(); }
    std::optional<MatchMaker::Move> ChooseMove(Simulator &board) override;
    // Passes the move to the board as the player's input for the next turn.
    static void Make(const MatchMaker::Move &move, Simulator &board, std::string_view context = "LevelPlayer");

private:
    std::vector<MatchMaker::Move> FindMoves(Simulator &board);
    MatchMaker::Move FindBest(const std::vector<MatchMaker::Move> &moves, const Simulator &board);

    const Kind kind;
    RandomGenerator random;
    // The match maker for each depth of the board, kept since it caches what it has worked out about the shapes.
    std::map<int, MatchMaker> matchMakers;
    // The board before a move, and after it.
    Simulator position;
    Simulator lookAhead;
    // The points that the move has scored in lookAhead.
    int32_t points = 0;
};

}
