#pragma once

#include "MatchGame/Effects/TargetRule.h"
#include "MatchGame/Levels/AbstractsConfig.h"

// Target rules that go by the goals of the level, or by what a level says about its targets.
namespace MatchGame {

class SpawnBlockEffectDefinition;

// Counts the open goals that a block serves.
class ObjectivesRuleDefinition : public TargetRuleDefinition {
public:
    struct ObjectivesRequiredPair {
        Ref<BlockDefinition> targetBlock;
        // Must lie on the same cell as targetBlock.
        Ref<BlockDefinition> requiredPair;
        static void Describe(TypeDescription<ObjectivesRequiredPair> type);
    };

    std::vector<BlockDetector::Substitute> blockDetectorSubtitutes;
    // The last entry for a block counts.
    std::vector<ObjectivesRequiredPair> requiredPairs;
    // These goals also count for a block that serves no goal itself, if a block that they ask for breaks together with
    // it.
    std::vector<Ref<BlockDetector>> breakOtherDepthGoals;
    std::vector<Ref<BlockDetector>> ignoredGoals;
    Ref<BoardDepthId> defaultDepthId;

    std::unique_ptr<TargetRule> Create(const TargetScene &scene) const override;
    static void Describe(TypeDescription<ObjectivesRuleDefinition> type);
};

// Counts the open goals for a block that spreads over cells, if it could still spread to this cell.
class SpreadObjectiveRuleDefinition : public TargetRuleDefinition {
public:
    struct InvertedGoal {
        // The block that spreads, and the effect that creates it.
        Ref<BlockDefinition> targetBlock;
        Ref<SpawnBlockEffectDefinition> relatedEffect;
        // If set, only cells with one of these blocks count.
        Ref<BlockDefinitionList> allowedBlockList;
        static void Describe(TypeDescription<InvertedGoal> type);
    };

    InvertedGoal invertedGoal;
    // Whether the properties of the cell are checked, too. Seekers ignore a rule with this setting, unless they start
    // from a spreading block.
    bool checkGoalProperties = false;

    std::unique_ptr<TargetRule> Create(const TargetScene &scene) const override;
    static void Describe(TypeDescription<SpreadObjectiveRuleDefinition> type);
};

class SpreadObjectiveRule final : public TargetRuleOf<SpreadObjectiveRuleDefinition> {
public:
    using TargetRuleOf::TargetRuleOf;

    bool CanBeDisabled() const { return definition.checkGoalProperties; }
    int32_t GetComparisonValue(BlockModel &block, const Vector3Int &targetCubeKey) override;
    void GatherDepths(std::vector<int32_t> &depths) const override;
};

// The blocks that a level's goal containers collect, by the container's id.
class GoalContainerConfigDefinition : public AbstractMechanicsConfigDefinition {
public:
    std::vector<Ref<BlockDetector>> goalDetectors;
    static void Describe(TypeDescription<GoalContainerConfigDefinition> type);
};

// Prefers the blocks that a goal container wants next.
class GoalContainerRuleDefinition : public TargetRuleDefinition {
public:
    std::vector<Ref<BlockDefinition>> goalContainers;
    // The blocks that count if the level has no GoalContainerConfigDefinition.
    std::vector<Ref<BlockDefinition>> goalTargets;

    std::unique_ptr<TargetRule> Create(const TargetScene &scene) const override;
    static void Describe(TypeDescription<GoalContainerRuleDefinition> type);
};

// Which blocks of a level seekers should go for.
class SeekerConfigDefinition : public AbstractMechanicsConfigDefinition {
public:
    struct PriorityData {
        Ref<BlockDefinition> block;
        // The lowest one is the most urgent.
        int32_t priority = 1;
        // The priority applies when at least turnStart moves were made, and at least turnEnd are left. Below 1 there is
        // no limit.
        int32_t turnStart = -1;
        int32_t turnEnd = -1;
        // How many blocks have the priority at a time; below 1 all.
        int32_t cap = -1;
        static void Describe(TypeDescription<PriorityData> type);
    };

    std::vector<PriorityData> priorityData;
    static void Describe(TypeDescription<SeekerConfigDefinition> type);
};

class SeekerPriorityBlocksRuleDefinition : public TargetRuleDefinition {
public:
    std::unique_ptr<TargetRule> Create(const TargetScene &scene) const override;
    static void Describe(TypeDescription<SeekerPriorityBlocksRuleDefinition> type);
};

// Scores a cell by a value that the level has stored on its tile.
class TileMetaDataRuleDefinition : public TargetRuleDefinition {
public:
    Ref<TileMetaDataId> tileMetaDataId;
    std::string key;
    // The key of the tile's value that tells which depth is scored.
    std::string checkDepthKey;
    // The key of a flag on the tile. If the flag is set, the score moves along with the tile's first block.
    std::string followBlockKey;
    Ref<BoardDepthId> defaultDepthId;
    bool lowestToHighestSort = false;

    std::unique_ptr<TargetRule> Create(const TargetScene &scene) const override;
    static void Describe(TypeDescription<TileMetaDataRuleDefinition> type);
};

}
