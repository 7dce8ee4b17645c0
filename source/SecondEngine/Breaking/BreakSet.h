#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Events/OrderedEvent.h"

#include <vector>

namespace PuzzleGame {

// Collects blocks that have something in common, such as a colour, and breaks all of them together once there are
// enough and the board rests.
class BreakSet final : public Mechanic, public IInitialSetup, public ITicker {
public:
    // Asks for a hit on the cell.
    OrderedEvent<Vector3Int> tryBreak;

    void InitialSetup() override { setMap.clear(); }
    void Tick(const PuzzleGame::Tick &tick) override;
    void Ingest(const Block &block);
    // Returns the collected blocks that have the same trait value as this block.
    std::vector<Block> &GetSet(const Block &block);

    static void Describe(TypeDescription<BreakSet> type);

private:
    struct Set {
        int32_t value;
        std::vector<Block> blocks;
    };

    int32_t minCount = 3;
    Ref<Trait> keyedTrait;
    std::vector<Set> setMap;
    // Only used within Tick, and kept to reuse its memory.
    std::vector<Vector3Int> cells;
};

}
