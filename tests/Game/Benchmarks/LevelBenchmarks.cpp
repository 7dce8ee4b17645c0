#include "MatchGame/Levels/LevelGames.h"
#include "MatchGame/Levels/LevelSimulator.h"

#include "Hostside/Scene/ContentLoader.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <ctime>

using namespace MatchGame;

namespace {

// A delivered level of 9 by 9 with specials and blockers.
const AbstractLevelDefinition &Level() {
    static const Ref<AbstractLevelDefinition> level =
        ContentLoader::Current().Load<AbstractLevelDefinition>("levels/015");
    return *level;
}

// Tries every legal move on a copy of the board, and plays the best one. The result is the number of moves a second.
void GreedyMoves(benchmark::State &state) {
    SimplePlayer player(SimplePlayer::Greedy, 1);
    std::unique_ptr<LevelSimulator> game;
    int32_t seed = 0;
    for (auto _ : state) {
        if (!game || game->GetCurrentMoveCount() == 0) {
            state.PauseTiming();
            BoardInit init;
            init.seed = ++seed;
            game = std::make_unique<LevelSimulator>(Level(), init);
            state.ResumeTiming();
        }
        Simulator &board = *game->CurrentBoard()->simulator;
        if (const auto move = player.ChooseMove(board))
            SimplePlayer::Make(*move, board);
        game->SetCurrentMoveCount(game->GetCurrentMoveCount() - 1);
        board.Resolve("Benchmark", &board.CountingQueue());
    }
    state.counters["moves"] = benchmark::Counter(static_cast<double>(state.iterations()), benchmark::Counter::kIsRate);
}
BENCHMARK(GreedyMoves)->Unit(benchmark::kMicrosecond);

// Plays the same games on one thread and on eight. If the machine is busy with other work, look at processorTime
// instead of speedUp: it should be near 1, and is higher if the threads hinder each other.
void EightThreads(benchmark::State &state) {
    struct Effort {
        double seconds = 0;
        double processor = 0;
    };
    const auto player = static_cast<SimplePlayer::Kind>(state.range(0));
    const int32_t games = player == SimplePlayer::Greedy ? 64 : 1024;
    const auto play = [&](int32_t threads, Effort &effort) {
        const auto start = std::chrono::steady_clock::now();
        const std::clock_t processorStart = std::clock();
        PlayGames(Level(), player, games, 1, threads);
        effort.processor += static_cast<double>(std::clock() - processorStart);
        effort.seconds += std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    };
    Effort one, eight;
    for (auto _ : state) {
        play(1, one);
        play(8, eight);
    }
    state.counters["speedUp"] = one.seconds / eight.seconds;
    state.counters["processorTime"] = eight.processor / one.processor;
}
BENCHMARK(EightThreads)
    ->ArgName("greedy")
    ->Arg(SimplePlayer::Random)
    ->Arg(SimplePlayer::Greedy)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();

}
