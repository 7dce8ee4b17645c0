/*
 * Keeps what is known about the window in one Surface, which Screen and ScreenArea share. While
 * `part` is set, the screen's size, orientation and safe area follow that part, and `size` still
 * describes the whole window. The setters only store values; they don't touch the real window.
 */
#include "Hostside/Window/Screen.h"

#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Window/ScreenArea.h"

#include <algorithm>

namespace Hostside {

namespace {

struct Surface {
    // The window's size. If `part` is set, only that part of the window counts as the screen.
    Vector2Int size{1080, 1920};
    std::optional<RectInt> part;
    Vector4 unsafeMargins;
    float dpi = 160;
    bool isFullScreen = false;
};

constinit ProcessWide<Surface> surface;

}

DESCRIBED_ENUM(ScreenOrientation, "Hostside.ScreenOrientation", {"Unknown", ScreenOrientation::Unknown},
               {"Portrait", ScreenOrientation::Portrait}, {"PortraitUpsideDown", ScreenOrientation::PortraitUpsideDown},
               {"LandscapeLeft", ScreenOrientation::LandscapeLeft},
               {"LandscapeRight", ScreenOrientation::LandscapeRight}, {"AutoRotation", ScreenOrientation::AutoRotation})

Vector2Int Screen::Size() {
    const Surface &window = surface.Get();
    return window.part ? window.part->Size() : window.size;
}

ScreenOrientation Screen::Orientation() {
    // A square screen counts as Portrait.
    return Width() > Height() ? ScreenOrientation::LandscapeLeft : ScreenOrientation::Portrait;
}

Rect Screen::SafeArea() {
    const Vector4 &margins = surface.Get().unsafeMargins;
    // With 1080 by 1920 pixels and margins of 50 at the bottom and 100 at the top, the area
    // reaches from (0, 50) to (1080, 1820).
    return Rect::MinMax({margins.x, margins.y}, Vector2(Size()) - Vector2(margins.z, margins.w));
}

float Screen::Dpi() { return surface.Get().dpi; }

bool Screen::IsFullScreen() { return surface.Get().isFullScreen; }

void Screen::SetFullScreen(bool isFullScreen) { surface.Get().isFullScreen = isFullScreen; }

// Each side is at least 1, so that code can divide by it.
void Screen::SetSize(const Vector2Int &size) { surface.Get().size = Math::Max(size, {1, 1}); }

void Screen::SetUnsafeMargins(const Vector4 &margins) { surface.Get().unsafeMargins = margins; }

void Screen::SetDpi(float dpi) { surface.Get().dpi = dpi; }

void ScreenArea::Set(const std::optional<RectInt> &part) {
    surface.Get().part = part;
    // The position is kept as given; only the size is raised to at least 1 by 1.
    if (part)
        surface.Get().part = RectInt(part->Position(), Math::Max(part->Size(), {1, 1}));
}

bool ScreenArea::IsPart() { return surface.Get().part.has_value(); }

Vector2Int ScreenArea::Origin() {
    const std::optional<RectInt> &part = surface.Get().part;
    return part ? part->Position() : Vector2Int();
}

// If the game's part begins at (300, 0) in a window of 1600 by 900, the result starts at (-300, 0)
// and measures 1600 by 900.
RectInt ScreenArea::Window() { return {-Origin(), surface.Get().size}; }

}
