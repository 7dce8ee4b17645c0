/*
 * Gathers the time of frames or fixed steps and turns it into numbered ticks for the handlers of
 * an event. The engine's three callbacks all lead to one stepping method, but just the one that
 * matches the step mode passes its time on. Ticks can also be made by hand, without touching the
 * gathered time.
 */
#include "SecondEngine/Core/Clock.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameTime.h"
#include "SecondEngine/Events/Handlers.h"

namespace PuzzleGame {

DESCRIBED_ENUM(Clock::StepModeEnum, "PuzzleGame.Clock.StepModeEnum", {"External", Clock::StepModeEnum::External},
               {"FixedStep", Clock::StepModeEnum::FixedStep}, {"Frame", Clock::StepModeEnum::Frame},
               {"LateFrame", Clock::StepModeEnum::LateFrame})

void Clock::Describe(TypeDescription<Clock> type) {
    type.Base<Component>()
        .Fields<&Clock::tickDuration, &Clock::onTick, &Clock::maxTicksPerFrame, &Clock::stepMode>()
        .Mark(Handlers<&Clock::NextTick, &Clock::Reset>());
}
DESCRIBED_TYPE(Clock, "PuzzleGame.Clock")

std::string ToText(Fix64 value) { return ToText(value.ToFloat()); }

std::string ToText(const Tick &tick) { return ToText(tick.tickNumber); }

void Clock::OnEnabled() {
    // With a length of zero, the loop in Step would never use up the elapsed time.
    if (tickDuration >= 1)
        return;
    Console::Error(Name() + ": tickDuration must be > 0");
    SetEnabled(false);
}

void Clock::OnFixedStep() {
    if (stepMode == StepModeEnum::FixedStep)
        Step(FrameTime::FixedDelta());
}

void Clock::OnUpdate() {
    if (stepMode == StepModeEnum::Frame)
        Step(FrameTime::Delta());
}

void Clock::OnLateUpdate() {
    if (stepMode == StepModeEnum::LateFrame)
        Step(FrameTime::Delta());
}

void Clock::Step(float passed) {
    const int32_t before = currentTick;
    // At 1000 ms, 1.2 s gathered gives one tick and leaves 0.2 s; exactly 1 s still waits.
    while (floatElapsedTime > TickDuration()) {
        floatElapsedTime -= TickDuration();
        NextTick();
        if (maxTicksPerFrame > 0 && currentTick - before >= maxTicksPerFrame)
            break;
    }
    // A handler that calls Reset during the loop clears the flag, so this step's time is dropped
    // too.
    if (std::exchange(hasPriorTime, true))
        floatElapsedTime += passed;
}

void Clock::NextTick() {
    ++currentTick;
    onTick.Invoke(CurrentTick());
}

void Clock::Reset() {
    currentTick = 0;
    floatElapsedTime = 0;
    hasPriorTime = false;
    onTick.Invoke(CurrentTick());
}

}
