#pragma once

#include "MatchGame/Effects/TargetRule.h"

// Target rules that judge a block by its kind, its contents and its cell.
namespace MatchGame {

class GameModeIndicator;
class SpawnBlockEffectDefinition;

// A kind of block that a rule looks for.
struct BlockTarget {
    Ref<BlockDefinition> block;
    int32_t variantIndex = 0;
    bool anyVariant = false;
    // If there are any, one of these must lie on the same cell.
    std::vector<Ref<BlockDefinition>> requiredPair;
    int32_t comparisonValue = 1;
    // Whether the target no longer counts when a goal for it is complete.
    bool excludeIfCompletedGoal = false;

    bool Matches(const BlockModel &other) const {
        return block && other.name == block->Id() && (anyVariant || other.VariantIndex() == variantIndex);
    }
    static void Describe(TypeDescription<BlockTarget> type);
};

// Scores a block: adds up the comparisonValue of each target that matches the block itself or a block inside it.
class BlockTargetRuleDefinition : public TargetRuleDefinition {
public:
    std::vector<BlockTarget> targets;
    // Blocks whose contained blocks are checked as well.
    std::vector<Ref<BlockDefinition>> containedBlockChecks;

    std::unique_ptr<TargetRule> Create(const TargetScene &scene) const override;
    float GetBoardRanking(const BlockerSet &blockerSet, const BlockGoalSet &blockGoalSet) const override;
    static void Describe(TypeDescription<BlockTargetRuleDefinition> type);
};

// Puts cells last that already hold one of the blocks in `targets`, or on which relatedEffect can't create such a
// block.
class AvoidBlocksRuleDefinition : public TargetRuleDefinition {
public:
    std::vector<BlockTarget> targets;
    Ref<SpawnBlockEffectDefinition> relatedEffect;
    // If set, the rule only works in levels with a goal of this mode.
    Ref<GameModeIndicator> gameMode;

    std::unique_ptr<TargetRule> Create(const TargetScene &scene) const override;
    static void Describe(TypeDescription<AvoidBlocksRuleDefinition> type);
};

// Puts special blocks last.
class AvoidSpecialBlocksRuleDefinition : public TargetRuleDefinition {
public:
    std::unique_ptr<TargetRule> Create(const TargetScene &scene) const override;
    static void Describe(TypeDescription<AvoidSpecialBlocksRuleDefinition> type);
};

// Prefers blocks with many layers.
class LayerCountRuleDefinition : public TargetRuleDefinition {
public:
    // Blocks that are preferred with few layers left, not with many.
    std::vector<Ref<BlockDefinition>> useInverse;
    // Blocks that count as many layers as the block inside them.
    std::vector<Ref<BlockDefinition>> useContainedBlock;
    // Blocks whose own layers don't count, only those of their modifiers.
    std::vector<Ref<BlockDefinition>> dontCount;

    std::unique_ptr<TargetRule> Create(const TargetScene &scene) const override;
    static void Describe(TypeDescription<LayerCountRuleDefinition> type);
};

// Combines several rules by taking the lowest or the highest of their values.
class TargetRuleListDefinition : public TargetRuleDefinition {
public:
    std::vector<Ref<TargetRuleDefinition>> ruleDefinitions;
    bool takeLowestValue = false;
    bool lowestToHighestSort = false;

    std::unique_ptr<TargetRule> Create(const TargetScene &scene) const override;
    static void Describe(TypeDescription<TargetRuleListDefinition> type);
};

}
