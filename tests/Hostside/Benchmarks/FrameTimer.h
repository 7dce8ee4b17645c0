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

// Measures frames after the first ones, reports how much they allocate, and ends everything.
void RunFrames(benchmark::State &state);
