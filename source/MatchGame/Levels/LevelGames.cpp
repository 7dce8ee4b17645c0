#include "MatchGame/Levels/LevelGames.h"

#include "MatchGame/Levels/LevelSimulator.h"
#include "MatchGame/Mechanics/Match.h"

#include "Foundation/Bytes.h"
#include "Foundation/Format.h"

#include <numeric>
#include <thread>

namespace MatchGame {

namespace {

constexpr std::string_view context = "LevelGames";

struct Result {
    bool isWon = false;
    int32_t movesLeft = 0;
    int32_t score = 0;
    std::vector<std::pair<std::string, int32_t>> goalsLeft;
    Sha256Digest board{};
    std::exception_ptr error;
};

// All that the next turn depends on and that a player sees.
void AddBoard(const BoardModel &board, std::string &text) {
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
}

// One game, from the entrance to the last move.
class Game {
public:
    Game(const AbstractLevelDefinition &definition, LevelPlayer player, int32_t seed)
        : level(definition, InitFor(definition, seed)), player(player), random(seed) {
        level.onCompletedAllGoals.Add([this] { isWon = true; });
        for (const BoardSimulatorComponent &board : level.Boards())
            board.simulator->onScoreDelta.Add([this](int32_t points, Queue &) { score += points; });
    }

    void Play() {
        int32_t enteredBoard = -1;
        while (!isWon && level.GetCurrentMoveCount() > 0) {
            if (enteredBoard != level.BoardIndex()) {
                enteredBoard = level.BoardIndex();
                Enter();
                continue;
            }
            if (!Move())
                break;
        }
    }

    Result Finish() {
        Result result{.isWon = isWon, .movesLeft = level.GetCurrentMoveCount(), .score = score};
        std::string text;
        for (const BoardSimulatorComponent &board : level.Boards()) {
            AddBoard(board.simulator->Board(), text);
            if (const BlockGoalSet *goals = board.simulator->GetBlockGoalSet()) {
                for (const BlockGoal &goal : goals->Goals())
                    result.goalsLeft.emplace_back(goal.blockDetector ? goal.blockDetector->EditorName() : "",
                                                  std::max(goal.count, 0));
            }
        }
        result.board = Sha256(text);
        return result;
    }

private:
    static BoardInit InitFor(const AbstractLevelDefinition &definition, int32_t seed) {
        BoardInit init;
        init.seed = seed;
        if (const int32_t moves = definition.MoveCount())
            init.moveCount = moves;
        init.isPrepared = true;
        return init;
    }

    Simulator &Board() { return *level.CurrentBoard()->simulator; }

    void Enter() {
        Simulator &board = Board();
        board.InjectInput<GameEntranceInput>(context, true);
        board.Resolve(context, &board.CountingQueue());
        board.InjectInput<GameEntranceInput>(context, false);
    }

    bool Move() {
        Simulator &board = Board();
        const Match *match = board.GetMechanic<Match>();
        if (!match)
            return false;
        const auto &rules = static_cast<const MechanicDefinitionOf<Match> &>(match->Definition()).prototype;
        MatchMaker matchMaker(match->Depth());
        std::vector<MatchMaker::Move> moves;
        matchMaker.FindMoves(board.Board(), rules.SelectShapes(board.Board()), MatchCombos(rules.matchCombos), moves);
        if (moves.empty())
            return false;
        Make(player == LevelPlayer::Greedy ? FindBest(moves) : moves[random.NextInt(0, moves.size())], board);
        level.SetCurrentMoveCount(level.GetCurrentMoveCount() - 1);
        level.Resolve(context, {}, &board.CountingQueue());
        return true;
    }

    static void Make(const MatchMaker::Move &move, Simulator &board) {
        const auto &[from, to] = move;
        board.InjectInput<SwapInput>(context, DualVector2{from, to});
        if (from == to)
            board.InjectInput<DoubleTapInput>(context, from);
    }

    // The fewest goals left, then the most points. The clone has a future of its own, for a player can't know it.
    MatchMaker::Move FindBest(const std::vector<MatchMaker::Move> &moves) {
        MatchMaker::Move best = moves.front();
        std::pair<int32_t, int32_t> bestValue(std::numeric_limits<int32_t>::min(), 0);
        int32_t points = 0;
        const Connection counting = lookAhead.onScoreDelta.Add([&](int32_t gained, Queue &) { points += gained; });
        for (const MatchMaker::Move &move : moves) {
            lookAhead.CopyFrom(Board());
            lookAhead.Board().random.Seed(random.NextInt(0, std::numeric_limits<int32_t>::max()));
            points = 0;
            Make(move, lookAhead);
            lookAhead.Resolve(context, &lookAhead.CountingQueue());
            const BlockGoalSet *goals = lookAhead.GetBlockGoalSet();
            const std::pair value(goals ? -goals->TotalGoalCount() : 0, points);
            if (value > bestValue) {
                bestValue = value;
                best = move;
            }
        }
        lookAhead.onScoreDelta.Remove(counting);
        return best;
    }

    LevelSimulator level;
    LevelPlayer player;
    RandomGenerator random;
    Simulator lookAhead;
    bool isWon = false;
    int32_t score = 0;
};

}

LevelGames PlayLevel(const AbstractLevelDefinition &level, LevelPlayer player, int32_t games, int32_t seed,
                     int32_t threads) {
    // Makes the definitions ready for all threads.
    LevelSimulator(level, BoardInit());

    std::vector<Result> results(std::max(games, 0));
    const int32_t count =
        threads > 0 ? threads : std::max(1, static_cast<int32_t>(std::thread::hardware_concurrency()));
    auto play = [&](int32_t first) {
        for (int32_t i = first; i < games; i += count) {
            try {
                Game game(level, player, seed + i);
                game.Play();
                results[i] = game.Finish();
            } catch (...) {
                results[i].error = std::current_exception();
            }
        }
    };
    {
        std::vector<std::jthread> workers;
        for (int32_t thread = 1; thread < count; thread++)
            workers.emplace_back(play, thread);
        play(0);
    }

    LevelGames total{.games = games};
    std::string boards;
    for (const Result &result : results) {
        if (result.error)
            std::rethrow_exception(result.error);
        total.wins += result.isWon;
        total.scores.push_back(result.score);
        if (result.isWon)
            total.movesLeft.push_back(result.movesLeft);
        for (const auto &[goal, left] : result.goalsLeft)
            total.goalsLeft[goal] += left;
        boards.append(result.board.begin(), result.board.end());
    }
    std::sort(total.scores.begin(), total.scores.end());
    std::sort(total.movesLeft.begin(), total.movesLeft.end());
    total.hash = ToHex(Sha256(boards));
    return total;
}

std::string LevelGames::ToString() const {
    auto average = [](int64_t sum, int32_t count) {
        return ToText(count ? static_cast<double>(sum) / count : 0, "F1");
    };
    std::string text = Format("won {0} of {1} games\nmoves left when won: {2}\n", wins, games,
                              average(std::accumulate(movesLeft.begin(), movesLeft.end(), int64_t(0)), wins));
    if (!scores.empty())
        text += Format("points: {0} to {1}, half of the games over {2}\n", scores.front(), scores.back(),
                       scores[scores.size() / 2]);
    for (const auto &[goal, left] : goalsLeft)
        text += Format("{0} missing when lost: {1}\n", goal, average(left, games - wins));
    return text + "boards " + hash + "\n";
}

}
