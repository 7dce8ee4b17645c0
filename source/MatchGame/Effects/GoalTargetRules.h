#pragma once

#include "MatchGame/Effects/TargetRule.h"
#include "MatchGame/Levels/AbstractsConfig.h"

// Rules that go by the goals of the level, and by what a level says about its targets.
namespace MatchGame {

class SpawnBlockEffectDefinition;

// Counts the open goals that a block serves.
class ObjectivesRuleDefinition : public TargetRuleDefinition {
public:
    struct ObjectivesRequiredPair {
        Ref<BlockDefinition> targetBlock;
        // Must lie on the same cell.
        Ref<BlockDefinition> requiredPair;
        static void Describe(TypeDescription<ObjectivesRequiredPair> type);
    };

    std::vector<BlockDetector::Substitute> blockDetectorSubtitutes;
    // A later one for the same block holds.
    std::vector<ObjectivesRequiredPair> requiredPairs;
    // Blocks that break with others on their cell: where nothing else counts, these do.
    std::vector<Ref<BlockDetector>> breakOtherDepthGoals;
    std::vector<Ref<BlockDetector>> ignoredGoals;
    Ref<BoardDepthId> defaultDepthId;

    std::unique_ptr<TargetRule> Create(const TargetScene &scene) const override;
    static void Describe(TypeDescription<ObjectivesRuleDefinition> type);
};

// Counts the open goals for something that spreads over cells and could still come here.
class SpreadObjectiveRuleDefinition : public TargetRuleDefinition {
public:
    struct InvertedGoal {
        // What spreads, and how.
        Ref<BlockDefinition> targetBlock;
        Ref<SpawnBlockEffectDefinition> relatedEffect;
        // Only under these blocks.
        Ref<BlockDefinitionList> allowedBlockList;
        static void Describe(TypeDescription<InvertedGoal> type);
    };

    InvertedGoal invertedGoal;
    // The properties of the cell count, too. Such a rule can be switched off for a while.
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

// What the goal containers of a level take, by their id.
class GoalContainerConfigDefinition : public AbstractMechanicsConfigDefinition {
public:
    std::vector<Ref<BlockDetector>> goalDetectors;
    static void Describe(TypeDescription<GoalContainerConfigDefinition> type);
};

// Prefers what a goal container wants next.
class GoalContainerRuleDefinition : public TargetRuleDefinition {
public:
    std::vector<Ref<BlockDefinition>> goalContainers;
    // What counts in a level that doesn't say what its containers take.
    std::vector<Ref<BlockDefinition>> goalTargets;

    std::unique_ptr<TargetRule> Create(const TargetScene &scene) const override;
    static void Describe(TypeDescription<GoalContainerRuleDefinition> type);
};

// Which blocks of a level seekers should go for.
class SeekerConfigDefinition : public AbstractMechanicsConfigDefinition {
public:
    struct PriorityData {
        Ref<BlockDefinition> block;
        // A lower one is more urgent.
        int32_t priority = 1;
        // From so many moves made on, and while so many are left; below 1 always.
        int32_t turnStart = -1;
        int32_t turnEnd = -1;
        // For so many blocks at a time; below 1 for all.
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

// Goes by a value that the level has put on the tiles.
class TileMetaDataRuleDefinition : public TargetRuleDefinition {
public:
    Ref<TileMetaDataId> tileMetaDataId;
    std::string key;
    // Where the tile says for which depth it speaks.
    std::string checkDepthKey;
    // Where the tile says that the value goes along with the block that lay there at first.
    std::string followBlockKey;
    Ref<BoardDepthId> defaultDepthId;
    bool lowestToHighestSort = false;

    std::unique_ptr<TargetRule> Create(const TargetScene &scene) const override;
    static void Describe(TypeDescription<TileMetaDataRuleDefinition> type);
};

}
