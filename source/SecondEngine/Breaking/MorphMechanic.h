#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Core/SteppedTask.h"
#include "SecondEngine/Events/OrderedEvent.h"

namespace PuzzleGame {

// Makes blocks for other rules, which put them on the board themselves.
class CloneBlockMechanic final : public Mechanic {
public:
    OrderedEvent<Block> onCreate;

    void Clone(const Block &block, Block &clonedBlock);
    // Creates a block with the traits of its kind. With immediatePositionUpdate its position is set at once, otherwise
    // when the block is put on the board.
    void Create(const Ref<BlockDefinition> &blockDefinition, const Vector3Int &cell, Block &createdBlock,
                bool immediatePositionUpdate);
    // Creates a block on the cell of the given one, with that block's value of the trait.
    void CloneCustomTraitCreate(const Ref<BlockDefinition> &blockDefinition, const Block &block,
                                const Ref<Trait> &trait, Block &createdBlock, bool immediatePositionUpdate);

    static void Describe(TypeDescription<CloneBlockMechanic> type);

private:
    static Block Make(const BlockDefinition &blockDefinition, const Vector3Int &cell, bool immediatePositionUpdate);
};

// Turns a block into another one, with time for an animation. Does nothing if the block or its cell is locked.
class MorphMechanic final : public Mechanic, public IInitialSetup {
public:
    // Raised when the new block is in place.
    OrderedEvent<Block> morphed;
    // Raised when a block begins to change: the seconds that the view has for it, the old block and the new one.
    OrderedEvent<Fix64, Block, Block> onMorphApply;

    Fix64 ViewDuration() const { return MsToSec(viewDuration); }
    void InitialSetup() override;

    // Turns a block into morphTo, which isn't on the board yet. With `immediate` this is done when the call returns.
    void Morph(const Vector3Int &cell, const Block &morphTo, bool immediate);
    void Morph(const Block &block, const Block &morphTo, bool immediate);
    // Turns a block into a new one, which keeps the old block's value of customTrait, if that isn't null.
    void Morph(const Vector3Int &cell, const Ref<BlockDefinition> &blockDefinition, const Ref<Trait> &customTrait);
    void Morph(const Block &block, const Ref<BlockDefinition> &blockDefinition, const Ref<Trait> &customTrait);

    void InvokeOnMorphApply(const Block &oldBlock, const Block &newBlock) const {
        onMorphApply.Invoke(ViewDuration(), oldBlock, newBlock);
    }
    void Morphed(const Block &block) const { morphed.Invoke(block); }

    static void Describe(TypeDescription<MorphMechanic> type);

private:
    Vector3Int PlaceOf(const Block &block) const;
    bool IsLocked(const Block &block) const;
    bool TryLock(const Vector3Int &cell, const Block &oldBlock, const Block &newBlock);
    SteppedTask Run(Block oldBlock, Block newBlock, bool immediate);

    // The trait that is sent to the new block's view, so that it shows the change.
    Ref<Trait> morphIn;
    Ref<CloneBlockMechanic> cloneBlockMechanic;
    // In milliseconds.
    int32_t viewDuration = 0;
};

}
