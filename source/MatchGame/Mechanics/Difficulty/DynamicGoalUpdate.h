#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

class BlockGoal;

struct DynamicGoalUpdateSettings : MechanicSettings {
    struct BlockGoalVariant {
        Ref<BlockDefinition> goalBlockDefinition;
        int32_t targetVariant = 0;
        static void Describe(TypeDescription<BlockGoalVariant> type);
    };

    // The goal that grows with each new block of its kind, and those that must be completed before it.
    BlockGoalVariant targetBlockGoalVariant;
    std::vector<BlockGoalVariant> otherTargetBlockGoalVariantList;
    static void Describe(TypeDescription<DynamicGoalUpdateSettings> type);
};

struct DynamicGoals {
    struct Other {
        NameId kind;
        int32_t goalIndex;
    };

    // The index of the goal that grows; -1 if the level lacks this goal or the goals that it is tied to.
    int32_t targetGoalIndex = -1;
    // The unfinished goals that the goal at targetGoalIndex waits for.
    std::vector<Other> open;
};

// Ties one goal to others: it grows by one with every block of its kind that is made, and is only shown as complete
// when the others are. The gameplay configuration switches this on. The mechanic must also be in the list for the start
// of the level, after the one that applies level deltas.
class DynamicGoalUpdate final : public MechanicOf<DynamicGoalUpdateSettings, DynamicGoals>,
                                public Mechanic::ICreatedBlockObserver,
                                public Mechanic::IBreakBlockObserver {
public:
    using MechanicOf::MechanicOf;

    void Initialize() override;
    void Finalize(Queue &queue) override;
    bool Apply(Queue &queue) override { return false; }
    void OnCreatedBlock(BlockModel &block, uint32_t delay, Queue &queue) override;
    void OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) override;

private:
    // Finds the goal that grows, and those that must be completed before it. Disables the mechanic if the level lacks
    // the goal that grows, or all of the others.
    void TieGoals();
    // Returns the index of the last goal that counts the wanted blocks; -1 for none.
    int32_t FindGoal(const DynamicGoalUpdateSettings::BlockGoalVariant &wanted) const;
    BlockGoal &GoalAt(int32_t index) const;
    bool IsAtWork() const;
};

}
