#pragma once

#include "Foundation/Time.h"

namespace Hostside {

// The time as the game sees it. No value changes within a frame.
class FrameTime {
public:
    // How long the last frame took, in seconds of game time. Animations and timers add these times up.
    static float Delta();
    static float UnscaledDelta();
    static constexpr float FixedDelta() { return 0.02f; }

    // 1 is normal speed, at 0 the game stands still. A change takes effect in the next frame.
    static float Scale();
    static void SetScale(float scale);

    // Seconds of game time.
    static float SinceStart();
    static float SinceSceneLoad();
    // Seconds since the start, whatever the time scale.
    static float UnscaledSinceStart();

    static int FrameCount();

    static int TargetFrameRate();
    static void SetTargetFrameRate(int frames);
};

}

using namespace Hostside;
