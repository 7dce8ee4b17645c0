#pragma once

#include "Engine/UI/Controls/SpriteGraphic.h"
#include "Hostside/Canvas/Layout.h"

namespace Tarrowby {

// The base of graphics that are made of quads with a sprite on them.
class UIPrimitiveBase : public Norvex::SpriteGraphic, public ILayoutElement {
public:
    // Below 1, touches go through where the sprite has less alpha.
    float eventAlphaThreshold = 1;

    bool IsTouchedAt(const Vector2 &screen, const Camera *camera) const override;
    // That of the sprite.
    LayoutLength Length(RectTransform::Axis axis) const override;

    static void Describe(TypeDescription<UIPrimitiveBase> type);

protected:
    static std::array<Vertex, 4> SetVbo(const std::array<Vector2, 4> &vertices, const std::array<Vector2, 4> &uvs);
};

// A thick line through the places of some transforms: straight, in curves, or hanging between two of them.
class UIBezierLine final : public UIPrimitiveBase {
public:
    // Quick puts its points where it bends; Basic and Improved at even steps.
    enum class BezierType : int32_t { None, Quick, Basic, Improved, Cable };

    // Whenever it is built, those of its control points take their place.
    const std::vector<Vector2> &Points() const { return points; }
    void SetPoints(std::vector<Vector2> newPoints);
    // Lines of their own, which are drawn while none of its control points is set.
    const std::vector<std::vector<Vector2>> &Segments() const { return segments; }
    void SetSegments(std::vector<std::vector<Vector2>> newSegments);

    float LineThickness() const { return lineThickness; }
    void SetLineThickness(float thickness);
    // How much longer the cable is than the straight way.
    float CableWeight() const { return cableWeight; }
    void SetCableWeight(float weight);
    int32_t BezierSegmentsPerCurve() const { return bezierSegmentsPerCurve; }
    void SetBezierSegmentsPerCurve(int32_t count) { bezierSegmentsPerCurve = std::max(count, 1); }

    // After control points have moved: once, or in every frame.
    void UpdateLine() { SetShapeDirty(); }
    void StartLineUpdateRoutine();
    void StopLineUpdateRoutine() { lineUpdateRoutine.Stop(); }

    size_t GetSegmentPointCount() const;
    // Both count from 1. Without a segment the index runs through all of them, or through the points.
    Vector2 GetPosition(size_t index, size_t segmentIndex = 0) const;
    Vector2 GetPositionBySegment(size_t index, size_t segment) const { return segments.at(segment).at(index - 1); }
    // Of the stretch from the first to the second point, to the third one.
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
    // How often the picture is repeated on a curve.
    float uvTiling = 1;
    int32_t bezierSegmentsPerCurve = 10;
    float cableWeight = 0;
    BezierType bezierMode = BezierType::None;
    // Tells designers that code moves it; the line behaves alike.
    bool drivenExternally = false;
    bool autoStartLineUpdate = false;

    std::vector<Vertex> mesh;
    Routine lineUpdateRoutine;
};

}
