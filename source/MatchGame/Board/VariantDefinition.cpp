#include "MatchGame/Board/VariantDefinition.h"

#include "MatchGame/Simulator/BoardServices.h"

#include "Foundation/Describe.h"

namespace MatchGame {

const Norvex::View *ChooseDoober(const Ref<Norvex::View> &usual, const Ref<Norvex::View> &legacy) {
    const bool usesLegacy = legacy && BoardServices::Current().Configuration()->doobers.legacyGoalDooberEnable;
    return usesLegacy ? legacy.Get() : usual.Get();
}

void VariantData::Describe(TypeDescription<VariantData> type) {
    type.Field<&VariantData::breakEffector>("breakEffector")
        .Field<&VariantData::enabledView>("enabledView")
        .Field<&VariantData::view>("view")
        .Field<&VariantData::hp>("hp")
        .Field<&VariantData::hideContainedBlocks>("hideContainedBlocks");
}

void VariantDefinition::Describe(TypeDescription<VariantDefinition> type) {
    type.Base<NamedAsset>()
        .Field<&VariantDefinition::displayType>("displayType")
        .Field<&VariantDefinition::hasColor>("hasColor")
        .Field<&VariantDefinition::index>("index")
        .Field<&VariantDefinition::gridSize>("gridSize")
        .Field<&VariantDefinition::data>("data")
        .Field<&VariantDefinition::dataFields>("dataFields")
        .Field<&VariantDefinition::referenceDataFields>("referenceDataFields")
        .Field<&VariantDefinition::baseView>("baseView")
        .Field<&VariantDefinition::doober>("doober")
        .Field<&VariantDefinition::legacyDoober>("legacyDoober")
        .Field<&VariantDefinition::breakSoundIndex>("breakSoundIndex");
}
DESCRIBED_TYPE(VariantDefinition, "MatchGame.VariantDefinition")

void ModifierDefinition::Describe(TypeDescription<ModifierDefinition> type) {
    type.Base<NamedAsset>().Field<&ModifierDefinition::variant>("variant").Field<&ModifierDefinition::variantOptions>(
        "variantOptions");
}
DESCRIBED_TYPE(ModifierDefinition, "MatchGame.ModifierDefinition")

}
