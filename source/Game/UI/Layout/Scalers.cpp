/*
 * Derives scales, border sizes and trail widths from a measured length and a reference value. The
 * classes do not depend on each other and differ in when they run: on an explicit call, on
 * binding, on a change of size or on creation. They start from fixed values and not from their
 * last result, so that running them again does not add up.
 */
#include "Game/UI/Layout/Scalers.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/LineRenderer.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

void ScaleTransformByRectRatio::ScaleTransformByRatio() {
    if (!mainRect || !referenceRect || !transformToScale)
        return Console::Warning("mainRect == null || referenceRect == null || transformToScale == null");
    // The new scale replaces the old one: heights of 150 and 100 give 1.5 for x and y, while z
    // becomes 1. A reference rectangle without a height would mean a division by zero, so the
    // scale is then left alone.
    if (referenceRect->Height() > 0)
        transformToScale->SetLocalScale({Vector2::One * (mainRect->Height() / referenceRect->Height()), 1});
}

void AxisBoundContentScaler::OnCreated() {
    AbstractBindableComponent::OnCreated();
    // Bind multiplies this saved scale and Unbind puts it back, so it must be read before the
    // first Bind changes the transform.
    originalScale = GetTransform()->LocalScale();
}

void AxisBoundContentScaler::Bind() {
    const Norvex::ServiceRef<Norvex::IUserInterfaceService> screens;
    // The reference width and height trade places for landscape: X is compared with the width in
    // portrait and with the height in landscape, Y the other way round. For X in portrait, a root
    // 1200 wide and a reference width of 1000 give a factor of 1.2. The root must be assigned, as
    // it is used without a check.
    const bool isByWidth = (boundAxis == Axis::X) == (referenceOrientation == Orientation::Portrait);
    const auto reference = float(isByWidth ? screens->ReferenceWidth() : screens->ReferenceHeight());
    const float size = boundAxis == Axis::X ? referenceRoot->Width() : referenceRoot->Height();
    GetTransform()->SetLocalScale(originalScale * (size / reference));
}

void ImagePixelUnitSetter::OnRectSizeChanged() {
    if (!rectTransform || !image || !image->Sprite())
        return;
    const auto axis = RectTransform::Axis(dimension);
    const float length = Along(rectTransform->Size(), axis);
    const float source = Along(sourceDimensions, axis);
    // Only a new length leads to a new value. As lastLength is stored after these checks, a call
    // that comes before the sprite or the size is there does not block a later one.
    if (length <= 0 || length == lastLength || source <= 0 || sourcePPU <= 0)
        return;
    lastLength = length;
    // With a multiplier of 1 and 100 pixels per unit, a source of 64 on a length of 32 gives 64 /
    // 32 / 1 = 2, which halves the borders just as the length is halved. At 200 pixels per unit
    // the result is 1.
    image->SetPixelsPerUnitMultiplier(source / length / (sourcePPU * 0.01f) * multiplier);
}

void VisualScalarComponent::OnCreated() {
    if (scaleOnAwake)
        ScaleObjects();
}

void VisualScalarComponent::ScaleObjects() {
    const Camera *camera = Norvex::ICameraService::Main();
    for (const Ref<TrailRenderer> &trail : trailRenderers) {
        // An orthographic size of 5 and the default base of 0.2 give a width multiplier of 1.
        // Without a main camera the trails keep their widths.
        if (trail && camera)
            trail->SetWidthMultiplier(camera->OrthographicSize() * trailRendererScalarBase);
    }
}

AnimationCurve VisualScalarComponent::ReconstructCurve(const AnimationCurve &curve, const std::vector<float> &values) {
    const Ref<Camera> camera = Norvex::ICameraService::Main();
    AnimationCurve scaled = curve;
    for (size_t i = 0; i < curve.Keys().size(); ++i) {
        Keyframe key = curve.Keys()[i];
        key.value = values.at(i) * camera->OrthographicSize();
        scaled.AddKey(key);
    }
    return scaled;
}

void ScaleTransformByRectRatio::Describe(TypeDescription<ScaleTransformByRectRatio> type) {
    type.Base<Component>()
        .Fields<&ScaleTransformByRectRatio::mainRect, &ScaleTransformByRectRatio::referenceRect,
                &ScaleTransformByRectRatio::transformToScale>()
        .Methods<&ScaleTransformByRectRatio::ScaleTransformByRatio>();
}
void AxisBoundContentScaler::Describe(TypeDescription<AxisBoundContentScaler> type) {
    type.Base<Norvex::AbstractBindableComponent>()
        .Fields<&AxisBoundContentScaler::boundAxis, &AxisBoundContentScaler::referenceOrientation,
                &AxisBoundContentScaler::referenceRoot>();
}
void ImagePixelUnitSetter::Describe(TypeDescription<ImagePixelUnitSetter> type) {
    type.Base<Component>()
        .Fields<&ImagePixelUnitSetter::rectTransform, &ImagePixelUnitSetter::image, &ImagePixelUnitSetter::dimension,
                &ImagePixelUnitSetter::multiplier, &ImagePixelUnitSetter::sourcePPU,
                &ImagePixelUnitSetter::sourceDimensions>();
}
void VisualScalarComponent::Describe(TypeDescription<VisualScalarComponent> type) {
    type.Base<Component>()
        .Fields<&VisualScalarComponent::scaleOnAwake, &VisualScalarComponent::trailRendererScalarBase,
                &VisualScalarComponent::trailRenderers>()
        .Methods<&VisualScalarComponent::ScaleObjects>();
}

DESCRIBED_ENUM(AxisBoundContentScaler::Axis, "Tarrowby.AxisBoundContentScaler.Axis",
               {"X", AxisBoundContentScaler::Axis::X}, {"Y", AxisBoundContentScaler::Axis::Y})
DESCRIBED_ENUM(ImagePixelUnitSetter::Dimension, "Tarrowby.ImagePixelUnitSetter.Dimension",
               {"width", ImagePixelUnitSetter::Dimension::width}, {"height", ImagePixelUnitSetter::Dimension::height})
DESCRIBED_TYPE(ScaleTransformByRectRatio, "Tarrowby.ScaleTransformByRectRatio")
DESCRIBED_TYPE(AxisBoundContentScaler, "Tarrowby.AxisBoundContentScaler")
DESCRIBED_TYPE(ImagePixelUnitSetter, "Tarrowby.ImagePixelUnitSetter")
DESCRIBED_TYPE(VisualScalarComponent, "Tarrowby.VisualScalarComponent")

}
