#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Core/Queue.h"
#include "SecondEngine/Core/SlotList.h"
#include "SecondEngine/Events/OrderedEvent.h"

namespace PuzzleGame {

// Helpers are blocks that can't be broken. Each lives for a while, which it shows, and then goes by itself.
class HelperMechanic final : public Mechanic, public IInitialSetup, public ITicker {
public:
    OrderedEvent<Block> helperCreated;
    // Its time is up. This comes in each tick until it is gone.
    OrderedEvent<Vector3Int> tryBreakHelper;

    void InitialSetup() override;
    void Tick(const PuzzleGame::Tick &tick) override;
    // For every new block, once.
    void Inspect(const Block &block);
    void OnBlockBreak(const Block &block, Fix64 duration);

    static void Describe(TypeDescription<HelperMechanic> type);

private:
    struct Life {
        Block block;
        Fix64 end;
    };

    // Also the message to its view, with the seconds that are left.
    Ref<Trait> helperTrait;
    Ref<Trait> suppressBreakerTrait, breakable;
    // In milliseconds; it is always shorter than the second one.
    int32_t minLife = 5000, maxLife = 20000;

    // By the numbers of their blocks.
    SlotList lives;
    std::vector<Life> livesByNumber;
    PuzzleGame::Tick currentTick;
    Queue<Block> blocksToBreak;
};

}
