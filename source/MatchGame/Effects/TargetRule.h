#pragma once

#include "MatchGame/Board/BoardModel.h"

#include <map>

namespace MatchGame {

class BlockGoalSet;
class TargetRule;

// Where targets are looked for.
struct TargetScene {
    BoardModel *boardModel = nullptr;
    // None for a board that nobody plays.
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

// Can say how useful it would be on a board.
class IBoardRankable {
public:
    // How many blocks there are of each kind.
    using BlockerSet = std::map<NameId, int32_t>;

    virtual ~IBoardRankable() = default;
    virtual float GetBoardRanking(const BlockerSet &blockerSet, const BlockGoalSet &blockGoalSet) const = 0;
};

// Authors a rule by which targets are found or put in order.
class TargetRuleDefinition : public NamedAsset, public IBoardRankable {
public:
    // For the goals that it would serve, and for the blocks that it would hit.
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

    // What the block is worth, met at that position.
    virtual int32_t GetComparisonValue(BlockModel &block, const Vector3Int &targetCubeKey) = 0;
    // The board is looked through anew.
    virtual void Reset() {}
    // Adds the depths on which it wants to be asked.
    virtual void GatherDepths(std::vector<int32_t> &depths) const {}
    // Which of two scores comes first: negative for x.
    virtual int32_t CompareScore(float x, float y) const { return HigherFirst(x, y); }
    // The same rule of the simulator that was cloned.
    virtual void CopyState(const TargetRule &source) { enabled = source.enabled; }

protected:
    static int32_t HigherFirst(float x, float y) { return (y > x) - (y < x); }
    static int32_t LowerFirst(float x, float y) { return HigherFirst(y, x); }
    // Among scores above 0 the lowest one comes first, and all of them before the others.
    static int32_t LowestPositiveFirst(float x, float y) {
        return x > 0 && y > 0 ? LowerFirst(x, y) : HigherFirst(x, y);
    }

private:
    const TargetRuleDefinition &definition;
};

// The base of a rule for its definition.
template <typename Definition>
class TargetRuleOf : public TargetRule {
public:
    TargetRuleOf(const Definition &definition, const TargetScene &scene)
        : TargetRule(definition), definition(definition), scene(scene) {}

protected:
    const Definition &definition;
    // That of the selector, which follows it from board to board.
    const TargetScene &scene;
};

}
