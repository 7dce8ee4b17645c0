/*
 * Measures what components, waiting routines and copies of object trees cost in a frame. The
 * routine benchmarks share RunRoutines, which starts 100,000 routines of one kind on a single
 * host, so they differ only in what is waited for. None of these waits ends the routine during the
 * measurement, so the load stays constant.
 */
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "FrameTimer.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Stage.h"

namespace {

// A component that isn't called in each frame.
struct Note : Component {
    static void Describe(TypeDescription<Note> type) { type.Base<Component>().Fields<&Note::text, &Note::target>(); }
    std::string text = "A text that needs memory of its own";
    Ref<SceneObject> target;
};
DESCRIBED_TYPE(Note, "Benchmarks.Note")

struct Future : IWaitable {
    bool IsOver() const override { return false; }
    // Returning true accepts the action, but it is dropped and never called, so a routine that
    // waits for this stays asleep.
    bool CallWhenOver(const Action &) override { return true; }
};

Routine WaitFor(Wait wait) {
    for (;;)
        co_await wait;
}
Routine WaitForFuture(Future &future) { co_await future; }
Routine WaitForCondition(const bool &isOver) {
    co_await WaitUntil([&isOver] { return isOver; });
}

void UpdatingComponents(benchmark::State &state) {
    for (int i = 0; i < state.range(0); ++i) {
        SceneObject *object = SceneObject::New("Mover");
        object->AddComponent<Mover>();
        object->AddComponent<Note>();
    }
    RunFrames(state);
}
BENCHMARK(UpdatingComponents)->Arg(0)->Arg(2000)->Unit(benchmark::kMicrosecond);

template <typename Start>
void RunRoutines(benchmark::State &state, Start start) {
    Mover *host = SceneObject::New("Host")->AddComponent<Mover>();
    for (int i = 0; i < 100'000; ++i)
        host->StartRoutine(start());
    RunFrames(state);
}
void RoutinesWaitingForTime(benchmark::State &state) {
    // A million seconds is more than eleven days, far beyond the simulated time of a run.
    RunRoutines(state, [] { return WaitFor(WaitForSeconds(1e6f)); });
}
void RoutinesWaitingForFutures(benchmark::State &state) {
    // The routines hold a reference to this object, so it has to outlive them. RunRoutines resets
    // the process state before it returns, while the object still exists.
    Future future;
    RunRoutines(state, [&future] { return WaitForFuture(future); });
}
void RoutinesAskingConditions(benchmark::State &state) {
    const bool isOver = false;
    RunRoutines(state, [&isOver] { return WaitForCondition(isOver); });
}
void RoutinesRunningEveryFrame(benchmark::State &state) {
    RunRoutines(state, [] { return WaitFor(NextFrame()); });
}
BENCHMARK(RoutinesWaitingForTime)->Unit(benchmark::kMicrosecond);
BENCHMARK(RoutinesWaitingForFutures)->Unit(benchmark::kMicrosecond);
BENCHMARK(RoutinesAskingConditions)->Unit(benchmark::kMicrosecond);
BENCHMARK(RoutinesRunningEveryFrame)->Unit(benchmark::kMicrosecond);

// Makes and destroys a popup of 50 objects with a component each.
void InstantiatingATree(benchmark::State &state) {
    SceneObject *original = SceneObject::New("Popup");
    for (int i = 0; i < 49; ++i)
        SceneObject::New("Part", original->GetTransform())->AddComponent<Note>()->target = original;
    for (auto _ : state) {
        DestroyImmediate(Instantiate(original));
        // The frame between two copies runs off the clock, so only copying and destroying are
        // measured.
        state.PauseTiming();
        FrameLoop::Current().Step(benchmarkFrame);
        state.ResumeTiming();
    }
    ResetProcessState();
}
BENCHMARK(InstantiatingATree)->Unit(benchmark::kMicrosecond);

}
