#pragma once

#include "MatchGame/Levels/LevelDefinition.h"
#include "MatchGame/Mechanics/Matching/MatchMaker.h"
#include "MatchGame/Simulator/Simulator.h"

namespace MatchGame {

// Chooses the moves of a game without a screen.
class IGamePlayer {
public:
    virtual ~IGamePlayer() = default;
    // The game has come to this board, or goes on there with extra moves.
    virtual void Enter(Simulator &) {}
    virtual bool CanMove(Simulator &board) = 0;
    // None when there is nothing that could be done.
    virtual std::optional<MatchMaker::Move> ChooseMove(Simulator &board) = 0;
};

// Plays in place of a person. The greedy one tries every move on a clone of the board and takes the one that leaves the
// least to do; the hopeless one takes the one that leaves the most.
class SimplePlayer final : public IGamePlayer {
public:
    enum Kind : int32_t { Random, Greedy, Hopeless };

    SimplePlayer(Kind kind, int32_t seed);

    bool CanMove(Simulator &board) override { return !FindMoves(board).empty(); }
    std::optional<MatchMaker::Move> ChooseMove(Simulator &board) override;
    // For the next turn.
    static void Make(const MatchMaker::Move &move, Simulator &board, std::string_view context = "LevelPlayer");

private:
    std::vector<MatchMaker::Move> FindMoves(Simulator &board);
    MatchMaker::Move FindBest(const std::vector<MatchMaker::Move> &moves, const Simulator &board);

    const Kind kind;
    RandomGenerator random;
    // By depth. They keep from move to move what they have worked out about the shapes.
    std::map<int, MatchMaker> matchMakers;
    // The board before a move, and after it.
    Simulator position;
    Simulator lookAhead;
    // Scored there.
    int32_t points = 0;
};

}
