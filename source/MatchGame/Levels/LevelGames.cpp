#include "MatchGame/Levels/LevelGames.h"

#include "MatchGame/Levels/LevelSimulator.h"

#include "Foundation/Bytes.h"
#include "Foundation/Format.h"

#include <numeric>

namespace MatchGame {

struct PlayedLevelGame {
    bool isWon = false;
    int32_t moves = 0;
    int32_t movesLeft = 0;
    // Of a win.
    int32_t score = 0;
    std::vector<std::pair<std::string, int32_t>> goalsLeft;
    Sha256Digest board{};
    std::exception_ptr error;
    std::atomic<bool> isOver = false;
};

namespace {

constexpr std::string_view context = "LevelGames";

// One game, from the entrance to the last move.
class Game {
public:
    Game(const LevelGamesInit &games, int32_t seed)
        : level(*games.level, InitFor(games, seed)), player(games.player, seed),
          companion(games.companions ? games.companions() : nullptr) {
        level.onCompletedAllGoals.Add([this] { isWon = true; });
    }

    void Play(const std::stop_token &stop) {
        int32_t enteredBoard = -1;
        while (!isWon && level.GetCurrentMoveCount() > 0 && !stop.stop_requested()) {
            if (enteredBoard != level.BoardIndex()) {
                enteredBoard = level.BoardIndex();
                Enter();
                continue;
            }
            if (!Move())
                break;
        }
    }

    void Finish(PlayedLevelGame &result) {
        result.isWon = isWon;
        result.moves = moves;
        result.movesLeft = level.GetCurrentMoveCount();
        std::string text;
        for (const BoardSimulatorComponent &board : level.Boards()) {
            text += DescribeBoard(board.simulator->Board());
            if (const BlockGoalSet *goals = board.simulator->GetBlockGoalSet()) {
                for (const BlockGoal &goal : goals->Goals())
                    result.goalsLeft.emplace_back(goal.blockDetector ? goal.blockDetector->EditorName() : "",
                                                  std::max(goal.count, 0));
            }
        }
        result.board = Sha256(text);
        if (isWon)
            result.score = Celebrate();
    }

private:
    // The moves that are left become specials, which go off with all the others.
    int32_t Celebrate() {
        Simulator &board = Board();
        const int32_t left = level.GetCurrentMoveCount();
        board.IncrementScore(left * LevelSimulator::ScorePerMove, board.CountingQueue());
        board.InjectInput<LevelEndInput>(context, true);
        board.InjectInput<ConsumeMovesInput>(context, left);
        level.Resolve(context, {}, &board.CountingQueue());
        return level.GetCurrentScore();
    }

    static BoardInit InitFor(const LevelGamesInit &games, int32_t seed) {
        BoardInit init;
        init.seed = seed;
        init.services = games.services;
        init.gameMode = games.level->GameMode();
        if (const int32_t moves = games.level->MoveCount())
            init.moveCount = moves;
        init.isPrepared = true;
        return init;
    }

    Simulator &Board() { return *level.CurrentBoard()->simulator; }

    void Enter() {
        Simulator &board = Board();
        if (companion)
            companion->Enter(board);
        board.InjectInput<GameEntranceInput>(context, true);
        board.Resolve(context, &board.CountingQueue());
        board.InjectInput<GameEntranceInput>(context, false);
    }

    bool Move() {
        Simulator &board = Board();
        const auto move = player.ChooseMove(board);
        if (!move)
            return false;
        LevelPlayer::Make(*move, board);
        level.SetCurrentMoveCount(level.GetCurrentMoveCount() - 1);
        level.Resolve(context, {}, &board.CountingQueue());
        if (companion)
            LetCompanionAct();
        return true;
    }

    void LetCompanionAct() {
        companion->OnMoveComplete(isWon);
        // Not every goal is met by a break.
        const BlockGoalSet *goals = Board().GetBlockGoalSet();
        const bool isLastBoard = level.BoardIndex() + 1 == static_cast<int32_t>(level.Boards().size());
        isWon |= goals && isLastBoard && goals->IsComplete();
    }

