/*
 * Scores blocks so that possible targets can be put in order. A definition's Create makes a rule
 * for one scene; GetComparisonValue turns a block into a whole number, read from the block, its
 * cell and the level's goals, and CompareScore, where a rule overrides it, decides whether low or
 * high numbers come first. TargetRuleList joins other rules into one number and passes Reset,
 * GatherDepths and CopyState on to them.
 */
#include "MatchGame/Effects/BlockTargetRules.h"

#include "MatchGame/Effects/SpawnBlockEffectDefinition.h"
#include "MatchGame/Levels/BlockGoal.h"

#include "Foundation/Describe.h"

namespace MatchGame {

namespace {

void AddDepthsOf(const std::vector<BlockTarget> &targets, std::vector<int32_t> &depths) {
    for (const BlockTarget &target : targets) {
        if (target.block)
            AddDepth(depths, target.block->DefaultDepth());
    }
}

class BlockTargetRule final : public TargetRuleOf<BlockTargetRuleDefinition> {
public:
    using TargetRuleOf::TargetRuleOf;

    // Adds up the targets, so a block that meets two of them with values 3 and 2 scores 5, and one
    // that meets none scores 0. A target counts once even if it matches both the block and its
    // contents.
    int32_t GetComparisonValue(BlockModel &block, const Vector3Int &) override {
        int32_t value = 0;
        for (const BlockTarget &target : definition.targets) {
            if ((target.Matches(block) || Contains(block, target)) && HasPair(block, target) &&
                !(target.excludeIfCompletedGoal && IsCollected(block)))
                value += target.comparisonValue;
        }
        return value;
    }
    void GatherDepths(std::vector<int32_t> &depths) const override { AddDepthsOf(definition.targets, depths); }

private:
    bool Contains(const BlockModel &block, const BlockTarget &target) const {
        if (!ContainsName(definition.containedBlockChecks, block.name))
            return false;
        for (const BlockModel &contained : block.GetContainedBlocks()) {
            if (!contained.variants.empty() && target.Matches(contained))
                return true;
        }
        return false;
    }
    // An empty list asks for nothing and passes. Null entries are skipped, so a list that holds
    // nothing else fails.
    bool HasPair(const BlockModel &block, const BlockTarget &target) const {
        return target.requiredPair.empty() ||
               std::any_of(target.requiredPair.begin(), target.requiredPair.end(),
                           [&](const auto &pair) { return pair && scene.HasBlock(block.GridKey(), *pair); });
    }
    // One complete goal that detects this name and variant is enough, even if another goal for the
    // same block is still open. Without a goal set, nothing counts as collected.
    bool IsCollected(const BlockModel &block) const {
        if (!scene.blockGoalSet)
            return false;
        const std::vector<BlockGoal> &goals = scene.blockGoalSet->Goals();
        return std::any_of(goals.begin(), goals.end(), [&](const BlockGoal &goal) {
            return goal.IsComplete() && goal.blockDetector &&
                   goal.blockDetector->Detect(block.name, block.VariantIndex());
        });
    }
};

// Gives 1 to a block whose cell should be avoided and 0 to the others; CompareScore then puts the
// lower value first.
class AvoidBlocksRule final : public TargetRuleOf<AvoidBlocksRuleDefinition> {
public:
    // Whether the rule applies is settled once, here, and stays fixed. HasGoalOf reads the scene
    // kept by the base, which is set up before isActive.
    AvoidBlocksRule(const AvoidBlocksRuleDefinition &definition, const TargetScene &scene)
        : TargetRuleOf(definition, scene), isActive(!definition.gameMode || HasGoalOf(*definition.gameMode)) {}

