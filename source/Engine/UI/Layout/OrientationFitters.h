#pragma once

#include "Engine/UI/Layout/OrientationComponents.h"
#include "Hostside/Canvas/Layout.h"

namespace Hostside {
class CanvasScaler;
class ClipPlayer;
}

// Components that fit canvases, cameras and poses to the shape of the screen.
namespace Norvex {

// Swaps the width and height of a canvas scaler's reference resolution when the screen is turned.
class CanvasScalerOrienter final : public OrientationDetector {
public:
    static void Describe(TypeDescription<CanvasScalerOrienter> type);

protected:
    void OnCreated() override;
    void OnScreenTurned() override;

private:
    Ref<CanvasScaler> canvasScaler;
    Orientation startOrientation = Orientation::Portrait;

    Vector2 startResolution;
};

// Gives a canvas in the world the aspect ratio of the screen, based on its width.
class WorldSpaceCanvasSizer final : public RectComponent {
public:
    static void Describe(TypeDescription<WorldSpaceCanvasSizer> type);

protected:
    void OnStart() override;

private:
    int32_t referenceWidth = 750;
    int32_t referenceHeight = 1334;
};

// When created, fits a camera to everything that the given objects draw at that moment.
class OrthographicCameraFitter final : public Component {
public:
    static void Describe(TypeDescription<OrthographicCameraFitter> type);

protected:
    void OnCreated() override;

private:
    Ref<Camera> cameraComponent;
    std::vector<Ref<SceneObject>> views;
};

// An AspectRatioFitter that restores the size of its rectangle when it is disabled.
class ResettingAspectRatioFitter final : public AspectRatioFitter {
public:
    static void Describe(TypeDescription<ResettingAspectRatioFitter> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    Vector2 sizeBefore;
};

// Shows the first pose of a clip in portrait orientation, and the last one in landscape.
class OrientationAnimation final : public Component {
public:
    // False before the first update.
    bool IsPortrait() const { return isPortrait.value_or(false); }

    static void Describe(TypeDescription<OrientationAnimation> type);

protected:
    void OnCreated() override;
    void OnEnabled() override { wasPortrait.reset(); }

private:
    void OnUpdate() override;

    // By default the one on the same object.
    Ref<ClipPlayer> animationComponent;

    std::optional<bool> isPortrait;
    std::optional<bool> wasPortrait;
};

}
