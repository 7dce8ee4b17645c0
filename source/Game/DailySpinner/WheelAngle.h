#pragma once

#include "Hostside/Scene/Transform.h"

#include <cmath>

namespace Tarrowby {

// From 0 up to, but without, 360 degrees.
inline float NormalizedWheelAngle(float degrees) {
    const float rest = std::fmod(degrees, 360.0f);
    return rest < 0 ? rest + 360 : rest;
}
inline float WheelAngleOf(const Transform &wheel) { return NormalizedWheelAngle(wheel.LocalEulerAngles().z); }
inline void TurnWheelTo(Transform &wheel, float degrees) {
    const Vector3 angles = wheel.LocalEulerAngles();
    wheel.SetLocalEulerAngles({angles.x, angles.y, NormalizedWheelAngle(degrees)});
}
// The angle from one position to the other, always forwards, plus the extra turns.
inline float WheelWay(float from, float to, int32_t extraTurns) {
    return (from > to ? 360 : 0) + to - from + float(extraTurns) * 360;
}

}
