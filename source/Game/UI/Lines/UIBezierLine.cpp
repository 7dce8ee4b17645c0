/*
 * Draws a thick line as a strip of quads. A build reads the control objects' positions into
 * points, Sample turns these into a curve or a cable, AddLine appends one quad per stretch to the
 * mesh, and Mitre joins neighbouring quads. The setters only store a value and mark the graphic
 * dirty. While the component is enabled, an optional routine calls UpdateLine every frame, so that
 * the line can follow its control objects.
 */
#include "Game/UI/Lines/UIBezierLine.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Game/UI/Lines/LineCurves.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

bool UIPrimitiveBase::IsTouchedAt(const Vector2 &screen, const Camera *camera) const {
    // A threshold of 1 or more switches the alpha test off, and every point counts as touched.
    // Below that, the point needs at least this much alpha.
    return eventAlphaThreshold >= 1 || AlphaAt(screen, camera) >= eventAlphaThreshold;
}

LayoutLength UIPrimitiveBase::Length(RectTransform::Axis axis) const {
    // The second value is the sprite's size in units, such as 2 for 200 pixels at 100 pixels per
    // unit, or 0 without a sprite.
    return {0, ActiveSprite() ? Along(ActiveSprite()->Rect().Size(), axis) / PixelsPerUnit() : 0, -1};
}

std::array<Vertex, 4> UIPrimitiveBase::SetVbo(const std::array<Vector2, 4> &vertices,
                                              const std::array<Vector2, 4> &uvs) {
    std::array<Vertex, 4> quad;
    for (size_t i = 0; i < quad.size(); ++i)
        quad[i] = {.position = vertices[i], .uv = uvs[i]};
    return quad;
}

// --- The line's points ---

void UIBezierLine::SetPoints(std::vector<Vector2> newPoints) {
    // Setting the same points again causes no rebuild.
    if (points == newPoints)
        return;
    points = std::move(newPoints);
    SetAllDirty();
}

void UIBezierLine::SetSegments(std::vector<std::vector<Vector2>> newSegments) {
    segments = std::move(newSegments);
    SetAllDirty();
}

void UIBezierLine::SetLineThickness(float thickness) {
    lineThickness = thickness;
    SetAllDirty();
}

void UIBezierLine::SetCableWeight(float weight) {
    cableWeight = weight;
    SetAllDirty();
}

size_t UIBezierLine::GetSegmentPointCount() const {
    // The points count only when there are no segments; the two are not added together.
    size_t count = segments.empty() ? points.size() : 0;
    for (const std::vector<Vector2> &segment : segments)
        count += segment.size();
    return count;
}

// Both indexes count from 1. A segment index of 0 means that the index runs through all segments
// in a row: with segments of 3 and 4 points, index 5 becomes the second point of the second
// segment. An index beyond the last point makes at() throw.
Vector2 UIBezierLine::GetPosition(size_t index, size_t segmentIndex) const {
    if (segmentIndex > 0)
        return GetPositionBySegment(index, segmentIndex - 1);
    if (segments.empty())
        return points.at(index - 1);
    size_t segment = 0;
    while (index > segments.at(segment).size())
        index -= segments[segment++].size();
    return GetPositionBySegment(index, segment);
}

Vector2 UIBezierLine::GetClosestPoint(const Vector2 &p1, const Vector2 &p2, const Vector2 &p3) {
    // Projects p3 onto the line through p1 and p2: for (0, 0), (10, 0) and (4, 3) the factor is 40
    // / 100 = 0.4, which gives (4, 0). Equal ends are handled first, since they would lead to a
    // division by zero.
    return p1 == p2 ? p1 : Math::Lerp(p1, p2, Math::Dot(p3 - p1, p2 - p1) / (p2 - p1).SqrMagnitude());
}

void UIBezierLine::OnEnabled() {
    UIPrimitiveBase::OnEnabled();
    if (points.empty())
        points.resize(1);
    if (autoStartLineUpdate)
        StartLineUpdateRoutine();
}

