#include "MatchGame/Commands/BlockSpringDynamics.h"

#include "Foundation/Describe.h"

namespace MatchGame {

BlockSpringDynamics &BlockSpringDynamics::Set(const BlockSpringDynamicsData &springs, const BlockModel &source,
                                              uint32_t milliseconds) {
    SimpleBlock::Set(source, milliseconds);
    data = &springs;
    blockKeys.clear();
    return *this;
}

void BlockSpringDynamicsData::Describe(TypeDescription<BlockSpringDynamicsData> type) {
    type.Field<&BlockSpringDynamicsData::shape>("shape")
        .Field<&BlockSpringDynamicsData::depthId>("depthId")
        .Field<&BlockSpringDynamicsData::dynamicsTween>("dynamicsTween")
        .Field<&BlockSpringDynamicsData::range>("range")
        .Field<&BlockSpringDynamicsData::rotationMagnitude>("rotationMagnitude")
        .Field<&BlockSpringDynamicsData::rotationResistance>("rotationResistance")
        .Field<&BlockSpringDynamicsData::returnToOriginalPositionSpeed>("returnToOriginalPositionSpeed")
        .Field<&BlockSpringDynamicsData::returnToOriginalOrientationSpeed>("returnToOriginalOrientationSpeed")
        .Field<&BlockSpringDynamicsData::maxZMovement>("maxZMovement")
        .Field<&BlockSpringDynamicsData::minZMovement>("minZMovement");
}

void BlockSpringDynamicsDataDefinition::Describe(TypeDescription<BlockSpringDynamicsDataDefinition> type) {
    type.Base<NamedAsset>().Field<&BlockSpringDynamicsDataDefinition::prototype>("prototype");
}
DESCRIBED_TYPE(BlockSpringDynamicsDataDefinition, "MatchGame.BlockSpringDynamicsDataDefinition")

}
