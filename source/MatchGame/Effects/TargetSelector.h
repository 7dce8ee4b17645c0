#pragma once

#include "MatchGame/Effects/TargetRule.h"

namespace MatchGame {

class KeptBlocks;

struct BlockTargetChance {
    Ref<BlockDefinition> block;
    float chance = 1;
    static void Describe(TypeDescription<BlockTargetChance> type);
};

// A cell that can be aimed at, with the blocks that speak for it. It holds until the selector looks through the board
// again.
class TargetLocation {
public:
    const BoardModel *boardModel = nullptr;
    Vector2Int gridKey;
    std::span<const BlockId> targets;
    // A target rule wants it.
    bool isPrimaryTarget = false;

    // Asks the board as it is now.
    bool IsValid() const;
    std::string ToString() const;
};

// Picks cells for what flies or strikes on its own: scores all blocks with the rules that designers chose, puts the
// cells in order, and hands them out one by one. Ties are settled by chance.
//
// It looks through the board at the first question after a Reset. A mechanic keeps it beside its state, and copies and
// visits it where it does so with its state.
class TargetSelector : public IBoardRankable {
public:
    struct Settings {
        // Blocks that are only taken by chance. The more targets are wanted, the more likely it is.
        std::vector<BlockTargetChance> targetChances;
        // What a block must be like that no rule asks for.
        std::vector<PropertyKeyValue> propertyChecks;
        // Which blocks are primary targets, how these are put in order, and how the others are.
        std::vector<Ref<TargetRuleDefinition>> targetRules;
        std::vector<Ref<TargetRuleDefinition>> primaryRules;
        std::vector<Ref<TargetRuleDefinition>> fallbackRules;
        // By which every cell is judged.
        Ref<BoardDepthId> DefaultDepth;
        static void Describe(TypeDescription<Settings> type);
    };

    explicit TargetSelector(const Settings &settings) : settings(settings) {}
    TargetSelector(const TargetSelector &) = delete;
    TargetSelector &operator=(const TargetSelector &) = delete;

    // Before any question.
    void Initialize(const TargetScene &newScene);
    // Goes on where the other one stands, on a clone of its board.
    void CopyFrom(const TargetSelector &source, const TargetScene &newScene);
    void Visit(KeptBlocks &kept);

    void Reset();
    // The same where the simulator may have got other goals since.
    void Reset(const TargetScene &newScene) {
        scene = newScene;
        Reset();
    }
    bool HasMoreTargets();
    // The total is how many targets are wanted just now. In the end it gives a location that isn't valid.
    TargetLocation GetValidTarget(int32_t total);
    // Of all three kinds. They can be switched off and on between questions.
    const std::vector<std::unique_ptr<TargetRule>> &AllRules() const { return rules; }

    float GetBoardRanking(const BlockerSet &blockerSet, const BlockGoalSet &blockGoalSet) const override;

private:
    // A cell with its place in the lists below.
    struct Location {
        Vector2Int gridKey;
        uint16_t place = 0;
        uint16_t targetCount = 0;
        bool isPrimaryTarget = false;
        bool isValid = false;
        // Settled by chance.
        uint16_t order = 0;
    };
    struct RuleRange {
        size_t begin = 0;
        size_t end = 0;
    };

    void CreateRules();
    void GatherTargets();
    void GatherDepths();
    // Whether the cell can be a target at all.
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
    // Rules of one name share a score: that of the first of them.
    std::vector<uint16_t> scoreOfRule;
    RuleRange targetRules;
    RuleRange primaryRules;
    RuleRange fallbackRules;

    bool hasGathered = false;
    int32_t lastTarget = -1;
    std::vector<int32_t> depths;
    std::vector<Location> locations;
    // For each cell as many as there are depths and one more, and one for each rule.
    std::vector<BlockId> targets;
    std::vector<float> scores;
};

// A selector that several things use.
class TargetSelectorDefinition : public NamedAsset {
public:
    TargetSelector::Settings prototype;

    std::unique_ptr<TargetSelector> CreateTargetSelector() const { return std::make_unique<TargetSelector>(prototype); }
    static void Describe(TypeDescription<TargetSelectorDefinition> type);
};

}
