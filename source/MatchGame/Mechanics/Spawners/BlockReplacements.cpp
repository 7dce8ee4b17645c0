/*
 * Swaps blocks for others according to a list of rules, once, in Finalize; Apply has nothing to
 * do. The rules run in their order, and each looks up its blocks only after the earlier ones are
 * done.
 */
#include "MatchGame/Mechanics/Spawners/BlockReplacements.h"

#include "MatchGame/Simulator/Simulator.h"

#include "Engine/Utilities/Validators.h"
#include "Foundation/Describe.h"

namespace MatchGame {

void BlockReplacements::Finalize(Queue &) {
    if (!isEnabled)
        return;
    for (const BlockDefinitionMap &rule : settings.replaceBlocks) {
        if (!rule.replacement || (rule.validator && !rule.validator->IsValid()))
            continue;
        for (const BlockModel *old : Board().GetBlocksWithName(IdOf(rule.definition)))
            Replace(*old, rule);
    }
}

void BlockReplacements::Replace(const BlockModel &old, const BlockDefinitionMap &rule) {
    // An override of 3 wins even if randomColor is set. The random colour is drawn anew for each
    // block.
    const int32_t color = rule.overrideIndex != -1 ? rule.overrideIndex
                          : rule.randomColor       ? Board().GetRandomColorIndex(false)
                                                   : old.VariantIndex();
    BlockModel &block = rule.replacement->CreateModel(color, Board());
    const Variant *oldVariant = old.TryGetPrimaryVariant();
    const auto *look =
        oldVariant ? FindDataField(oldVariant->dataFields, BlockDataField::Key::RandomSubvariant) : nullptr;
    // The look is carried over only if the old primary variant has a random subvariant and the new
    // block has a variant to receive it; the display flag goes along with it.
    if (look && !block.variants.empty()) {
        AddDataField(block.variants[0].dataFields, look->key, look->value);
        block.variants[0].SetDisplay(oldVariant->displayFlag);
    }
    for (const ModifierData &modifier : Board().Store(old).modifiers) {
        if (modifier.modifierDefinition)
            block.AddModifier(*modifier.modifierDefinition, modifier);
    }
    // Comes last, since the old block's variant, modifiers and cell are read up to here.
    Board().SetBlockModel(old.cubeKey, &block);
}

void BlockReplacementsSettings::BlockDefinitionMap::Describe(TypeDescription<BlockDefinitionMap> type) {
    using Self = BlockDefinitionMap;
    type.Fields<&Self::definition, &Self::replacement, &Self::overrideIndex, &Self::randomColor, &Self::validator>();
}

void BlockReplacementsSettings::Describe(TypeDescription<BlockReplacementsSettings> type) {
    type.Base<MechanicSettings>().Fields<&BlockReplacementsSettings::replaceBlocks>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<BlockReplacements>, "MatchGame.BlockReplacementsDefinition")

}
