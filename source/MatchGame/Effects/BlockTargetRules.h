#pragma once

#include "MatchGame/Effects/TargetRule.h"

// Rules that go by what a block is and what lies with it.
namespace MatchGame {

class GameModeIndicator;
class SpawnBlockEffectDefinition;

// A kind of block that a rule looks for.
struct BlockTarget {
    Ref<BlockDefinition> block;
    int32_t variantIndex = 0;
    bool anyVariant = false;
    // One of these must lie on the same cell.
    std::vector<Ref<BlockDefinition>> requiredPair;
    int32_t comparisonValue = 1;
    // No longer once a goal that asked for it is complete.
    bool excludeIfCompletedGoal = false;

    bool Matches(const BlockModel &other) const {
        return block && other.name == block->Id() && (anyVariant || other.VariantIndex() == variantIndex);
    }
    static void Describe(TypeDescription<BlockTarget> type);
};

// Adds up the values of all targets that the block is, or holds inside.
class BlockTargetRuleDefinition : public TargetRuleDefinition {
public:
    std::vector<BlockTarget> targets;
    // Blocks that count for what they contain.
    std::vector<Ref<BlockDefinition>> containedBlockChecks;

    std::unique_ptr<TargetRule> Create(const TargetScene &scene) const override;
    float GetBoardRanking(const BlockerSet &blockerSet, const BlockGoalSet &blockGoalSet) const override;
    static void Describe(TypeDescription<BlockTargetRuleDefinition> type);
};

// Puts cells last where one of the targets lies, or where the effect can't create it.
class AvoidBlocksRuleDefinition : public TargetRuleDefinition {
public:
    std::vector<BlockTarget> targets;
    Ref<SpawnBlockEffectDefinition> relatedEffect;
    // Only in levels with a goal of this way of playing.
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
    // Those with few layers left first.
    std::vector<Ref<BlockDefinition>> useInverse;
    // By the layers of what they contain.
    std::vector<Ref<BlockDefinition>> useContainedBlock;
    // Only by the layers of their modifiers.
    std::vector<Ref<BlockDefinition>> dontCount;

    std::unique_ptr<TargetRule> Create(const TargetScene &scene) const override;
    static void Describe(TypeDescription<LayerCountRuleDefinition> type);
};

// Combines several rules: the lowest or the highest of their values.
class TargetRuleListDefinition : public TargetRuleDefinition {
public:
    std::vector<Ref<TargetRuleDefinition>> ruleDefinitions;
    bool takeLowestValue = false;
    bool lowestToHighestSort = false;

    std::unique_ptr<TargetRule> Create(const TargetScene &scene) const override;
    static void Describe(TypeDescription<TargetRuleListDefinition> type);
};

}
