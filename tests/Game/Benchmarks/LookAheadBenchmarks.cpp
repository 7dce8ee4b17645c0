#include "Game/Benchmarks/RunningGame.h"
#include "Game/LevelNumbers.h"
#include "Game/Tuning/LosingPlayer.h"

#include <benchmark/benchmark.h>

#include <ctime>

extern thread_local int64_t allocations;

// What it costs to try a move on the delivered levels. Times are those of the processor, in microseconds.
namespace MatchGame {

namespace {

// A level that is played with random moves, and a clone of its board on which each move can be tried first. If isTuned
// is true, the level is tuned as for a player who keeps losing.
struct FollowedGame {
    FollowedGame(int32_t number, bool isTuned, int32_t seed = 1)
        : level(*LevelNumbered(number), InitFor(number, isTuned, seed)), player(SimplePlayer::Random, seed) {
        board.InjectInput<GameEntranceInput>("Benchmark", true);
        board.Resolve("Benchmark", &board.CountingQueue());
        board.InjectInput<GameEntranceInput>("Benchmark", false);
        clone.CopyFrom(board);
    }
    static BoardInit InitFor(int32_t number, bool isTuned, int32_t seed) {
        return {.seed = seed,
                .moveCount = LevelNumbered(number)->MoveCount(),
                .tuningData = isTuned ? Tarrowby::TuningForLosingPlayer(number) : TuningDataList(),
                .gameMode = LevelNumbered(number)->GameMode()};
    }

    // Empty at the end of the game.
    std::optional<MatchMaker::Move> NextMove() {
        const bool isOver = board.CurrentMoveCount() <= 0 || board.GetBlockGoalSet()->IsComplete();
        return isOver ? std::nullopt : player.ChooseMove(board);
    }
    static void Make(const MatchMaker::Move &move, Simulator &on) {
        SimplePlayer::Make(move, on);
        on.Resolve("Benchmark", &on.CountingQueue());
    }
    void TryOnClone(const MatchMaker::Move &move) {
        clone.CopyFrom(board);
        Make(move, clone);
    }

    LevelSimulator level;
    SimplePlayer player;
    Simulator &board = *level.CurrentBoard()->simulator;
    Simulator clone;
};

using BoardWork = void (*)(FollowedGame &);
void CloneBoard(FollowedGame &game) { game.clone.CopyFrom(game.board); }
void ResolveQuietTurn(FollowedGame &game) { game.clone.Resolve("Benchmark", &game.clone.CountingQueue()); }

// Measures an early level, without the mechanics of later ones. CloneBoard should take at most 1.5 microseconds,
// ResolveQuietTurn 10.
void PlainLevel(benchmark::State &state, BoardWork work) {
    const Tarrowby::RunningGame running;
    FollowedGame game(15, false);
    for (auto _ : state)
        work(game);
}
BENCHMARK_CAPTURE(PlainLevel, Clone, CloneBoard)->Unit(benchmark::kMicrosecond)->Iterations(200'000);
BENCHMARK_CAPTURE(PlainLevel, QuietTurn, ResolveQuietTurn)->Unit(benchmark::kMicrosecond)->Iterations(50'000);

// The best of several runs, as other programs can only add time.
double MicrosecondsFor(BoardWork work, FollowedGame &game) {
    constexpr int runs = 5, repetitions = 500;
    std::clock_t least = std::numeric_limits<std::clock_t>::max();
    for (int run = 0; run < runs; ++run) {
        const std::clock_t start = std::clock();
        for (int i = 0; i < repetitions; ++i)
            work(game);
        least = std::min(least, std::clock() - start);
    }
    return 1e6 * static_cast<double>(least) / CLOCKS_PER_SEC / repetitions;
}

// Measures all levels, tuned for a losing player, and reports the slowest. There, CloneBoard should take at most 2.5
// microseconds, ResolveQuietTurn 25.
void SlowestLevel(benchmark::State &state, BoardWork work) {
    const Tarrowby::RunningGame running;
    std::vector<std::pair<double, int32_t>> times;
    for (auto _ : state) {
        for (const int32_t number : LevelNumbers()) {
            FollowedGame game(number, true);
            times.emplace_back(MicrosecondsFor(work, game), number);
        }
    }
    std::ranges::sort(times);
    state.counters["median"] = times[times.size() / 2].first;
    state.counters["slowest"] = times.back().first;
    state.counters["level"] = times.back().second;
}
BENCHMARK_CAPTURE(SlowestLevel, Clone, CloneBoard)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK_CAPTURE(SlowestLevel, QuietTurn, ResolveQuietTurn)->Unit(benchmark::kMillisecond)->Iterations(1);

// Counts the allocations in the third try of each move. The first two let the clone's lists grow.
int64_t AllocationsOfWarmLookAheads(FollowedGame &&game) {
    int64_t count = 0;
    while (const auto move = game.NextMove()) {
        game.TryOnClone(*move);
        game.TryOnClone(*move);
        const int64_t before = allocations;
        game.TryOnClone(*move);
        count += allocations - before;
        FollowedGame::Make(*move, game.board);
    }
    return count;
}

// Counts the allocations of moves that are tried on a clone whose lists have already grown. There should be none: the
// label names the levels with any.
void WarmLookAheads(benchmark::State &state) {
    const Tarrowby::RunningGame running;
    int64_t total = 0;
    std::string levels;
    for (auto _ : state) {
        for (const int32_t number : LevelNumbers()) {
            int64_t count = 0;
            for (int32_t seed = 1; seed <= 20; ++seed)
                count += AllocationsOfWarmLookAheads(FollowedGame(number, seed % 2, seed));
            total += count;
            if (count > 0)
                levels += Format("{0}:{1} ", number, count);
        }
    }
    state.counters["allocations"] = static_cast<double>(total);
    state.SetLabel(levels);
}
BENCHMARK(WarmLookAheads)->Unit(benchmark::kMillisecond)->Iterations(1);

}

}
