#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Layout/OrientationComponents.h"
#include "Foundation/Curve.h"

namespace Hostside {
class Image;
class TrailRenderer;
}

// Components that scale one object in proportion to another.
namespace Tarrowby {

// Scales a transform by the ratio of two rectangles' heights, whenever ScaleTransformByRatio is called.
class ScaleTransformByRectRatio final : public Component {
public:
    void ScaleTransformByRatio();

    static void Describe(TypeDescription<ScaleTransformByRectRatio> type);

private:
    Ref<RectTransform> mainRect;
    Ref<RectTransform> referenceRect;
    Ref<Transform> transformToScale;
};

// Scales its own object by the ratio of a rectangle's width or height to that of the interface's reference resolution,
// whenever it is bound.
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

// Scales the borders of a sliced image with the width or height of a rectangle, so that a bar of any height has round
// ends.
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
    // The size of the image's sprite, which designers enter.
    Vector2 sourceDimensions = Vector2::One;

    float lastLength = 0;
};

// Scales the width of trails with the height that the main camera shows, so that they look equally wide in every level.
class VisualScalarComponent final : public Component {
public:
    void ScaleObjects();
    // Returns a copy of the curve whose keys have these values, multiplied by the camera's orthographic size.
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
