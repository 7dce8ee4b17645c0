#pragma once

#include "MatchGame/Board/BlockData.h"
#include "MatchGame/Board/BoardMemory.h"
#include "MatchGame/Board/Cells.h"
#include "MatchGame/Board/Properties.h"
#include "MatchGame/Board/VariantDefinition.h"

#include <limits>
#include <span>

namespace MatchGame {

class BreakContext;

// One layer of a live block: a colour, a stage of an obstacle, or the look of a modifier.
class Variant {
public:
    Variant() = default;
    Variant(const Variant &) = delete;
    Variant &operator=(const Variant &) = delete;

    // The entries of VariantDefinition::data that this layer uses, one bit for each. With DisplayType::Serial it uses
    // all, whatever the bits are.
    uint64_t displayFlag = 0;
    NameId name;
    // The colour, for variants that have one.
    int32_t index = -1;
    int32_t hp = 0;
    int32_t totalHp = 0;
    FlatList<BlockDataField> dataFields;

    const VariantDefinition *Definition() const { return definition; }
    bool HasColor() const { return hasColor; }
    Vector2Int GridSize() const { return definition->gridSize; }
    // Makes this a layer of another kind, as when a block changes its colour. Hit points and fields stay.
    void SyncDefinition(const VariantDefinition &definition);

    void SetDisplay(uint64_t flag);
    // Switches the bit at this index of displayFlag on or off; with reset, all other bits go off. An index above 63
    // changes nothing.
    void SetDisplay(int index, bool enabled, bool reset);
    bool ShouldDisplay(int index) const;
    void CalculateTotalHp();

    // Subtracts what this layer absorbs from the damage, and returns how many of its stages that destroys. A dry run
    // keeps the hit points.
    int DecrementHp(int &damage, bool dryRun);
    // Chooses the variant's look if it has none yet, or if its data fields ask for a random one.
    void Finalize(RandomGenerator &random);
    const EffectorDefinition *GetBreakEffector() const;
    // Returns the entry of the definition's data that is shown now; null if there is none. If the DisplayType shows
    // several together, it is the last one that displayFlag selects.
    const VariantData *CurrentData() const;

    // Whether both have the same colour, or both have none.
    bool MatchesVariant(const Variant &other) const { return hasColor == other.hasColor && index == other.index; }
    bool EqualsVariant(const Variant &other) const;

private:
    friend class BoardMemory;
    int CompleteLayers(int hitPoints) const;

    const VariantDefinition *definition = nullptr;
    bool hasColor = false;
};

// A layer over the whole block, such as a lock. It takes damage first.
struct ModifierVariant {
    NameId name;
    Variant variant;
};

// A live block. It lies in the memory of its board (BoardModel::CreateBlock makes one), and commands hold copies. The
// definitions that it refers to never change.
class BlockModel {
public:
    static constexpr Vector3Int DEFAULT_REF_CUBE_KEY = Vector3Int::Filled(std::numeric_limits<int>::max());

    BlockModel(const BlockModel &) = delete;
    BlockModel &operator=(const BlockModel &) = delete;

    // The block's permanent number on the board, from 1 on. The block gets it when it is first placed.
    int32_t key = 0;
    // The block's cell; the north-west corner if it covers several cells. Only the board changes this for a block that
    // is on the board.
    Vector3Int cubeKey;
    // The cell of the block that leads this one's group, for mechanics that chain blocks.
    Vector3Int refCubeKey = DEFAULT_REF_CUBE_KEY;
    // The name of the block's definition.
    NameId name;
    bool wasPainted = false;
    // A stand-in for an empty cell, for mechanics that list blocks as their targets. Never on the board.
    bool isStandIn = false;
    bool useOverrideBreakAction = false;
    bool useOverrideBreakEffector = false;
    const BreakActionDefinition *overrideBreakAction = nullptr;
    const EffectorDefinition *overrideBreakEffector = nullptr;
    // The first variant is the primary one: its colour is the block's colour.
    FlatList<Variant> variants;
    FlatList<ModifierVariant> modifiers;
    FlatList<BlockDataField> dataFields;

    BlockId Id() const { return id; }
    int Depth() const { return cubeKey.z; }
    Vector2Int GridKey() const { return cubeKey.XY(); }
    Vector2Int GridSize() const { return variants.empty() ? Vector2Int::One : variants[0].GridSize(); }
    int32_t CubeHashKey() const { return CubeToHashKey(cubeKey); }
    int32_t GridHashKey() const { return GridToHashKey(GridKey()); }

    void SetOverrideBreakAction(bool enabled, const BreakActionDefinition *action) {
        useOverrideBreakAction = enabled, overrideBreakAction = action;
    }
    void SetOverrideBreakEffector(bool enabled, const EffectorDefinition *effector) {
        useOverrideBreakEffector = enabled, overrideBreakEffector = effector;
    }

