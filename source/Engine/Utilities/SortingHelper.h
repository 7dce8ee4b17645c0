#pragma once

#include "Foundation/Geometry.h"

namespace Hostside {
class Collider2D;
}

namespace Norvex {

// Orders for sorting, from bottom to top and, at the same height, from left to right:
// std::ranges::sort(colliders, &SortingHelper::Collider2DComparer). What is not a number comes first.
class SortingHelper {
public:
    static bool Vector2Comparer(const Vector2 &a, const Vector2 &b);
    // By the places of their objects in the world.
    static bool Collider2DComparer(const Hostside::Collider2D *a, const Hostside::Collider2D *b);
};

}
