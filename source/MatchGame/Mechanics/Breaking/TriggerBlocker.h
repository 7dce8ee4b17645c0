#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct TriggerBlockerSettings : MechanicSettings {
    // The blocks that fire, and those that make them fire.
    Ref<BlockDefinition> originBlock;
    Ref<BlockDefinition> triggerBlock;
    // Configuration can name trigger blocks for which the second one holds.
    Ref<EffectorDefinition> effector;
    Ref<EffectorDefinition> effectorOption;

    // With how many hit points a trigger must be hit.
    int32_t triggerHp = 1;
    // Every trigger is hit each time, but for those over a cell where one of these holds.
    bool breakTriggerOnTurn = false;
    bool disableIfTargetModified = false;
    bool disableIfTargetEmpty = false;
    bool disableIfTargetFiltered = false;
    // What the filter asks for.
    std::vector<Properties::Key> targetFilterProperties;
    bool checkPropertiesOnBlockName = false;
    bool checkIfObjectIsBlocked = false;

    // An origin over an empty cell shows nothing.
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
    // Those that fire next. One may fire several times.
    BlockList triggerOrigins;
    // Triggers that outlasted the hit.
    BlockList resetTriggers;
    void Visit(KeptBlocks &kept);
};

// Blocks that fire at their cell when a trigger of their colour is hit. The triggers recover.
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
    // What lies on the mechanic's depth in the same cell.
    BlockModel *GuardedBlock(const BlockModel &block) const;
    const EffectorDefinition *Effector() const;
};

}
