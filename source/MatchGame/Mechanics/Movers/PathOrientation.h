#pragma once

#include "Foundation/Geometry.h"

namespace MatchGame {

class BlockModel;

// How the pieces of a path that is laid out on the board, such as a belt, lead into each other. A piece's orientation
// is the Direction of its first variant, or else that variant's index.
struct PathOrientation {
    // The direction in which something arrives and, at a corner, the one in which it leaves. A cap is the end of a
    // path, and leads back.
    enum class Key : int32_t {
        Up,
        UpLeft,
        UpRight,
        Down,
        DownLeft,
        DownRight,
        Left,
        LeftUp,
        LeftDown,
        Right,
        RightUp,
        RightDown,
        UpCap,
        DownCap,
        LeftCap,
        RightCap
    };

    // The cell that the piece leads to; its own cell if it has no orientation.
    static Vector2Int GetTargetKey(const BlockModel &block);
    // Whether the first piece leaves in the direction in which the next one arrives. Their positions don't matter.
    // Either may be null.
    static bool CanLink(const BlockModel *block, const BlockModel *next);
    // Whether the first piece leads onto the cell of the second. Either may be null.
    static bool AreConnected(const BlockModel *from, const BlockModel *to);
};

}
