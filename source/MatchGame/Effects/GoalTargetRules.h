#pragma once

#include "MatchGame/Effects/TargetRule.h"
#include "MatchGame/Levels/AbstractsConfig.h"

// Rules that tell how much a block is worth as a target: by the goals of the level, or by priorities that the level
// sets.
namespace MatchGame {

class SpawnBlockEffectDefinition;

// Counts the open goals that a block serves.
class ObjectivesRuleDefinition : public TargetRuleDefinition {
public:
    struct ObjectivesRequiredPair {
        Ref<BlockDefinition> targetBlock;
        // The targetBlock only scores if this block lies on the same cell.
        Ref<BlockDefinition> requiredPair;
        static void Describe(TypeDescription<ObjectivesRequiredPair> type);
    };

    std::vector<BlockDetector::Substitute> blockDetectorSubtitutes;
    // The last entry for a block counts.
    std::vector<ObjectivesRequiredPair> requiredPairs;
    // Goals for which a block also scores if the wanted block, such as sugar, lies at another depth of the same cell.
    // Trap: the wanted block needs an entry in requiredPairs.
    std::vector<Ref<BlockDetector>> breakOtherDepthGoals;
    std::vector<Ref<BlockDetector>> ignoredGoals;
    Ref<BoardDepthId> defaultDepthId;

    std::unique_ptr<TargetRule> Create(const TargetScene &scene) const override;
    static void Describe(TypeDescription<ObjectivesRuleDefinition> type);
};

// Scores what stands in the way of collectibles that open goals want, such as eggs: no hit collects them, but they fall
// when what is below them breaks. A block scores 1 for each collectible whose way to a collector it blocks.
class WayToCollectorRuleDefinition : public TargetRuleDefinition {
public:
    Ref<BlockDefinition> collectibleBlockDefinition;
    Ref<BlockDefinition> collectorBlockDefinition;
    // The layer of the board in which the collectibles fall.
    Ref<BoardDepthId> depthId;
    std::vector<Ref<BlockDefinition>> portalInletDefinitions;
    std::vector<Ref<BlockDefinition>> portalOutletDefinitions;

    std::unique_ptr<TargetRule> Create(const TargetScene &scene) const override;
    static void Describe(TypeDescription<WayToCollectorRuleDefinition> type);
};

// Scores target cells by how many open goals ask for a spreading block. Cells to which it can't spread score 0.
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
    // Whether cells must also pass relatedEffect's propertyChecks. If true, seekers only use this rule when they take
    // off from a cell with a spreading block.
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

// The blocks that seekers should go for in a level, by priority.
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
    // The key under which the tile stores a depth. Only a block at that depth gets the score.
    std::string checkDepthKey;
    // The key of a flag on the tile. If the flag is set, the score belongs to the block that lies there at first, and
    // moves with that block.
    std::string followBlockKey;
    Ref<BoardDepthId> defaultDepthId;
    bool lowestToHighestSort = false;

    std::unique_ptr<TargetRule> Create(const TargetScene &scene) const override;
    static void Describe(TypeDescription<TileMetaDataRuleDefinition> type);
};

}
