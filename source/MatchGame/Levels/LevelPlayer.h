#pragma once

#include "MatchGame/Levels/LevelDefinition.h"
#include "MatchGame/Mechanics/Matching/MatchMaker.h"
#include "MatchGame/Simulator/Simulator.h"

namespace MatchGame {

// Plays in place of a person. The greedy one tries every move on a clone of the board and takes the one that leaves the
// least to do; the hopeless one takes the one that leaves the most.
class LevelPlayer {
public:
    enum Kind : int32_t { Random, Greedy, Hopeless };

    LevelPlayer(Kind kind, int32_t seed);

    // None when there is nothing that could be done.
    std::optional<MatchMaker::Move> ChooseMove(Simulator &board);
    // For the next turn.
    static void Make(const MatchMaker::Move &move, Simulator &board);

private:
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
