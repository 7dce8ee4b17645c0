#pragma once

#include "Foundation/Geometry.h"
#include "Foundation/Math.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace Norvex {

// Compares floats with a tolerance: numbers that differ by less than epsilon are Equal, Greater and Lower at once. Also
// has some geometry.
class MathExtension {
public:
    static constexpr float EPSILON0 = 0, EPSILON1 = 0.1f, EPSILON2 = 0.01f, EPSILON3 = 0.001f, EPSILON4 = 0.0001f,
                           EPSILON5 = 0.00001f;

    static bool Equal(float number, float compare, float epsilon = 0) { return std::abs(number - compare) <= epsilon; }
    static bool Greater(float number, float compare, float epsilon = 0) { return number + epsilon > compare; }
    static bool Lower(float number, float compare, float epsilon = 0) { return number - epsilon < compare; }
    static bool GreaterOrEqual(float number, float compare, float epsilon = 0) {
        return Greater(number, compare, epsilon) || Equal(number, compare, epsilon);
    }
    static bool LowerOrEqual(float number, float compare, float epsilon = 0) {
        return Lower(number, compare, epsilon) || Equal(number, compare, epsilon);
    }

    // Maps the number from one range to another, limited to the target range.
    static float Interpolate(float number, float fromMin, float fromMax, float toMin, float toMax) {
        return Math::Lerp(toMin, toMax, Math::InverseLerp(fromMin, fromMax, number));
    }
    // Interpolates between points that are sorted by x. Beyond the first and last point the value stays constant;
    // without points it is 0.
    static float InterpolatePiecewise(float number, const std::vector<Vector2> &points) {
        const auto next = std::ranges::lower_bound(points, number, {}, &Vector2::x);
        if (points.empty())
            return 0;
        if (next == points.end())
            return points.back().y;
        if (next == points.begin())
            return next->y;
        const Vector2 &last = *std::prev(next);
        return Interpolate(number, last.x, next->x, last.y, next->y);
    }

    // Positive if the other direction points to the left of the first one.
    static float Cross(const Vector2 &direction, const Vector2 &other) {
        return direction.x * other.y - direction.y * other.x;
    }
};

}
