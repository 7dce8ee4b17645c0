#pragma once

#include "Foundation/Geometry.h"

namespace Hostside {
class Collider2D;
}

namespace Norvex {

// Comparison functions for sorting from bottom to top, and at the same height from left to right:
// std::ranges::sort(colliders, &SortingHelper::Collider2DComparer). NaN comes first.
class SortingHelper {
public:
    static bool Vector2Comparer(const Vector2 &a, const Vector2 &b);
    // Whether a's position in the world is below b's or, at the same height, further left.
    static bool Collider2DComparer(const Hostside::Collider2D *a, const Hostside::Collider2D *b);
};

}
