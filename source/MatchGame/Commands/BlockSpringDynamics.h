#pragma once

#include "MatchGame/Board/ShapeModel.h"
#include "MatchGame/Commands/Command.h"

namespace MatchGame {

class BoardDepthId;

// How blocks jolt away from an effect and settle back.
struct BlockSpringDynamicsData {
    // The blocks that take part are those that `shape` covers around the effect's cell, on this depth.
    ShapeModel shape;
    Ref<BoardDepthId> depthId;
    Ref<Norvex::TweenDefinition> dynamicsTween;
    // How far past the source cell the push travels, in cells.
    int32_t range = 0;
    float rotationMagnitude = 0;
    float rotationResistance = 0;
    // How fast a block returns: the share of the remaining way that it covers per second.
    float returnToOriginalPositionSpeed = 0;
    float returnToOriginalOrientationSpeed = 0;
    float maxZMovement = 0;
    float minZMovement = 0;
    static void Describe(TypeDescription<BlockSpringDynamicsData> type);
};

class BlockSpringDynamicsDataDefinition : public NamedAsset {
public:
    BlockSpringDynamicsData prototype;
    static void Describe(TypeDescription<BlockSpringDynamicsDataDefinition> type);
};

class BlockSpringDynamics : public SimpleBlock {
public:
    const BlockSpringDynamicsData *data = nullptr;
    // The keys of the blocks that take part. `Set` clears them, so add them afterwards. A block may be listed twice.
    std::vector<int32_t> blockKeys;

    BlockSpringDynamics &Set(const BlockSpringDynamicsData &springs, const BlockModel &source, uint32_t delay);
};

}
