#pragma once

#include "Engine/UI/Layout/OrientationComponents.h"
#include "Hostside/Canvas/Layout.h"

namespace Hostside {
class CanvasScaler;
class ClipPlayer;
}

// Fit canvases, cameras and poses to the shape of the screen.
namespace Norvex {

// Turns the reference resolution of a canvas scaler with the screen.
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

// Gives a canvas in the world the shape of the screen, by its width.
class WorldSpaceCanvasSizer final : public RectComponent {
public:
    static void Describe(TypeDescription<WorldSpaceCanvasSizer> type);

protected:
    void OnStart() override;

private:
    int32_t referenceWidth = 750;
    int32_t referenceHeight = 1334;
};

// Has a camera show all that some objects draw when it is created, and no more than needed.
class OrthographicCameraFitter final : public Component {
public:
    static void Describe(TypeDescription<OrthographicCameraFitter> type);

protected:
    void OnCreated() override;

private:
    Ref<Camera> cameraComponent;
    std::vector<Ref<SceneObject>> views;
};

// Gives its rectangle the old size back when it is switched off.
class ResettingAspectRatioFitter final : public AspectRatioFitter {
public:
    static void Describe(TypeDescription<ResettingAspectRatioFitter> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    Vector2 sizeBefore;
};

// Holds the first pose of a clip on upright screens, and the last one on wide screens.
class OrientationAnimation final : public Component {
public:
    // False until it has looked.
    bool IsPortrait() const { return isPortrait.value_or(false); }

    static void Describe(TypeDescription<OrientationAnimation> type);

protected:
    void OnCreated() override;
    void OnEnabled() override { wasPortrait.reset(); }

private:
    void OnUpdate() override;

    // By default the one beside it.
    Ref<ClipPlayer> animationComponent;

    std::optional<bool> isPortrait;
    std::optional<bool> wasPortrait;
};

}
