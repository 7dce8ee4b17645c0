#pragma once

#include "Foundation/Geometry.h"

#include <vector>

// Curves as lists of points to draw a line through.
namespace Tarrowby {

// A chain of cubic curves. Each has four control points, and shares its last one with the next curve.
class BezierPath {
public:
    // A stretch of a curve is not divided if the squared distance of its ends is below this, or if the cosine of the
    // angle at its middle is below DIVISION_THRESHOLD: then the stretch is nearly straight.
    static constexpr float MINIMUM_SQR_DISTANCE = 0.01f;
    static constexpr float DIVISION_THRESHOLD = -0.99f;

    int32_t SegmentsPerCurve = 10;

    void SetControlPoints(std::vector<Vector2> points) { controlPoints = std::move(points); }
    size_t CurveCount() const { return controlPoints.empty() ? 0 : (controlPoints.size() - 1) / 3; }

    Vector2 CalculateBezierPoint(size_t curveIndex, float t) const;
    static Vector2 CalculateBezierPoint(float t, const Vector2 &p0, const Vector2 &p1, const Vector2 &p2,
                                        const Vector2 &p3);

    // Returns points at even steps along the curves' parameter.
    std::vector<Vector2> GetDrawingPoints0() const;
    std::vector<Vector2> GetDrawingPoints1() const { return GetDrawingPoints0(); }
    // Returns points that lie closer together where the curves bend.
    std::vector<Vector2> GetDrawingPoints2() const;

private:
    // Appends the points between the parameters t0 and t1.
    void FindDrawingPoints(size_t curveIndex, float t0, float t1, std::vector<Vector2> &found) const;

    std::vector<Vector2> controlPoints;
};

// A rope that hangs between two points.
class CableCurve {
public:
    CableCurve(const Vector2 &start, const Vector2 &end) : start(start), end(end) {}

    // Sets how much longer the cable is than the straight line.
    void SetSlack(float length);
    // Sets the number of points: at least two.
    void SetSteps(int32_t count);
    // Returns the points of the cable; two zero points if one end is exactly above the other.
    const std::vector<Vector2> &Points();

private:
    Vector2 start;
    Vector2 end;
    float slack = 0.5f;
    int32_t steps = 20;
    // The cached points; empty when they must be calculated again.
    std::vector<Vector2> points;
};

}
