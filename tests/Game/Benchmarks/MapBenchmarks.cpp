#include "Game/Benchmarks/RunningGame.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Map/Screen/IslandPagination.h"
#include "Game/Map/Worlds/IslandManager.h"
#include "Game/Player/LevelProgression.h"
#include "Game/Player/User.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/UIService.h"

#include "Engine/Services/EventService.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Window/Window.h"

#include <benchmark/benchmark.h>

#include <thread>

extern thread_local int64_t allocations;

namespace Tarrowby {

namespace {

// The game on the map of its second island, with its flow at a standstill.
class ShownMap {
public:
    ShownMap() {
        Norvex::ServiceRef<IGameController>()->StateAnimator().SetEnabled(false);
        Destroy(SceneObject::Find("TitleScreen(Clone)"));
        Norvex::ServiceRef<IUIService>()->LoadRootCanvasViewIfNeeded(CanvasViewType::ISLAND_CANVAS_V2);
        Norvex::ServiceRef<User>()->SetUnlockedLevel(10);
        Norvex::Services::Event()->AddEventHandler<MapReady>([this] { isReady = true; });
        Play(10);
        Norvex::ServiceRef<IslandManager>()->TransitionToIsland(WorldType::DEFAULT);
        AwaitMap();
        Play(180);
    }

    // At 60 a second, as other threads would see them.
    void Play(int frames) {
        for (int frame = 0; frame < frames; ++frame) {
            const auto next = std::chrono::steady_clock::now() + std::chrono::microseconds(16'667);
            const double before = ThreadMilliseconds();
            Step();
            longestFrame = std::max(longestFrame, ThreadMilliseconds() - before);
            std::this_thread::sleep_until(next);
        }
    }
    void AwaitMap() {
        while (!std::exchange(isReady, false))
            Play(1);
    }
    static void Step() { FrameLoop::Current().Step(TimeSpan::FromTicks(166'667)); }

    // In milliseconds of the main thread: without a graphics card, others paint the screen.
    double longestFrame = 0;

private:
    static double ThreadMilliseconds() {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
    }

    RunningGame game;
    bool isReady = false;
};

void TheMapAtRest(benchmark::State &state) {
    ShownMap map;
    const int64_t before = allocations;
    for (auto _ : state)
        map.Step();
    state.counters["allocations"] = static_cast<double>(allocations - before);
}
BENCHMARK(TheMapAtRest)->Iterations(1200)->Unit(benchmark::kMicrosecond);

// Until the next page is ready. The longest frame is also one of those in which the page after it is drawn ahead.
void TurningAPage(benchmark::State &state) {
    Window window(Window::Options{.size = {270, 480}, .isOffscreen = true});
    ShownMap map;
    map.longestFrame = 0;
    for (auto _ : state) {
        IslandPagination::Find()->LoadNext();
        map.AwaitMap();
        state.PauseTiming();
        map.Play(120);
        state.ResumeTiming();
    }
    state.counters["longest frame"] = map.longestFrame;
}
BENCHMARK(TurningAPage)->Iterations(4)->Unit(benchmark::kMillisecond)->UseRealTime();

}

}
