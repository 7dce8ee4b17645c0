/*
 * Measures what futures and the executor cost per item: building and completing a chain,
 * continuing a finished future, and running queued work. Each benchmark reports its number of
 * items, so that chains of different lengths can be compared.
 */
#include "../SteppedExecutor.h"

#include <benchmark/benchmark.h>

namespace Kelvane::CommonSdk {

namespace {

// Builds a chain of futures, then completes it from its beginning.
void ChainedContinuations(benchmark::State &state) {
    const SteppedExecutor executor;
    for (auto _ : state) {
        const SettableFuturePtr<int> first = executor->CreateSettableFuture<int>();
        FuturePtr<int> last = first;
        for (int i = 0; i < state.range(0); ++i)
            last = last->Then([](int value) { return value + 1; });
        // Sets off the whole chain: with Arg(10), last ends at 10. With a million links, one
        // nested call per link would be a heavy load on the stack.
        first->SetValue(0);
        benchmark::DoNotOptimize(last->Value());
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(ChainedContinuations)->Arg(10)->Arg(1'000)->Arg(1'000'000);

void ContinuationsOfDoneFutures(benchmark::State &state) {
    const SteppedExecutor executor;
    const SettableFuturePtr<int> first = executor->CreateSettableFuture<int>();
    first->SetValue(0);
    FuturePtr<int> last = first;
    // In each round last lets go of the future before it, and its value grows by 1.
    for (auto _ : state)
        last = last->Then([](int value) { return value + 1; });
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(ContinuationsOfDoneFutures);

void MainThreadWork(benchmark::State &state) {
    SteppedExecutor executor;
    for (auto _ : state) {
        for (int i = 0; i < 1000; ++i)
            executor->Execute([] {});
        executor.Step();
    }
    state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK(MainThreadWork);

}

}
