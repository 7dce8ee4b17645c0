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

    // What is made, and what makes it.
    BlockGoalVariant targetBlockGoalVariant;
    std::vector<BlockGoalVariant> otherTargetBlockGoalVariantList;
    static void Describe(TypeDescription<DynamicGoalUpdateSettings> type);
};

struct DynamicGoals {
    struct Other {
        NameId kind;
        int32_t goalIndex;
    };

    // -1 where the level doesn't have goals for both sides.
    int32_t targetGoalIndex = -1;
    // Those that are not complete yet.
    std::vector<Other> open;
};

// Ties one goal to others: it grows by one with every block of its kind that is made, and shows as done only when the
// others are. The gameplay configuration switches it on. It stands at the start of the level, after the deltas.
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
    // Finds them and locks the target. Without goals for both sides the mechanic is off.
    void TieGoals();
    // The last one that counts such blocks; -1 for none.
    int32_t FindGoal(const DynamicGoalUpdateSettings::BlockGoalVariant &wanted) const;
    BlockGoal &GoalAt(int32_t index) const;
    bool IsAtWork() const;
};

}
