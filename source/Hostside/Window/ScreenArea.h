#pragma once

#include "Foundation/Geometry.h"

#include <optional>

namespace Hostside {

// The screen may be only a part of the window: a tool that has the game run beside it shows it there. All points and
// sizes are those of this part, counted from its lower left corner. So whoever is shown in it knows of nothing else,
// and what fills the rest of the window (see FillsWindow) may stand at negative places.
class ScreenArea {
public:
    // In pixels of the window. None: all of it.
    static void Set(const std::optional<RectInt> &part);
    static bool IsPart();
    // Where the screen's lower left corner lies in the window.
    static Vector2Int Origin();
    // The whole window, as the screen counts.
    static RectInt Window();
};

}

using namespace Hostside;
