#pragma once

#include "Foundation/Geometry.h"

#include <vector>

namespace Norvex {

// A smooth path through a list of points.
class CubicBezierPath {
public:
    enum class Type : int32_t { Open, Closed };

    // Needs at least two points. A path has a segment from each point to the next; a closed one also from the last to
    // the first.
    CubicBezierPath(const std::vector<Vector3> &points, Type type);

    int32_t SegmentCount() const { return static_cast<int32_t>(controlVerts.size() / 3); }
    // At 1.5 the path is halfway between the second and the third point. A closed path repeats for larger values, an
    // open one stays at its end.
    Vector3 GetPoint(float t) const;

private:
    Type type;
    // The points, with two control points between each of them and the next.
    std::vector<Vector3> controlVerts;
};

}
