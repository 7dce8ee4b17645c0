#include "FrameTimer.h"

#include "Foundation/ProcessState.h"
#include "Hostside/Frames/FrameLoop.h"

#include <atomic>
#include <cstdlib>
#include <new>

static std::atomic<int64_t> allocations = 0;

[[gnu::noinline]] void *operator new(size_t size) {
    allocations.fetch_add(1, std::memory_order_relaxed);
    if (void *memory = std::malloc(size))
        return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void *memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void *memory, size_t) noexcept { std::free(memory); }

void RunFrames(benchmark::State &state) {
    FrameLoop &loop = FrameLoop::Current();
    for (int i = 0; i < 5; ++i)
        loop.Step(benchmarkFrame);
    const int64_t before = allocations;
    for (auto _ : state)
        loop.Step(benchmarkFrame);
    state.counters["allocations"] = double(allocations - before) / double(state.iterations());
    ResetProcessState();
}
