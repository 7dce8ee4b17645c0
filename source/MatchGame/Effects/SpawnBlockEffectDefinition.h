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
    // Nothing is created where one of these lies, on any depth to which one of them belongs.
    std::vector<Ref<BlockDefinition>> blockerBlackList;
    // What the blocks at these depths of the cell must be like, if there are any or in any case.
    std::vector<Ref<BoardDepthId>> propertyCheckDepths;
    std::vector<PropertyKeyValue> propertyChecks;
    bool requirePropertyCheckBlock = false;
    // The cell from which the break came needs no check.
    bool alwaysSpawnOnSelf = false;

    bool Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue, const EffectCall &call) const override;

    // Whether a block can be created there. With a kind named for the check only such a block takes the place.
    bool IsTargetPosValid(const Vector3Int &cubeKey, BoardModel &board, const std::optional<Vector3Int> &origin,
                          NameId selfCheckOnly, bool propertyCheck) const;
    bool ValidProperties(const Vector3Int &cubeKey, BoardModel &board, int depth) const;

    static void Describe(TypeDescription<SpawnBlockEffectDefinition> type);

private:
    bool HasBlocker(const Vector2Int &gridKey, const BoardModel &board) const;
};

// Creates blocks only to break them at once, as if they had come out of the cell.
class SpawnAndBreakBlockEffectDefinition : public EffectDefinition {
public:
    Ref<BlockModelFactoryDefinition> factoryDefinition;
    int32_t count = 0;

    bool Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue, const EffectCall &call) const override;
    static void Describe(TypeDescription<SpawnAndBreakBlockEffectDefinition> type);
};

}
