#pragma once

#include "MatchGame/Board/BoardModel.h"

#include <map>

namespace MatchGame {

class BlockGoalSet;
class TargetRule;

// The board on which targets are looked for.
struct TargetScene {
    BoardModel *boardModel = nullptr;
    // Null for a board that isn't being played.
    Simulator *simulator = nullptr;
    const BlockGoalSet *blockGoalSet = nullptr;

    bool IsProtected(const BlockModel &block) const;
    bool IsGameOver() const;
    BlockModel *BlockAt(const Vector2Int &gridKey, int depth) const {
        return boardModel->TryGetBlockModel(Vector3Int(gridKey, depth));
    }
    // Whether a block of the kind lies on the cell, at the depth where its kind belongs.
    bool HasBlock(const Vector2Int &gridKey, const BlockDefinition &kind) const;
};

// Something, such as a power, that can tell how useful it would be on a board.
class IBoardRankable {
public:
    // How many blocks there are of each kind.
    using BlockerSet = std::map<NameId, int32_t>;

    virtual ~IBoardRankable() = default;
    virtual float GetBoardRanking(const BlockerSet &blockerSet, const BlockGoalSet &blockGoalSet) const = 0;
};

// The asset of a rule by which targets are found or sorted.
class TargetRuleDefinition : public NamedAsset, public IBoardRankable {
public:
    // For rules that override GetBoardRanking: the points for each target that the goals ask for, and for each target
    // on the board.
    float rankingWeight = 1;
    float boardCountRankingWeight = 1;

    float GetBoardRanking(const BlockerSet &, const BlockGoalSet &) const override { return 0; }
    virtual std::unique_ptr<TargetRule> Create(const TargetScene &scene) const = 0;
    static void Describe(TypeDescription<TargetRuleDefinition> type);
};

// Scores blocks. A selector adds up what its rules give to the blocks of a cell.
class TargetRule {
public:
    explicit TargetRule(const TargetRuleDefinition &definition) : definition(definition) {}
    TargetRule(const TargetRule &) = delete;
    TargetRule &operator=(const TargetRule &) = delete;
    virtual ~TargetRule() = default;

    bool enabled = true;

    NameId Name() const { return definition.Id(); }
    uint32_t Id() const { return definition.InstanceId(); }

    // Returns the block's score for a hit on the given cell; 0 if the rule doesn't apply to it.
    virtual int32_t GetComparisonValue(BlockModel &block, const Vector3Int &targetCubeKey) = 0;
    // Called before the board is looked through again.
    virtual void Reset() {}
    // Adds the depths (layers of the board) at which the rule scores blocks.
    virtual void GatherDepths(std::vector<int32_t> &depths) const {}
    // Compares two scores: negative if x comes first.
    virtual int32_t CompareScore(float x, float y) const { return HigherFirst(x, y); }
    // Copies the state of the same rule in the simulator that was cloned.
    virtual void CopyState(const TargetRule &source) { enabled = source.enabled; }

protected:
    static int32_t HigherFirst(float x, float y) { return (y > x) - (y < x); }
    static int32_t LowerFirst(float x, float y) { return HigherFirst(y, x); }
    // Scores above 0 come first, the lowest one at the front.
    static int32_t LowestPositiveFirst(float x, float y) {
        return x > 0 && y > 0 ? LowerFirst(x, y) : HigherFirst(x, y);
    }

private:
    const TargetRuleDefinition &definition;
};

// The base of a rule with a definition of its own.
template <typename Definition>
class TargetRuleOf : public TargetRule {
public:
    TargetRuleOf(const Definition &definition, const TargetScene &scene)
        : TargetRule(definition), definition(definition), scene(scene) {}

protected:
    const Definition &definition;
    // The selector's own scene. When the selector gets another board, the rule sees that one, too.
    const TargetScene &scene;
};

}
