#pragma once

namespace Hostside {

enum class CursorShape {
    Arrow,
    Hand,
    // For text that can be selected.
    Text,
    ResizeAcross,
    ResizeUpright,
    Move,
    Forbidden,
    Busy,
    Count,
};

// The shape of the mouse pointer. The widget under the pointer, or the one that is being dragged, calls Show in every
// frame: the last call decides. Without a call, the pointer is an arrow.
class MouseCursor {
public:
    static void Show(CursorShape shape);
    // The shape to display. It may change until the end of the frame.
    static CursorShape Shape();
};

}

using namespace Hostside;
