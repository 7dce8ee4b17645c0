#pragma once

#include "Foundation/Curve.h"
#include "Hostside/Drawing/Renderer.h"

#include <span>
#include <vector>

namespace Hostside {

// The common base of lines and trails: a band of some width and colour along points, which always faces the viewer.
class Band : public Renderer {
public:
    // The width in units, by the position along the band from 0 to 1. It is multiplied by WidthMultiplier.
    const AnimationCurve &WidthCurve() const { return widthCurve; }
    void SetWidthCurve(AnimationCurve curve) { widthCurve = std::move(curve); }
    float WidthMultiplier() const { return widthMultiplier; }
    void SetWidthMultiplier(float multiplier) { widthMultiplier = multiplier; }
    const Gradient &ColorGradient() const { return colorGradient; }
    void SetColorGradient(Gradient gradient) { colorGradient = std::move(gradient); }

    static void Describe(TypeDescription<Band> type);

protected:
    void DrawBand(Batch &batch, const Camera *camera, std::span<const Vector3> points, bool isClosed);

private:
    AnimationCurve widthCurve = AnimationCurve::Constant(0, 1, 1);
    float widthMultiplier = 0.1f;
    Gradient colorGradient;

    struct Edge {
        Vector3 point;
        Vector3 across;
        float halfWidth;
        float place;
        Color32 color;
    };
    void AddPiece(const Edge &from, const Edge &to, float halfPixel);

    std::vector<Vertex> corners;
};

// A line through points.
class LineRenderer final : public Band {
public:
    const std::vector<Vector3> &Positions() const { return positions; }
    void SetPositions(std::vector<Vector3> points) { positions = std::move(points); }
    void SetPosition(size_t index, const Vector3 &point) { positions.at(index) = point; }
    // Whether the points are in the world. Otherwise they are relative to the object.
    bool UsesWorldSpace() const { return usesWorldSpace; }
    void SetUsesWorldSpace(bool uses) { usesWorldSpace = uses; }
    // Whether the line leads back to the first point.
    bool IsClosed() const { return isClosed; }
    void SetClosed(bool closed) { isClosed = closed; }

    Foundation::Bounds LocalBounds() const override;

    static void Describe(TypeDescription<LineRenderer> type);

protected:
    bool IsInView(const Camera &) const override { return true; }
    void Draw(Batch &batch, const Camera *camera) override;

private:
    std::vector<Vector3> positions;
    bool usesWorldSpace = true;
    bool isClosed = false;
    std::vector<Vector3> placed;
};

// Shows the path along which its object has just moved.
class TrailRenderer final : public Band {
public:
    // How long each piece of the path stays, in seconds.
    float Time() const { return time; }
    void SetTime(float seconds) { time = seconds; }
    bool IsEmitting() const { return isEmitting; }
    void SetEmitting(bool emits) { isEmitting = emits; }
    // How far the object must move before another point is added to the trail.
    float MinVertexDistance() const { return minVertexDistance; }
    void SetMinVertexDistance(float distance) { minVertexDistance = distance; }
    void Clear();
    int PositionCount() const { return int(points.size()); }

    Foundation::Bounds LocalBounds() const override;

    static void Describe(TypeDescription<TrailRenderer> type);

protected:
    void OnDisabled() override;
    bool IsInView(const Camera &) const override { return true; }
    void Draw(Batch &batch, const Camera *camera) override;

private:
    void OnLateUpdate() override;

    // The oldest point comes first; the newest one follows the object.
    std::vector<Vector3> points;
    std::vector<float> ages;
    std::vector<Vector3> fromHead;
    float time = 1;
    float minVertexDistance = 0.05f;
    bool isEmitting = true;
};

}

using namespace Hostside;
