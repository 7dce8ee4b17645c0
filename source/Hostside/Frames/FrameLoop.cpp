/*
 * Drives a frame: Step moves the clock on, then runs the registered steps phase by phase in a
 * fixed order and resumes routines in between. The clock moves first, so everything in the frame
 * sees the same new time. FrameTime reads and sets that clock through the one process-wide loop.
 */
#include "Hostside/Frames/FrameLoop.h"

#include "Foundation/ProcessState.h"
#include "Hostside/Frames/Console.h"

#include <algorithm>
#include <cmath>

namespace Hostside {

static constinit ProcessWide<FrameLoop> frameLoop;

FrameLoop &FrameLoop::Current() { return frameLoop.Get(); }

void FrameLoop::Step(TimeSpan length) {
    // A registered step that calls Step gets this exception. Guarded reports it on the console,
    // and the outer frame goes on.
    if (isStepping)
        throw InvalidOperationError("A frame cannot start within another one");
    isStepping = true;
    Advance(length);
    routines.BeginFrame(clock.game, clock.real);

    Run(FramePhase::Input);
    RunFixedSteps();
    Run(FramePhase::Update);
    routines.ResumeReady();
    routines.ResumeDue();
    routines.ResumeReady();
    Run(FramePhase::Animate);
    routines.ResumeReady();
    Run(FramePhase::LateUpdate);
    routines.ResumeReady();
    Run(FramePhase::Destroy);
    Run(FramePhase::Layout);
    Run(FramePhase::Draw);
    routines.ResumeAtEndOfFrame();
    isStepping = false;
}

void FrameLoop::AddStep(FramePhase phase, Action step) { steps[size_t(phase)].push_back(std::move(step)); }

void FrameLoop::Advance(TimeSpan length) {
    // Game time follows the scale, real time does not: at scale 0.5, a frame of 20 ms adds 10 ms
    // to the one and 20 ms to the other. The delta is taken from the rounded ticks, so it matches
    // what was added.
    const auto scaled = TimeSpan::FromTicks(std::llround(double(length.Ticks()) * clock.scale));
    clock.game += scaled;
    clock.real += length;
    clock.delta = float(scaled.TotalSeconds());
    clock.unscaledDelta = float(length.TotalSeconds());
    ++clock.frameCount;
}

void FrameLoop::Run(FramePhase phase) {
    std::vector<Action> &actions = steps[size_t(phase)];
    std::erase_if(actions, [](const Action &action) { return !action.IsLive(); });
    // The count is taken before the loop, so a step added meanwhile first runs the next time this
    // phase does.
    for (size_t i = 0, count = actions.size(); i < count; ++i) {
        // Copied, since the list may grow while the step runs.
        const Action action = actions[i];
        Guarded(action);
    }
}

// If a very long frame has missed more fixed steps than these, the others are dropped: making up for all of them could
// take as long again.
static constexpr int64_t mostFixedSteps = 200;

// Lets fixed time catch up with game time in whole steps; the rest waits for a later frame. With
// steps of 20 ms, fixed time at 100 ms and game time at 150 ms, it runs steps for 120 and 140 ms
// and leaves 10 ms over.
void FrameLoop::RunFixedSteps() {
    const TimeSpan step = TimeSpan::FromSeconds(FrameTime::FixedDelta());
    // Moves fixed time forward if it is too far behind: with steps of 20 ms the limit is 4 s, so
    // at a game time of 10 s it starts from 6 s at the earliest.
    clock.fixed = std::max(clock.fixed, clock.game - TimeSpan::FromTicks(mostFixedSteps * step.Ticks()));
    while (clock.fixed + step <= clock.game) {
        clock.fixed += step;
        Run(FramePhase::FixedStep);
        routines.ResumeAfterFixedStep();
    }
}

float FrameTime::Delta() { return frameLoop.Get().clock.delta; }

float FrameTime::UnscaledDelta() { return frameLoop.Get().clock.unscaledDelta; }

float FrameTime::Scale() { return frameLoop.Get().clock.scale; }

void FrameTime::SetScale(float scale) {
    // Written as a negation so that NaN is refused too, since comparisons with it are false. A
    // negative scale would make game time run backwards, and an infinite one could not be rounded
    // to ticks.
    if (!(scale >= 0 && std::isfinite(scale)))
        throw OutOfRangeError("The time scale must be 0 or more");
    frameLoop.Get().clock.scale = scale;
}

float FrameTime::SinceStart() { return float(frameLoop.Get().clock.game.TotalSeconds()); }

float FrameTime::SinceSceneLoad() {
    const FrameLoop::Time &clock = frameLoop.Get().clock;
    return float((clock.game - clock.sceneStart).TotalSeconds());
}

float FrameTime::UnscaledSinceStart() { return float(frameLoop.Get().clock.real.TotalSeconds()); }

int FrameTime::FrameCount() { return frameLoop.Get().clock.frameCount; }

int FrameTime::TargetFrameRate() { return frameLoop.Get().clock.targetFrameRate; }

void FrameTime::SetTargetFrameRate(int frames) { frameLoop.Get().clock.targetFrameRate = frames; }

}
