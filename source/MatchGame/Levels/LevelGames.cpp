/*
 * Plays one level many times and turns the results into statistics, star prices and a report.
 * RunningLevelGames hands one job per seed to its BlindGames, and each job runs PlayGame to fill a
 * PlayedLevelGame of its own. Count and WaitFor move finished results into `over` in the order of
 * their seeds, and Sum folds the first of them into a LevelGames. The star prices and ToString
 * work from that sum alone and rely on `won` being sorted. PlayGames does all of this in one
 * blocking call.
 */
#include "MatchGame/Levels/LevelGames.h"

#include "Foundation/Bytes.h"
#include "Foundation/Format.h"

#include <numeric>

namespace MatchGame {

struct PlayedLevelGame {
    bool isWon = false;
    int32_t moves = 0;
    int32_t movesLeft = 0;
    // Only set for a win.
    int32_t score = 0;
    std::vector<std::pair<std::string, int32_t>> goalsLeft;
    // A digest keeps the results of many games small, and its fixed size lets Sum join them
    // without separators.
    Sha256Digest board{};
    // Set when the game threw. The other fields may then be half filled, so Sum looks at this one
    // first.
    std::exception_ptr error;
};

static BlindGameInit InitFor(const LevelGamesInit &games, int32_t seed) {
    BlindGameInit init;
    init.level = games.level;
    init.services = games.services;
    init.seed = seed;
    init.gameMode = games.level->GameMode();
    init.companions = games.companions;
    return init;
}

// The same seed goes to the board and to the player, so a game can be repeated from its number
// alone.
static void PlayGame(const LevelGamesInit &games, int32_t seed, PlayedLevelGame &result,
                     const BlindGame::MayGoOn &mayGoOn) {
    const BlindGameInit init = InitFor(games, seed);
    SimplePlayer player(games.player, seed);
    BlindGame game(init, player);
    LevelSimulator &level = game.Level();
    result.moves = level.GetCurrentMoveCount();
    game.Start();
    game.PlayOn(mayGoOn);
    // A failed game has no result that could be counted. The exception ends up in result.error.
    if (game.GetState() == BlindGame::State::Failed)
        throw InvalidOperationError(game.Error());

    // The moves left, the goals and the board are recorded before Celebrate, so only the score
    // includes what the celebration adds.
    result.isWon = game.GetState() == BlindGame::State::Won;
    result.movesLeft = level.GetCurrentMoveCount();
    std::string text;
    for (const BoardSimulatorComponent &board : level.Boards()) {
        text += DescribeBoard(board.simulator->Board());
        if (const BlockGoalSet *goals = board.simulator->GetBlockGoalSet()) {
            // A count below zero is recorded as 0, so that it can't offset pieces that are missing
            // in other games.
            for (const BlockGoal &goal : goals->Goals())
                result.goalsLeft.emplace_back(goal.blockDetector ? goal.blockDetector->EditorName() : "",
                                              std::max(goal.count, 0));
        }
    }
    result.board = Sha256(text);
    if (result.isWon) {
        game.Celebrate();
        result.score = level.GetCurrentScore();
    }
}

std::string DescribeBoard(const BoardModel &board) {
    std::string text;
    auto add = [&](const std::string &name, int32_t index, int32_t hp) {
        text += name + ' ' + std::to_string(index) + ' ' + std::to_string(hp) + ' ';
    };
    board.ForEachBlock([&](const BlockModel &block) {
        text += CellText(block.cubeKey) + block.name.Text() + ' ';
        for (const Variant &variant : block.variants)
            add(variant.name.Text(), variant.index, variant.hp);
        for (const ModifierVariant &modifier : block.modifiers)
            add(modifier.name.Text(), modifier.variant.index, modifier.variant.hp);
    });
    // Two boards can look alike and still go on differently, so the generator's state is part of
    // the text.
    for (uint32_t word : board.random.State())
        text += std::to_string(word) + ' ';
    return text;
}

// --- Many games ---

RunningLevelGames::RunningLevelGames(const LevelGamesInit &given) : init(given), games(given.threads) {
    // Makes the definitions ready for all threads.
    BlindGame::PrepareDefinitions(InitFor(init, init.seed));
    // With seed 1 and 3 games, the seeds are 1, 2 and 3. The jobs use `this` and `init`; `games`
    // is declared after `init` and is thus destroyed before it.
    for (int32_t i = 0; i < init.games; i++)
        games.Add([this, seed = init.seed + i](PlayedLevelGame &result, const BlindGame::MayGoOn &mayGoOn) {
            // Keeps the exception with its game, so that Sum can throw it again on the caller's
            // thread.
            try {
                PlayGame(init, seed, result, mayGoOn);
            } catch (...) {
                result.error = std::current_exception();
            }
        });
}

// Defined here because PlayedLevelGame is still incomplete in the header.
RunningLevelGames::~RunningLevelGames() = default;

int32_t RunningLevelGames::Count() const {
    // Stops at the first game in order that still runs, even if later ones are over.
    while (std::shared_ptr<PlayedLevelGame> next = games.TryTake())
        over.push_back(std::move(next));
    return static_cast<int32_t>(over.size());
}

void RunningLevelGames::WaitFor(int32_t count) const {
    while (std::ssize(over) < std::min(count, init.games))
        over.push_back(games.Take());
}

LevelGames RunningLevelGames::Sum(int32_t most) const {
    LevelGames total{.games = std::min(most, Count())};
    std::string boards;
    for (const auto &each : std::span(over).first(size_t(total.games))) {
        const PlayedLevelGame &result = *each;
        if (result.error)
            std::rethrow_exception(result.error);
        total.moves = result.moves;
        total.wins += result.isWon;
        total.withoutLegalMove += !result.isWon && result.movesLeft > 0;
        if (result.isWon)
            total.won.push_back({result.movesLeft, result.score});
        // If 3, 5 and 1 pieces of a goal are missing in three games, goalsLeft becomes 9 and
        // leastLeft 1.
        for (const auto &[goal, left] : result.goalsLeft) {
            total.goalsLeft[goal] += left;
            const auto least = total.leastLeft.try_emplace(goal, left).first;
            least->second = std::min(least->second, left);
        }
        // Joined in the order of the seeds, not of finishing, so the hash doesn't depend on how
        // the threads were scheduled.
        boards.append(result.board.begin(), result.board.end());
    }
    std::ranges::sort(total.won, {}, &LevelGames::Win::score);
    total.hash = ToHex(Sha256(boards));
    return total;
}

LevelGames PlayGames(const AbstractLevelDefinition &level, SimplePlayer::Kind player, int32_t games, int32_t seed,
                     int32_t threads, const GameCompanions &companions) {
    RunningLevelGames running({&level, player, games, seed, threads, companions});
    running.WaitFor(games);
    return running.Sum();
}

// Estimates by linear regression how many points each unused move adds to the score of a win: at least ScorePerMove,
// and mostly more, since the move becomes a special that breaks pieces.
double LevelGames::PointsPerMove() const {
    double usualMoves = 0;
    for (const Win &win : won)
        usualMoves += win.movesLeft / static_cast<double>(won.size());
    // Wins with 4 and 6 moves left and scores of 10000 and 11000 have a mean of 5 moves, so
    // together is 1000, spread is 2, and a move is worth 500 points. The mean score needn't be
    // subtracted, since the deviations of the moves add up to 0.
    double together = 0, spread = 0;
    for (const Win &win : won) {
        together += (win.movesLeft - usualMoves) * win.score;
        spread += (win.movesLeft - usualMoves) * (win.movesLeft - usualMoves);
    }
    // With a single win the spread is 0, and ScorePerMove is used.
    return std::max<double>(LevelSimulator::ScorePerMove, spread > 0 ? together / spread : 0);
}

static int32_t InHundreds(double score) { return static_cast<int32_t>(score / 100) * 100; }

int32_t LevelGames::ThirdStar() const {
    if (won.empty())
        return 0;
    const double perMove = PointsPerMove();
    std::vector<double> scores;
    // Converts each win to what it would have scored with half of the moves left. With 20 moves at
    // the start and 500 points per move, a win of 10000 points with 4 left becomes 10000 + 500 *
    // (10 - 4) = 13000.
    for (const Win &win : won)
        scores.push_back(win.score + perMove * (moves / 2.0 - win.movesLeft));
    // Passes over the lowest fiftieth: 200 wins give index 4. With fewer than 50 wins the index is
    // 0, so the lowest score sets the price.
    const auto fiftieth = scores.begin() + static_cast<std::ptrdiff_t>(won.size() / 50);
    std::ranges::nth_element(scores, fiftieth);
    return InHundreds(*fiftieth);
}

// Rounded down a second time: 12900 gives 10320 and then 10300.
int32_t LevelGames::SecondStar() const { return InHundreds(ThirdStar() * 0.8); }

std::string LevelGames::ToString() const {
    auto average = [](int64_t sum, int32_t count) {
        return ToText(count ? static_cast<double>(sum) / count : 0, "F1");
    };
    const auto sum = [](int64_t moves, const Win &win) { return moves + win.movesLeft; };
    std::string text = Format("won {0} of {1} games\nmoves left when won: {2}\n", wins, games,
                              average(std::accumulate(won.begin(), won.end(), int64_t(0), sum), wins));
    text += Format("ended without a legal move: {0}\n", withoutLegalMove);
    if (!won.empty())
        text += Format("points when won: {0} to {1}; fair prices of two and three stars: {2} and {3}\n",
                       won.front().score, won.back().score, SecondStar(), ThirdStar());
    for (const auto &[goal, left] : goalsLeft)
        text += Format("{0} missing when lost: {1}\n", goal, average(left, games - wins));
    for (const auto &[goal, left] : leastLeft)
        if (left > 0)
            text += Format("{0}: no game came closer than {1}; does the board bring as many as are asked for?\n", goal,
                           left);
    return text + "boards " + hash + "\n";
}

}
