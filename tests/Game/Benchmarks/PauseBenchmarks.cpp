#include "Game/Benchmarks/RunningGame.h"

#include <benchmark/benchmark.h>

namespace Tarrowby {

namespace {

// The player leaves: reminders are queued, and the state is saved.
void GoingToTheBackground(benchmark::State &state) {
    const RunningGame running(180);
    for (auto _ : state) {
        Stage::Current().SetPaused(true);
        state.PauseTiming();
        Stage::Current().SetPaused(false);
        PlayFrames(2);
        state.ResumeTiming();
    }
}
BENCHMARK(GoingToTheBackground)->Iterations(50)->Unit(benchmark::kMillisecond);

}

}
