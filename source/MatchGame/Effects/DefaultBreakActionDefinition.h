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
    // For breaks without a vibration of their own.
    Ref<Norvex::VibrationDefinition> breakVibration;
    Ref<Norvex::AnimatorViewParameter> animRecreate;

    void Apply(Simulator &simulator, BreakContext &context, uint32_t delay, Queue &queue) const override;
    static void Describe(TypeDescription<DefaultBreakActionDefinition> type);

private:
    // Takes the block off the board if nothing is left of it, and returns whether it did. Immortal blocks recover
    // instead.
    bool Remove(BlockModel &block, BoardModel &board) const;
    void Show(Simulator &simulator, const BreakContext &context, bool completelyBroken, uint32_t delay,
              Queue &batch) const;
};

// Puts a new block in the place of the destroyed one.
class SpawnOnBreakActionDefinition : public DefaultBreakActionDefinition {
public:
    // Makes the new block if the broken one has no factory, or always with useDefaultFactoryOnly. If null, no new block
    // is made in these cases.
    Ref<BlockModelFactoryDefinition> defaultFactory;
    bool useDefaultFactoryOnly = false;
    // Whether the new block takes its colour from the variant index of the block that caused the break. That block must
    // have a colour itself, or be of a listed kind.
    bool matchInstigatorVariantIndex = false;
    std::vector<Ref<BlockDefinition>> matchInstigatorWhiteList;
    // Breaks that check for one of these properties, such as BreakableTap, create no new block.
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

// Lets a seeker take off when a hit would destroy it. Observers of breaks are called with a damage of 0; one of them
// starts the flight.
class SeekerBreakActionDefinition : public DefaultBreakActionDefinition {
public:
    // The animations for grabbing the other block of a combo, by the side on which it is.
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

// Takes even immortal blocks off the board, which otherwise recover when nothing is left of them.
class BreakImmortalActionDefinition : public BreakActionDefinition {
public:
    void Apply(Simulator &simulator, BreakContext &context, uint32_t delay, Queue &queue) const override;
    static void Describe(TypeDescription<BreakImmortalActionDefinition> type);
};

// Does nothing to the block, but tells the observers of breaks about the hit.
class InvokeEventOnlyBreakActionDefinition : public BreakActionDefinition {
public:
    // A hit's effect is shown only if its BreakContext::viewIndex is in this list.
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
