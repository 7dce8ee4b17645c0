#pragma once

#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Drawing/Camera.h"

namespace Tarrowby {

// Places a camera so that something in the world fills the part of the screen that a canvas leaves free, on screens of
// every shape. It stands on that canvas.
class CameraToBoundsFitter final : public Component {
public:
    // In units of the canvas.
    struct padding {
        float Top = 0;
        float Bottom = 0;
        float Left = 0;
        float Right = 0;
        static void Describe(TypeDescription<padding> type);
    };

    // Keeps them in sight from now on.
    void SetBounds(const Bounds &bounds);

    static void Describe(TypeDescription<CameraToBoundsFitter> type);

private:
    void OnLateUpdate() override;
    void FitToBounds();

    Ref<Camera> targetCamera;
    // For screens whose width is less than this part of their height, and for all others.
    float aspectRatioThreshold = 1;
    padding ltPadding;
    padding geqPadding;
    // Above 1 it shows more around them.
    float scale = 1;

    Bounds cachedBounds;
    Vector2Int lastScreenSize;
};

// A piece of the interface that has one place on upright screens and another on wide ones.
class OrientedPlace final : public RectComponent {
public:
    struct Place {
        Vector2 anchor;
        Vector2 position;
        static void Describe(TypeDescription<Place> type);
    };

    static void Describe(TypeDescription<OrientedPlace> type);

private:
    void OnUpdate() override;

    Place portrait;
    Place landscape;
    Vector2Int lastScreenSize;
};

}
