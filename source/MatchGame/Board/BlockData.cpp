/*
 * Converts and compares descriptions of blocks, and lists their fields for the type description.
 * RemapBlockDefinition turns a description into one for another block definition, and Matches
 * tests a live block against a description, variant by variant. In both, a null variantDefinition
 * means that variantIndex counts within blockDefinition.
 */
#include "MatchGame/Board/BlockData.h"

#include "MatchGame/Board/BoardModel.h"
#include "MatchGame/Effects/BreakActionDefinition.h"

#include "Foundation/Describe.h"

namespace MatchGame {

BlockData BlockData::RemapBlockDefinition(const Ref<BlockDefinition> &definition) const {
    BlockData data = *this;
    data.blockDefinition = definition;
    for (BlockVariantData &variant : data.variants) {
        // Needs no change: its variantIndex is looked up in the new blockDefinition from now on.
        if (!variant.variantDefinition)
            continue;
        const auto options = definition->VariantDefinitions();
        const int32_t index = variant.variantDefinition->index;
        // With four options, index 2 takes the third one. Index 5 gives null, after which
        // variantIndex decides.
        variant.variantDefinition = IsInside(index, static_cast<int>(options.size())) ? options[index] : nullptr;
    }
    return data;
}

bool BlockData::Matches(const BoardModel &board, const BlockModel &block) const {
    // Variants are compared by position, so their number and order have to agree.
    if (!blockDefinition || blockDefinition->Id() != block.name || variants.size() != block.variants.size())
        return false;
    const Properties &properties = board.GetProperties();
    for (size_t i = 0; i < variants.size(); i++) {
        const BlockVariantData &wanted = variants[i];
        const Variant &live = block.variants[i];
        const VariantDefinition *kind = wanted.variantDefinition ? wanted.variantDefinition.Get()
                                                                 : blockDefinition->TryGetVariant(wanted.variantIndex);
        if (!kind)
            return false;
        // The look is compared only if the description fixes one. A displayFlag of 0, a
        // RandomSubvariant other than 0 or the display type Serial leaves it open.
        const bool hasFixedLook = kind->displayType != DisplayType::Serial && wanted.displayFlag != 0 &&
                                  GetDataField(wanted.dataFields, BlockDataField::Key::RandomSubvariant) == 0;
        if (hasFixedLook && live.displayFlag != wanted.displayFlag)
            return false;
        // Skips only the comparison of the index. The look was tested before, so a variant of
        // random colour must still show a fixed look.
        if (kind->hasColor && (properties.GetBoolFromVariantName(kind->Id(), Properties::Key::VariantAny) ||
                               properties.GetBoolFromVariantName(kind->Id(), Properties::Key::VariantRandom)))
            continue;
        if (kind->index != live.index)
            return false;
    }
    return true;
}

std::string BlockData::ToString() const { return blockDefinition ? blockDefinition->Name() : "BlockData"; }

void BlockDataField::Describe(TypeDescription<BlockDataField> type) {
    type.Fields<&BlockDataField::key, &BlockDataField::value>();
}

void BlockVariantData::Describe(TypeDescription<BlockVariantData> type) {
    using Self = BlockVariantData;
    type.Fields<&Self::variantDefinition, &Self::variantIndex, &Self::displayFlag, &Self::hp, &Self::dataFields>();
}

void ModifierData::Describe(TypeDescription<ModifierData> type) {
    using Self = ModifierData;
    type.Fields<&Self::modifierDefinition, &Self::variantIndex, &Self::displayFlag, &Self::hp, &Self::dataFields>();
}

void BlockData::Describe(TypeDescription<BlockData> type) {
    using Self = BlockData;
    type.Fields<&Self::blockDefinition, &Self::variants, &Self::modifiers, &Self::dataFields, &Self::enabled>();
}

void StoredBlock::Describe(TypeDescription<StoredBlock> type) {
    // The fields of BlockData come in through Base, so a field that is described there needs no
    // entry here.
    type.Base<BlockData>()
        .Fields<&StoredBlock::containedBlocks, &StoredBlock::useOverrideBreakAction, &StoredBlock::overrideBreakAction,
                &StoredBlock::useOverrideBreakEffector, &StoredBlock::overrideBreakEffector>();
}

}
