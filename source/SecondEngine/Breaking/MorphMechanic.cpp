/*
 * Makes new blocks and exchanges blocks on the board for them. CloneBlockMechanic only creates a
 * block, fills in its traits and announces it. MorphMechanic takes a finished block, or has one
 * made from a definition, and passes it to Run, which locks the cell and both blocks, leaves time
 * for the animation, swaps the blocks and then reports the change. The old block stays on the
 * board until the wait is over, and the locks are held until the swap is done.
 */
#include "SecondEngine/Breaking/MorphMechanic.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Core/BoardSimulator.h"

namespace PuzzleGame {

// --- New blocks ---

void CloneBlockMechanic::Describe(TypeDescription<CloneBlockMechanic> type) {
    type.Base<Mechanic>().Fields<&CloneBlockMechanic::onCreate>();
}
DESCRIBED_TYPE(CloneBlockMechanic, "PuzzleGame.CloneBlockMechanic")

Block CloneBlockMechanic::Make(const BlockDefinition &blockDefinition, const Vector3Int &cell,
                               bool immediatePositionUpdate) {
    const Block block = blockDefinition.CreateBlock(cell);
    block.SetTraits(blockDefinition.traits);
    if (immediatePositionUpdate)
        block.SetPosition(BoardSimulator::GetCellCenter(block.Cell()));
    return block;
}

void CloneBlockMechanic::Clone(const Block &block, Block &clonedBlock) {
    // The caller's variable is filled before onCreate is raised, so handlers that reach it find
    // the new block.
    clonedBlock = block.Clone();
    onCreate.Invoke(clonedBlock);
}

void CloneBlockMechanic::Create(const Ref<BlockDefinition> &blockDefinition, const Vector3Int &cell,
                                Block &createdBlock, bool immediatePositionUpdate) {
    createdBlock = Make(*blockDefinition, cell, immediatePositionUpdate);
    onCreate.Invoke(createdBlock);
}

void CloneBlockMechanic::CloneCustomTraitCreate(const Ref<BlockDefinition> &blockDefinition, const Block &block,
                                                const Ref<Trait> &trait, Block &createdBlock,
                                                bool immediatePositionUpdate) {
    const Block created = Make(*blockDefinition, block.Cell(), immediatePositionUpdate);
    // The trait is copied before onCreate, so handlers see its final value. The local handle also
    // lets the caller pass the same variable as `block` and `createdBlock`, since the old value is
    // read before the variable is overwritten.
    created.SetTrait(trait, block.GetTraitValue(trait));
    createdBlock = created;
    onCreate.Invoke(createdBlock);
}

// --- Morphing ---

void MorphMechanic::Describe(TypeDescription<MorphMechanic> type) {
    type.Base<Mechanic>()
        .Fields<&MorphMechanic::morphIn, &MorphMechanic::cloneBlockMechanic, &MorphMechanic::viewDuration,
                &MorphMechanic::morphed, &MorphMechanic::onMorphApply>();
}
DESCRIBED_TYPE(MorphMechanic, "PuzzleGame.MorphMechanic")

void MorphMechanic::InitialSetup() { FindRule(cloneBlockMechanic); }

// Returns the block's cell; for a falling block the cell that it falls to, since another block may already follow into
// the one that it leaves.
Vector3Int MorphMechanic::PlaceOf(const Block &block) const {
    const BlockMover::Tween *tween = Simulator().TryGetTween(block);
    return tween ? tween->Destination() : block.Cell();
}

bool MorphMechanic::IsLocked(const Block &block) const {
    // For a falling block this checks the cell it is heading for, the same one that Run locks.
    return Simulator().IsLocked(PlaceOf(block)) || Simulator().IsLocked(block);
}

void MorphMechanic::Morph(const Vector3Int &cell, const Block &morphTo, bool immediate) {
    if (const Block block = Simulator().GetBlock(cell))
        Morph(block, morphTo, immediate);
}

void MorphMechanic::Morph(const Block &block, const Block &morphTo, bool immediate) {
    if (!IsLocked(block))
        Simulator().Scheduler().StartImmediate(Run(block, morphTo, immediate));
}

void MorphMechanic::Morph(const Vector3Int &cell, const Ref<BlockDefinition> &blockDefinition,
                          const Ref<Trait> &customTrait) {
    if (const Block block = Simulator().GetBlock(cell))
        Morph(block, blockDefinition, customTrait);
}

void MorphMechanic::Morph(const Block &block, const Ref<BlockDefinition> &blockDefinition,
                          const Ref<Trait> &customTrait) {
    // Checked before the new block is made, so that onCreate isn't raised for a block that can't
    // be used.
    if (IsLocked(block))
        return;
    // Handlers of onCreate run before Run starts, and `block` is only a reference, so the old
    // block is held here.
    const Block oldBlock = block;
    Block newBlock;
    if (customTrait)
        cloneBlockMechanic->CloneCustomTraitCreate(blockDefinition, oldBlock, customTrait, newBlock, true);
    else
        cloneBlockMechanic->Create(blockDefinition, oldBlock.Cell(), newBlock, true);
    Simulator().Scheduler().StartImmediate(Run(oldBlock, newBlock, false));
}

// Locks the cell and both blocks, or nothing.
bool MorphMechanic::TryLock(const Vector3Int &cell, const Block &oldBlock, const Block &newBlock) {
    BoardSimulator &simulator = Simulator();
    if (!simulator.TryLock(cell, this))
        return false;
    // If a later lock fails, the earlier ones are undone in reverse order, so a failed attempt
    // leaves no lock of its own behind.
    if (simulator.TryLock(oldBlock, this)) {
        if (simulator.TryLock(newBlock, this))
            return true;
        simulator.Unlock(oldBlock, this);
    }
    simulator.Unlock(cell, this);
    return false;
}

SteppedTask MorphMechanic::Run(Block oldBlock, Block newBlock, bool immediate) {
    BoardSimulator &simulator = Simulator();
    // The cell is worked out once and kept, so the same cell is locked, filled and unlocked even
    // if the fall ends during the wait.
    const Vector3Int cell = PlaceOf(oldBlock);
    // The callers have checked the old block and its cell, but not the new block, so a new block
    // that is already locked ends up here.
    if (!TryLock(cell, oldBlock, newBlock))
        throw InvalidOperationError("Lock failed");
    // A block made for the old cell is moved to the destination: if the old one falls from (2, 5)
    // to (2, 4), the new one appears at (2, 4).
    newBlock.SetPosition(BoardSimulator::GetCellCenter(cell));
    InvokeOnMorphApply(oldBlock, newBlock);
    newBlock.RaiseParameter(morphIn);
    if (!immediate)
        co_await WaitFor(ViewDuration());
    // The old block makes way before the new one is added. The locks are still held, and there is
    // no wait in between, so the cell isn't left empty for a tick.
    simulator.RemoveBlock(oldBlock);
    simulator.AddBlock(newBlock);
    simulator.Unlock(cell, this);
    simulator.Unlock(oldBlock, this);
    simulator.Unlock(newBlock, this);
    // The break comes after the swap and the unlocking, so its handlers already find the new block
    // on the board.
    oldBlock.Break({});
    Morphed(newBlock);
}

}
