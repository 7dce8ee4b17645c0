#pragma once

#include "Foundation/Geometry.h"

#include <optional>

namespace Hostside {

// The part of the window that the game sees as its screen: all of it, unless a tool shows its own interface beside the
// game. Points are counted from the lower left corner of this part, so things that fill the whole window (see
// FillsWindow) may have negative coordinates.
class ScreenArea {
public:
    // In pixels of the window; nullopt for the whole window.
    static void Set(const std::optional<RectInt> &part);
    static bool IsPart();
    // The position of the screen's lower left corner in the window.
    static Vector2Int Origin();
    // The whole window, in pixels from the lower left corner of the part that shows the game. So x and y may be
    // negative.
    static RectInt Window();
};

}

using namespace Hostside;
