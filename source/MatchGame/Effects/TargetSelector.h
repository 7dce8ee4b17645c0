#pragma once

#include "MatchGame/Effects/TargetRule.h"

namespace MatchGame {

class KeptBlocks;

struct BlockTargetChance {
    Ref<BlockDefinition> block;
    float chance = 1;
    static void Describe(TypeDescription<BlockTargetChance> type);
};

// A cell that can be aimed at, with the blocks that make it a target. Valid until the selector looks through the board
// again.
class TargetLocation {
public:
    const BoardModel *boardModel = nullptr;
    Vector2Int gridKey;
    std::span<const BlockId> targets;
    // Whether a target rule has chosen the cell. Such cells are preferred to the other targets.
    bool isPrimaryTarget = false;

    // Whether the cell is a target on the current board.
    bool IsValid() const;
    std::string ToString() const;
};

// Chooses the cells for seekers and the like: scores all blocks by the designers' rules, sorts the cells, and returns
// them one by one. Ties are decided at random.
//
// The board is searched when the selector is first asked after a Reset. A mechanic that has a selector must call
// CopyFrom in its CopyState, and Visit in its VisitState. Visit isn't needed if each Apply begins with a Reset.
class TargetSelector : public IBoardRankable {
public:
    struct Settings {
        // Blocks that are chosen only with a certain probability. It rises with the number of targets that are wanted.
        std::vector<BlockTargetChance> targetChances;
        // The properties that a cell's block at the default depth must have. Otherwise the cell is no target.
        std::vector<PropertyKeyValue> propertyChecks;
        // targetRules choose the primary targets, primaryRules sort them, and fallbackRules sort all other targets.
        std::vector<Ref<TargetRuleDefinition>> targetRules;
        std::vector<Ref<TargetRuleDefinition>> primaryRules;
        std::vector<Ref<TargetRuleDefinition>> fallbackRules;
        // This depth is always searched for targets. The rules can add other depths.
        Ref<BoardDepthId> DefaultDepth;
        static void Describe(TypeDescription<Settings> type);
    };

    explicit TargetSelector(const Settings &settings) : settings(settings) {}
    TargetSelector(const TargetSelector &) = delete;
    TargetSelector &operator=(const TargetSelector &) = delete;

    // Must be called first.
    void Initialize(const TargetScene &newScene);
    // Copies the state of another selector, for a clone of the board.
    void CopyFrom(const TargetSelector &source, const TargetScene &newScene);
    void Visit(KeptBlocks &kept);

    void Reset();
    // Like Reset, but with a new scene: the old one may point to goals that no longer exist.
    void Reset(const TargetScene &newScene) {
        scene = newScene;
        Reset();
    }
    bool HasMoreTargets();
    // Returns the next target, or a location that isn't valid if there are no more. total is how many targets are
    // wanted at the moment.
    TargetLocation GetValidTarget(int32_t total);
    // The rules from targetRules, primaryRules and fallbackRules. They can be switched off and on between calls.
    const std::vector<std::unique_ptr<TargetRule>> &AllRules() const { return rules; }

    float GetBoardRanking(const BlockerSet &blockerSet, const BlockGoalSet &blockGoalSet) const override;

private:
    // A cell with its index in the lists below.
    struct Location {
        Vector2Int gridKey;
        uint16_t place = 0;
        uint16_t targetCount = 0;
        bool isPrimaryTarget = false;
        bool isValid = false;
        // A random order, which decides ties.
        uint16_t order = 0;
    };
    struct RuleRange {
        size_t begin = 0;
        size_t end = 0;
    };

    void CreateRules();
    void GatherTargets();
    void GatherDepths();
    // Finds the primary targets on the cell. Returns false if it can't be a target at all.
    bool GatherPrimary(Location &location);
    void GatherFallback(Location &location);
    void Add(Location &location, const BlockModel &block);
    void Clear(Location &location);
    bool Score(const RuleRange &range, BlockModel &block, const Vector3Int &cubeKey, const Location &location);
    bool PassesChecks(BlockModel &block) const;
    bool IsBefore(const Location &a, const Location &b) const;
    bool IsRejected(const TargetLocation &location, int32_t total) const;
    TargetLocation LocationOf(const Location &location) const;

    const Settings &settings;
    TargetScene scene;
    std::vector<std::unique_ptr<TargetRule>> rules;
    // The index of each rule's score. Rules of the same name share one.
    std::vector<uint16_t> scoreOfRule;
    RuleRange targetRules;
    RuleRange primaryRules;
    RuleRange fallbackRules;

    bool hasGathered = false;
    int32_t lastTarget = -1;
    std::vector<int32_t> depths;
    std::vector<Location> locations;
    // The blocks and scores of all cells. Each cell has room in `targets` for one block per depth and a fallback block,
    // and in `scores` for one score per rule.
    std::vector<BlockId> targets;
    std::vector<float> scores;
};

// A selector's settings as an asset of their own, which several powers can share.
class TargetSelectorDefinition : public NamedAsset {
public:
    TargetSelector::Settings prototype;

    std::unique_ptr<TargetSelector> CreateTargetSelector() const { return std::make_unique<TargetSelector>(prototype); }
    static void Describe(TypeDescription<TargetSelectorDefinition> type);
};

}
