/*
 * Implements the lookup and copying of abstract blockers, and lists the fields by which these
 * configuration assets are described.
 */
#include "MatchGame/Levels/AbstractsConfig.h"

#include "Foundation/Describe.h"

namespace MatchGame {

// Replaces the list of possible blocks instead of adding to it. The description and dimension of
// this asset stay as they were.
void AbstractsBlockerDefinition::Copy(const AbstractsBlockerDefinition &toClone) {
    SetName(toClone.Name());
    possibleBlockInfo = toClone.possibleBlockInfo;
}

// With three definitions, the indexes 0 to 2 return an entry, while -1 and 3 return null. Callers
// must be ready for null.
Ref<AbstractsBlockerDefinition> AbstractsConfig::GetAbstractsBlockerDefinition(int32_t index) const {
    return IsInside(index, static_cast<int>(abstractsBlockerDefinitions.size())) ? abstractsBlockerDefinitions[index]
                                                                                 : nullptr;
}

// This type and the next are only bases, so they are marked abstract and have no DESCRIBED_TYPE
// entry.
void ConfigDefinition::Describe(TypeDescription<ConfigDefinition> type) { type.Base<NamedAsset>().Abstract(); }
void AbstractMechanicsConfigDefinition::Describe(TypeDescription<AbstractMechanicsConfigDefinition> type) {
    type.Base<ConfigDefinition>().Abstract();
}

void AbstractsBlockInfo::Describe(TypeDescription<AbstractsBlockInfo> type) {
    using Self = AbstractsBlockInfo;
    // abdOwnerId is left out because it is set only while levels are generated.
    type.Fields<&Self::blockData, &Self::variantIndex, &Self::goalsToAdd, &Self::requiredGoalsReal>();
}

void AbstractsBlockerDefinition::Describe(TypeDescription<AbstractsBlockerDefinition> type) {
    using Self = AbstractsBlockerDefinition;
    type.Base<ConfigDefinition>().Fields<&Self::description, &Self::possibleBlockInfo, &Self::dimension>();
}
DESCRIBED_TYPE(AbstractsBlockerDefinition, "MatchGame.AbstractsBlockerDefinition")

void AbstractsConfig::Describe(TypeDescription<AbstractsConfig> type) {
    using Self = AbstractsConfig;
    type.Base<ConfigDefinition>()
        .Fields<&Self::generatePartialCombos, &Self::mirrorVertically, &Self::mirrorHorizontally, &Self::rotate90,
                &Self::rotate180, &Self::rotate270, &Self::applyLiquid, &Self::abstractsBlockerDefinitions>();
}
DESCRIBED_TYPE(AbstractsConfig, "MatchGame.AbstractsConfig")

}
