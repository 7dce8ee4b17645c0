/*
 * Measures dispatching an event, looking up a service and running a frame with many update
 * receivers. Counter serves both as event handler and as update receiver, and merely adds to a
 * total. Where allocations are reported, the measured path runs once before the counter is read,
 * so that memory set aside on first use isn't counted.
 */
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Hostside/Frames/FrameLoop.h"

#include <benchmark/benchmark.h>

#include <array>

// Counts allocations, since dispatching events and running frames should need none.
#include "../../CountAllocations.h"

namespace Norvex {

namespace {

struct Scored : GameEvent<Scored> {
    // The default lets Dispatch be called without arguments; each handler then adds 1.
    int points = 1;
};

struct Counter : Target, IUpdateReceiver {
    void OnScored(const Scored &event) { total += event.points; }
    void OnUpdate() override { ++total; }
    int64_t total = 0;
};

void DispatchToFourHandlers(benchmark::State &state) {
    Services::Container().BindInstance(std::make_shared<EventService>());
    std::array<Counter, 4> counters;
    for (Counter &counter : counters)
        Services::Event()->AddEventHandler<Scored>(&counter, &Counter::OnScored);
    Services::Event()->Dispatch<Scored>();
    const int64_t before = allocations;
    for (auto _ : state)
        Services::Event()->Dispatch<Scored>();
    // The sum over all iterations, not an average, so even a single allocation shows.
    state.counters["allocations"] = double(allocations - before);
}
BENCHMARK(DispatchToFourHandlers);

void ResolveBoundService(benchmark::State &state) {
    Services::Container().BindInstance(std::make_shared<EventService>());
    // Keeps the compiler from dropping a lookup whose result nobody uses.
    for (auto _ : state)
        benchmark::DoNotOptimize(Services::Container().Resolve<EventService>());
}
BENCHMARK(ResolveBoundService);

void FrameWithHundredReceivers(benchmark::State &state) {
    AsyncService async;
    std::array<Counter, 100> counters;
    for (Counter &counter : counters)
        async.AddUpdateReceiver(counter);
    // With ticks of 100 ns this is 16.6667 ms, a frame at 60 per second.
    const TimeSpan length = TimeSpan::FromTicks(166'667);
    FrameLoop::Current().Step(length);
    const int64_t before = allocations;
    for (auto _ : state)
        FrameLoop::Current().Step(length);
    state.counters["allocations"] = double(allocations - before);
}
BENCHMARK(FrameWithHundredReceivers);

}

}
