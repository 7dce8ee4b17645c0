#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Core/SteppedTask.h"
#include "SecondEngine/Events/OrderedEvent.h"

namespace PuzzleGame {

// Makes blocks for others. It doesn't place them: that is up to whoever asked, or listens.
class CloneBlockMechanic final : public Mechanic {
public:
    OrderedEvent<Block> onCreate;

    void Clone(const Block &block, Block &clonedBlock);
    // With the traits of its kind. Its position follows at once, or when it is placed.
    void Create(const Ref<BlockDefinition> &blockDefinition, const Vector3Int &cell, Block &createdBlock,
                bool immediatePositionUpdate);
    // Where the other block stands, and with its value of the trait.
    void CloneCustomTraitCreate(const Ref<BlockDefinition> &blockDefinition, const Block &block,
                                const Ref<Trait> &trait, Block &createdBlock, bool immediatePositionUpdate);

    static void Describe(TypeDescription<CloneBlockMechanic> type);

private:
    static Block Make(const BlockDefinition &blockDefinition, const Vector3Int &cell, bool immediatePositionUpdate);
};

// Turns a block into another one while the view shows it. Where something else works on the block, nothing happens.
class MorphMechanic final : public Mechanic, public IInitialSetup {
public:
    // The new block is in place.
    OrderedEvent<Block> morphed;
    // With the time that the view has, and both blocks.
    OrderedEvent<Fix64, Block, Block> onMorphApply;

    Fix64 ViewDuration() const { return MsToSec(viewDuration); }
    void InitialSetup() override;

    // Into a block that isn't on the board. An immediate one is done when this returns.
    void Morph(const Vector3Int &cell, const Block &morphTo, bool immediate);
    void Morph(const Block &block, const Block &morphTo, bool immediate);
    // Into a new one, which keeps the old one's value of the trait, if there is one.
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

    // The message to the new block's view.
    Ref<Trait> morphIn;
    Ref<CloneBlockMechanic> cloneBlockMechanic;
    // In milliseconds.
    int32_t viewDuration = 0;
};

}
