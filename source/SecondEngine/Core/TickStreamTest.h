#pragma once

#include "SecondEngine/Core/Queue.h"
#include "SecondEngine/Core/Tick.h"

#include "Hostside/Scene/Component.h"

namespace PuzzleGame {

// Compares the ticks of two clocks, to find a difference between two boards. Wire one clock to OnTick0, and the other
// one to OnTick1.
class TickStreamTest final : public Component {
public:
    void OnTick0(const Tick &tick) { ticks0.Push(tick); }
    void OnTick1(const Tick &tick) { ticks1.Push(tick); }

    int32_t TickCount() const { return tickCount; }
    int32_t BadTickCount() const { return badTickCount; }

    static void Describe(TypeDescription<TickStreamTest> type);

protected:
    void OnEnabled() override {
        StopAllRoutines();
        StartRoutine(LogCounts());
    }

private:
    void OnUpdate() override;
    Routine LogCounts();

    // In seconds.
    float logInterval = 1;
    Queue<Tick> ticks0, ticks1;
    int32_t tickCount = 0;
    int32_t badTickCount = 0;
};

}
