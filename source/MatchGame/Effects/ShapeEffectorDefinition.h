#pragma once

#include "MatchGame/Board/ShapeModel.h"
#include "MatchGame/Effects/BlockValidator.h"
#include "MatchGame/Effects/EffectorDefinition.h"
#include "MatchGame/Effects/TurnArray.h"

namespace MatchGame {

class BlockSpringDynamicsDataDefinition;

// What the effectors have in common that reach a pattern of cells around their origin.
class PatternEffectorDefinition : public EffectorDefinition {
public:
    struct EffectOverrideRoot {
        Vector2Int position;
        Ref<EffectDefinition> effectDefinition;
        static void Describe(TypeDescription<EffectOverrideRoot> type);
    };

    // Of the reached cells.
    Ref<BoardDepthId> depthId;
    // Milliseconds from one step to the next.
    uint32_t delayInterval = 100;
    // Other effects at some positions. The last one for a position holds.
    std::vector<EffectOverrideRoot> effectOverrideRoots;
    Ref<BlockSpringDynamicsDataDefinition> blockSpringDynamicsDataDefinition;
    // What flies along the rays, by the variant of the source; the first one where the list ends too early.
    std::vector<int32_t> fireworkIndices;
    // Spreads from the centre of the board.
    bool centerEffect = false;
    // With 0 rays go on to the edge. The instigator of the break can bring a distance of its own.
    int32_t maxDistance = 0;
    bool useInstigatorDistance = false;
    // Rejected blocks are passed over. Only shapes that are done at once ask it.
    Ref<ScriptableBlockValidator> optionalValidator;

    static void Describe(TypeDescription<PatternEffectorDefinition> type);

protected:
    void Start(EffectorEnumerator &enumerator, const EffectorCall &call) const override;
    // The blocks around it jolt.
    void ShowDynamics(EffectorEnumerator &enumerator) const;
    // Whether the effect took hold. The position says which effect that is.
    bool Affect(EffectorEnumerator &enumerator, const Vector2Int &cell, const Vector2Int &position, uint32_t delay,
                const Vector2Int &direction) const;
};

// Reaches the cells of a shape, each with rays that run on until they leave the board: lines, crosses, bombs.
class ShapeEffectorDefinition : public PatternEffectorDefinition {
public:
    ShapeModel shape;
    // Lets live configuration keep rays from hitting the cell in which they begin.
    bool enableSkipStep0Control = false;
    // All cells in one step. Otherwise each step takes the rays one cell further.
    bool enableMoveNextProcessOnce = false;

    static void Describe(TypeDescription<ShapeEffectorDefinition> type);

protected:
    bool InternalAdvance(EffectorEnumerator &enumerator) const override;

private:
    enum class EffectResult { OffBoard, Miss, Hit };
    struct ValidStep {
        Vector2Int gridKey;
        Vector2Int direction;
        uint32_t delay;
        bool activateFirework;
    };

    void AdvanceOnce(EffectorEnumerator &enumerator) const;
    void FindSteps(const EffectorEnumerator &enumerator, TurnArray<ValidStep> &steps) const;
    void EnqueueBatch(const EffectorEnumerator &enumerator, const TurnArray<ValidStep> &steps) const;
    bool AdvanceInSteps(EffectorEnumerator &enumerator) const;
    EffectResult AdvanceRoot(EffectorEnumerator &enumerator, const ShapeModel::Root &root, int32_t step,
                             float speed) const;
    void ActivateFirework(const EffectorEnumerator &enumerator, const Vector2Int &cell, const Vector2Int &direction,
                          uint32_t delay) const;
    static uint32_t DelayOf(uint32_t interval, const ShapeModel::Root &root, int32_t step, float speed,
                            uint32_t parentDelay);
};

// A rectangle around the origin.
class ConfigShape : public NamedAsset {
public:
    // Live configuration can change the size under this name.
    std::string shapeName;
    // From the centre to the edges.
    Vector2Int defaultDistance;
    static void Describe(TypeDescription<ConfigShape> type);
};

// Reaches every cell of a rectangle at once, the nearest ones first.
class ConfigShapeEffectorDefinition : public PatternEffectorDefinition {
public:
    Ref<ConfigShape> configShape;
    static void Describe(TypeDescription<ConfigShapeEffectorDefinition> type);

protected:
    bool InternalAdvance(EffectorEnumerator &enumerator) const override;
};

}
