#pragma once

#include "MatchGame/Board/BoardMemory.h"
#include "MatchGame/Board/NameId.h"

#include <vector>

namespace MatchGame {

class BlockDefinition;
class BlockModel;
class BoardModel;
class BreakActionDefinition;
class EffectorDefinition;
class ModifierDefinition;
class VariantDefinition;

// One integer that belongs to a block, a variant or a placement. What it means is up to the mechanic that reads it.
struct BlockDataField {
    enum class Key : int32_t {
        PortalId,
        SequenceId,
        FactoryId,
        Origin,
        NoShuffle,
        SpawnZone,
        RandomId,
        Distance,
        Interval,
        Delay,
        Active,
        SetId,
        // How many secondary goals a broken block yields.
        GoalCount,
        CurrentGoalCount,
        // Asks for a random choice among the looks of a variant.
        RandomSubvariant,
        NextSpawnZone,
        OrderId,
        ModifyTintColor,
        CurrentSequenceIndex,
        SubType,
        GoalContainerId,
        // Takes the place of the block's break score.
        ScoreOverride,
        Direction,
        DisplayGoalCount,
        AbstractsId,
        // A modifier's reference field that tints the whole block.
        ModifyBlockTintColor
    };

    Key key = Key::PortalId;
    int32_t value = 0;

    bool operator==(const BlockDataField &) const = default;
    static void Describe(TypeDescription<BlockDataField> type);
};

// Lists of data fields hold each key once. These work on every kind of list.
template <typename Fields>
auto FindDataField(Fields &fields, BlockDataField::Key key) -> decltype(&fields[0]) {
    for (auto &field : fields) {
        if (field.key == key)
            return &field;
    }
    return nullptr;
}
template <typename Fields>
bool HasDataField(const Fields &fields, BlockDataField::Key key) {
    return FindDataField(fields, key) != nullptr;
}
// 0 when there is none.
template <typename Fields>
int32_t GetDataField(const Fields &fields, BlockDataField::Key key) {
    const BlockDataField *field = FindDataField(fields, key);
    return field ? field->value : 0;
}
// Replaces the value where the key is present.
template <typename Fields>
void AddDataField(Fields &fields, BlockDataField::Key key, int32_t value) {
    if (BlockDataField *field = FindDataField(fields, key))
        field->value = value;
    else
        fields.push_back({key, value});
}

// One variant of a block that is to be placed.
struct BlockVariantData {
    // None for the block's own variant at the index.
    Ref<VariantDefinition> variantDefinition;
    int32_t variantIndex = 0;
    uint64_t displayFlag = 0;
    int32_t hp = 1;
    std::vector<BlockDataField> dataFields;

    bool operator==(const BlockVariantData &) const = default;
    static void Describe(TypeDescription<BlockVariantData> type);
};

struct ModifierData {
    Ref<ModifierDefinition> modifierDefinition;
    int32_t variantIndex = 0;
    uint64_t displayFlag = 0;
    int32_t hp = 1;
    std::vector<BlockDataField> dataFields;

    bool operator==(const ModifierData &) const = default;
    static void Describe(TypeDescription<ModifierData> type);
};

// A block that is to be placed: what levels and factories are made of.
struct BlockData {
    Ref<BlockDefinition> blockDefinition;
    std::vector<BlockVariantData> variants;
    std::vector<ModifierData> modifiers;
    std::vector<BlockDataField> dataFields;
    // Factories pass over an entry that is switched off.
    bool enabled = true;

    // The colour of what is placed: 0 without variants.
    int32_t FirstVariantIndex() const { return variants.empty() ? 0 : variants.front().variantIndex; }
    // The same placement for another kind of block, with the variants that stand at the same index there.
    BlockData RemapBlockDefinition(const Ref<BlockDefinition> &definition) const;
    // Whether a live block corresponds to this placement. Colours that are settled by chance match any.
    bool Matches(const BoardModel &board, const BlockModel &block) const;
    std::string ToString() const;

    bool operator==(const BlockData &) const = default;
    static void Describe(TypeDescription<BlockData> type);
};

// A block with everything that an asset can say about one: in the start position of a board, or as what every block
// of a kind begins with.
struct StoredBlock : BlockData {
    std::vector<BlockData> containedBlocks;
    bool useOverrideBreakAction = false;
    Ref<BreakActionDefinition> overrideBreakAction;
    bool useOverrideBreakEffector = false;
    Ref<EffectorDefinition> overrideBreakEffector;

    bool operator==(const StoredBlock &) const = default;
    static void Describe(TypeDescription<StoredBlock> type);
};

}
