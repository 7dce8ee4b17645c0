#include "MatchGame/Levels/AbstractsConfig.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void AbstractsBlockerDefinition::Copy(const AbstractsBlockerDefinition &toClone) {
    SetName(toClone.Name());
    possibleBlockInfo = toClone.possibleBlockInfo;
}

Ref<AbstractsBlockerDefinition> AbstractsConfig::GetAbstractsBlockerDefinition(int32_t index) const {
    return IsInside(index, static_cast<int>(abstractsBlockerDefinitions.size())) ? abstractsBlockerDefinitions[index]
                                                                                 : nullptr;
}

void ConfigDefinition::Describe(TypeDescription<ConfigDefinition> type) { type.Base<NamedAsset>().Abstract(); }
void AbstractMechanicsConfigDefinition::Describe(TypeDescription<AbstractMechanicsConfigDefinition> type) {
    type.Base<ConfigDefinition>().Abstract();
}

void AbstractsBlockInfo::Describe(TypeDescription<AbstractsBlockInfo> type) {
    type.Field<&AbstractsBlockInfo::blockData>("blockData")
        .Field<&AbstractsBlockInfo::variantIndex>("variantIndex")
        .Field<&AbstractsBlockInfo::goalsToAdd>("goalsToAdd")
        .Field<&AbstractsBlockInfo::requiredGoalsReal>("requiredGoalsReal");
}

void AbstractsBlockerDefinition::Describe(TypeDescription<AbstractsBlockerDefinition> type) {
    type.Base<ConfigDefinition>()
        .Field<&AbstractsBlockerDefinition::description>("description")
        .Field<&AbstractsBlockerDefinition::possibleBlockInfo>("possibleBlockInfo")
        .Field<&AbstractsBlockerDefinition::dimension>("dimension");
}
DESCRIBED_TYPE(AbstractsBlockerDefinition, "MatchGame.AbstractsBlockerDefinition")

void AbstractsConfig::Describe(TypeDescription<AbstractsConfig> type) {
    type.Base<ConfigDefinition>()
        .Field<&AbstractsConfig::generatePartialCombos>("generatePartialCombos")
        .Field<&AbstractsConfig::mirrorVertically>("mirrorVertically")
        .Field<&AbstractsConfig::mirrorHorizontally>("mirrorHorizontally")
        .Field<&AbstractsConfig::rotate90>("rotate90")
        .Field<&AbstractsConfig::rotate180>("rotate180")
        .Field<&AbstractsConfig::rotate270>("rotate270")
        .Field<&AbstractsConfig::applyLiquid>("applyLiquid")
        .Field<&AbstractsConfig::abstractsBlockerDefinitions>("abstractsBlockerDefinitions");
}
DESCRIBED_TYPE(AbstractsConfig, "MatchGame.AbstractsConfig")

}
