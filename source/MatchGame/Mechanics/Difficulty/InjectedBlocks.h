#pragma once

#include "MatchGame/Board/RandomBlockModelFactory.h"
#include "MatchGame/Simulator/TuningData.h"

#include <span>

namespace MatchGame {

// The blocks that a level's tuning lets spawn in addition, chosen at random by weight. The list never changes once it
// is complete, so a board and its clones share it.
class InjectedBlocks {
public:
    InjectedBlocks() = default;
    // Calls AddBlockWeight for each of the spawns, with the spawn's own weight.
    InjectedBlocks(const BoardModel &board, std::span<const int32_t> colorIndices, std::span<const SpawnData> spawns);

    // Adds the block that `spawn` names, unless the board doesn't know it or its colour isn't among the indices.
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
