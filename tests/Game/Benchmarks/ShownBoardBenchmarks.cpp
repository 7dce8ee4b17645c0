#include "../PresentedLevel.h"

#include "Foundation/ProcessState.h"
#include "Hostside/Frames/FrameLoop.h"
#include "MatchGame/Presentation/Motion/DropperV2.h"

#include <benchmark/benchmark.h>

#include <ctime>

#include "../../CountAllocations.h"

using namespace MatchGame;

namespace {

constexpr TimeSpan frame = TimeSpan::FromTicks(166'667);

// Declared first, and so ended last.
struct FreshStage {
    ~FreshStage() { ResetProcessState(); }
};

// What this thread has worked, in milliseconds: other programs don't count.
double ProcessorTime() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

// Whole turns of a board of 9 by 9 with specials and blockers, without drawing. No frame may take longer than 4 ms,
// also not that in which a turn begins.
void ShownTurns(benchmark::State &state) {
    const FreshStage stage;
    const Ref<Tarrowby::LevelDefinition> level = LevelNumbered(15);
    std::optional<PresentedLevel> shown;
    LevelPlayer player(LevelPlayer::Random, 1);
    int32_t seed = 0;
    double longest = 0;
    double total = 0;
    int64_t frames = 0;
    const auto measure = [&](auto work) {
        const double start = ProcessorTime();
        work();
        const double time = ProcessorTime() - start;
        longest = std::max(longest, time);
        total += time;
    };
    for (auto _ : state) {
        state.PauseTiming();
        if (!shown || shown->IsOver()) {
            shown.emplace(*level, ++seed);
            FrameLoop::Current().Step(frame);
        }
        const auto move = player.ChooseMove(shown->Rules());
        state.ResumeTiming();
        if (!move) {
            shown.reset();
            continue;
        }
        LevelPlayer::Make(*move, shown->Rules());
        bool isOver = false;
        measure([&] { shown->Board().Resolve("Benchmark", [&](bool) { isOver = true; }); });
        for (; !isOver; ++frames)
            measure([&] { FrameLoop::Current().Step(frame); });
    }
    state.counters["longestFrame"] = longest;
    state.counters["frame"] = total / static_cast<double>(frames);
}
BENCHMARK(ShownTurns)->Unit(benchmark::kMillisecond)->Iterations(200);

struct SilentFall final : IDropListener {
    void OnStarted(BlockView &) override {}
    void OnPortalIn(BlockView &, const DropWaypoint &) override {}
    void OnPortalOut(BlockView &) override {}
    void OnLanded(BlockView &, bool) override {}
};

// A frame in which every block of the board falls. It asks for no memory.
void FallingBlocks(benchmark::State &state) {
    const FreshStage stage;
    const PresentedLevel shown(*LevelNumbered(15), 1);
    shown.Rules().Board().ForEachBlock([&](const BlockModel &block) {
        DropRequest request{.gravity = 1e-3f, .terminal = 1e-3f, .listener = std::make_unique<SilentFall>()};
        request.waypoints.push_back({.gridKey = block.GridKey(), .position = {0, -1e6f}});
        shown.Board().GetBlockView(block.key)->Drop(std::move(request));
    });
    for (int i = 0; i < 10; ++i)
        FrameLoop::Current().Step(frame);
    const int64_t before = allocations;
    for (auto _ : state)
        FrameLoop::Current().Step(frame);
    state.counters["allocations"] = static_cast<double>(allocations - before);
}
BENCHMARK(FallingBlocks)->Unit(benchmark::kMicrosecond);

// From the choice of a level to the frame that shows it, once its content has been read.
void StartLevel(benchmark::State &state) {
    const FreshStage stage;
    const Ref<Tarrowby::LevelDefinition> level = LevelNumbered(15);
    for (auto _ : state) {
        const PresentedLevel shown(*level, 1);
        FrameLoop::Current().Step(frame);
    }
}
BENCHMARK(StartLevel)->Unit(benchmark::kMillisecond);

}
