#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Drawing/Mesh.h"

namespace Hostside {

// A point that a spline passes. Its handles are relative to the point; without handles it is a corner.
struct SplineKnot {
    Vector3 position;
    Vector3 tangentIn;
    Vector3 tangentOut;

    static void Describe(TypeDescription<SplineKnot> type);
};

// A smooth line through knots, in the space of its object.
class SplineContainer final : public Component {
public:
    Signal<SplineContainer> Changed;

    const std::vector<SplineKnot> &Knots() const { return knots; }
    void SetKnot(size_t index, const SplineKnot &knot);
    // Whether the spline leads back to the first knot.
    bool IsClosed() const { return isClosed; }

    // A curve leads from each knot to the next one.
    size_t CurveCount() const { return knots.size() < 2 ? 0 : knots.size() - !isClosed; }
    Vector3 PointOn(size_t curve, float part) const;

    void OnFieldsChanged() override { Changed.Raise(); }
    static void Describe(TypeDescription<SplineContainer> type);

private:
    std::vector<SplineKnot> knots;
    bool isClosed = false;
};

// Shows the spline of its object as a band that faces the viewer. The picture of its material runs along it, once.
class SplineExtrude final : public MeshRenderer {
public:
    // Whether the band follows each change of the spline. Otherwise it keeps its shape until it is rebuilt.
    bool RebuildsOnSplineChange() const { return rebuildsOnSplineChange; }
    void SetRebuildsOnSplineChange(bool does) { rebuildsOnSplineChange = does; }
    void Rebuild();

    void OnFieldsChanged() override { Rebuild(); }
    static void Describe(TypeDescription<SplineExtrude> type);

protected:
    void OnCreated() override;
    Mesh *ShownMesh() const override { return mesh.get(); }

private:
    void OnSplineChanged();

    // Half the width of the band.
    float radius = 0.25f;
    int segmentsPerCurve = 12;
    bool rebuildsOnSplineChange = true;

    Owned<Mesh> mesh = Mesh::Create();
};

}

using namespace Hostside;
