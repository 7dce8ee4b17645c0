#pragma once

#include <cstdint>

namespace Tarrowby {

// The module of a level that counts its moves.
class IGameMoves {
public:
    virtual ~IGameMoves() = default;
    // With animate, the board gets the moves when the shown number has counted up.
    virtual void Add(int32_t moves, bool animate = false) = 0;
};

}
