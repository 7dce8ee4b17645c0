#pragma once

#include "Foundation/Geometry.h"

#include <optional>

namespace Hostside {

// The screen may be only a part of the window, if a tool shows the game beside its own interface. All points and sizes
// are those of this part, counted from its lower left corner. So the game needn't know of the rest of the window.
// Things that fill the whole window (see FillsWindow) may have negative coordinates.
class ScreenArea {
public:
    // In pixels of the window; nullopt for the whole window.
    static void Set(const std::optional<RectInt> &part);
    static bool IsPart();
    // The position of the screen's lower left corner in the window.
    static Vector2Int Origin();
    // The whole window in pixels of the screen, so its lower left corner may have negative coordinates.
    static RectInt Window();
};

}

using namespace Hostside;
