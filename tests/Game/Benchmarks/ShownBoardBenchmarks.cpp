#include "Game/LevelNumbers.h"
#include "Game/Pets/AvatarSupply.h"
#include "Game/Powers/PresentedPower.h"
#include "Game/PresentedLevel.h"

#include "Foundation/ProcessState.h"
#include "Hostside/Frames/FrameLoop.h"
#include "MatchGame/Presentation/Motion/DropperV2.h"

#include <benchmark/benchmark.h>

#include <ctime>
#include <numeric>

#include "../../CountAllocations.h"

using namespace MatchGame;

namespace {

constexpr TimeSpan frame = TimeSpan::FromTicks(166'667);

// Resets the process-wide state at its end. Declare it first, so that it ends last.
struct FreshStage {
    ~FreshStage() { ResetProcessState(); }
};

// The processor time of this thread, in milliseconds: other programs don't count.
double ProcessorTime() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

// Plays a game with random moves, without drawing, and returns the time that each frame took. The first frame of a turn
// includes the time in which the rules work out the turn.
std::vector<double> FrameTimesOfGame(int32_t level, int32_t seed, Tarrowby::PresentedPower *power = nullptr) {
    const PresentedLevel shown(*LevelNumbered(level), seed);
    SimplePlayer player(SimplePlayer::Random, seed);
    FrameLoop::Current().Step(frame);
    std::vector<double> times;
    if (power)
        power->Enter(shown.Board());
    const auto resolve = [&] {
        bool isOver = false;
        double start = ProcessorTime();
        shown.Board().Resolve("Benchmark", [&](bool) { isOver = true; });
        for (; !isOver; start = ProcessorTime()) {
            FrameLoop::Current().Step(frame);
            times.push_back(ProcessorTime() - start);
        }
    };
    shown.Rules().InjectInput<GameEntranceInput>("Benchmark", true);
    resolve();
    shown.Rules().InjectInput<GameEntranceInput>("Benchmark", false);
    for (std::optional<MatchMaker::Move> move; !shown.IsOver() && (move = player.ChooseMove(shown.Rules()));) {
        SimplePlayer::Make(*move, shown.Rules());
        resolve();
        for (double start = ProcessorTime(); power && !shown.IsOver() && !power->HasActed(); start = ProcessorTime()) {
            FrameLoop::Current().Step(frame);
            times.push_back(ProcessorTime() - start);
        }
    }
    if (power)
        power->Leave();
    return times;
}

// A game on every level, alone or with a pet. No frame may take longer than 4 ms; the label names the levels on which
// one does.
void ShownTurns(benchmark::State &state, const char *pet) {
    const FreshStage stage;
    std::optional<Tarrowby::PresentedPower> power;
    if (pet)
        power.emplace(Tarrowby::FindPetSupply(pet).powerDefinition);
    std::vector<double> all;
    std::string slowLevels;
    for (auto _ : state) {
        for (const int32_t level : LevelNumbers()) {
            const std::vector<double> times = FrameTimesOfGame(level, 1, power ? &*power : nullptr);
            all.insert(all.end(), times.begin(), times.end());
            if (const double longest = std::ranges::max(times); longest > 4)
                slowLevels += Format("{0}:{1} ", level, ToText(longest, "F1"));
        }
    }
    state.counters["longestFrame"] = std::ranges::max(all);
    state.counters["frame"] = std::accumulate(all.begin(), all.end(), 0.0) / static_cast<double>(all.size());
    state.SetLabel(slowLevels);
}
BENCHMARK_CAPTURE(ShownTurns, Alone, nullptr)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK_CAPTURE(ShownTurns, WithPet, "Fox")->Unit(benchmark::kMillisecond)->Iterations(1);

struct SilentFall final : IDropListener {
    void OnStarted(BlockView &) override {}
    void OnPortalIn(BlockView &, const DropWaypoint &) override {}
    void OnPortalOut(BlockView &) override {}
    void OnLanded(BlockView &, bool) override {}
};

// A frame in which every block of the board falls. It may allocate nothing.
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

// Measures the start of a level up to the frame that shows it. The level's content has already been read.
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
