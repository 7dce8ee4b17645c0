#pragma once

#include "MatchGame/Levels/LevelPlayer.h"

#include <functional>

namespace MatchGame {

// Plays along with the player of such a game.
class IGameCompanion {
public:
    virtual ~IGameCompanion() = default;
    // The game has come to this board.
    virtual void Enter(Simulator &board) = 0;
    // A move is over, and perhaps the game. Whatever he does is over when this returns.
    virtual void OnMoveComplete(bool isWon) = 0;
};
// One for each game, on its thread.
using GameCompanions = std::function<std::unique_ptr<IGameCompanion>()>;

// What came of a level that was played many times.
struct LevelGames {
    int32_t games = 0;
    int32_t wins = 0;
    // That each of them began with.
    int32_t moves = 0;
    // Lost with moves to spare, as none of them could be made.
    int32_t withoutLegalMove = 0;
    struct Win {
        int32_t movesLeft;
        // With all that it brings at the end.
        int32_t score;
    };
    // From the fewest points to the most.
    std::vector<Win> won;
    // What was missing in the others, together, by the name of the goal.
    std::map<std::string, int64_t> goalsLeft;
    // What was still missing in the best of all games.
    std::map<std::string, int32_t> leastLeft;
    // Of all final boards: the same for the same level, games and seed.
    std::string hash;

    // What a win with so many moves left usually brings, and what three in four of them do. Both are in hundreds, and 0
    // without a win.
    int32_t UsualScore(double movesLeft) const;
    int32_t ScoreOfMost(double movesLeft) const;
    std::string ToString() const;

private:
    double PointsPerMove() const;
};

// All that a player sees of it and that the next turn depends on.
std::string DescribeBoard(const BoardModel &board);

// The threads share the games; 0 is one for each core. The first game that fails throws its error.
LevelGames PlayGames(const AbstractLevelDefinition &level, LevelPlayer::Kind player, int32_t games, int32_t seed,
                     int32_t threads = 0, const GameCompanions &companions = {});

}
