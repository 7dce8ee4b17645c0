/*
 * Keeps the shape shown last; a step in the Input phase sets it back to Arrow in each frame, so a
 * shape that nobody asks for again disappears.
 */
#include "Hostside/Window/MouseCursor.h"

#include "Foundation/ProcessState.h"
#include "Hostside/Frames/FrameLoop.h"

#include <utility>

namespace Hostside {

namespace {

class Wish : public Target {
public:
    Wish() { FrameLoop::Current().AddStep(FramePhase::Input, Delegate(this, &Wish::BeginFrame)); }

    CursorShape present = CursorShape::Arrow;

private:
    void BeginFrame() { present = CursorShape::Arrow; }
};

constinit ProcessWide<Wish> wish;

}

void MouseCursor::Show(CursorShape shape) { wish.Get().present = shape; }

CursorShape MouseCursor::Shape() { return wish.Get().present; }

}
