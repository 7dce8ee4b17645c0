#pragma once

#include "MatchGame/Board/BoardModel.h"
#include "MatchGame/Effects/EffectDefinition.h"

namespace MatchGame {

// Creates a block where there is none.
class SpawnBlockEffectDefinition : public EffectDefinition {
public:
    Ref<BlockModelFactoryDefinition> factoryDefinition;
    Ref<Norvex::AnimatorViewParameter> anim;
    bool waitForAnimComplete = false;
    // Cells with one of these blocks get no new block.
    std::vector<Ref<BlockDefinition>> blockerBlackList;
    // The properties that the cell's blocks at these depths must have. A depth without a block is no obstacle, unless
    // requirePropertyCheckBlock is set.
    std::vector<Ref<BoardDepthId>> propertyCheckDepths;
    std::vector<PropertyKeyValue> propertyChecks;
    bool requirePropertyCheckBlock = false;
    // Whether propertyChecks are skipped on the cell of the block whose break has set off this effect.
    bool alwaysSpawnOnSelf = false;

    bool Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue, const EffectCall &call) const override;

    // Whether a block can be created on the cell. Any block that is there prevents it; if selfCheckOnly is set, only a
    // block of that name does.
    bool IsTargetPosValid(const Vector3Int &cubeKey, BoardModel &board, const std::optional<Vector3Int> &origin,
                          NameId selfCheckOnly, bool propertyCheck) const;
    bool ValidProperties(const Vector3Int &cubeKey, BoardModel &board, int depth) const;

    static void Describe(TypeDescription<SpawnBlockEffectDefinition> type);

private:
    bool HasBlocker(const Vector2Int &gridKey, const BoardModel &board) const;
};

// Creates blocks on the cell and breaks each at once, without replacing a block that is there.
class SpawnAndBreakBlockEffectDefinition : public EffectDefinition {
public:
    Ref<BlockModelFactoryDefinition> factoryDefinition;
    int32_t count = 0;

    bool Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue, const EffectCall &call) const override;
    static void Describe(TypeDescription<SpawnAndBreakBlockEffectDefinition> type);
};

}
