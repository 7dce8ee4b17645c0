#pragma once

#include "SecondEngine/Breaking/TargetRule.h"

namespace PuzzleGame {

// What can make a cell a good target.

// A block that rests there and nobody works on.
class ValidBlockTargetRule final : public TargetRule {
public:
    bool Pass(const Vector3Int &cell) override;

    static void Describe(TypeDescription<ValidBlockTargetRule> type);
};

// A block with these traits.
class TraitRule final : public TargetRule {
public:
    bool Pass(const Vector3Int &cell) override;

    static void Describe(TypeDescription<TraitRule> type);

private:
    TraitFilter traitFilter;
};

// The traits of the cell itself. One without any passes.
class CellTraitRule final : public TargetRule {
public:
    bool Pass(const Vector3Int &cell) override;

    static void Describe(TypeDescription<CellTraitRule> type);

private:
    TraitFilter traitFilter;
};

// A cell on one of these layers.
class DepthRule final : public TargetRule, public IFinalSetup {
public:
    void FinalSetup() override;
    bool Pass(const Vector3Int &cell) override;

    static void Describe(TypeDescription<DepthRule> type);

private:
    // Their default values are the layers.
    std::vector<Ref<Trait>> depths;
    std::vector<int32_t> validDepths;
};

// A block that counts for a goal of the level, there or on another layer.
class GoalsRule final : public TargetRule, public IFinalSetup {
public:
    void FinalSetup() override;
    bool Pass(const Vector3Int &cell) override;
    // On this layer alone.
    bool CellPass(const Vector3Int &cell) const;

    static void Describe(TypeDescription<GoalsRule> type);

private:
    std::vector<Ref<Trait>> additionalDepths;
    std::vector<Ref<IBlockGoal>> goalControllers;
    // Those of the board instead.
    bool setupGoalFromSimulator = false;
    std::vector<Ref<IBlockGoal>> blockGoals;
};

// A block of certain kinds, now and then.
class BlockPassTargetRule final : public TargetRule {
public:
    struct BlockPass {
        Ref<BlockDefinition> blockDefinition;
        TraitFilter traitFilter;
        // One more in a hundred fails.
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

// Together with the rules below it selects the cells with the highest total of a trait over several layers. It comes
// first in a list, and tells each of the others which total is the next one.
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
    // From the highest one down.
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

// Has settings, but passes no cell yet.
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
