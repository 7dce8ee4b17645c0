#include "MatchGame/Mechanics/MechanicConfigs.h"

#include "Foundation/Describe.h"

namespace MatchGame {

using ByParam = DynamicColorWeightsByParamConfigDefinition;

void AlternateShapeSetConfigDefinition::Describe(TypeDescription<AlternateShapeSetConfigDefinition> type) {
    type.Base<AbstractMechanicsConfigDefinition>()
        .Field<&AlternateShapeSetConfigDefinition::seekerCombineEnabled>("seekerCombineEnabled")
        .Field<&AlternateShapeSetConfigDefinition::tappableBreakersEnabled>("tappableBreakersEnabled")
        .Field<&AlternateShapeSetConfigDefinition::enhanceRainbows>("enhanceRainbows");
}
DESCRIBED_TYPE(AlternateShapeSetConfigDefinition, "MatchGame.AlternateShapeSetConfigDefinition")

DESCRIBED_ENUM(ByParam::ParamType, "MatchGame.DynamicColorWeightsByParamConfigDefinition.ParamType",
               {"MoveCount", ByParam::ParamType::MoveCount}, {"GoalCount", ByParam::ParamType::GoalCount})

void ByParam::ParamData::Describe(TypeDescription<ParamData> type) {
    type.Field<&ParamData::param>("param").Field<&ParamData::colorWeights>("colorWeights");
}

void ByParam::Describe(TypeDescription<DynamicColorWeightsByParamConfigDefinition> type) {
    type.Base<AbstractMechanicsConfigDefinition>()
        .Field<&ByParam::enabled>("enabled")
        .Field<&ByParam::type>("type")
        .Field<&ByParam::dynamicColorData>("dynamicColorData");
}
DESCRIBED_TYPE(DynamicColorWeightsByParamConfigDefinition, "MatchGame.DynamicColorWeightsByParamConfigDefinition")

void FactoriesConfigDefinition::Describe(TypeDescription<FactoriesConfigDefinition> type) {
    type.Base<AbstractMechanicsConfigDefinition>().Field<&FactoriesConfigDefinition::factories>("factories");
}
DESCRIBED_TYPE(FactoriesConfigDefinition, "MatchGame.FactoriesConfigDefinition")

}
