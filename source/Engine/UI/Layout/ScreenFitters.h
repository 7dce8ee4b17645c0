#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Hostside/Canvas/Canvas.h"

#include <optional>

// Fit canvases to screens of every shape.
namespace Norvex {

// Gives a canvas scaler one setting on screens that are narrower than a threshold, and another on all others.
class CanvasScalerByAspectRatio : public Component {
public:
    struct scalerValue {
        // Without it, clang can make no optional one within the class around it.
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

    // Width by height.
    float aspectRatioThreshold = 1;
    // None leaves the scaler as it is.
    std::optional<scalerValue> ltThreshold;
    std::optional<scalerValue> geqThreshold;
    Vector2Int lastScreenSize;
};

// Has the canvas beside it fill the view of the main camera, whichever that is, or of the camera whose object has the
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

// Keeps a root of the interface clear of rounded corners and cameras.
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
