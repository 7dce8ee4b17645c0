/*
 * Implements blocks as counted handles to pooled records. A new block takes a record from a free
 * list, and when its last handle goes, Recycle() clears the record and puts it back. Moves go
 * through MoveTo() and SetCell(), which store the new values before they call the listeners, so
 * these see the block where it is now.
 */
#include "SecondEngine/Core/Block.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "SecondEngine/Core/BlockViewComponent.h"

#include <memory>

namespace PuzzleGame {

void BlockDefinition::Describe(TypeDescription<BlockDefinition> type) {
    type.Base<DataAsset>().Fields<&BlockDefinition::traits>();
}
DESCRIBED_TYPE(BlockDefinition, "PuzzleGame.BlockDefinition")

void BlockViewComponent::Describe(TypeDescription<BlockViewComponent> type) { type.Base<Component>().Abstract(); }
DESCRIBED_TYPE(BlockViewComponent, "PuzzleGame.BlockViewComponent")

// The memory of all blocks. It is never freed, but used again.
class Block::Records {
public:
    static Record *Take() {
        if (!firstFree)
            Grow();
        return std::exchange(firstFree, firstFree->nextFree);
    }
    static void GiveBack(Record *record) { record->nextFree = std::exchange(firstFree, record); }

private:
    static void Grow() {
        constexpr int32_t chunkSize = 64;
        Record *chunk = chunks.emplace_back(new Record[chunkSize]).get();
        // Counts down so that the lowest number ends up first in the free list. Numbers go on
        // across chunks: entry 5 of the second chunk gets 1 * 64 + 5 = 69.
        for (int32_t i = chunkSize; i-- > 0;) {
            chunk[i].number = int32_t(chunks.size() - 1) * chunkSize + i;
            GiveBack(&chunk[i]);
        }
    }

    static inline constinit Record *firstFree = nullptr;
    // The vector is never destroyed, so blocks in static objects can still give back their records
    // when the program ends.
    static inline std::vector<std::unique_ptr<Record[]>> &chunks = *new std::vector<std::unique_ptr<Record[]>>;
};

Block::Block(const Ref<BlockDefinition> &definition, const Vector3Int &cell) : record(Records::Take()) {
    record->handles = 1;
    record->cell = cell;
    record->definition = definition;
    record->isActive = true;
}

void Block::Recycle(Record *record) {
    // A handle that comes and goes while the callbacks are cleared must not recycle the record a second time.
    record->handles = 1;
    record->onCellChanged.Clear();
    record->onPositionChanged.Clear();
    record->onBreak.Clear();
    record->onParameter.Clear();
    record->traits.clear();
    record->priorCell.reset();
    record->position = {};
    record->isActive = false;
    record->handles = 0;
    // Comes last, because a block created while the callbacks are cleared would otherwise take
    // this record. The cell and definition stay in it until the constructor overwrites them.
    Records::GiveBack(record);
}

bool Block::Equals(const Block &other) const {
    return record == other.record ||
           (record && other.record && Cell() == other.Cell() && Definition() == other.Definition());
}

// Calls no listener, and keeps those for breaking and parameters, so a count that ends with the
// block's break still works.
void Block::Initialize(const Vector3Int &cell) const {
    record->cell = cell;
    record->onCellChanged.Clear();
    record->onPositionChanged.Clear();
    record->priorCell.reset();
}

void Block::Initialize(const Vector3Int &cell, const Ref<BlockDefinition> &definition) const {
    Initialize(cell);
    SetDefinition(definition);
}

void Block::SetCell(const Vector3Int &cell) const {
    if (cell == record->cell)
        return;
    // This handle keeps the record alive if a listener drops the last other one.
    const Block self = *this;
    record->priorCell = std::exchange(record->cell, cell);
    self.record->onCellChanged.Raise(self);
}

void Block::MoveTo(const Vector3Fix64 &position) const {
    if (position == record->position)
        return;
    const Block self = *this;
    record->position = position;
    // The position is already stored, so cell listeners see both new values. Position listeners
    // follow, even if the cell stayed the same.
    self.SetCell(position.ToCell());
    self.record->onPositionChanged.Raise(self);
}

// Listeners, position and prior cell are not copied.
Block Block::Clone() const {
    Block clone(Definition(), Cell());
    clone.SetTraits(TraitSet());
    return clone;
}

std::string ToText(const Vector3Int &cell) { return Format("({0}, {1}, {2})", cell.x, cell.y, cell.z); }

std::string ToText(const Block &block) {
    if (!block)
        return "none";
    return Format("{0} {1}", block.Definition() ? block.Definition()->Name() : "none", ToText(block.Cell()));
}

Block BlockDefinition::CreateBlock(const Vector3Int &cell) const { return {const_cast<BlockDefinition *>(this), cell}; }

}
