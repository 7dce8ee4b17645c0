#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Core/Queue.h"
#include "SecondEngine/Core/SlotList.h"
#include "SecondEngine/Events/OrderedEvent.h"

namespace PuzzleGame {

// Helpers are blocks that can't be broken. Each lives for a while, shows how long that still is, and then disappears by
// itself.
class HelperMechanic final : public Mechanic, public IInitialSetup, public ITicker {
public:
    OrderedEvent<Block> helperCreated;
    // Raised when the time of a helper is up, and again in each tick until the helper is gone.
    OrderedEvent<Vector3Int> tryBreakHelper;

    void InitialSetup() override;
    void Tick(const PuzzleGame::Tick &tick) override;
    // Registers the block if it is a helper, and chooses its lifetime. To be called once for every new block.
    void Inspect(const Block &block);
    void OnBlockBreak(const Block &block, Fix64 duration);

    static void Describe(TypeDescription<HelperMechanic> type);

private:
    struct Life {
        Block block;
        Fix64 end;
    };

    // The trait that marks a block as a helper. In every tick, a message with this trait tells the block's view how
    // many seconds the helper has left.
    Ref<Trait> helperTrait;
    Ref<Trait> suppressBreakerTrait, breakable;
    // The range of a helper's random lifetime in milliseconds, without maxLife itself.
    int32_t minLife = 5000, maxLife = 20000;

    // The living helpers' block numbers, which are their indices in livesByNumber.
    SlotList lives;
    std::vector<Life> livesByNumber;
    PuzzleGame::Tick currentTick;
    Queue<Block> blocksToBreak;
};

}
