#pragma once

#include <cstdint>

namespace MatchGame {

// What the player did on the board of this level, as the game counts it.
class IBoardStatsCollector {
public:
    virtual ~IBoardStatsCollector() = default;
    // How many of the blocks that count as explosive have broken.
    virtual int32_t Explosiveness() const = 0;
};

}
