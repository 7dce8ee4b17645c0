#pragma once

#include "MatchGame/Levels/BlindGame.h"
#include "MatchGame/Levels/BlindGames.h"

namespace MatchGame {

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

struct LevelGamesInit {
    const AbstractLevelDefinition *level = nullptr;
    SimplePlayer::Kind player = SimplePlayer::Random;
    int32_t games = 1000;
    // Of the first game. The others have the numbers behind it.
    int32_t seed = 1;
    // These share the games; 0 is one for each core.
    int32_t threads = 0;
    GameCompanions companions;
    // None for the current ones.
    const BoardServices *services = nullptr;
};

struct PlayedLevelGame;

// Plays a level many times beside all else. Until this ends, nobody may change the level and the definitions of its
// boards.
class RunningLevelGames {
public:
    explicit RunningLevelGames(const LevelGamesInit &init);
    // Games that go on end within a move.
    ~RunningLevelGames();
    RunningLevelGames(const RunningLevelGames &) = delete;
    RunningLevelGames &operator=(const RunningLevelGames &) = delete;

    // The games that are over, as far as none before them goes on: long games count as much as short ones.
    int32_t Count() const;
    bool IsOver() const { return Count() == init.games; }
    // Until the first so many are over.
    void WaitFor(int32_t games) const;
    // What came of those that are over, or of the first ones of these. The first game that failed throws its error.
    LevelGames Sum(int32_t most = std::numeric_limits<int32_t>::max()) const;

private:
    const LevelGamesInit init;
    // These are taken from the others when somebody asks.
    mutable std::vector<std::shared_ptr<PlayedLevelGame>> over;
    mutable BlindGames<PlayedLevelGame> games;
};

// The same, when they are all over.
LevelGames PlayGames(const AbstractLevelDefinition &level, SimplePlayer::Kind player, int32_t games, int32_t seed,
                     int32_t threads = 0, const GameCompanions &companions = {});

}
