#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Layout/OrientationComponents.h"
#include "Foundation/Curve.h"

namespace Hostside {
class Image;
class TrailRenderer;
}

// Make one thing as much larger or smaller as another one is.
namespace Tarrowby {

// By the height of one rectangle against that of another, when it is asked to.
class ScaleTransformByRectRatio final : public Component {
public:
    void ScaleTransformByRatio();

    static void Describe(TypeDescription<ScaleTransformByRectRatio> type);

private:
    Ref<RectTransform> mainRect;
    Ref<RectTransform> referenceRect;
    Ref<Transform> transformToScale;
};

// Its own object while it is bound, by one side of a rectangle against that of the interface's reference resolution.
class AxisBoundContentScaler final : public Norvex::AbstractBindableComponent {
public:
    enum class Axis : int32_t { X, Y };
    using Orientation = Norvex::OrientationDetector::Orientation;

    void Bind() override;
    void Unbind() override { GetTransform()->SetLocalScale(originalScale); }

    static void Describe(TypeDescription<AxisBoundContentScaler> type);

protected:
    void OnCreated() override;

private:
    Axis boundAxis = Axis::X;
    Orientation referenceOrientation = Orientation::Portrait;
    Ref<RectTransform> referenceRoot;

    Vector3 originalScale;
};

// The borders of a sliced image by one side of a rectangle, so that a bar of any height has round ends.
class ImagePixelUnitSetter final : public Component {
public:
    enum class Dimension : int32_t { width, height };

    static void Describe(TypeDescription<ImagePixelUnitSetter> type);

protected:
    void OnCreated() override { OnRectSizeChanged(); }
    void OnRectSizeChanged() override;

private:
    Ref<RectTransform> rectTransform;
    Ref<Image> image;
    Dimension dimension = Dimension::height;
    float multiplier = 1;
    float sourcePPU = 100;
    // Of the picture.
    Vector2 sourceDimensions = Vector2::One;

    float lastLength = 0;
};

// Trails by how much the main camera shows, so that they look as wide in every level.
class VisualScalarComponent final : public Component {
public:
    void ScaleObjects();
    // The curve with these values, one for each key, scaled in the same way.
    static AnimationCurve ReconstructCurve(const AnimationCurve &curve, const std::vector<float> &values);

    static void Describe(TypeDescription<VisualScalarComponent> type);

protected:
    void OnCreated() override;

private:
    bool scaleOnAwake = true;
    float trailRendererScalarBase = 0.2f;
    std::vector<Ref<TrailRenderer>> trailRenderers;
};

}