    LevelSimulator level;
    LevelPlayer player;
    std::unique_ptr<IGameCompanion> companion;
    const int32_t moves = level.GetCurrentMoveCount();
    bool isWon = false;
};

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
    for (uint32_t word : board.random.State())
        text += std::to_string(word) + ' ';
    return text;
}

// --- Many games ---

RunningLevelGames::RunningLevelGames(const LevelGamesInit &given)
    : init(given), results(size_t(std::max(given.games, 0))) {
    // Makes the definitions ready for all threads.
    BoardInit board;
    board.services = init.services;
    LevelSimulator(*init.level, board);
    const int32_t threads =
        init.threads > 0 ? init.threads : std::max(1, static_cast<int32_t>(std::thread::hardware_concurrency()));
    for (int32_t thread = 0; thread < threads; thread++)
        workers.emplace_back([this](const std::stop_token &stop) { PlayOn(stop); });
}

RunningLevelGames::~RunningLevelGames() {
    for (std::jthread &worker : workers)
        worker.request_stop();
}

// A thread that is done takes the next game: some last much longer than others.
void RunningLevelGames::PlayOn(const std::stop_token &stop) {
    for (int32_t i = next++; i < init.games && !stop.stop_requested(); i = next++) {
        PlayedLevelGame &played = results[size_t(i)];
        try {
            Game game(init, init.seed + i);
            game.Play(stop);
            if (stop.stop_requested())
                return;
            game.Finish(played);
        } catch (...) {
            played.error = std::current_exception();
        }
        played.isOver = true;
        played.isOver.notify_all();
    }
}

int32_t RunningLevelGames::Count() const {
    while (count < std::ssize(results) && results[size_t(count)].isOver)
        ++count;
    return count;
}

void RunningLevelGames::Wait() {
    for (std::jthread &worker : workers)
        worker.join();
    workers.clear();
}

void RunningLevelGames::WaitFor(int32_t games) const {
    for (int32_t i = 0; i < std::min(games, init.games); i++)
        results[size_t(i)].isOver.wait(false);
}

LevelGames RunningLevelGames::Sum(int32_t most) const {
    const std::span over(results.data(), size_t(std::min(most, Count())));
    LevelGames total{.games = static_cast<int32_t>(over.size())};
    std::string boards;
    for (const PlayedLevelGame &result : over) {
        if (result.error)
            std::rethrow_exception(result.error);
        total.moves = result.moves;
        total.wins += result.isWon;
        total.withoutLegalMove += !result.isWon && result.movesLeft > 0;
        if (result.isWon)
            total.won.push_back({result.movesLeft, result.score});
        for (const auto &[goal, left] : result.goalsLeft) {
            total.goalsLeft[goal] += left;
            const auto least = total.leastLeft.try_emplace(goal, left).first;
            least->second = std::min(least->second, left);
        }
        boards.append(result.board.begin(), result.board.end());
    }
    std::ranges::sort(total.won, {}, &LevelGames::Win::score);
    total.hash = ToHex(Sha256(boards));
    return total;
}

LevelGames PlayGames(const AbstractLevelDefinition &level, LevelPlayer::Kind player, int32_t games, int32_t seed,
                     int32_t threads, const GameCompanions &companions) {
    RunningLevelGames running({&level, player, games, seed, threads, companions});
    running.Wait();
    return running.Sum();
}

// Scores lie about a straight line: a move that is left brings its own points, and mostly some for what it sets off.
double LevelGames::PointsPerMove() const {
    double usualMoves = 0;
    for (const Win &win : won)
        usualMoves += win.movesLeft / static_cast<double>(won.size());
    double together = 0, spread = 0;
    for (const Win &win : won) {
        together += (win.movesLeft - usualMoves) * win.score;
        spread += (win.movesLeft - usualMoves) * (win.movesLeft - usualMoves);
    }
    return std::max<double>(LevelSimulator::ScorePerMove, spread > 0 ? together / spread : 0);
}

static int32_t InHundreds(double score) { return static_cast<int32_t>(score / 100) * 100; }

int32_t LevelGames::UsualScore(double movesLeft) const {
    const double perMove = PointsPerMove();
    double score = 0;
    for (const Win &win : won)
        score += (win.score + perMove * (movesLeft - win.movesLeft)) / static_cast<double>(won.size());
    return InHundreds(score);
}

int32_t LevelGames::ScoreOfMost(double movesLeft) const {
    if (won.empty())
        return 0;
    const double perMove = PointsPerMove();
    std::vector<double> scores;
    for (const Win &win : won)
        scores.push_back(win.score + perMove * (movesLeft - win.movesLeft));
    const auto quarter = scores.begin() + static_cast<std::ptrdiff_t>(won.size() / 4);
    std::ranges::nth_element(scores, quarter);
    return InHundreds(*quarter);
}

std::string LevelGames::ToString() const {
    auto average = [](int64_t sum, int32_t count) {
        return ToText(count ? static_cast<double>(sum) / count : 0, "F1");
    };
    const auto sum = [](int64_t moves, const Win &win) { return moves + win.movesLeft; };
    std::string text = Format("won {0} of {1} games\nmoves left when won: {2}\n", wins, games,
                              average(std::accumulate(won.begin(), won.end(), int64_t(0), sum), wins));
    text += Format("ended without a legal move: {0}\n", withoutLegalMove);
    if (!won.empty())
        text += Format("points when won: {0} to {1}; most have {2} with a third of the moves left, "
                       "and usually {3} with half\n",
                       won.front().score, won.back().score, ScoreOfMost(moves / 3.0), UsualScore(moves / 2.0));
    for (const auto &[goal, left] : goalsLeft)
        text += Format("{0} missing when lost: {1}\n", goal, average(left, games - wins));
    for (const auto &[goal, left] : leastLeft)
        if (left > 0)
            text += Format("{0}: no game came closer than {1}; does the board bring as many as are asked for?\n", goal,
                           left);
    return text + "boards " + hash + "\n";
}

}
