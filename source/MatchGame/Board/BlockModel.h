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

    // Which entries of the definition take part, where its display type lets them be chosen.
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
    // Indices above 63 change nothing.
    void SetDisplay(int index, bool enabled, bool reset);
    bool ShouldDisplay(int index) const;
    void CalculateTotalHp();

    // Takes the damage that this layer absorbs off the damage, and tells how many layers of it went. A dry run keeps
    // the hit points.
    int DecrementHp(int &damage, bool dryRun);
    // Settles a look that is left to chance.
    void Finalize(RandomGenerator &random);
    const EffectorDefinition *GetBreakEffector() const;
    // The definition's entry that stands for the current hit points; none when no entry takes part.
    const VariantData *CurrentData() const;

    // Of the same colour, or both without.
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

// A live block. It lies in the memory of its board (BoardModel::CreateBlock makes one), and commands hold copies.
// What it refers to are definitions, which never change.
class BlockModel {
public:
    static constexpr Vector3Int DEFAULT_REF_CUBE_KEY = Vector3Int::Filled(std::numeric_limits<int>::max());

    BlockModel(const BlockModel &) = delete;
    BlockModel &operator=(const BlockModel &) = delete;

    // Its number on the board for good, 1 or more from its first placing on.
    int32_t key = 0;
    // Where it stands: its north-west corner, if it covers several cells. Only the board changes this for a block
    // that is on the board.
    Vector3Int cubeKey;
    // The cell of the block that leads this one's group, for mechanics that chain blocks.
    Vector3Int refCubeKey = DEFAULT_REF_CUBE_KEY;
    // Its kind.
    NameId name;
    bool wasPainted = false;
    // Stands for an empty cell where a mechanic keeps blocks as targets, and is never on the board itself.
    bool isStandIn = false;
    bool useOverrideBreakAction = false;
    bool useOverrideBreakEffector = false;
    const BreakActionDefinition *overrideBreakAction = nullptr;
    const EffectorDefinition *overrideBreakEffector = nullptr;
    // The first is the primary one, whose colour is the block's.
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

    // References to variants and modifiers don't outlast these.
    Variant &AddVariant(const VariantDefinition &definition, const BlockVariantData &data);
    // Takes the place of a modifier of the same name.
    ModifierVariant &AddModifier(const ModifierDefinition &definition, const ModifierData &data);
    // Modifiers count while they have hit points.
    bool HasModifier() const;
    bool HasModifier(NameId name) const { return GetModifier(name) != nullptr; }
    const ModifierVariant *GetModifier(NameId name) const;

    // With the variants, those of modifiers come first, then those of variants, then the block's own.
    bool HasDataField(BlockDataField::Key key, bool includeVariants = false) const;
    int32_t GetDataField(BlockDataField::Key key, bool includeVariants) const;
    void AddDataField(BlockDataField::Key key, int32_t value) { MatchGame::AddDataField(dataFields, key, value); }

    // The blocks hidden inside. They never change; BoardModel::CreateBlock makes a live one like them.
    class ContainedBlocks;
    ContainedBlocks GetContainedBlocks() const;
    // Hides a copy inside.
    void AddContainedBlock(const BlockModel &block);
    void RemoveContainedBlock(size_t index) { containedBlocks.erase(containedBlocks.begin() + index); }
    void ClearContainedBlocks() { containedBlocks.clear(); }

    int32_t GetHp(bool includeModifiers) const;
    int32_t GetModifierHP() const;
    bool IsBroken() const { return GetHp(true) == 0; }
    // Fills up layers that are below their total; false when there was nothing to add.
    bool AddHp(int32_t amount, bool includeModifiers);
    bool ResetHp(bool includeModifiers);
    // What a hit does: modifiers lose hit points first, then the variants of a fitting colour, and the context receives
    // the goals and the score. True when at least one layer went. A dry run only tells that, and which looks were hit.
    bool Break(BreakContext &context, const Properties &properties, bool dryRun);

    // The values of the board's properties, as they were when the block last looked them up (see BoardModel::GetInt).
    bool ArePropertiesCached() const { return propertyRow != nullptr; }
    void ResetCachedProperties() { propertyRow = nullptr; }
    int32_t GetProperty(Properties::Key key) const {
        return !propertyRow ? 0 : ownProperties.empty() ? (*propertyRow)[size_t(key)] : ownProperties[size_t(key)];
    }

    // The first own variant that matches any of the other's.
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
    // The values of its kind. Where layers change them, the list has all values; else it is empty.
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