    Variant *TryGetPrimaryVariant() { return variants.empty() ? nullptr : &variants[0]; }
    const Variant *TryGetPrimaryVariant() const { return variants.empty() ? nullptr : &variants[0]; }
    bool HasColor() const { return !variants.empty() && variants[0].HasColor(); }
    int32_t VariantIndex() const { return variants.empty() ? -1 : variants[0].index; }
    void SetVariantIndex(int32_t index) {
        if (!variants.empty())
            variants[0].index = index;
    }

    // Adds a layer. References to the block's other layers are invalid afterwards.
    Variant &AddVariant(const VariantDefinition &definition, const BlockVariantData &data);
    // Replaces a modifier of the same name.
    ModifierVariant &AddModifier(const ModifierDefinition &definition, const ModifierData &data);
    // Only modifiers that have hit points left count.
    bool HasModifier() const;
    bool HasModifier(NameId name) const { return GetModifier(name) != nullptr; }
    const ModifierVariant *GetModifier(NameId name) const;

    // With includeVariants the modifiers' fields are searched first, then the variants', then the block's own.
    bool HasDataField(BlockDataField::Key key, bool includeVariants = false) const;
    int32_t GetDataField(BlockDataField::Key key, bool includeVariants) const;
    void AddDataField(BlockDataField::Key key, int32_t value) { MatchGame::AddDataField(dataFields, key, value); }

    // The blocks hidden inside this one. They never change; BoardModel::CreateBlock makes live blocks from them.
    class ContainedBlocks;
    ContainedBlocks GetContainedBlocks() const;
    // Hides a copy of the block inside this one.
    void AddContainedBlock(const BlockModel &block);
    void RemoveContainedBlock(size_t index) { containedBlocks.erase(containedBlocks.begin() + index); }
    void ClearContainedBlocks() { containedBlocks.clear(); }

    int32_t GetHp(bool includeModifiers) const;
    int32_t GetModifierHP() const;
    bool IsBroken() const { return GetHp(true) == 0; }
    // Restores lost hit points. Returns false if the block had lost none.
    bool AddHp(int32_t amount, bool includeModifiers);
    bool ResetHp(bool includeModifiers);
    // Applies a hit: modifiers lose hit points first, then the variants of a matching colour, and the context receives
    // goals and score. Returns whether a layer was destroyed. A dry run changes nothing except the context's
    // variantDisplayFlag.
    bool Break(BreakContext &context, const Properties &properties, bool dryRun);

    // Whether the block has cached its properties (see BoardModel::GetInt).
    bool ArePropertiesCached() const { return propertyRow != nullptr; }
    void ResetCachedProperties() { propertyRow = nullptr; }
    int32_t GetProperty(Properties::Key key) const {
        return !propertyRow ? 0 : ownProperties.empty() ? (*propertyRow)[size_t(key)] : ownProperties[size_t(key)];
    }

    // Returns this block's first variant whose colour the other block has, too; null if there is none.
    const Variant *MatchesVariant(const BlockModel &other) const;
    bool EqualsVariant(const BlockModel &other) const;
    bool EqualsModifier(const BlockModel &other) const;
    bool EqualsDataFields(const BlockModel &other) const;
    bool EqualsContainedBlocks(const BlockModel &other) const;
    bool Equals(const BlockModel &other) const;
    std::string ToString() const;

private:
    friend class BoardMemory;
    friend class BoardModel;
    friend class Properties;
    BlockModel() = default;

    BlockId id;
    bool isMarked = false;
    FlatList<BlockId> containedBlocks;
    // The cached properties of the block's kind. If layers change any of them, ownProperties has all values instead.
    const Properties::Row *propertyRow = nullptr;
    FlatList<int32_t> ownProperties;
};

class BlockModel::ContainedBlocks {
public:
    struct Iterator {
        const BoardMemory &memory;
        const BlockId *id;
        const BlockModel &operator*() const { return *memory.Find(*id); }
        Iterator &operator++() {
            ++id;
            return *this;
        }
        bool operator==(const Iterator &other) const { return id == other.id; }
    };

    explicit ContainedBlocks(const BlockModel &block) : memory(BoardMemory::Of(&block)), ids(block.containedBlocks) {}
    Iterator begin() const { return {memory, ids.begin()}; }
    Iterator end() const { return {memory, ids.end()}; }
    size_t size() const { return ids.size(); }
    bool empty() const { return ids.empty(); }
    const BlockModel &operator[](size_t index) const { return *memory.Find(ids[index]); }

private:
    const BoardMemory &memory;
    const FlatList<BlockId> &ids;
};
inline BlockModel::ContainedBlocks BlockModel::GetContainedBlocks() const { return ContainedBlocks(*this); }

inline uint32_t BoardMemory::RangesStart() {
    return (sizeof(BoardMemory) + 63) / 64 * 64 + MaxBlocks * sizeof(BlockModel);
}
inline BlockModel *BoardMemory::Blocks() const {
    return reinterpret_cast<BlockModel *>(Bytes() + (sizeof(BoardMemory) + 63) / 64 * 64);
}
inline BlockModel *BoardMemory::Find(BlockId id) const {
    BlockModel *block = Blocks() + id.Slot();
    return id && id.Slot() < blockCount && block->id == id ? block : nullptr;
}

}
