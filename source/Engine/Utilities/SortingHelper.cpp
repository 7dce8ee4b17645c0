/*
 * Orders positions by height and then from left to right, as a strict weak order that standard
 * sorting accepts even when coordinates are NaN.
 */
#include "Engine/Utilities/SortingHelper.h"

#include "Hostside/Physics/Collider2D.h"
#include "Hostside/Scene/Transform.h"

#include <cmath>

namespace Norvex {

// With a plain < NaN would be equivalent to every number, which breaks sorting.
static bool IsBefore(float a, float b) { return std::isnan(a) ? !std::isnan(b) : a < b; }

bool SortingHelper::Vector2Comparer(const Vector2 &a, const Vector2 &b) {
    return IsBefore(a.y, b.y) || (!IsBefore(b.y, a.y) && IsBefore(a.x, b.x));
}

bool SortingHelper::Collider2DComparer(const Collider2D *a, const Collider2D *b) {
    return Vector2Comparer(a->GetTransform()->Position().XY(), b->GetTransform()->Position().XY());
}

}
