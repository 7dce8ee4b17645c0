#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Hostside/Canvas/Canvas.h"

#include <optional>

// Components that fit canvases to screens of any shape.
namespace Norvex {

// Gives a canvas scaler other settings if the screen's aspect ratio is below a threshold.
class CanvasScalerByAspectRatio : public Component {
public:
    struct scalerValue {
        // Needed by clang for a std::optional of this struct within the enclosing class.
        scalerValue() {}

        Vector2 referenceResolution;
        ScreenMatchMode matchMode = ScreenMatchMode::MatchWidthOrHeight;
        float widthOrHeight = 0;
        static void Describe(TypeDescription<scalerValue> type);
    };

    void UpdateCanvasScaler();

    static void Describe(TypeDescription<CanvasScalerByAspectRatio> type);

protected:
    bool IsBelowThreshold() const;
    virtual void OnScreenResized() { UpdateCanvasScaler(); }

    Ref<Canvas> canvas;
    Ref<CanvasScaler> canvasScaler;

private:
    void OnLateUpdate() override;

    // The width divided by the height.
    float aspectRatioThreshold = 1;
    // The scaler's settings below the threshold, and from the threshold on. Null leaves the scaler as it is.
    std::optional<scalerValue> ltThreshold;
    std::optional<scalerValue> geqThreshold;
    Vector2Int lastScreenSize;
};

// Makes the canvas on the same object fill the view of the main camera or, with useWorldCamera, of the camera with the
// tag "WorldCamera".
class ScreenSpaceCamera final : public Component {
public:
    void SetWorldCamera();

    static void Describe(TypeDescription<ScreenSpaceCamera> type);

protected:
    void OnCreated() override;

private:
    bool useWorldCamera = false;
};

// Keeps a root of the interface away from rounded corners and camera cut-outs.
class SafeAreaAnchor final : public Component {
public:
    void ApplySafeArea();

    static void Describe(TypeDescription<SafeAreaAnchor> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    Ref<RectTransform> rootTransform;
    Rect LastSafeArea;
    BusHandlers handlers;
};

}
