/*
 * Runs five frames off the clock to let the scene settle, then times one frame per iteration and
 * reports the average allocations per frame.
 */
#include "FrameTimer.h"

#include "Foundation/ProcessState.h"
#include "Hostside/Frames/FrameLoop.h"

#include "../../CountAllocations.h"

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
