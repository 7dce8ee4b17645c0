#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct TriggerBlockerSettings : MechanicSettings {
    // The blocks that fire, and those that make them fire.
    Ref<BlockDefinition> originBlock;
    Ref<BlockDefinition> triggerBlock;
    // The effector of originBlock. If triggerBlock is listed in the gameplay configuration's
    // triggerBlockerNameEffectorOption, effectorOption is used instead.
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
    // With disableIfTargetFiltered, breakTriggerOnTurn spares a trigger if the block on its cell lacks one of these.
    std::vector<Properties::Key> targetFilterProperties;
    bool checkPropertiesOnBlockName = false;
    bool checkIfObjectIsBlocked = false;

    // Whether a block's firing is only shown if there is something on its cell to hit.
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
    // Triggers that have survived a hit. Those with one hit point left get back all that they have lost.
    BlockList resetTriggers;
    void Visit(KeptBlocks &kept);
};

// Makes certain blocks fire at what shares their cell, each time a trigger of their colour is hit. A trigger that is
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
