/*
 * Turns a row of points into a flat strip of quads that faces the camera. LineRenderer brings its
 * fixed points into the world, and TrailRenderer collects points as its object moves; both then
 * hand them to Band::DrawBand. That measures the whole length, makes one Edge for each point with
 * the width and colour for its place along the band, and lets AddPiece join each Edge to the one
 * before. The finished corners go to the batch in one call.
 */
#include "Hostside/Drawing/LineRenderer.h"

#include "Foundation/Describe.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Transform.h"

#include <algorithm>

namespace Hostside {

void Band::Describe(TypeDescription<Band> type) {
    type.Base<Renderer>().Abstract().Fields<&Band::widthCurve, &Band::widthMultiplier>().Field<&Band::colorGradient>(
        "color");
}
DESCRIBED_TYPE(Band, "Hostside.Band")

void LineRenderer::Describe(TypeDescription<LineRenderer> type) {
    using Self = LineRenderer;
    type.Base<Band>().Fields<&Self::positions, &Self::usesWorldSpace>().Field<&Self::isClosed>("closed");
}
DESCRIBED_TYPE(LineRenderer, "Hostside.LineRenderer")

void TrailRenderer::Describe(TypeDescription<TrailRenderer> type) {
    using Self = TrailRenderer;
    type.Base<Band>().Fields<&Self::time, &Self::minVertexDistance>().Field<&Self::isEmitting>("emitting");
}
DESCRIBED_TYPE(TrailRenderer, "Hostside.TrailRenderer")

// --- Bands ---

// The direction in which the band is wide: at right angles to its course and to the view. At a corner it lies half way
// between the directions before and after the corner.
static Vector3 AcrossAt(std::span<const Vector3> points, size_t index, bool isClosed, const Vector3 &view) {
    // There must be at least one point, or this wraps round. DrawBand makes sure of it, since a
    // band with a length has two points or more.
    const size_t last = points.size() - 1;
    const Vector3 &before = points[index > 0 ? index - 1 : isClosed ? last : 0];
    const Vector3 &after = points[index < last ? index + 1 : isClosed ? 0 : last];
    const Vector3 in = Math::Cross((points[index] - before).Normalized(), view).Normalized();
    const Vector3 out = Math::Cross((after - points[index]).Normalized(), view).Normalized();
    // At a right angle, `middle` lies 45 degrees from both sides, so `reach` is 0.71 and the
    // result is 1.41 long. The lower limit of 0.5 keeps the result from getting longer than 2,
    // which takes effect at turns of more than 120 degrees.
    const Vector3 middle = (in + out).Normalized();
    // The band keeps its width round the corner, but a sharp corner doesn't grow a spike.
    const float reach = std::max(Math::Dot(middle, out == Vector3() ? in : out), 0.5f);
    return middle / reach;
}

void Band::DrawBand(Batch &batch, const Camera *camera, std::span<const Vector3> points, bool isClosed) {
    float length = 0;
    for (size_t i = 1; i < points.size(); ++i)
        length += Math::Distance(points[i], points[i - 1]);
    if (isClosed && points.size() > 1)
        length += Math::Distance(points.front(), points.back());
    // Stops for no points, a single point, or points that all lie in one place. The division by
    // `length` below relies on it.
    if (length <= 0)
        return;

    const Vector3 view = camera ? camera->GetTransform()->Forward() : Vector3::Forward;
    corners.clear();
    float way = 0;
    Edge before;
    // A closed band visits its first point twice: with three points, i = 3 gives index 0 again,
    // now at place 1, and so adds the piece that closes the loop.
    for (size_t i = 0; i < points.size() + isClosed; ++i) {
        const size_t index = i % points.size();
        if (i > 0)
            way += Math::Distance(points[index], points[i - 1]);
        const float place = way / length;
        const Edge edge{points[index], AcrossAt(points, index, isClosed, view),
                        widthCurve.Evaluate(place) * widthMultiplier / 2, place, colorGradient.Evaluate(place)};
        if (i > 0)
            AddPiece(before, edge, 0.5f / batch.PixelsPerUnit());
        before = edge;
    }
    batch.DrawQuads(PaintWith(nullptr), corners);
}

// Three strips side by side: the outer ones fade out over one pixel, which makes the edges smooth.
void Band::AddPiece(const Edge &from, const Edge &to, float halfPixel) {
    struct Line {
        float side;
        float beyond;
        float v;
        bool isVisible;
    };
    // Each line lies half a pixel outside or inside the nominal edge. The outer lines have no
    // alpha but keep their colour, so only the opacity changes across the fade. They also share v
    // with their inner neighbour, so the texture spans just the middle strip.
    static constexpr Line lines[] = {{-1, -1, 0, false}, {-1, 1, 0, true}, {1, -1, 1, true}, {1, 1, 1, false}};
    const auto add = [&](const Edge &edge, const Line &line) {
        const float distance = line.side * edge.halfWidth + line.beyond * halfPixel;
        const Color32 color(edge.color.r, edge.color.g, edge.color.b, line.isVisible ? edge.color.a : uint8_t(0));
        corners.push_back({edge.point + edge.across * distance, {edge.place, line.v}, color, {edge.place, line.v}});
    };
    for (size_t i = 1; i < std::size(lines); ++i) {
        add(from, lines[i - 1]);
        add(from, lines[i]);
        add(to, lines[i]);
        add(to, lines[i - 1]);
    }
}

// --- Lines ---

static Bounds BoundsOf(const std::vector<Vector3> &points) {
    // Starts at the first point, because bounds that start at the origin would always include the
    // origin too.
    Bounds bounds{points.empty() ? Vector3() : points.front(), {}};
    for (const Vector3 &point : points)
        bounds.Encapsulate(point);
    return bounds;
}

Bounds LineRenderer::LocalBounds() const {
    if (!usesWorldSpace)
        return BoundsOf(positions);
    std::vector<Vector3> local = positions;
    const Matrix4x4 toLocal = GetTransform()->WorldToLocal();
    std::ranges::transform(local, local.begin(), [&](const Vector3 &point) { return toLocal.MultiplyPoint(point); });
    return BoundsOf(local);
}

void LineRenderer::Draw(Batch &batch, const Camera *camera) {
    placed = positions;
    if (!usesWorldSpace) {
        for (Vector3 &point : placed)
            point = GetTransform()->TransformPoint(point);
    }
    DrawBand(batch, camera, placed, isClosed);
}

// --- Trails ---

void TrailRenderer::Clear() {
    points.clear();
    ages.clear();
}

void TrailRenderer::OnDisabled() {
    Band::OnDisabled();
    Clear();
}

void TrailRenderer::OnLateUpdate() {
    for (float &age : ages)
        age += FrameTime::Delta();
    // The ages fall from the front to the back, so everything before the first one that is young
    // enough has expired. If none is, the whole trail goes.
    const auto oldest = std::ranges::find_if(ages, [&](float age) { return age < time; });
    // `oldest` points into `ages`, so the points must be erased while it is still valid.
    points.erase(points.begin(), points.begin() + (oldest - ages.begin()));
    ages.erase(ages.begin(), oldest);
    if (!isEmitting)
        return;

    const Vector3 position = GetTransform()->Position();
    const size_t count = points.size();
    // The last point moves with the object until it is far enough from the one before it, which is
    // fixed. With a distance of 0.05 and steps of 0.02 from 0, the points are 0 and 0.02, then 0
    // and 0.04, then 0, 0.04 and 0.06.
    if (count < 2 || Math::Distance(points[count - 2], position) >= minVertexDistance) {
        points.push_back(position);
        ages.push_back(0);
    } else {
        points.back() = position;
        // The head stays young while the object rests, so only the points behind it expire.
        ages.back() = 0;
    }
}

Bounds TrailRenderer::LocalBounds() const {
    std::vector<Vector3> local = points;
    const Matrix4x4 toLocal = GetTransform()->WorldToLocal();
    std::ranges::transform(local, local.begin(), [&](const Vector3 &point) { return toLocal.MultiplyPoint(point); });
    return BoundsOf(local);
}

void TrailRenderer::Draw(Batch &batch, const Camera *camera) {
    // Reversed, so that place 0 of the width curve and the gradient is at the object and place 1
    // at the old end.
    fromHead.assign(points.rbegin(), points.rend());
    DrawBand(batch, camera, fromHead, false);
}

}
