#pragma once

#include "Foundation/Geometry.h"

namespace MatchGame {

class BlockModel;

// How the pieces of a path on the board, such as a belt, lead into each other. Each piece has a Key: the data field
// Direction of its first variant or, if that is missing, the variant's index.
struct PathOrientation {
    // How the path runs over one of its pieces: Up goes straight up, UpLeft comes from below and goes on to the left,
    // and UpCap comes from below and turns back.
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
    // Whether the path leaves the first piece in the direction in which it enters the next one. The pieces' positions
    // don't matter. False if either is null.
    static bool CanLink(const BlockModel *block, const BlockModel *next);
    // Whether the first piece leads onto the cell of the second. Either may be null.
    static bool AreConnected(const BlockModel *from, const BlockModel *to);
};

}
