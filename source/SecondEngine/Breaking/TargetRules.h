#pragma once

#include "SecondEngine/Breaking/TargetRule.h"

namespace PuzzleGame {

// --- Rules that tell good target cells from others ---

// Accepts cells with a block that rests, unless the cell or the block is locked.
class ValidBlockTargetRule final : public TargetRule {
public:
    bool Pass(const Vector3Int &cell) override;

    static void Describe(TypeDescription<ValidBlockTargetRule> type);
};

// Passes cells whose block has these traits.
class TraitRule final : public TargetRule {
public:
    bool Pass(const Vector3Int &cell) override;

    static void Describe(TypeDescription<TraitRule> type);

private:
    TraitFilter traitFilter;
};

// Passes cells with these traits, whatever block is on them. Cells without any traits pass, too.
class CellTraitRule final : public TargetRule {
public:
    bool Pass(const Vector3Int &cell) override;

    static void Describe(TypeDescription<CellTraitRule> type);

private:
    TraitFilter traitFilter;
};

// Accepts only cells on the layers that `depths` names.
class DepthRule final : public TargetRule, public IFinalSetup {
public:
    void FinalSetup() override;
    bool Pass(const Vector3Int &cell) override;

    static void Describe(TypeDescription<DepthRule> type);

private:
    // The accepted layers. Each trait's DefaultValue() is the number of a layer.
    std::vector<Ref<Trait>> depths;
    std::vector<int32_t> validDepths;
};

// Passes cells with a block that counts for a goal of the level, on the cell's own layer or on one of additionalDepths.
class GoalsRule final : public TargetRule, public IFinalSetup {
public:
    void FinalSetup() override;
    bool Pass(const Vector3Int &cell) override;
    // Whether this cell's block counts for a goal. Unlike Pass, ignores additionalDepths.
    bool CellPass(const Vector3Int &cell) const;

    static void Describe(TypeDescription<GoalsRule> type);

private:
    std::vector<Ref<Trait>> additionalDepths;
    std::vector<Ref<IBlockGoal>> goalControllers;
    // Takes the goals of the board instead of goalControllers.
    bool setupGoalFromSimulator = false;
    std::vector<Ref<IBlockGoal>> blockGoals;
};

// Passes cells with a block of certain kinds, but fails some of them by chance.
class BlockPassTargetRule final : public TargetRule {
public:
    struct BlockPass {
        Ref<BlockDefinition> blockDefinition;
        TraitFilter traitFilter;
        // The chance in percent to reject a matching block. The real chance is one percentage point higher, even for 0.
        int32_t failChancePercent = 0;

        static void Describe(TypeDescription<BlockPass> type);
    };

    bool Pass(const Vector3Int &cell) override;

    static void Describe(TypeDescription<BlockPassTargetRule> type);

private:
    static constexpr int32_t RAND_BASE_NUMBER = 100;

    std::vector<BlockPass> blockPassList;
};

class AtLeastValueRule;

// Adds up a trait over several layers of each cell. The first AtLeastValueRule gets the highest total as its limit, the
// second rule the next highest, and so on. Must come before these rules in a list.
class MaxValuesRuleData final : public TargetRule, public IFinalSetup {
public:
    void FinalSetup() override;
    void Precalculate(std::span<const Vector3Int> cells, int32_t invalidIndex, int32_t count) override;
    bool Pass(const Vector3Int &) override { return true; }
    int32_t GetValue(const Vector3Int &cell) const;
    int32_t GridValue(const Vector3Int &cell) const;

    static void Describe(TypeDescription<MaxValuesRuleData> type);

private:
    void InsertIntoList(int32_t value);

    std::vector<Ref<AtLeastValueRule>> atLeastValueRules;
    std::vector<Ref<Trait>> validDepths;
    Ref<Trait> trait;
    // Each cell's trait values are added up. These are the highest totals, in descending order.
    std::vector<int32_t> maxValues;
    std::vector<int32_t> depths;
};

class AtLeastValueRule final : public TargetRule {
public:
    int32_t Value = 0;

    bool Pass(const Vector3Int &cell) override { return maxValuesRuleData->GridValue(cell) >= Value; }

    static void Describe(TypeDescription<AtLeastValueRule> type);

private:
    Ref<MaxValuesRuleData> maxValuesRuleData;
};

// Unfinished: passes no cell, whatever its settings are.
class TraitValueTotalTargetRule final : public TargetRule {
public:
    struct BlockTraitSet {
        Ref<PuzzleGame::BlockDefinition> BlockDefinition;
        std::vector<Ref<Trait>> traitList;

        static void Describe(TypeDescription<BlockTraitSet> type);
    };

    bool Pass(const Vector3Int &) override { return false; }

    static void Describe(TypeDescription<TraitValueTotalTargetRule> type);

private:
    std::vector<int32_t> validDepthList;
    std::vector<Ref<Trait>> blockTraitList;
    std::vector<BlockTraitSet> blockTraitSetList;
};

}
