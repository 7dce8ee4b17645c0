#pragma once

#include "SecondEngine/Core/Tick.h"
#include "SecondEngine/Events/OrderedEvent.h"

namespace PuzzleGame {

// Makes ticks of one length out of the time that passes. Wire its event to the simulator: `BoardSimulator.Tick`.
class Clock final : public Component {
public:
    // When in a frame the clock steps; with External only when somebody calls NextTick().
    enum class StepModeEnum : int32_t { External, FixedStep, Frame, LateFrame };

    OrderedEvent<Tick> onTick;

    void SetStepMode(StepModeEnum mode) { stepMode = mode; }
    // In seconds.
    float TickDuration() const { return float(tickDuration) / 1000; }
    void SetTickDuration(int32_t milliseconds) { tickDuration = milliseconds; }
    void SetMaxTicksPerFrame(int32_t count) { maxTicksPerFrame = count; }
    Tick CurrentTick() const { return {currentTick, MsToSec(tickDuration)}; }

    void NextTick();
    // Raises tick 0 at once, and counts on from there.
    void Reset();

    static void Describe(TypeDescription<Clock> type);

protected:
    void OnEnabled() override;

private:
    void OnFixedStep() override;
    void OnUpdate() override;
    void OnLateUpdate() override;

    // Makes the ticks that are due. `passed` is added afterwards, so it only counts from the next frame on.
    void Step(float passed);

    // In milliseconds.
    int32_t tickDuration = 1000;
    // 0 for no limit. Ticks above the limit are made in later frames.
    int32_t maxTicksPerFrame = 0;
    StepModeEnum stepMode = StepModeEnum::Frame;

    int32_t currentTick = 0;
    float floatElapsedTime = 0;
    // Whether there has been a step since the last reset. The time of the first step isn't counted.
    bool hasPriorTime = false;
};

}
