#pragma once

#include "Engine/UI/Controls/SpriteGraphic.h"
#include "Hostside/Canvas/Layout.h"

namespace Tarrowby {

// The base of graphics that are made of quads with a sprite on them.
class UIPrimitiveBase : public Norvex::SpriteGraphic, public ILayoutElement {
public:
    // Touches pass through where the sprite's alpha is lower than this; 1 turns this off.
    float eventAlphaThreshold = 1;

    bool IsTouchedAt(const Vector2 &screen, const Camera *camera) const override;
    // The preferred size is that of the sprite.
    LayoutLength Length(RectTransform::Axis axis) const override;

    static void Describe(TypeDescription<UIPrimitiveBase> type);

protected:
    static std::array<Vertex, 4> SetVbo(const std::array<Vector2, 4> &vertices, const std::array<Vector2, 4> &uvs);
};

// A thick line through the positions of its control points: straight, curved, or hanging like a cable between two
// points.
class UIBezierLine final : public UIPrimitiveBase {
public:
    // How the line is drawn between its points. Quick divides the curves where they bend, Basic and Improved at even
    // steps.
    enum class BezierType : int32_t { None, Quick, Basic, Improved, Cable };

    // The points that the line runs through. The positions of the control points replace them each time the line is
    // built.
    const std::vector<Vector2> &Points() const { return points; }
    void SetPoints(std::vector<Vector2> newPoints);
    // The points of several separate lines. To draw these instead of Points(), give controlPoints a single entry that
    // is null: an empty list draws nothing.
    const std::vector<std::vector<Vector2>> &Segments() const { return segments; }
    void SetSegments(std::vector<std::vector<Vector2>> newSegments);

    float LineThickness() const { return lineThickness; }
    void SetLineThickness(float thickness);
    // How many units longer the cable is than the straight line between its ends.
    float CableWeight() const { return cableWeight; }
    void SetCableWeight(float weight);
    int32_t BezierSegmentsPerCurve() const { return bezierSegmentsPerCurve; }
    void SetBezierSegmentsPerCurve(int32_t count) { bezierSegmentsPerCurve = std::max(count, 1); }

    // Redraws the line after its control points have moved: once, or in every frame.
    void UpdateLine() { SetShapeDirty(); }
    void StartLineUpdateRoutine();
    void StopLineUpdateRoutine() { lineUpdateRoutine.Stop(); }

    size_t GetSegmentPointCount() const;
    // Returns a point of the line. Both parameters count from 1. Without segmentIndex, index counts on through all
    // segments, or through Points() if there are none.
    Vector2 GetPosition(size_t index, size_t segmentIndex = 0) const;
    Vector2 GetPositionBySegment(size_t index, size_t segment) const { return segments.at(segment).at(index - 1); }
    // The point on the stretch from p1 to p2 that is closest to p3.
    static Vector2 GetClosestPoint(const Vector2 &p1, const Vector2 &p2, const Vector2 &p3);

    void BuildShape(std::vector<Vertex> &corners) override;

    static void Describe(TypeDescription<UIBezierLine> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    Routine Follow();
    void TakeControlPoints();
    std::vector<Vector2> Sample(const std::vector<Vector2> &line) const;
    void AddLine(const std::vector<Vector2> &line);
    void Mitre(std::span<Vertex> quad, std::span<Vertex> next) const;

    std::vector<Ref<Transform>> controlPoints;
    std::vector<Vector2> points;
    std::vector<std::vector<Vector2>> segments;
    float lineThickness = 2;
    // How many times the sprite is repeated along each curve.
    float uvTiling = 1;
    int32_t bezierSegmentsPerCurve = 10;
    float cableWeight = 0;
    BezierType bezierMode = BezierType::None;
    // Has no effect: a note for designers that code moves the line.
    bool drivenExternally = false;
    bool autoStartLineUpdate = false;

    std::vector<Vertex> mesh;
    Routine lineUpdateRoutine;
};

}
