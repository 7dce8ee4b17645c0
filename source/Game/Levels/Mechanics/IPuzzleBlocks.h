#pragma once

#include <cstdint>
#include <string>

// The interfaces through which a mechanic uses blocks that lie in a heap and move by physics. Only tests implement them
// so far. A block's traits are named values, such as its colour.
namespace PuzzleGame {

class IBlock {
public:
    virtual ~IBlock() = default;

    virtual void IncrementTrait(const std::string &trait, int32_t amount) = 0;
    virtual bool TraitEquals(const IBlock &other, const std::string &trait) const = 0;
    // The delay is a fixed-point number. So far it is always 0: the block breaks at once.
    virtual void Break(int64_t delay) = 0;
};

// The view of a block: a component beside a Body2D.
class IBlockController {
public:
    virtual ~IBlockController() = default;

    virtual IBlock *Block() const = 0;
};

// Locks blocks, despite its name: only one mechanic at a time may use a block.
class ICountSimulatorComponent {
public:
    virtual ~ICountSimulatorComponent() = default;

    // False if the block is locked already.
    virtual bool TryLock(IBlock *block, const void *owner) = 0;
    virtual void Unlock(IBlock *block, const void *owner) = 0;
};

}
