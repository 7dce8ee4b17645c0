#pragma once

#include <cmath>

namespace Norvex {

// Comparisons of floats that forgive a small difference, always in favour of the answer yes.
class MathExtension {
public:
    static bool Equal(float number, float compare, float epsilon = 0) { return std::abs(number - compare) <= epsilon; }
    static bool GreaterOrEqual(float number, float compare, float epsilon = 0) {
        return number + epsilon > compare || Equal(number, compare, epsilon);
    }
    static bool LowerOrEqual(float number, float compare, float epsilon = 0) {
        return number - epsilon < compare || Equal(number, compare, epsilon);
    }
};

}
