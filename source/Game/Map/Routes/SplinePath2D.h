#pragma once

#include "Foundation/Geometry.h"
#include "Foundation/Types.h"

#include <array>
#include <optional>
#include <vector>

namespace Pallisk::EditorTools {

class Bezier {
public:
    // t is kept between 0 and 1.
    static Vector2 EvaluateCubic(const Vector2 &a, const Vector2 &b, const Vector2 &c, const Vector2 &d, float t);
};

// A route across a map, made of cubic curves. Its points are anchor, control, control, anchor and so on. An index i
// counts all points, so anchors are at 0, 3, 6...
class SplinePath2D {
public:
    // Controls are placed automatically for AUTO, and lie on the anchor for CORNER.
    enum class AnchorStatus : int32_t { AUTO, LOCK, FREE, CORNER };
    enum class AnchorType : int32_t { Button, Dot, InvisibleDot, LandingPad };

    std::vector<Vector2> points;
    // The route leads back to the first anchor.
    bool closed = false;
    // Whether a new anchor also moves the control points of neighbours whose AnchorStatus isn't AUTO.
    bool setControlPointsAutomatically = false;
    // Added to each point that GetEquidistancePoints returns.
    Vector2 offset;
    // Both lists have one entry for each anchor. Missing entries count as AUTO and Button.
    std::vector<AnchorStatus> lockStatus;
    std::vector<AnchorType> anchorTypes;

    SplinePath2D() = default;
    // Creates one segment, two units long.
    SplinePath2D(const Vector2 &centre, AnchorStatus status, AnchorType type);

    const Vector2 &operator[](int32_t i) const { return points.at(i); }
    int32_t PointCount() const { return int32_t(points.size()); }
    int32_t SegmentCount() const { return PointCount() / 3; }
    bool IsClosed() const { return closed; }
    int32_t LoopIndex(int32_t i) const { return (i + PointCount()) % PointCount(); }
    std::optional<std::array<Vector2, 4>> GetPointsInSegment(int32_t segment) const;
    AnchorStatus GetAnchorStatus(int32_t i) const;
    AnchorType GetAnchorType(int32_t i) const;

    void AddSegment(const Vector2 &anchor, AnchorStatus status, AnchorType type);
    void SplitSegment(const Vector2 &anchor, int32_t segment, AnchorStatus status, AnchorType type);
    void SetAnchorStatus(int32_t i, AnchorStatus status, bool keepPoints);

    // Where the two control points of the nth anchor would be if it were at this position: in line with it, half as far
    // away as the neighbouring anchors.
    std::array<Vector2, 2> CalculateAnchorControlPointsPositions(int32_t anchorNumber, const Vector2 &position) const;
    void AutoSetAnchorControlPoints(int32_t i);
    // Places the control points at the anchor, at its neighbours and at both ends of the route.
    void AutoSetAllAffectedControlPoints(int32_t i);
    // Sets the controls of the anchors on both sides of this one, up to the first that isn't AUTO.
    void ChainAutoSet(int32_t i);
    void AutoSetStartAndEndControls();

    // Returns evenly spaced points from the first anchor on; the last anchor seldom gets one. The curves are followed
    // in about 10 * resolution steps per unit of length. With a spacing of 0, returns only the first point.
    std::vector<Vector2> GetEquidistancePoints(float spacing, float resolution) const;

    static void Describe(TypeDescription<SplinePath2D> type);

private:
    bool HasPoint(int32_t i) const { return closed || (i >= 0 && i < PointCount()); }
    void SetControls(int32_t i, const std::array<Vector2, 2> &controls);
    void CompleteAnchorLists();
};

}
