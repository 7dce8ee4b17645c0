#pragma once

#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Frames/RoutineScheduler.h"

#include <array>
#include <vector>

namespace Hostside {

// The phases of a frame that systems take part in, in their order. Routines are resumed between Update and Animate;
// those that wait for the end of the frame, after Draw.
enum class FramePhase { Input, FixedStep, Update, Animate, LateUpdate, Destroy, Layout, Draw };

// Runs the game frame by frame. The caller gives each frame's length, so the game runs in the same way with a window,
// without one, or in a test with a clock of its own.
class FrameLoop {
public:
    static FrameLoop &Current();

    void Step(TimeSpan length);

    // Adds a step to a phase. It is called in every frame after the steps that were added before, until its target is
    // destroyed.
    void AddStep(FramePhase phase, Action step);

    RoutineScheduler &Routines() { return routines; }
    TimeSpan GameTime() const { return clock.game; }
    void RestartSceneTime() { clock.sceneStart = clock.game; }

private:
    friend FrameTime;

    // In whole ticks, since summed floats would make a wait of one second a frame late.
    struct Time {
        TimeSpan game;
        TimeSpan real;
        TimeSpan fixed;
        TimeSpan sceneStart;
        float delta = 0;
        float unscaledDelta = 0;
        float scale = 1;
        int frameCount = 0;
        int targetFrameRate = 60;
    };

    void Advance(TimeSpan length);
    void Run(FramePhase phase);
    void RunFixedSteps();

    Time clock;
    RoutineScheduler routines;
    std::array<std::vector<Action>, size_t(FramePhase::Draw) + 1> steps;
    bool isStepping = false;
};

}

using namespace Hostside;
