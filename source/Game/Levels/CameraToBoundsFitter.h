#pragma once

#include "Engine/UI/Layout/ScreenFitters.h"
#include "Hostside/Drawing/Camera.h"

namespace Tarrowby {

// Places and sizes the camera of a canvas so that something in the world fills the part of the screen that the
// interface leaves free, on screens of every shape.
class CameraToBoundsFitter final : public Norvex::CanvasScalerByAspectRatio {
public:
    // What the interface covers at each edge, in units of the canvas.
    struct padding {
        float Top = 0;
        float Bottom = 0;
        float Left = 0;
        float Right = 0;
        static void Describe(TypeDescription<padding> type);
    };

    // Keeps the bounds in sight from now on.
    void SetBounds(const Bounds &bounds);
    // Fits the camera again after other code has moved it.
    void ResetBounds();
    // Uses other margins on upright screens, if the configuration asks for one of the layouts that are being tested.
    void UpdateABTest();

    static void Describe(TypeDescription<CameraToBoundsFitter> type);

protected:
    void OnCreated() override;
    void OnScreenResized() override { ResetBounds(); }

private:
    void FitToBounds(Camera &targetCamera) const;
    // The part of the safe area that the interface leaves free. Coordinates go from 0 to 1 across the view.
    Rect FreeArea(const Camera &targetCamera) const;

    // For screens that are narrower than the threshold, and for all others.
    padding ltPadding;
    padding geqPadding;
    // Above 1, more is seen around the bounds.
    float scale = 1;
    // Whether a camera with a perspective changes its field of view, or its distance.
    bool fitPerspectiveWithFov = true;
    // If true, the camera keeps the rotation that it has been given.
    bool preserveRotation = false;

    Bounds cachedBounds{{4, 4, 50}, {4.585f, 4.585f, 0}};
};

}
