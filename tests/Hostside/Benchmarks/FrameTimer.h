#pragma once

#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Transform.h"

#include <benchmark/benchmark.h>

inline constexpr TimeSpan benchmarkFrame = TimeSpan::FromTicks(166'667);

// A component that has something to do in every frame.
struct Mover : Component {
    void OnUpdate() override { GetTransform()->SetLocalPosition({speed += FrameTime::Delta(), 0, 0}); }
    float speed = 0;
};

// Steps a few frames, then measures the following ones and counts their allocations. Resets the process-wide state at
// the end.
void RunFrames(benchmark::State &state);
