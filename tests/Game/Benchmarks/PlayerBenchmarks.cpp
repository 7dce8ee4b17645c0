/*
 * Times single reads of the player's state in a running game, and counts what they allocate. Each
 * registered lambda is one question, which AskingThePlayer puts to the same User in a loop.
 */
#include "Game/Benchmarks/RunningGame.h"
#include "Game/Player/Segmentation/Segmentation.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"

#include "Engine/Services/Services.h"

#include <benchmark/benchmark.h>

extern thread_local int64_t allocations;

namespace Tarrowby {

namespace {

// Reads one value of the player's state in a running game.
template <typename Question>
void AskingThePlayer(benchmark::State &state, Question question) {
    const RunningGame running;
    const User &user = *Norvex::ServiceRef<User>();
    // Asked once before the count starts, so that whatever the first call sets up is not counted.
    question(user);
    const int64_t before = allocations;
    for (auto _ : state)
        benchmark::DoNotOptimize(question(user));
    const int64_t allocated = allocations - before;
    // The total of the whole loop, not an average.
    state.counters["allocations"] = double(allocated);
}
BENCHMARK_CAPTURE(AskingThePlayer, LateComponent, [](const User &user) {
    return user.GetComponent<Segmentation>();
})->Iterations(10'000'000);
BENCHMARK_CAPTURE(AskingThePlayer, StoredNumber, [](const User &user) {
    return user.GetComponent<Stats>()->LastUnlockedLevelTimestamp();
})->Iterations(10'000'000);
BENCHMARK_CAPTURE(AskingThePlayer, NumberAtTheRoot, [](const User &user) {
    return user.LevelStreak();
})->Iterations(10'000'000);

}

}
