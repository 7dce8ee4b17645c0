#pragma once

#include "Foundation/Geometry.h"

#include <vector>

namespace Norvex {

// A smooth path through a list of points.
class CubicBezierPath {
public:
    enum class Type : int32_t { Open, Closed };

    // At least two points. One point less, or all of them when it is closed, have a way of their own to the next.
    CubicBezierPath(const std::vector<Vector3> &points, Type type);

    int32_t SegmentCount() const { return static_cast<int32_t>(controlVerts.size() / 3); }
    // 1.5 lies in the middle between the second and the third point. A closed path goes on and on, an open one ends.
    Vector3 GetPoint(float t) const;

private:
    Type type;
    // The points, with two handles between each of them and the next.
    std::vector<Vector3> controlVerts;
};

}
