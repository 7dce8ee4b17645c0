/*
 * Pairs the ticks of two streams in the order of their arrival, counts equal and unequal pairs,
 * and logs both counts at an interval while enabled.
 */
#include "SecondEngine/Core/TickStreamTest.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"
#include "SecondEngine/Events/Handlers.h"

namespace PuzzleGame {

void TickStreamTest::Describe(TypeDescription<TickStreamTest> type) {
    type.Base<Component>().Fields<&TickStreamTest::logInterval>().Mark(
        Handlers<&TickStreamTest::OnTick0, &TickStreamTest::OnTick1>());
}
DESCRIBED_TYPE(TickStreamTest, "PuzzleGame.TickStreamTest")

void TickStreamTest::OnUpdate() {
    // A tick without a partner stays queued. Pairs go by order, not by number: 0, 1, 2 against 0,
    // 2 gives one good pair and then a bad one.
    while (!ticks0.IsEmpty() && !ticks1.IsEmpty())
        ++(ticks0.Pop() == ticks1.Pop() ? tickCount : badTickCount);
}

Routine TickStreamTest::LogCounts() {
    while (IsActiveAndEnabled()) {
        co_await WaitForSeconds(logInterval);
        // The component may have been disabled during the wait.
        if (IsActiveAndEnabled())
            Console::Log(Format("TickStreamTest Good Ticks:{0} Bad Ticks: {1}", tickCount, badTickCount));
    }
}

}
