/*
 * Turns a spline path into evenly spaced samples with running distances, and answers where a point
 * lies after a given distance or share of the route. SetUp fills the samples, the distances and
 * the total length together, and the lookups read only these, so a changed path has no effect on
 * them until SetUp runs again. Edits take world positions and subtract the object's position
 * before they reach the path.
 */
#include "Game/Map/Routes/EasySplinePath2D.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/Transform.h"

namespace Pallisk::EditorTools {

void EasySplinePath2D::OnCreated() {
    if (!started || distances.size() != points.size())
        SetUp();
}

void EasySplinePath2D::Reset() {
    CreatePath();
    SetUp();
}

void EasySplinePath2D::SetUp() {
    points = path.GetEquidistancePoints(spacing, resolution);
    distances.clear();
    lenght = 0;
    // Keeps a running total, so that distances[i] belongs to points[i] and the last entry equals
    // the length. Samples 0.1 apart give 0, 0.1, 0.2.
    for (size_t i = 0; i < points.size(); ++i)
        distances.push_back(lenght += i > 0 ? Math::Distance(points[i - 1], points[i]) : 0);
    started = !points.empty();
}

Vector2 EasySplinePath2D::Origin(Space space) const {
    return space == Space::World ? GetTransform()->Position().XY() : Vector2();
}

std::vector<Vector2> EasySplinePath2D::EveryPoint(int32_t step, Space space) const {
    std::vector<Vector2> found;
    for (int32_t i = 0; i < path.PointCount(); i += step)
        found.push_back(GetPoint(i, space));
    return found;
}

std::vector<EasySplinePath2D::AnchorData> EasySplinePath2D::GetAnchorDatas(Space space) const {
    std::vector<AnchorData> anchors;
    for (int32_t i = 0; i < path.PointCount(); i += 3)
        anchors.push_back({i, GetPoint(i, space), path.GetAnchorType(i), path.GetAnchorStatus(i)});
    return anchors;
}

// --- Changing the path ---

void EasySplinePath2D::ChangeAnchorStatus(int32_t anchorNumber, AnchorStatus status, bool update) {
    // The path counts all points, with an anchor at every third, so anchor 2 is point 6.
    path.SetAnchorStatus(anchorNumber * 3, status, false);
    if (autoUpdate || update)
        SetUp();
}

void EasySplinePath2D::AddSegment(const Vector2 &worldPos, AnchorStatus status, AnchorType type) {
    // With the object at (10, 0), a click at (12, 1) becomes the path point (2, 1).
    path.AddSegment(worldPos - Origin(Space::World), status, type);
    if (autoUpdate)
        SetUp();
}

void EasySplinePath2D::SplitSegment(const Vector2 &worldPos, int32_t segment, AnchorStatus status, AnchorType type) {
    path.SplitSegment(worldPos - Origin(Space::World), segment, status, type);
    if (autoUpdate)
        SetUp();
}

// --- Points on the path ---

void EasySplinePath2D::SetUpIfAsked() {
    // Clears the flag as it reads it, so one request leads to one sampling.
    if (std::exchange(shouldSetUp, false))
        SetUp();
}

Vector2 EasySplinePath2D::GetPointByDistance(float distance, bool loop, Space space) {
    SetUpIfAsked();
    // On a route of length 10, distance 25 becomes 5 with loop and 10 without. A distance of
    // exactly 10 stays at the end.
    if (distance > lenght)
        distance = loop ? PercentToDistance(std::fmod(DistanceToPercent(distance), 1.0f)) : lenght;
    return FindClosest(distance) + Origin(space);
}

Vector2 EasySplinePath2D::GetPointByPercent(float percent, bool loop, Space space) {
    // Must come before PercentToDistance, which multiplies by the length that sampling may change.
    SetUpIfAsked();
    return GetPointByDistance(PercentToDistance(percent > 1 ? std::fmod(percent, 1.0f) : percent), loop, space);
}

Vector2 EasySplinePath2D::FindClosest(float distance) const {
    if (points.size() < 2 || distances.size() != points.size())
        return points.empty() ? Vector2() : points[0];
    // Leaving the first and last entries out of the search keeps next between 1 and the last
    // index, so next - 1 is valid too. With distances 0, 0.1, 0.2, 0.3, a distance of 0.25 gives
    // next = 3 and a point halfway between samples 2 and 3.
    const size_t next = std::lower_bound(distances.begin() + 1, distances.end() - 1, distance) - distances.begin();
    return Math::Lerp(points[next - 1], points[next],
                      Math::InverseLerp(distances[next - 1], distances[next], distance));
}

void EasySplinePath2D::Describe(TypeDescription<EasySplinePath2D> type) {
    using Self = EasySplinePath2D;
    type.Base<Component>()
        .Fields<&Self::path, &Self::displayScale, &Self::curveWidth, &Self::hideControlPoints, &Self::allwaysVisible,
                &Self::autoUpdate, &Self::defaultControlType, &Self::lineColor, &Self::handleLineColor,
                &Self::highlightColor, &Self::spacing, &Self::resolution, &Self::levelDotsCount, &Self::started,
                &Self::points, &Self::selected, &Self::offset, &Self::distances, &Self::lenght, &Self::shouldSetUp,
                &Self::anchorIconSize, &Self::controlIconSize, &Self::buttonIconSize, &Self::addIconSize,
                &Self::anchorDiameter, &Self::buttonDiameter, &Self::controlDiameter, &Self::lastScale,
                &Self::lastRotation, &Self::saveOnPlay, &Self::snapSizeX, &Self::snapSizeY, &Self::hideTool>()
        .Methods<&Self::CreatePath, &Self::Reset, &Self::SetUp>();
}

void SplinePrinter::Describe(TypeDescription<SplinePrinter> type) { type.Base<Component>(); }

DESCRIBED_TYPE(EasySplinePath2D, "Pallisk.EditorTools.EasySplinePath2D")
DESCRIBED_TYPE(SplinePrinter, "Pallisk.EditorTools.SplinePrinter")

}
