/*
 * Fills the commands for short effects over the board. Cells, sizes and offsets are stored as
 * values and definitions by address; the one block that may be shown inside an effector's view is
 * copied.
 */
#include "MatchGame/Commands/EffectViewCommands.h"

namespace MatchGame {

ShowView &ShowView::Set(uint32_t milliseconds, int32_t index, const Vector3Int &cell, const Vector2Int &cellOffset,
                        bool isCentered, bool wait) {
    DebuggableCommand::Set(milliseconds);
    viewIndex = index;
    cubeKey = cell;
    offset = cellOffset;
    center = isCentered;
    waitForAnimComplete = wait;
    return *this;
}

ShowBlockEffectView &ShowBlockEffectView::Set(uint32_t milliseconds, const BlockDefinition *definition,
                                              const Vector3Int &cell, const Vector2Int &size, int32_t depth) {
    DebuggableCommand::Set(milliseconds);
    blockDefinition = definition;
    cubeKey = cell;
    gridSize = size;
    depthOffset = depth;
    return *this;
}

ShowEffectorView &ShowEffectorView::Set(const EffectorControllerDefinition *definition, int32_t variant,
                                        const Vector3Int &cell, uint32_t milliseconds, const Options &how) {
    DebuggableCommand::Set(milliseconds);
    effectorViewDefinition = definition;
    // Any negative variant becomes 0, while 0 and above are kept, so 3 stays 3.
    variantIndex = std::max(variant, 0);
    cubeKey = cell;
    options = how;
    BlockModel *copy = CopyOf(how.copyBlockView);
    // Hit points are reset on the copy alone; the block in the simulation keeps its own.
    if (copy && how.resetCopyBlockHp)
        copy->ResetHp(true);
    // Assigning the options has also taken over the caller's pointer to the live block. It is
    // replaced here, so this line must follow that assignment; without a block it stays null.
    options.copyBlockView = copy;
    return *this;
}

ShowFirework &ShowFirework::Set(int32_t index, const Vector3Int &from, const Vector2 &fromOffset, const Vector3Int &to,
                                uint32_t milliseconds, float seconds, float secondsAdded, int32_t followedBlock,
                                float speedFactor) {
    DebuggableCommand::Set(milliseconds);
    viewIndex = index;
    origin = from;
    originOffset = fromOffset;
    destination = to;
    // The times are stored as given and not combined: 2 seconds with 0.5 added stay two values. A
    // duration of -1 also passes through unchanged for the view to interpret.
    duration = seconds;
    durationAdjustment = secondsAdded;
    syncTweensWith = followedBlock;
    speed = speedFactor;
    return *this;
}

DisplayBoardOverlay &DisplayBoardOverlay::Set(float seconds, uint32_t milliseconds) {
    DebuggableCommand::Set(milliseconds);
    period = seconds;
    return *this;
}

}
