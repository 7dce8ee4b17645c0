#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Events/OrderedEvent.h"

#include <vector>

namespace PuzzleGame {

// Ties blocks into a chain that shares its hit points and loses its tail, whichever block is hit. All blocks have the
// chain's key, and each points to the next one.
class ChainedBlocks final : public Mechanic, public IFinalSetup {
public:
    // Asks for a hit on the cell.
    OrderedEvent<Vector3Int> tryBreak;
    // Raised with the last block when nothing is left of a chain.
    OrderedEvent<Block> onCompleteBreak;

    void FinalSetup() override;
    // Updates the views of all chains.
    void RefreshAll();
    // OnBlockBreak locks the chain's cells when a block takes a hit. OnBlockBroken removes the tail when the hit is
    // over.
    void OnBlockBreak(const Block &block);
    void OnBlockBroken(const Block &block);

    static void Describe(TypeDescription<ChainedBlocks> type);

private:
    struct Chain {
        int32_t key;
        // From the head to the tail.
        std::vector<Block> blocks;
        // The cells that are locked until the current hit is over.
        std::vector<Vector3Int> lockedCells;
    };

    bool IsChained(const Block &block) const;
    Chain *Find(const Block &block);
    std::vector<Block> CollectFrom(const Block &head) const;
    void RefreshChain(const Chain &chain);

    // The number of the chain that the block belongs to; the default value stands for none.
    Ref<Trait> chainKey;
    // Marks the head.
    Ref<Trait> origin;
    // The direction to the next block, as a key of Directions; 0 at the tail.
    Ref<Trait> nextCellDir;
    Ref<Trait> hp;
    // Raised on each block of a chain to update its view, with the list of the chain's blocks.
    Ref<Trait> refresh;
    std::vector<Chain> chains;
};

}
