#include "Engine/UI/Motion/CubicBezierPath.h"

#include "Foundation/Errors.h"

namespace Norvex {

CubicBezierPath::CubicBezierPath(const std::vector<Vector3> &points, Type type) : type(type) {
    const size_t count = points.size();
    if (count < 2)
        throw ArgumentError("A path needs two points");
    const bool isClosed = type == Type::Closed;
    controlVerts.resize(isClosed ? 3 * count + 1 : 3 * count - 2);
    for (size_t i = 0; i < count; i++) {
        controlVerts[3 * i] = points[i];
        if (!isClosed && (i == 0 || i == count - 1))
            continue;
        const Vector3 &point = points[i];
        const Vector3 before = points[(i + count - 1) % count] - point;
        const Vector3 after = points[(i + 1) % count] - point;
        const Vector3 handle =
            (after.Normalized() - before.Normalized()).Normalized() * ((before.Magnitude() + after.Magnitude()) / 8);
        const bool isCusp = before == Vector3::Zero || after == Vector3::Zero;
        controlVerts[i == 0 ? 3 * count - 1 : 3 * i - 1] = isCusp ? point : point - handle;
        controlVerts[3 * i + 1] = isCusp ? point : point + handle;
    }
    if (isClosed) {
        controlVerts.back() = points.front();
    } else {
        controlVerts[1] = Math::Lerp(points[0], points[1], 0.25f);
        controlVerts[3 * count - 4] = Math::Lerp(points[count - 1], points[count - 2], 0.25f);
    }
}

Vector3 CubicBezierPath::GetPoint(float t) const {
    const auto length = static_cast<float>(SegmentCount());
    t = type == Type::Closed ? Math::Repeat(t, length) : std::clamp(t, 0.0f, length);
    const int32_t segment = std::min(static_cast<int32_t>(t), SegmentCount() - 1);
    const Vector3 *verts = &controlVerts[3 * segment];
    const float u = t - static_cast<float>(segment);
    const float left = 1 - u;
    return verts[0] * (left * left * left) + verts[1] * (3 * u * left * left) + verts[2] * (3 * u * u * left) +
           verts[3] * (u * u * u);
}

}