void UIBezierLine::OnDisabled() {
    UIPrimitiveBase::OnDisabled();
    StopLineUpdateRoutine();
}

void UIBezierLine::StartLineUpdateRoutine() {
    if (!CanStartRoutines())
        return;
    // Keeps a second call from leaving two routines running side by side.
    StopLineUpdateRoutine();
    lineUpdateRoutine = StartRoutine(Follow());
}

Routine UIBezierLine::Follow() {
    // The loop has no end of its own and runs until StopLineUpdateRoutine is called, as OnDisabled
    // does. Waiting for the next frame is what hands control back.
    while (true) {
        UpdateLine();
        co_await NextFrame();
    }
}

// --- The mesh ---

void UIBezierLine::TakeControlPoints() {
    points.assign(controlPoints.empty() ? 1 : 0, {});
    for (const Ref<Transform> &control : controlPoints) {
        // Positions are converted into this object's own space, in which the mesh is built, and
        // lose their depth. Null control objects are skipped.
        if (control)
            points.push_back(GetTransform()->InverseTransformPoint(control->Position()).XY());
    }
}

void UIBezierLine::BuildShape(std::vector<Vertex> &corners) {
    TakeControlPoints();
    // AddLine appends to the mesh, so the quads of the last build have to go first.
    if (!points.empty() || !segments.empty())
        mesh.clear();
    if (!points.empty()) {
        AddLine(Sample(points));
    } else {
        // Each segment is sampled and added by itself, so no corner joins the end of one to the
        // start of the next.
        for (const std::vector<Vector2> &segment : segments)
            AddLine(Sample(segment));
    }
    corners = mesh;
}

std::vector<Vector2> UIBezierLine::Sample(const std::vector<Vector2> &line) const {
    // A cable needs exactly two points; with another number the line is drawn straight from point
    // to point. The points are copied on return, before the local cable and its cache are gone.
    if (bezierMode == BezierType::Cable && line.size() == 2) {
        CableCurve cable(line[0], line[1]);
        cable.SetSlack(cableWeight);
        cable.SetSteps(bezierSegmentsPerCurve);
        return cable.Points();
    }
    // A cubic curve needs four points, and each further curve three more. With six points only the
    // first four are used.
    if (bezierMode == BezierType::None || bezierMode == BezierType::Cable || line.size() <= 3)
        return line;
    BezierPath path;
    path.SetControlPoints(line);
    path.SegmentsPerCurve = std::max(bezierSegmentsPerCurve, 1);
    if (bezierMode == BezierType::Quick)
        return path.GetDrawingPoints2();
    // Basic and Improved lead to the same points, as GetDrawingPoints1 calls GetDrawingPoints0.
    return bezierMode == BezierType::Basic ? path.GetDrawingPoints0() : path.GetDrawingPoints1();
}

void UIBezierLine::AddLine(const std::vector<Vector2> &line) {
    constexpr size_t mostVertices = 64000;
    // The texture is repeated uvTiling times over bezierSegmentsPerCurve quads: with a tiling of 1
    // and 10 segments each quad covers 0.1, and a second curve goes on from 1 to 2.
    const float uvIncrement = uvTiling / float(std::max(bezierSegmentsPerCurve, 1));
    for (size_t i = 0; i + 1 < line.size(); ++i) {
        const Vector2 start = line[i] - GetRectTransform()->Pivot();
        const Vector2 end = line[i + 1] - GetRectTransform()->Pivot();
        // Stands at a right angle to the stretch and is half the thickness long: a stretch to the
        // right with a thickness of 2 gives (0, 1). The corners follow as start below, start
        // above, end above and end below, and Mitre relies on this order.
        const Vector2 side = Vector2(start.y - end.y, end.x - start.x).Normalized() * (lineThickness / 2);
        const float u = float(i) * uvIncrement;
        const std::array<Vertex, 4> quad = SetVbo({start - side, start + side, end + side, end - side},
                                                  {{{u, 0}, {u, 1}, {u + uvIncrement, 1}, {u + uvIncrement, 0}}});
        mesh.insert(mesh.end(), quad.begin(), quad.end());
        // Joins the quad just added to the one before it. The first quad of a line is left out,
        // because the quad before it belongs to another segment or does not exist. The spans are
        // taken after the insertion, which can move the vertices in memory.
        if (i > 0)
            Mitre(std::span(mesh).last(8).first(4), std::span(mesh).last(4));
    }
    // Counts the whole mesh and not just this line: 16000 quads fit, and one more discards
    // everything gathered so far.
    if (mesh.size() <= mostVertices)
        return;
    Console::Error(
        Format("Max Verticies size is 64000, current mesh verticies count is [{0}] - Cannot Draw", mesh.size()));
    mesh.clear();
}

