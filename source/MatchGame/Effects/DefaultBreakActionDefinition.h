#pragma once

#include "MatchGame/Board/BoardModel.h"
#include "MatchGame/Effects/BreakActionDefinition.h"

namespace MatchGame {

class EffectorControllerDefinition;

// How nearly all blocks break: they take the damage, and leave the board when nothing is left of them.
class DefaultBreakActionDefinition : public BreakActionDefinition {
public:
    // Blocks whose breaking shows no effect.
    std::vector<Ref<BlockDefinition>> disableEffectView;
    // For breaks that bring none.
    Ref<Norvex::VibrationDefinition> breakVibration;
    Ref<Norvex::AnimatorViewParameter> animRecreate;

    void Apply(Simulator &simulator, BreakContext &context, uint32_t delay, Queue &queue) const override;
    static void Describe(TypeDescription<DefaultBreakActionDefinition> type);

private:
    // Whether it is gone for good.
    bool Remove(BlockModel &block, BoardModel &board) const;
    void Show(Simulator &simulator, const BreakContext &context, bool completelyBroken, uint32_t delay,
              Queue &batch) const;
};

// Afterwards a new block takes the place of the destroyed one.
class SpawnOnBreakActionDefinition : public DefaultBreakActionDefinition {
public:
    // The block's own factory comes first, unless only this one is to be used. Without this one nothing is made.
    Ref<BlockModelFactoryDefinition> defaultFactory;
    bool useDefaultFactoryOnly = false;
    // The new block takes the colour of the one that caused the break, if that has one or is of a listed kind.
    bool matchInstigatorVariantIndex = false;
    std::vector<Ref<BlockDefinition>> matchInstigatorWhiteList;
    // Breaks that ask for one of these leave nothing behind.
    std::vector<Properties::Key> propertiesBlackList;
    Ref<Norvex::AnimatorViewParameter> createAnim;
    Ref<EffectorControllerDefinition> effectorViewDefinition;

    void Apply(Simulator &simulator, BreakContext &context, uint32_t delay, Queue &queue) const override;
    void EnqueueVisualCommands(Queue &queue, Simulator &simulator, const BreakContext &context,
                               BlockModel &spawnedBlock, uint32_t delay) const;
    static void Describe(TypeDescription<SpawnOnBreakActionDefinition> type);

private:
    BlockModel *CreateFor(const BlockModel &block, BoardModel &board) const;
    void MatchColor(BlockModel &newBlock, const BreakContext::Instigator &instigator, const BoardModel &board) const;
};

// The hit that would destroy a seeker lets it take off instead. The mechanic that flies it hears of a break without
// damage.
class SeekerBreakActionDefinition : public DefaultBreakActionDefinition {
public:
    // It grabs the other block of a combo, by the side on which that is.
    Ref<Norvex::AnimatorViewParameter> animGrabPieceN;
    Ref<Norvex::AnimatorViewParameter> animGrabPieceS;
    Ref<Norvex::AnimatorViewParameter> animGrabPieceE;
    Ref<Norvex::AnimatorViewParameter> animGrabPieceW;
    // -1 plays none.
    int32_t detachSound = -1;

    void Apply(Simulator &simulator, BreakContext &context, uint32_t delay, Queue &queue) const override;
    static void Describe(TypeDescription<SeekerBreakActionDefinition> type);

private:
    const Norvex::AnimatorViewParameter *GrabAnimation(const BreakContext &context) const;
};

// Breaks blocks for good that could otherwise not be destroyed.
class BreakImmortalActionDefinition : public BreakActionDefinition {
public:
    void Apply(Simulator &simulator, BreakContext &context, uint32_t delay, Queue &queue) const override;
    static void Describe(TypeDescription<BreakImmortalActionDefinition> type);
};

// Nothing happens to the block, but whoever observes breaks hears of the hit.
class InvokeEventOnlyBreakActionDefinition : public BreakActionDefinition {
public:
    // The breaks that show, by their view index.
    std::vector<int32_t> showEffectViews;

    void Apply(Simulator &simulator, BreakContext &context, uint32_t delay, Queue &queue) const override;
    static void Describe(TypeDescription<InvokeEventOnlyBreakActionDefinition> type);
};

// Breaks in another way while a modifier lies on the block.
class AlternativeModifierBreakActionDefinition : public BreakActionDefinition {
public:
    Ref<BreakActionDefinition> normalBreakAction;
    Ref<BreakActionDefinition> modiferBreakAction;

    void Apply(Simulator &simulator, BreakContext &context, uint32_t delay, Queue &queue) const override;
    static void Describe(TypeDescription<AlternativeModifierBreakActionDefinition> type);
};

}