    int32_t GetComparisonValue(BlockModel &block, const Vector3Int &targetCubeKey) override {
        if (!isActive)
            return 0;
        return std::any_of(definition.targets.begin(), definition.targets.end(), [&](const BlockTarget &target) {
            if (!target.block)
                return false;
            // Looks at the target's own depth in the block's cell, so a block to avoid is found
            // even if it lies at another depth than the one being scored.
            const BlockModel *present = scene.BlockAt(block.GridKey(), target.block->DefaultDepth());
            // The effect is asked about targetCubeKey, not about the scored block's own key, and
            // only when the first test has found no match.
            return (present && target.Matches(*present)) ||
                   (definition.relatedEffect &&
                    !definition.relatedEffect->IsTargetPosValid(targetCubeKey, *scene.boardModel, std::nullopt,
                                                                target.block->Id(), false));
        });
    }
    void GatherDepths(std::vector<int32_t> &depths) const override {
        if (isActive)
            AddDepthsOf(definition.targets, depths);
    }
    int32_t CompareScore(float x, float y) const override { return LowerFirst(x, y); }

private:
    // Compares the modes, not the indicator objects. Goals that are already complete count as
    // well.
    bool HasGoalOf(const GameModeIndicator &gameMode) const {
        if (!scene.blockGoalSet)
            return false;
        const std::vector<BlockGoal> &goals = scene.blockGoalSet->Goals();
        return std::any_of(goals.begin(), goals.end(), [&](const BlockGoal &goal) {
            return goal.blockDetector && goal.blockDetector->gameModeIndicator &&
                   goal.blockDetector->gameModeIndicator->GameMode() == gameMode.GameMode();
        });
    }
    const bool isActive;
};

class AvoidSpecialBlocksRule final : public TargetRuleOf<AvoidSpecialBlocksRuleDefinition> {
public:
    using TargetRuleOf::TargetRuleOf;

    int32_t GetComparisonValue(BlockModel &block, const Vector3Int &) override {
        return scene.boardModel->GetProperties().GetIntFromBlockName(block.name, Properties::Key::SpecialBlock);
    }
    int32_t CompareScore(float x, float y) const override { return LowerFirst(x, y); }
};

class LayerCountRule final : public TargetRuleOf<LayerCountRuleDefinition> {
public:
    using TargetRuleOf::TargetRuleOf;

    // The lists are tried in order: dontCount wins over useContainedBlock, and useInverse is
    // looked at last.
    int32_t GetComparisonValue(BlockModel &block, const Vector3Int &) override {
        if (ContainsName(definition.dontCount, block.name))
            return block.GetModifierHP();
        if (ContainsName(definition.useContainedBlock, block.name)) {
            // The first contained block that has variants decides. If there is none, the block's
            // own hit points are used below.
            for (const BlockModel &contained : block.GetContainedBlocks()) {
                if (!contained.variants.empty())
                    return contained.variants[0].hp;
            }
        }
        const int32_t hp = block.GetHp(true);
        if (block.variants.empty() || !ContainsName(definition.useInverse, block.name))
            return hp;
        // With a totalHp of 3, a full block gives 3 - 3 + 1 = 1 and one with 1 hit point left
        // gives 3. The + 1 keeps a full block off 0, which TargetRuleList would ignore.
        return block.variants[0].totalHp - hp + 1;
    }
};

class TargetRuleList final : public TargetRuleOf<TargetRuleListDefinition> {
public:
    TargetRuleList(const TargetRuleListDefinition &definition, const TargetScene &scene)
        : TargetRuleOf(definition, scene) {
        // Empty entries are dropped, so indexes into rules may differ from those into
        // ruleDefinitions.
        for (const Ref<TargetRuleDefinition> &child : definition.ruleDefinitions) {
            if (child)
                rules.push_back(child->Create(scene));
        }
    }

