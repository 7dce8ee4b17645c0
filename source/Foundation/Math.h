#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>
#include <numbers>

// Small helpers for 32-bit floats. Angles are in degrees.
namespace Foundation::Math {

inline constexpr float Pi = std::numbers::pi_v<float>;
inline constexpr float Infinity = std::numeric_limits<float>::infinity();
inline constexpr float RadiansPerDegree = Pi / 180;
inline constexpr float DegreesPerRadian = 180 / Pi;

constexpr float Clamp01(float value) { return value < 0 ? 0 : value > 1 ? 1 : value; }

constexpr float LerpUnclamped(float from, float to, float t) { return from + (to - from) * t; }
// Goes from one value to the other as t goes from 0 to 1, and no further.
constexpr float Lerp(float from, float to, float t) { return LerpUnclamped(from, to, Clamp01(t)); }
// The value's position between the two ends, from 0 to 1. Two equal ends give 0.
constexpr float InverseLerp(float from, float to, float value) {
    return from == to ? 0 : Clamp01((value - from) / (to - from));
}
// Lerp that leaves and arrives slowly.
constexpr float SmoothStep(float from, float to, float t) {
    t = Clamp01(t);
    return LerpUnclamped(from, to, t * t * (3 - 2 * t));
}

// Wraps the value into the range from 0 up to the length, negative values too.
inline float Repeat(float value, float length) {
    return std::clamp(value - std::floor(value / length) * length, 0.0f, length);
}
// Goes up from 0 to the length and down again, over and over, as the value grows.
inline float PingPong(float value, float length) { return length - std::abs(Repeat(value, length * 2) - length); }

// One step towards the target, which is never passed. A negative step leads away.
inline float MoveTowards(float current, float target, float maxStep) {
    if (std::abs(target - current) <= maxStep)
        return target;
    return target > current ? current + maxStep : current - maxStep;
}

// The shortest way from one angle to the other, above -180 up to 180.
inline float DeltaAngle(float from, float to) {
    const float delta = Repeat(to - from, 360);
    return delta > 180 ? delta - 360 : delta;
}
inline float LerpAngle(float from, float to, float t) { return from + DeltaAngle(from, to) * Clamp01(t); }
inline float MoveTowardsAngle(float current, float target, float maxStep) {
    const float delta = DeltaAngle(current, target);
    return std::abs(delta) <= maxStep ? target : MoveTowards(current, current + delta, maxStep);
}

// Follows a target like a damped spring that never passes it, in about the smooth time. The caller keeps the velocity
// from one frame to the next.
float SmoothDamp(float current, float target, float &velocity, float smoothTime, float deltaTime,
                 float maxSpeed = Infinity);

// Whether the numbers are equal, apart from the rounding of a few operations.
inline bool Approximately(float a, float b) {
    const float tolerance =
        std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 8 * std::numeric_limits<float>::denorm_min());
    return std::abs(b - a) < tolerance;
}

// A value that no int can hold becomes the smallest int.
constexpr int32_t TruncateToInt(float value) {
    const bool fits = value >= -2147483648.0f && value < 2147483648.0f;
    return fits ? static_cast<int32_t>(value) : std::numeric_limits<int32_t>::min();
}
// A half goes to the even neighbour.
inline int32_t RoundToInt(float value) { return TruncateToInt(std::nearbyint(value)); }
inline int32_t FloorToInt(float value) { return TruncateToInt(std::floor(value)); }
inline int32_t CeilToInt(float value) { return TruncateToInt(std::ceil(value)); }

}

using namespace Foundation;