// Moves the end of a quad so that it meets the next one in a clean corner.
void UIBezierLine::Mitre(std::span<Vertex> quad, std::span<Vertex> next) const {
    // Limits the length of the corner, which would be endless where the line folds back.
    const float longest = 4 * lineThickness;
    const Vector3 back = (quad[1].position - quad[2].position).Normalized();
    const Vector3 ahead = (next[2].position - next[1].position).Normalized();
    const float halfAngle = Math::Angle(back, ahead) / 2 * Math::RadiansPerDegree;
    // A stretch without length has no direction, and an angle of 0 would mean a division by zero;
    // such corners stay square.
    if (back == Vector3::Zero || ahead == Vector3::Zero || halfAngle == 0)
        return;
    // On a straight line the half angle is 90 degrees and the reach practically 0. A right angle
    // gives 45 degrees and half the thickness, so 1 for a thickness of 2.
    const float reach = std::min(lineThickness / (2 * std::tan(halfAngle)), longest);
    const Vector3 shift = back * (Math::Cross(back, ahead).z >= 0 ? reach : -reach);
    // The inner corner is pulled back, the outer one pushed out, and the next quad takes over both
    // positions, so that no gap is left. For a line from (0, 0) to (10, 0) and then up, with a
    // thickness of 2, the corners (10, 1) and (10, -1) become (9, 1) and (11, -1). The sign of the
    // cross product tells which side is the inner one.
    next[1].position = quad[2].position -= shift;
    next[0].position = quad[3].position += shift;
}

void UIPrimitiveBase::Describe(TypeDescription<UIPrimitiveBase> type) {
    type.Base<Norvex::SpriteGraphic>().Fields<&UIPrimitiveBase::eventAlphaThreshold>();
}
// The mesh is not among the fields, since BuildShape makes it from the others.
void UIBezierLine::Describe(TypeDescription<UIBezierLine> type) {
    type.Base<UIPrimitiveBase>()
        .Fields<&UIBezierLine::controlPoints, &UIBezierLine::points, &UIBezierLine::segments,
                &UIBezierLine::lineThickness, &UIBezierLine::uvTiling, &UIBezierLine::bezierSegmentsPerCurve,
                &UIBezierLine::cableWeight, &UIBezierLine::bezierMode, &UIBezierLine::drivenExternally,
                &UIBezierLine::autoStartLineUpdate>()
        .Methods<&UIBezierLine::UpdateLine, &UIBezierLine::StartLineUpdateRoutine,
                 &UIBezierLine::StopLineUpdateRoutine>();
}

DESCRIBED_ENUM(UIBezierLine::BezierType, "Tarrowby.UIBezierLine.BezierType", {"None", UIBezierLine::BezierType::None},
               {"Quick", UIBezierLine::BezierType::Quick}, {"Basic", UIBezierLine::BezierType::Basic},
               {"Improved", UIBezierLine::BezierType::Improved}, {"Cable", UIBezierLine::BezierType::Cable})
DESCRIBED_TYPE(UIPrimitiveBase, "Tarrowby.UIPrimitiveBase")
DESCRIBED_TYPE(UIBezierLine, "Tarrowby.UIBezierLine")

}
