/*
 * Builds live blocks from block definitions. Configure picks the variant list and the break
 * effector that later lookups use. The CreateModel overloads build on each other: the plain one
 * creates a block with its starting state, and the others add a variant or the data of a placement
 * on top. Each of them lets the board replace the definition by another. The definition's own
 * dataFields only fill in keys that are still missing.
 */
#include "MatchGame/Board/BlockDefinition.h"

#include "MatchGame/Board/BoardModel.h"
#include "MatchGame/Simulator/BoardServices.h"

#include "Foundation/Describe.h"

namespace MatchGame {

// Looks in the list that Configure chose, so the same index can give another variant after a new
// configuration. The result is also null if the entry itself is empty.
const VariantDefinition *BlockDefinition::TryGetVariant(int32_t index) const {
    const auto list = VariantDefinitions();
    return IsInside(index, static_cast<int>(list.size())) ? list[index].Get() : nullptr;
}

bool BlockDefinition::CountsAs(const std::string &kind) const {
    return Name() == kind || std::ranges::count(tags, kind) > 0;
}

const EffectorControllerDefinition *BlockDefinition::GetCreateFromMatchEffectorController(int32_t index) const {
    const auto &list = createFromMatchEffectorControllerList;
    if (list.empty())
        return nullptr;
    return list[IsInside(index, static_cast<int>(list.size())) ? index : 0].Get();
}

void BlockDefinition::Configure(const BoardConfiguration &configuration) {
    // Without an altBreakEffector the normal one stays in use, since BreakEffector would otherwise
    // return null.
    const bool alternates = configuration.blocks.altBreakViewEnable && altBreakEffector;
    const auto option = configuration.blocks.nameVariantListOptionIndex.find(Name());
    const int32_t index = option == configuration.blocks.nameVariantListOptionIndex.end() ? -1 : option->second;
    // With two options, index 1 chooses the second. An index of -1 or 2, or an option without
    // variants, leaves `variants` in use.
    const bool isOption =
        IsInside(index, static_cast<int>(variantListOptions.size())) && !variantListOptions[index].variants.empty();
    // Points into variantListOptions, so after a change to that list Configure has to run again
    // before variants are looked up.
    const VariantListOption *const chosen = isOption ? &variantListOptions[index] : nullptr;
    // Writes only what has changed: other threads may be reading these fields.
    if (usesAltEffector != alternates)
        usesAltEffector = alternates;
    if (chosenList != chosen)
        chosenList = chosen;
}

namespace {

void AddVariants(BlockModel &block, const BlockDefinition &definition, const std::vector<BlockVariantData> &variants) {
    for (const BlockVariantData &data : variants) {
        // A definition in the data wins over the index. An entry that leads to no variant is left
        // out, so the block can get fewer variants than the data lists.
        const VariantDefinition *variant =
            data.variantDefinition ? data.variantDefinition.Get() : definition.TryGetVariant(data.variantIndex);
        if (variant)
            block.AddVariant(*variant, data);
    }
}

void AddModifiers(BlockModel &block, const std::vector<ModifierData> &modifiers) {
    for (const ModifierData &data : modifiers) {
        // AddModifier dereferences Variant(), so a modifier without one must not get there.
        if (data.modifierDefinition && data.modifierDefinition->Variant())
            block.AddModifier(*data.modifierDefinition, data);
    }
}

// Adds what only a StoredBlock has.
void AddStored(BlockModel &block, const StoredBlock &stored, BoardModel &board) {
    // The flag decides, not the asset: a set flag with a null asset is passed on as an override
    // with null.
    if (stored.useOverrideBreakAction)
        block.SetOverrideBreakAction(true, stored.overrideBreakAction.Get());
    if (stored.useOverrideBreakEffector)
        block.SetOverrideBreakEffector(true, stored.overrideBreakEffector.Get());
    for (const BlockData &contained : stored.containedBlocks) {
        // The contained block goes through CreateModel too, so the board can replace its kind as
        // well. `block` is still in use meanwhile, so references to blocks have to stay valid
        // while others are created.
        if (contained.blockDefinition)
            block.AddContainedBlock(contained.blockDefinition->CreateModel(contained, board));
    }
}

}

BlockModel &BlockDefinition::CreateModel(BoardModel &board) const {
    // Asked before CreateBlock, so that no block is made for the kind that is replaced.
    if (const BlockDefinition *replacement = board.GetBlockDefinitionRemapping(*this))
        return replacement->CreateModel(board);
    BlockModel &block = board.CreateBlock();
    block.name = Id();
    AddVariants(block, *this, blockModel.variants);
    AddModifiers(block, blockModel.modifiers);
    for (const BlockDataField &field : blockModel.dataFields)
        block.AddDataField(field.key, field.value);
    AddStored(block, blockModel, board);
    return block;
}

BlockModel &BlockDefinition::CreateModel(int32_t variantIndex, BoardModel &board) const {
    if (const BlockDefinition *replacement = board.GetBlockDefinitionRemapping(*this))
        return replacement->CreateModel(variantIndex, board);
    // The variants of the starting state are in the block after this call. The requested one is
    // added behind them.
    BlockModel &block = CreateModel(board);
    const VariantDefinition *variant = TryGetVariant(variantIndex);
    if (!variant)
        variant = TryGetVariant(0);
    if (variant) {
        // Has display flag 0, one hit point and no data fields, so the new variant takes its data
        // fields from its definition.
        static const BlockVariantData plain;
        block.AddVariant(*variant, plain);
    }
    // Fields of the starting state are in place by now and win over these.
    for (const BlockDataField &field : dataFields) {
        if (!block.HasDataField(field.key))
            block.dataFields.push_back(field);
    }
    return block;
}

BlockModel &BlockDefinition::CreateModel(const BlockData &data, BoardModel &board) const {
    const BlockDefinition *replacement = board.GetBlockDefinitionRemapping(*this);
    const BlockDefinition &kind = replacement ? *replacement : *this;
    if (data.variants.empty())
        return kind.CreateModel(0, board);
    // The placement's variants are added to those of the starting state and don't replace them.
    BlockModel &block = kind.CreateModel(board);
    if (replacement) {
        // Each variant is replaced by the replacement's variant with the same index.
        for (BlockVariantData variant : data.variants) {
            // Only the index of the old variant is used; its display flag, hit points and data
            // fields carry over. If the replacement has three variants, one with index 3 is
            // dropped.
            const VariantDefinition *same =
                kind.TryGetVariant(variant.variantDefinition ? variant.variantDefinition->index : variant.variantIndex);
            if (same)
                block.AddVariant(*same, variant);
        }
    } else
        AddVariants(block, kind, data.variants);
    // A modifier that the starting state has already given to the block is set again from this
    // data, not added a second time.
    AddModifiers(block, data.modifiers);
    for (const BlockDataField &field : data.dataFields)
        block.AddDataField(field.key, field.value);
    // Runs after the placement's fields were added, so that a value from the placement isn't
    // hidden by the definition's.
    for (const BlockDataField &field : kind.dataFields) {
        if (!block.HasDataField(field.key))
            block.dataFields.push_back(field);
    }
    return block;
}

BlockModel &BlockDefinition::CreateModel(const StoredBlock &stored, BoardModel &board) const {
    // The cast selects the overload for BlockData. Without it this function would call itself
    // without end.
    BlockModel &block = CreateModel(static_cast<const BlockData &>(stored), board);
    // AddStored has already run for the starting state, so the block ends up with the contained
    // blocks of both.
    AddStored(block, stored, board);
    return block;
}

bool BlockDefinitionList::Contains(NameId name) const { return ContainsName(blockDefinitions, name); }

void BoardDepthId::Describe(TypeDescription<BoardDepthId> type) {
    type.Base<NamedAsset>().Fields<&BoardDepthId::depth>();
}
DESCRIBED_TYPE(BoardDepthId, "MatchGame.BoardDepthId")

void BlockDefinition::VariantListOption::Describe(TypeDescription<VariantListOption> type) {
    type.Fields<&VariantListOption::variants>();
}

// chosenList and usesAltEffector are not listed, since Configure derives them from the
// configuration.
void BlockDefinition::Describe(TypeDescription<BlockDefinition> type) {
    using Self = BlockDefinition;
    type.Base<NamedAsset>()
        .Fields<&Self::blockModel, &Self::baseView, &Self::baseViewOptions, &Self::variants, &Self::variantListOptions,
                &Self::dataFields, &Self::tags, &Self::breakAction, &Self::breakEffector, &Self::altBreakEffector,
                &Self::createFromMatchEffectorControllerList, &Self::defaultDepthId, &Self::breakSoundIndex,
                &Self::finalBreakSoundIndex, &Self::additionalBreakSoundIndex, &Self::additionalFinalBreakSoundIndex,
                &Self::variantType>();
}
DESCRIBED_TYPE(BlockDefinition, "MatchGame.BlockDefinition")

void BlockDefinitionList::Describe(TypeDescription<BlockDefinitionList> type) {
    type.Base<DataAsset>().Fields<&BlockDefinitionList::blockDefinitions>();
}
DESCRIBED_TYPE(BlockDefinitionList, "MatchGame.BlockDefinitionList")

}
