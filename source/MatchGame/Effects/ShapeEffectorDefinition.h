#pragma once

#include "MatchGame/Board/ShapeModel.h"
#include "MatchGame/Effects/BlockValidator.h"
#include "MatchGame/Effects/EffectorDefinition.h"
#include "MatchGame/Effects/TurnArray.h"

namespace MatchGame {

class BlockSpringDynamicsDataDefinition;

// The base of the effectors that reach a pattern of cells around their origin.
class PatternEffectorDefinition : public EffectorDefinition {
public:
    struct EffectOverrideRoot {
        Vector2Int position;
        Ref<EffectDefinition> effectDefinition;
        static void Describe(TypeDescription<EffectOverrideRoot> type);
    };

    // The board depth at which the effects are applied, such as Pieces.
    Ref<BoardDepthId> depthId;
    // Milliseconds from one step to the next.
    uint32_t delayInterval = 100;
    // Other effects at some positions. The last one for a position counts.
    std::vector<EffectOverrideRoot> effectOverrideRoots;
    Ref<BlockSpringDynamicsDataDefinition> blockSpringDynamicsDataDefinition;
    // For each variant of the source block, the firework shown along the rays. Variants beyond the end of the list use
    // the first entry.
    std::vector<int32_t> fireworkIndices;
    // Whether the effector spreads from the centre of the board.
    bool centerEffect = false;
    // How far rays go; 0 for up to the edge. With useInstigatorDistance the block that caused the break can bring its
    // own distance.
    int32_t maxDistance = 0;
    bool useInstigatorDistance = false;
    // Blocks that this rejects are skipped. Only works with enableMoveNextProcessOnce.
    Ref<ScriptableBlockValidator> optionalValidator;

    static void Describe(TypeDescription<PatternEffectorDefinition> type);

protected:
    void Start(EffectorEnumerator &enumerator, const EffectorCall &call) const override;
    // Lets the blocks around the origin jolt.
    void ShowDynamics(EffectorEnumerator &enumerator) const;
    // Applies an effect to `cell`, and returns whether the cell counts as hit. `position` is only looked up in
    // effectOverrideRoots, which may list another effect for it.
    bool Affect(EffectorEnumerator &enumerator, const Vector2Int &cell, const Vector2Int &position, uint32_t delay,
                const Vector2Int &direction) const;
};

// Reaches the cells of a shape. From each cell, rays may run on across the board, as in lines and crosses.
class ShapeEffectorDefinition : public PatternEffectorDefinition {
public:
    ShapeModel shape;
    // Lets live configuration keep rays from hitting the cell in which they begin.
    bool enableSkipStep0Control = false;
    // Whether all cells are reached in one step. Otherwise each step takes the rays one cell further.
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
    // The name under which live configuration can change the size.
    std::string shapeName;
    // In cells from the centre to the edges.
    Vector2Int defaultDistance;
    static void Describe(TypeDescription<ConfigShape> type);
};

// Reaches every cell of a rectangle in one step, with longer delays for cells farther from the centre.
class ConfigShapeEffectorDefinition : public PatternEffectorDefinition {
public:
    Ref<ConfigShape> configShape;
    static void Describe(TypeDescription<ConfigShapeEffectorDefinition> type);

protected:
    bool InternalAdvance(EffectorEnumerator &enumerator) const override;
};

}
