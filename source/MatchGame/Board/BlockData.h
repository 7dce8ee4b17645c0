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
        // How much the block adds to a goal when it breaks, or how much a container has to collect.
        GoalCount,
        CurrentGoalCount,
        // If not 0, the variant takes one of its looks at random.
        RandomSubvariant,
        NextSpawnZone,
        OrderId,
        ModifyTintColor,
        CurrentSequenceIndex,
        SubType,
        GoalContainerId,
        // Replaces the block's break score.
        ScoreOverride,
        Direction,
        DisplayGoalCount,
        AbstractsId,
        // Tints the whole block. Only read from the referenceDataFields of a modifier's variant.
        ModifyBlockTintColor
    };

    Key key = Key::PortalId;
    int32_t value = 0;

    bool operator==(const BlockDataField &) const = default;
    static void Describe(TypeDescription<BlockDataField> type);
};

// Functions for any list of data fields. A list has each key only once.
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
// Returns the field's value, or 0 if the key is missing.
template <typename Fields>
int32_t GetDataField(const Fields &fields, BlockDataField::Key key) {
    const BlockDataField *field = FindDataField(fields, key);
    return field ? field->value : 0;
}
// Adds the field, or changes its value if the list has it.
template <typename Fields>
void AddDataField(Fields &fields, BlockDataField::Key key, int32_t value) {
    if (BlockDataField *field = FindDataField(fields, key))
        field->value = value;
    else
        fields.push_back({key, value});
}

// One variant of a block that is to be placed.
struct BlockVariantData {
    // Null for the block's own variant at variantIndex.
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

// Describes a block that is to be placed. The start positions of levels and the settings of block factories contain
// such descriptions.
struct BlockData {
    Ref<BlockDefinition> blockDefinition;
    std::vector<BlockVariantData> variants;
    std::vector<ModifierData> modifiers;
    std::vector<BlockDataField> dataFields;
    // Factories skip blocks that are not enabled.
    bool enabled = true;

    // The index of the first variant, which is the block's colour. 0 if it has no variants.
    int32_t FirstVariantIndex() const { return variants.empty() ? 0 : variants.front().variantIndex; }
    // Returns a copy for another kind of block. Each variant is replaced by that block's variant with the same index.
    BlockData RemapBlockDefinition(const Ref<BlockDefinition> &definition) const;
    // Whether the live block is what this placement creates. Colours that are chosen at random match any colour.
    bool Matches(const BoardModel &board, const BlockModel &block) const;
    std::string ToString() const;

    bool operator==(const BlockData &) const = default;
    static void Describe(TypeDescription<BlockData> type);
};

// A block as files store it, with everything that an asset can set. Used for start positions, and in block definitions
// for the state of a new block.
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
