/*
 * Tells the type description system which fields the shared mechanics configurations have, and
 * registers the names of these types and of one enum. Each definition also includes the fields of
 * its common base.
 */
#include "MatchGame/Mechanics/MechanicConfigs.h"

#include "Foundation/Describe.h"

namespace MatchGame {

using ByParam = DynamicColorWeightsByParamConfigDefinition;

void AlternateShapeSetConfigDefinition::Describe(TypeDescription<AlternateShapeSetConfigDefinition> type) {
    using Self = AlternateShapeSetConfigDefinition;
    type.Base<AbstractMechanicsConfigDefinition>()
        .Fields<&Self::seekerCombineEnabled, &Self::tappableBreakersEnabled, &Self::enhanceRainbows>();
}
// This string is what an asset gives as its type, so a changed name no longer fits assets already
// written.
DESCRIBED_TYPE(AlternateShapeSetConfigDefinition, "MatchGame.AlternateShapeSetConfigDefinition")

DESCRIBED_ENUM(ByParam::ParamType, "MatchGame.DynamicColorWeightsByParamConfigDefinition.ParamType",
               {"MoveCount", ByParam::ParamType::MoveCount}, {"GoalCount", ByParam::ParamType::GoalCount})

void ByParam::ParamData::Describe(TypeDescription<ParamData> type) {
    // ParamData gets no type name here, unlike the definitions, as it is described as the element
    // of dynamicColorData.
    type.Fields<&ParamData::param, &ParamData::colorWeights>();
}

void ByParam::Describe(TypeDescription<DynamicColorWeightsByParamConfigDefinition> type) {
    type.Base<AbstractMechanicsConfigDefinition>()
        .Fields<&ByParam::enabled, &ByParam::type, &ByParam::dynamicColorData>();
}
DESCRIBED_TYPE(DynamicColorWeightsByParamConfigDefinition, "MatchGame.DynamicColorWeightsByParamConfigDefinition")

void FactoriesConfigDefinition::Describe(TypeDescription<FactoriesConfigDefinition> type) {
    type.Base<AbstractMechanicsConfigDefinition>().Fields<&FactoriesConfigDefinition::factories>();
}
DESCRIBED_TYPE(FactoriesConfigDefinition, "MatchGame.FactoriesConfigDefinition")

}
