#pragma once

#include "Foundation/Geometry.h"

namespace Hostside {

enum class ScreenOrientation { Unknown, Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight, AutoRotation };

// The surface that the game is shown on, measured in pixels from the bottom left. The window keeps it up to date;
// without a window it is a phone held upright.
class Screen {
public:
    static Vector2Int Size();
    static int Width() { return Size().x; }
    static int Height() { return Size().y; }
    // Follows from the shape: a screen that is wider than high is LandscapeLeft.
    static ScreenOrientation Orientation();
    // The part that no rounded corner or camera covers.
    static Rect SafeArea();
    static float Dpi();

    // The mode that the game wants; the window follows in the next frame.
    static bool IsFullScreen();
    static void SetFullScreen(bool isFullScreen);

    static void SetSize(const Vector2Int &size);
    // Margins at the left, bottom, right and top, in pixels; they stay when the size changes.
    static void SetUnsafeMargins(const Vector4 &margins);
    static void SetDpi(float dpi);
};

}

using namespace Hostside;
