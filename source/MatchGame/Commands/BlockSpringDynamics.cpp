/*
 * Fills the command that makes blocks jolt around a source block, and names the fields of its
 * settings for the type descriptions.
 */
#include "MatchGame/Commands/BlockSpringDynamics.h"

#include "Foundation/Describe.h"

namespace MatchGame {

BlockSpringDynamics &BlockSpringDynamics::Set(const BlockSpringDynamicsData &springs, const BlockModel &source,
                                              uint32_t milliseconds) {
    SimpleBlock::Set(source, milliseconds);
    // Only the address is kept, so the settings must outlive the playing of the command.
    data = &springs;
    // A reused command still lists the blocks of its last use, which would otherwise jolt again.
    blockKeys.clear();
    return *this;
}

void BlockSpringDynamicsData::Describe(TypeDescription<BlockSpringDynamicsData> type) {
    using Self = BlockSpringDynamicsData;
    type.Fields<&Self::shape, &Self::depthId, &Self::dynamicsTween, &Self::range, &Self::rotationMagnitude,
                &Self::rotationResistance, &Self::returnToOriginalPositionSpeed,
                &Self::returnToOriginalOrientationSpeed, &Self::maxZMovement, &Self::minZMovement>();
}

void BlockSpringDynamicsDataDefinition::Describe(TypeDescription<BlockSpringDynamicsDataDefinition> type) {
    type.Base<NamedAsset>().Fields<&BlockSpringDynamicsDataDefinition::prototype>();
}
DESCRIBED_TYPE(BlockSpringDynamicsDataDefinition, "MatchGame.BlockSpringDynamicsDataDefinition")

}
