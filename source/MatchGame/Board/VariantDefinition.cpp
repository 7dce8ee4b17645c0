/*
 * Chooses which of two views a doober uses, and lists the fields by which variants, their entries
 * and modifiers are described. VariantDefinition and ModifierDefinition build on NamedAsset and
 * are given a type name, while VariantData has neither, being an entry in a definition's data.
 */
#include "MatchGame/Board/VariantDefinition.h"

#include "MatchGame/Simulator/BoardServices.h"

#include "Foundation/Describe.h"

namespace MatchGame {

const Norvex::View *ChooseDoober(const Ref<Norvex::View> &usual, const Ref<Norvex::View> &legacy) {
    // The legacy view is tested first, so the configuration is only asked when there is one.
    // Without it, or with the setting off, the usual view is returned, even if that is null.
    const bool usesLegacy = legacy && BoardServices::Current().Configuration()->doobers.legacyGoalDooberEnable;
    return usesLegacy ? legacy.Get() : usual.Get();
}

void VariantData::Describe(TypeDescription<VariantData> type) {
    using Self = VariantData;
    type.Fields<&Self::breakEffector, &Self::enabledView, &Self::view, &Self::hp, &Self::hideContainedBlocks>();
}

void VariantDefinition::Describe(TypeDescription<VariantDefinition> type) {
    type.Base<NamedAsset>()
        .Fields<&VariantDefinition::displayType, &VariantDefinition::hasColor, &VariantDefinition::index,
                &VariantDefinition::gridSize, &VariantDefinition::data, &VariantDefinition::dataFields,
                &VariantDefinition::referenceDataFields, &VariantDefinition::baseView, &VariantDefinition::doober,
                &VariantDefinition::legacyDoober, &VariantDefinition::breakSoundIndex>();
}
DESCRIBED_TYPE(VariantDefinition, "MatchGame.VariantDefinition")

void ModifierDefinition::Describe(TypeDescription<ModifierDefinition> type) {
    type.Base<NamedAsset>().Fields<&ModifierDefinition::variant, &ModifierDefinition::variantOptions>();
}
DESCRIBED_TYPE(ModifierDefinition, "MatchGame.ModifierDefinition")

}
