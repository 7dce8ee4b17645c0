#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct TriggerBlockerSettings : MechanicSettings {
    // A hit on a triggerBlock makes originBlocks fire: each applies the effector to the block on its own cell.
    Ref<BlockDefinition> originBlock;
    Ref<BlockDefinition> triggerBlock;
    // The effector that originBlock applies. effectorOption replaces it if the gameplay setting
    // triggerBlockerNameEffectorOption lists triggerBlock.
    Ref<EffectorDefinition> effector;
    Ref<EffectorDefinition> effectorOption;

    // A hit only counts if the trigger has exactly this many hit points.
    int32_t triggerHp = 1;
    // Whether every trigger is hit each time the mechanic is applied. The following settings spare some triggers,
    // depending on what lies on their cell.
    bool breakTriggerOnTurn = false;
    bool disableIfTargetModified = false;
    bool disableIfTargetEmpty = false;
    bool disableIfTargetFiltered = false;
    // With disableIfTargetFiltered, the mechanic doesn't hit a trigger if the block on its cell lacks one of these
    // properties.
    std::vector<Properties::Key> targetFilterProperties;
    bool checkPropertiesOnBlockName = false;
    bool checkIfObjectIsBlocked = false;

    // Whether a block is only shown firing if there is a target on its own cell.
    bool targetMustExistForAnim = false;
    // In milliseconds.
    uint32_t applyDelay = 0;
    uint32_t resetDelay = 0;
    Ref<Norvex::AnimatorViewParameter> animFireTrigger;
    Ref<Norvex::AnimatorViewParameter> animRecreate;
    static void Describe(TypeDescription<TriggerBlockerSettings> type);
};

struct TriggerBlockerState {
    BlockList activeOrigins;
    BlockList activeTriggers;
    // The blocks that fire at the next step. A block that is listed twice fires twice.
    BlockList triggerOrigins;
    // Triggers that have survived a hit. At the next step, those with one hit point left get back all that they have
    // lost.
    BlockList resetTriggers;
    void Visit(KeptBlocks &kept);
};

// A hit on a trigger makes origin blocks of its colour fire at the blocks that share their cells. A trigger that is
// left with one hit point gets back all that it has lost.
class TriggerBlocker final : public MechanicOf<TriggerBlockerSettings, TriggerBlockerState>,
                             public Mechanic::IBreakBlockObserver,
                             public Mechanic::IDirtyBoardObserver {
public:
    using MechanicOf::MechanicOf;

    void Initialize() override;
    bool Apply(Queue &queue) override;
    void OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) override;
    void OnDirtyBoard() override;

private:
    bool IsSpared(const BlockModel &trigger) const;
    bool PassesFilter(BlockModel &guarded) const;
    bool HitTriggers(Queue &queue, Queue &resetQueue);
    void Reset(BlockModel &trigger, Queue &resetQueue);
    void DoTrigger(const BlockModel &origin, Queue &effectQueue, Queue &applyQueue);
    // Returns the block at the mechanic's depth on the same cell.
    BlockModel *GuardedBlock(const BlockModel &block) const;
    const EffectorDefinition *Effector() const;
};

}
