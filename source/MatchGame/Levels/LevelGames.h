#pragma once

#include "MatchGame/Levels/BlindGame.h"
#include "MatchGame/Levels/BlindGames.h"

namespace MatchGame {

// The results of a level that was played many times.
struct LevelGames {
    int32_t games = 0;
    int32_t wins = 0;
    // With how many moves each game began.
    int32_t moves = 0;
    // Games that were lost with moves left, because no move was possible.
    int32_t withoutLegalMove = 0;
    struct Win {
        int32_t movesLeft;
        // The final score, including all that is added at the end.
        int32_t score;
    };
    // Sorted by score, the lowest first.
    std::vector<Win> won;
    // For each goal's name, how many pieces were still missing in all lost games together.
    std::map<std::string, int64_t> goalsLeft;
    // For each goal's name, how many pieces were missing in the game that came closest to it.
    std::map<std::string, int32_t> leastLeft;
    // The hash of all final boards: the same for the same level, games and seed.
    std::string hash;

    // The score that nearly every win with half of the moves left reaches, and so a fair price of the third star.
    // Rounded down to hundreds; 0 without a win.
    int32_t ThirdStar() const;
    // Four fifths of it.
    int32_t SecondStar() const;
    std::string ToString() const;

private:
    double PointsPerMove() const;
};

// Describes what a player sees of the board, and what the next turn depends on.
std::string DescribeBoard(const BoardModel &board);

struct LevelGamesInit {
    const AbstractLevelDefinition *level = nullptr;
    SimplePlayer::Kind player = SimplePlayer::Random;
    int32_t games = 1000;
    // The seed of the first game. The next games have the next numbers.
    int32_t seed = 1;
    // How many threads share the games; 0 for one per core.
    int32_t threads = 0;
    GameCompanions companions;
    // If null, the current services are used.
    const BoardServices *services = nullptr;
};

struct PlayedLevelGame;

// Plays a level many times in the background. As long as this exists, nobody may change the level or the definitions of
// its boards.
class RunningLevelGames {
public:
    explicit RunningLevelGames(const LevelGamesInit &init);
    // Stops unfinished games as soon as their current moves are over.
    ~RunningLevelGames();
    RunningLevelGames(const RunningLevelGames &) = delete;
    RunningLevelGames &operator=(const RunningLevelGames &) = delete;

    // Returns how many games are over, but only counts up to the first that still runs. If later ones counted, too,
    // short games would outweigh long ones.
    int32_t Count() const;
    bool IsOver() const { return Count() == init.games; }
    // Waits until this number of games are over.
    void WaitFor(int32_t games) const;
    // Adds up the results of the games that are over (see Count), and stops after `most` games. Throws the error of the
    // first of them that has failed.
    LevelGames Sum(int32_t most = std::numeric_limits<int32_t>::max()) const;

private:
    const LevelGamesInit init;
    // The games that are over. They are moved here from `games` when somebody asks for results.
    mutable std::vector<std::shared_ptr<PlayedLevelGame>> over;
    mutable BlindGames<PlayedLevelGame> games;
};

// For the parameters see LevelGamesInit.
LevelGames PlayGames(const AbstractLevelDefinition &level, SimplePlayer::Kind player, int32_t games, int32_t seed,
                     int32_t threads = 0, const GameCompanions &companions = {});

}
