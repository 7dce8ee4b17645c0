#pragma once

namespace Hostside {

enum class CursorShape {
    Arrow,
    Hand,
    // Over text that can be selected.
    Text,
    ResizeAcross,
    ResizeUpright,
    Move,
    Forbidden,
    Busy,
    Count,
};

// What the mouse looks like. Whoever lies under it, or has taken it, says so in every frame: the last one counts, and
// then it is an arrow again.
class MouseCursor {
public:
    static void Show(CursorShape shape);
    // Of the frame that has ended; for the window and for tests.
    static CursorShape Shape();
};

}

using namespace Hostside;
