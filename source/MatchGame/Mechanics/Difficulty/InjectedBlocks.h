#pragma once

#include "MatchGame/Board/RandomBlockModelFactory.h"
#include "MatchGame/Simulator/TuningData.h"

#include <span>

namespace MatchGame {

// Blocks that tuning has named, to be drawn by weight. They never change once they are gathered, so a board and its
// clones share them.
class InjectedBlocks {
public:
    InjectedBlocks() = default;
    // Adds each entry with its own weight.
    InjectedBlocks(const BoardModel &board, std::span<const int32_t> colorIndices, std::span<const SpawnData> spawns);

    // Leaves out blocks that the board doesn't know, and colours that are not among the indices.
    void AddBlockWeight(const BoardModel &board, std::span<const int32_t> colorIndices, const SpawnData &spawn,
                        int32_t weight);
    // The total weight of all blocks that were passed in, including those that were left out.
    int32_t TotalWeight() const { return totalWeight; }
    // Returns null when there is nothing that may be spawned.
    BlockModel *Create(BoardModel &board) const;

private:
    std::vector<RandomBlockModelFactory::BlockWeight> blocks;
    int32_t totalWeight = 0;
};

}
