/*
 * Turns control points or the two ends of a cable into points to draw a line through. BezierPath
 * evaluates its cubic curves either at even steps or by halving stretches until they are nearly
 * straight, and adds the point that two curves share only once. CableCurve works out the shape of
 * a hanging cable and keeps the result until a setter changes the slack or the number of points.
 */
#include "Game/UI/Lines/LineCurves.h"

namespace Tarrowby {

Vector2 BezierPath::CalculateBezierPoint(float t, const Vector2 &p0, const Vector2 &p1, const Vector2 &p2,
                                         const Vector2 &p3) {
    const float u = 1 - t;
    // The four weights add up to 1: at t = 0.5 they are 1/8, 3/8, 3/8 and 1/8. At t = 0 only p0
    // counts and at t = 1 only p3, so neighbouring curves meet exactly.
    return p0 * (u * u * u) + p1 * (3 * u * u * t) + p2 * (3 * u * t * t) + p3 * (t * t * t);
}

Vector2 BezierPath::CalculateBezierPoint(size_t curveIndex, float t) const {
    // Curve 1 uses the points 3 to 6. An index past the last whole curve makes at() throw.
    const size_t first = curveIndex * 3;
    return CalculateBezierPoint(t, controlPoints.at(first), controlPoints.at(first + 1), controlPoints.at(first + 2),
                                controlPoints.at(first + 3));
}

std::vector<Vector2> BezierPath::GetDrawingPoints0() const {
    std::vector<Vector2> found;
    for (size_t curve = 0; curve < CurveCount(); ++curve) {
        // Later curves skip step 0, the point they share with the curve before: two curves of 10
        // segments give 21 points. SegmentsPerCurve must be at least 1, as it is a divisor.
        for (int32_t step = curve == 0 ? 0 : 1; step <= SegmentsPerCurve; ++step)
            found.push_back(CalculateBezierPoint(curve, float(step) / float(SegmentsPerCurve)));
    }
    return found;
}

std::vector<Vector2> BezierPath::GetDrawingPoints2() const {
    std::vector<Vector2> found;
    for (size_t curve = 0; curve < CurveCount(); ++curve) {
        if (curve == 0)
            found.push_back(CalculateBezierPoint(curve, 0));
        FindDrawingPoints(curve, 0, 1, found);
        found.push_back(CalculateBezierPoint(curve, 1));
    }
    return found;
}

void BezierPath::FindDrawingPoints(size_t curveIndex, float t0, float t1, std::vector<Vector2> &found) const {
    const float half = (t0 + t1) / 2;
    const Vector2 left = CalculateBezierPoint(curveIndex, t0);
    const Vector2 right = CalculateBezierPoint(curveIndex, t1);
    const Vector2 middle = CalculateBezierPoint(curveIndex, half);
    if ((left - right).SqrMagnitude() < MINIMUM_SQR_DISTANCE || half == t0 || half == t1)
        return;
    // The first split is always made: an S-shaped curve, too, can look straight at its middle.
    const bool isFirstSplit = std::abs(half - 0.5f) < 0.0001f;
    // The two directions point away from the middle, so a straight line gives -1 and a right angle
    // 0. The threshold of -0.99 is an angle of about 172 degrees.
    if (!isFirstSplit && !(Math::Dot((left - middle).Normalized(), (right - middle).Normalized()) > DIVISION_THRESHOLD))
        return;
    // Left half, middle, right half: this order keeps the points sorted along the curve.
    FindDrawingPoints(curveIndex, t0, half, found);
    found.push_back(middle);
    FindDrawingPoints(curveIndex, half, t1, found);
}

void CableCurve::SetSlack(float length) {
    length = std::max(length, 0.0f);
    if (std::exchange(slack, length) != length)
        points.clear();
}

void CableCurve::SetSteps(int32_t count) {
    // Points divides by the number of steps minus one, so a single step would be a division by
    // zero.
    count = std::max(count, 2);
    if (std::exchange(steps, count) != count)
        points.clear();
}

// Finds the z for which sinh(z) / z is the ratio, one digit after another.
static double SolveSag(double ratio) {
    // sinh(z) / z grows steadily from 1, so z can be built up from below. For a ratio of 2, the
    // steps 100 and 10 add nothing, 1 is added twice, 0.1 once and 0.01 seven times, which gives
    // 2.17 so far.
    double z = 0;
    for (double step = 100; step > 1e-12; step /= 10) {
        for (int digit = 0; digit < 10 && std::sinh(z + step) / (z + step) <= ratio; ++digit)
            z += step;
    }
    return z;
}

const std::vector<Vector2> &CableCurve::Points() {
    const double span = std::abs(end.x - start.x);
    if (span == 0)
        points.assign(2, {});
    if (!points.empty())
        return points;

    const double rise = end.y - start.y;
    // The least slack keeps the ratio below above 1. For a taut cable z would be close to 0, and
    // the scale is divided by z.
    const double length = std::hypot(span, rise) + std::max(slack, 0.0001f);
    const double z = SolveSag(std::sqrt(length * length - rise * rise) / span);
    const double scale = span / 2 / z;
    // Places the catenary so that it passes through both ends; lowest is the distance of its
    // lowest point from the start. For ends at (0, 0) and (10, 0) and a slack of 0.5, z is about
    // 0.54, the scale 9.2 and lowest 5, and the cable sags by about 1.39.
    const double lowest = (span - scale * std::log((length + rise) / (length - rise))) / 2;
    const double base = (end.y + start.y - length / std::tanh(z)) / 2;
    for (int32_t i = 0; i < steps; ++i) {
        const float part = float(i) / float(steps - 1);
        points.emplace_back(Math::Lerp(start.x, end.x, part),
                            float(base + scale * std::cosh((span * part - lowest) / scale)));
    }
    return points;
}

}
