/*
 * Computes points on a spline of cubic Bézier curves and builds a flat band of triangles along it.
 * A change to the container raises Changed, which leads SplineExtrude to Rebuild if it follows
 * changes. Rebuild samples the curves with PointOn, widens each point to a left and a right vertex
 * with AcrossBand and replaces the contents of the mesh.
 */
#include "Hostside/Drawing/Spline.h"

#include "Foundation/Describe.h"

namespace Hostside {

void SplineContainer::SetKnot(size_t index, const SplineKnot &knot) {
    // An index outside the list throws here, so Changed is not raised.
    knots.at(index) = knot;
    Changed.Raise();
}

Vector3 SplineContainer::PointOn(size_t curve, float part) const {
    const SplineKnot &from = knots.at(curve);
    // The last curve of a closed spline wraps round to knot 0.
    const SplineKnot &to = knots[(curve + 1) % knots.size()];
    const float rest = 1 - part;
    // The four weights add up to 1; halfway, at part 0.5, they are 1/8, 3/8, 3/8 and 1/8.
    return from.position * (rest * rest * rest) + (from.position + from.tangentOut) * (3 * rest * rest * part) +
           (to.position + to.tangentIn) * (3 * rest * part * part) + to.position * (part * part * part);
}

void SplineExtrude::OnCreated() {
    MeshRenderer::OnCreated();
    if (SplineContainer *spline = GetComponent<SplineContainer>())
        spline->Changed.Add(Delegate(this, &SplineExtrude::OnSplineChanged));
    // The first shape is built even if rebuildsOnSplineChange is off.
    Rebuild();
}

void SplineExtrude::OnSplineChanged() {
    if (rebuildsOnSplineChange)
        Rebuild();
}

// The vector from the spline to the left edge of a band of width 2. It is longer in a bend, so that the band stays as
// wide.
static Vector3 AcrossBand(const Vector3 &before, const Vector3 &point, const Vector3 &after) {
    const Vector2 in = (point - before).XY().Normalized();
    const Vector2 out = (after - point).XY().Normalized();
    const Vector2 along = (in + out).Normalized();
    // This is the cosine of half the bend. A right angle gives about 0.71, so the vector becomes
    // about 1.41 long. The limit of 0.25 keeps sharp corners from reaching out more than 4 times
    // the usual length.
    const float narrowing = std::max({Math::Dot(along, in), Math::Dot(along, out), 0.25f});
    return Vector2(-along.y, along.x) / narrowing;
}

void SplineExtrude::Rebuild() {
    // Cleared before the checks, so that no old band stays when there is no curve to show.
    mesh->Clear();
    const SplineContainer *spline = GetComponent<SplineContainer>();
    if (!spline || spline->CurveCount() == 0)
        return;
    const int steps = std::max(segmentsPerCurve, 1);
    // Each curve adds only its later points, since it starts where the one before ended. Three
    // curves of 12 steps give 37 points.
    std::vector<Vector3> points{spline->PointOn(0, 0)};
    for (size_t curve = 0; curve < spline->CurveCount(); ++curve) {
        for (int step = 1; step <= steps; ++step)
            points.push_back(spline->PointOn(curve, float(step) / float(steps)));
    }

    std::vector<Vector3> vertices;
    std::vector<Vector2> uvs;
    std::vector<int> triangles;
    const int last = int(points.size()) - 1;
    for (int i = 0; i <= last; ++i) {
        // On a closed spline the first and last points coincide, so the neighbour across the seam
        // is one point further on. At an open end the point stands in for its missing neighbour.
        const int before = i > 0 ? i - 1 : spline->IsClosed() ? last - 1 : i;
        const int after = i < last ? i + 1 : spline->IsClosed() ? 1 : i;
        const Vector3 across = AcrossBand(points[before], points[i], points[after]) * radius;
        const float way = float(i) / float(last);
        vertices.insert(vertices.end(), {points[i] - across, points[i] + across});
        uvs.insert(uvs.end(), {Vector2(way, 0), Vector2(way, 1)});
        if (i < last)
            triangles.insert(triangles.end(), {2 * i, 2 * i + 1, 2 * i + 3, 2 * i + 3, 2 * i + 2, 2 * i});
    }
    mesh->SetVertices(std::move(vertices));
    mesh->SetUVs(std::move(uvs));
    mesh->SetTriangles(std::move(triangles));
}

void SplineKnot::Describe(TypeDescription<SplineKnot> type) {
    type.Fields<&SplineKnot::position, &SplineKnot::tangentIn, &SplineKnot::tangentOut>();
}
void SplineContainer::Describe(TypeDescription<SplineContainer> type) {
    type.Base<Component>().Fields<&SplineContainer::knots>().Field<&SplineContainer::isClosed>("closed");
}
void SplineExtrude::Describe(TypeDescription<SplineExtrude> type) {
    type.Base<MeshRenderer>()
        .Fields<&SplineExtrude::radius, &SplineExtrude::segmentsPerCurve, &SplineExtrude::rebuildsOnSplineChange>();
}

DESCRIBED_TYPE(SplineContainer, "Hostside.SplineContainer")
DESCRIBED_TYPE(SplineExtrude, "Hostside.SplineExtrude")

}
