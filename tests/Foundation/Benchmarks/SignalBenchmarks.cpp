/*
 * Compares Signal and Delegate with std::function, once for raising to four handlers and once for
 * a single call. The handlers just add to a sum, so the time measured is mainly that of the call
 * itself. Handlers are connected before the timed loop.
 */
#include "Foundation/Signal.h"

#include <benchmark/benchmark.h>

#include <functional>
#include <vector>

namespace {

class Listener : public Target {
public:
    void Hear(int number) { sum += number; }
    long sum = 0;
};

class Speaker {
public:
    void Say(int number) { said.Raise(number); }
    Signal<Speaker, int> said;
};

void RaiseWith4Handlers(benchmark::State &state) {
    Listener listeners[4];
    Speaker speaker;
    for (Listener &listener : listeners)
        speaker.said.Add(Delegate(&listener, &Listener::Hear));
    for (auto _ : state) {
        speaker.Say(1);
        // Makes the compiler treat memory as read and changed here, so that the additions of
        // several rounds can't be merged into one.
        benchmark::ClobberMemory();
    }
}
BENCHMARK(RaiseWith4Handlers);

void RaiseWith4Handlers_Std(benchmark::State &state) {
    Listener listeners[4];
    std::vector<std::function<void(int)>> handlers;
    for (Listener &listener : listeners)
        handlers.emplace_back(std::bind_front(&Listener::Hear, &listener));
    for (auto _ : state) {
        for (const auto &handler : handlers)
            handler(1);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(RaiseWith4Handlers_Std);

void CallDelegate(benchmark::State &state) {
    Listener listener;
    Delegate<void(int)> hear(&listener, &Listener::Hear);
    // Hides what the delegate points to; otherwise the call could be resolved while compiling, and
    // nothing of the indirection would be left to measure.
    benchmark::DoNotOptimize(hear);
    for (auto _ : state) {
        hear(1);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(CallDelegate);

void CallDelegate_Std(benchmark::State &state) {
    Listener listener;
    std::function<void(int)> hear = std::bind_front(&Listener::Hear, &listener);
    benchmark::DoNotOptimize(hear);
    for (auto _ : state) {
        hear(1);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(CallDelegate_Std);

}
