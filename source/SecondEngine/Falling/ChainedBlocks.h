#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Events/OrderedEvent.h"

#include <vector>

namespace PuzzleGame {

// Ties blocks into a string that shares its hit points and gives them up from its tail, whichever of them is hit. The
// head names the chain and points to the next block, and so on.
class ChainedBlocks final : public Mechanic, public IFinalSetup {
public:
    // Asks for a hit on the cell.
    OrderedEvent<Vector3Int> tryBreak;
    // With the last block, when nothing is left of a chain.
    OrderedEvent<Block> onCompleteBreak;

    void FinalSetup() override;
    // Has the views drawn anew.
    void RefreshAll();
    // For a block that takes a hit, and for one whose hit is over.
    void OnBlockBreak(const Block &block);
    void OnBlockBroken(const Block &block);

    static void Describe(TypeDescription<ChainedBlocks> type);

private:
    struct Chain {
        int32_t key;
        // From the head to the tail.
        std::vector<Block> blocks;
        // Until the hit is over, the others hold.
        std::vector<Vector3Int> lockedCells;
    };

    bool IsChained(const Block &block) const;
    Chain *Find(const Block &block);
    std::vector<Block> CollectFrom(const Block &head) const;
    void RefreshChain(const Chain &chain);

    // The chain's name; the default value means none.
    Ref<Trait> chainKey;
    // The head has it.
    Ref<Trait> origin;
    // A key of Directions, or 0 at the tail.
    Ref<Trait> nextCellDir;
    Ref<Trait> hp;
    // The message to the views; it brings the list of blocks.
    Ref<Trait> refresh;
    std::vector<Chain> chains;
};

}
