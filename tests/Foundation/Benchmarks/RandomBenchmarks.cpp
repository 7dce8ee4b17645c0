/*
 * Times drawing a number from 0 to 5 with RandomGenerator and with the standard library.
 */
#include "Foundation/Random.h"

#include <benchmark/benchmark.h>

#include <random>

static void DrawInt(benchmark::State &state) {
    RandomGenerator generator(1);
    int max = 6;
    for (auto _ : state) {
        // Keeps the compiler from building the constant 6 into the draw.
        benchmark::DoNotOptimize(max);
        benchmark::DoNotOptimize(generator.NextInt(0, max));
    }
}
BENCHMARK(DrawInt);

static void DrawIntFromStandardLibrary(benchmark::State &state) {
    std::mt19937 generator(1);
    int max = 6;
    for (auto _ : state) {
        benchmark::DoNotOptimize(max);
        // This distribution includes its upper bound, hence the - 1.
        benchmark::DoNotOptimize(std::uniform_int_distribution(0, max - 1)(generator));
    }
}
BENCHMARK(DrawIntFromStandardLibrary);