    // A value of 0 means that a child has nothing to say, so it can't win even when the lowest is
    // wanted. For 0, 4 and 2 the result is 2 with takeLowestValue and 4 without; it is 0 only if
    // all children give 0.
    int32_t GetComparisonValue(BlockModel &block, const Vector3Int &targetCubeKey) override {
        int32_t chosen = 0;
        for (const std::unique_ptr<TargetRule> &rule : rules) {
            const int32_t value = rule->GetComparisonValue(block, targetCubeKey);
            const bool isBetter = definition.takeLowestValue ? value < chosen : value > chosen;
            if (value != 0 && (chosen == 0 || isBetter))
                chosen = value;
        }
        return chosen;
    }
    void Reset() override {
        for (const std::unique_ptr<TargetRule> &rule : rules)
            rule->Reset();
    }
    void GatherDepths(std::vector<int32_t> &depths) const override {
        for (const std::unique_ptr<TargetRule> &rule : rules)
            rule->GatherDepths(depths);
    }
    // Only the list's own setting decides the order; the CompareScore of the children isn't asked.
    int32_t CompareScore(float x, float y) const override {
        return definition.lowestToHighestSort ? LowestPositiveFirst(x, y) : HigherFirst(x, y);
    }
    // The source must be a list made from the same definition: the cast isn't checked, and
    // children are paired by index.
    void CopyState(const TargetRule &source) override {
        TargetRule::CopyState(source);
        const auto &others = static_cast<const TargetRuleList &>(source).rules;
        for (size_t i = 0; i < rules.size(); i++)
            rules[i]->CopyState(*others[i]);
    }

private:
    std::vector<std::unique_ptr<TargetRule>> rules;
};

}

std::unique_ptr<TargetRule> BlockTargetRuleDefinition::Create(const TargetScene &scene) const {
    return std::make_unique<BlockTargetRule>(*this, scene);
}
std::unique_ptr<TargetRule> AvoidBlocksRuleDefinition::Create(const TargetScene &scene) const {
    return std::make_unique<AvoidBlocksRule>(*this, scene);
}
std::unique_ptr<TargetRule> AvoidSpecialBlocksRuleDefinition::Create(const TargetScene &scene) const {
    return std::make_unique<AvoidSpecialBlocksRule>(*this, scene);
}
std::unique_ptr<TargetRule> LayerCountRuleDefinition::Create(const TargetScene &scene) const {
    return std::make_unique<LayerCountRule>(*this, scene);
}
// The constructor calls Create on the children with the same scene, so nested lists are built
// along with this one. A list must not contain itself.
std::unique_ptr<TargetRule> TargetRuleListDefinition::Create(const TargetScene &scene) const {
    return std::make_unique<TargetRuleList>(*this, scene);
}

// Goals are counted for the target's variant, but board counts go by name alone, so two targets
// for variants of one block both add the full board count. With weights 2 and 0.5, a goal count of
// 5 and 8 on the board, a target adds 10 + 4 = 14.
float BlockTargetRuleDefinition::GetBoardRanking(const BlockerSet &blockerSet, const BlockGoalSet &blockGoalSet) const {
    float ranking = 0;
    for (const BlockTarget &target : targets) {
        if (!target.block)
            continue;
        const NameId name = target.block->Id();
        ranking += rankingWeight * static_cast<float>(blockGoalSet.GetGoalCount(name, target.variantIndex));
        const auto onBoard = blockerSet.find(name);
        if (onBoard != blockerSet.end())
            ranking += boardCountRankingWeight * static_cast<float>(onBoard->second);
    }
    return ranking;
}

void BlockTarget::Describe(TypeDescription<BlockTarget> type) {
    type.Fields<&BlockTarget::block, &BlockTarget::variantIndex, &BlockTarget::anyVariant, &BlockTarget::requiredPair,
                &BlockTarget::comparisonValue, &BlockTarget::excludeIfCompletedGoal>();
}

void BlockTargetRuleDefinition::Describe(TypeDescription<BlockTargetRuleDefinition> type) {
    type.Base<TargetRuleDefinition>()
        .Fields<&BlockTargetRuleDefinition::targets, &BlockTargetRuleDefinition::containedBlockChecks>();
}
DESCRIBED_TYPE(BlockTargetRuleDefinition, "MatchGame.BlockTargetRuleDefinition")

void AvoidBlocksRuleDefinition::Describe(TypeDescription<AvoidBlocksRuleDefinition> type) {
    using Self = AvoidBlocksRuleDefinition;
    type.Base<TargetRuleDefinition>().Fields<&Self::relatedEffect, &Self::targets, &Self::gameMode>();
}
DESCRIBED_TYPE(AvoidBlocksRuleDefinition, "MatchGame.AvoidBlocksRuleDefinition")

void AvoidSpecialBlocksRuleDefinition::Describe(TypeDescription<AvoidSpecialBlocksRuleDefinition> type) {
    // There are no fields of its own, so only the base is named.
    type.Base<TargetRuleDefinition>();
}
DESCRIBED_TYPE(AvoidSpecialBlocksRuleDefinition, "MatchGame.AvoidSpecialBlocksRuleDefinition")

void LayerCountRuleDefinition::Describe(TypeDescription<LayerCountRuleDefinition> type) {
    using Self = LayerCountRuleDefinition;
    type.Base<TargetRuleDefinition>().Fields<&Self::useInverse, &Self::useContainedBlock, &Self::dontCount>();
}
DESCRIBED_TYPE(LayerCountRuleDefinition, "MatchGame.LayerCountRuleDefinition")

void TargetRuleListDefinition::Describe(TypeDescription<TargetRuleListDefinition> type) {
    type.Base<TargetRuleDefinition>()
        .Fields<&TargetRuleListDefinition::ruleDefinitions, &TargetRuleListDefinition::takeLowestValue,
                &TargetRuleListDefinition::lowestToHighestSort>();
}
DESCRIBED_TYPE(TargetRuleListDefinition, "MatchGame.TargetRuleListDefinition")

}
