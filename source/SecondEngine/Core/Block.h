#pragma once

#include "SecondEngine/Core/Callbacks.h"
#include "SecondEngine/Core/Fix64.h"
#include "SecondEngine/Core/Trait.h"

#include <optional>
#include <string>
#include <typeinfo>

namespace PuzzleGame {

class MatchCombo;
class BlockDefinition;

// The value that goes with a message to a block's view, if any. It must live as long as the call.
class BlockParameter {
public:
    BlockParameter() = default;
    template <typename T>
    explicit BlockParameter(const T &value) : value(&value), type(&typeid(T)) {}

    bool HasValue() const { return value != nullptr; }
    template <typename T>
    const T *As() const {
        return type && *type == typeid(T) ? static_cast<const T *>(value) : nullptr;
    }

private:
    const void *value = nullptr;
    const std::type_info *type = nullptr;
};

// One piece on a board: a pastry, a special, an obstacle. To the engine, its colour, hit points and the like are just
// traits.
//
// The object is a handle: copies mean the same block, which lives as long as any of them. `Block()` stands for no
// block. Memory is used again, so a new block seldom allocates any. Blocks belong to the main thread.
class Block {
public:
    // Two blocks that were swapped.
    struct Pair;
    // Two swapped blocks, and the combo that they make.
    struct Combo;
    using CellCallbacks = Callbacks<const Block &>;
    using BreakCallbacks = Callbacks<const Block &, Fix64>;
    using ParameterCallbacks = Callbacks<const Ref<Trait> &, const BlockParameter &>;

    Block() = default;
    Block(std::nullptr_t) {}
    // The new block has no traits yet, not even those of its kind.
    Block(const Ref<BlockDefinition> &definition, const Vector3Int &cell);
    Block(const Block &other) : record(other.record) {
        if (record)
            ++record->handles;
    }
    Block(Block &&other) noexcept : record(std::exchange(other.record, nullptr)) {}
    Block &operator=(Block other) noexcept {
        std::swap(record, other.record);
        return *this;
    }
    ~Block() {
        if (record && --record->handles == 0)
            Recycle(record);
    }

    explicit operator bool() const { return record != nullptr; }
    // Whether both are the very same block.
    friend bool operator==(const Block &a, const Block &b) { return a.record == b.record; }
    // Also true for another block of the same kind on the same cell.
    bool Equals(const Block &other) const;
    // A small number to use as an index. A new block may get it once this block has gone.
    friend int32_t NumberOf(const Block &block) { return block.record->number; }

    // Puts the block on the cell and removes all listeners to its moves. A board adds its own when it gets the block.
    void Initialize(const Vector3Int &cell) const;
    void Initialize(const Vector3Int &cell, const Ref<BlockDefinition> &definition) const;

    const Ref<BlockDefinition> &Definition() const { return record->definition; }
    void SetDefinition(const Ref<BlockDefinition> &definition) const { record->definition = definition; }
    bool IsActive() const { return record->isActive; }

    // The block's cell, which follows its position.
    const Vector3Int &Cell() const { return record->cell; }
    void SetCell(const Vector3Int &cell) const;
    // The cell before the last change; nullopt until then.
    const std::optional<Vector3Int> &PriorCell() const { return record->priorCell; }
    void SetPriorCell(std::optional<Vector3Int> cell) const { record->priorCell = cell; }
    const Vector3Fix64 &Position() const { return record->position; }
    void SetPosition(const Vector3Fix64 &position) const {
        if (position.ToCell() == record->cell && record->onPositionChanged.IsEmpty())
            record->position = position;
        else
            MoveTo(position);
    }
    // Changes the position alone: the cell stays, and no listener is called.
    void SetPositionSilently(const Vector3Fix64 &position) const { record->position = position; }

    PuzzleGame::TraitSet &TraitSet() const { return record->traits; }
    int32_t GetTraitValue(const Ref<Trait> &trait) const { return record->traits.GetValue(trait); }
    bool GetTraitBool(const Ref<Trait> &trait) const { return record->traits.GetBool(trait); }
    bool TryGetNonDefaultTraitValue(const Ref<Trait> &trait, int32_t &value) const {
        return record->traits.TryGetNonDefaultValue(trait, value);
    }
    bool TraitEquals(const Ref<Trait> &trait, int32_t value) const { return GetTraitValue(trait) == value; }
    bool TraitEquals(const Block &other, const Ref<Trait> &trait) const {
        return GetTraitValue(trait) == other.GetTraitValue(trait);
    }
    void SetTrait(const Ref<Trait> &trait, int32_t value) const { record->traits.SetValue(trait, value); }
    int32_t IncrementTrait(const Ref<Trait> &trait, int32_t delta) const {
        return record->traits.IncrementValue(trait, delta);
    }
    void SetTraits(const PuzzleGame::TraitSet &traits) const { record->traits.SetTraits(traits); }
    void SetTraits(std::span<const TraitValue> traits) const { record->traits.SetTraits(traits); }

    // Returns another block of the same kind on the same cell, with the same traits.
    Block Clone() const;
    // Tells the block's view and other listeners that it breaks, and for how many seconds. The block stays on the
    // board.
    void Break(Fix64 duration) const { Block(*this).record->onBreak.Raise(*this, duration); }
    // Sends a message to the block's view, unless the trait is null.
    void RaiseParameter(const Ref<Trait> &trait, const BlockParameter &value = {}) const {
        if (trait)
            Block(*this).record->onParameter.Raise(trait, value);
    }

    CellCallbacks &OnCellChanged() const { return record->onCellChanged; }
    CellCallbacks &OnPositionChanged() const { return record->onPositionChanged; }
    BreakCallbacks &OnBreak() const { return record->onBreak; }
    ParameterCallbacks &OnParameter() const { return record->onParameter; }

private:
    struct Record {
        int32_t handles = 0;
        int32_t number = 0;
        Vector3Int cell;
        Vector3Fix64 position;
        Ref<BlockDefinition> definition;
        std::optional<Vector3Int> priorCell;
        bool isActive = false;
        PuzzleGame::TraitSet traits;
        CellCallbacks onCellChanged, onPositionChanged;
        BreakCallbacks onBreak;
        ParameterCallbacks onParameter;
        Record *nextFree = nullptr;
    };
    class Records;

    static void Recycle(Record *record);
    void MoveTo(const Vector3Fix64 &position) const;

    Record *record = nullptr;
};
// Returns a text such as "Pastry (3, 4, 0)".
std::string ToText(const Block &block);
std::string ToText(const Vector3Int &cell);

struct Block::Pair {
    Block block0, block1;
};
struct Block::Combo {
    Block block0, block1;
    Ref<MatchCombo> combo;
};

// A kind of blocks. Blocks are of the same kind if they share this asset.
class BlockDefinition final : public DataAsset {
public:
    // The traits of a new block of this kind. CreateBlock doesn't set them: its caller must.
    TraitSet traits;

    Block CreateBlock(const Vector3Int &cell) const;

    static void Describe(TypeDescription<BlockDefinition> type);
};

}
