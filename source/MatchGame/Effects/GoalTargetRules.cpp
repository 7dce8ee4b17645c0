/*
 * Turns the level's goals, goal containers, priority lists and tile data into numbers by which
 * blocks are compared as targets. A rule definition's Create builds the matching rule for a
 * TargetScene, GetComparisonValue scores one block on one cell, with 0 for no interest, and
 * CompareScore decides which of two scores wins. Some rules carry state: WayToCollectorRule finds
 * its cells in Reset, SeekerPriorityBlocksRule counts what it hands out until the next Reset, and
 * TileMetaDataRule reads the board when it is built. The last two hand this state on in CopyState.
 */
#include "MatchGame/Effects/GoalTargetRules.h"

#include "MatchGame/Effects/SpawnBlockEffectDefinition.h"
#include "MatchGame/Mechanics/Refill/PathFinder.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

namespace {

class ObjectivesRule final : public TargetRuleOf<ObjectivesRuleDefinition> {
public:
    ObjectivesRule(const ObjectivesRuleDefinition &definition, const TargetScene &scene)
        : TargetRuleOf(definition, scene) {
        // The map points to the lists inside the definition instead of copying them, so the
        // definition has to outlive the rule and keep its substitutes unchanged.
        for (const BlockDetector::Substitute &substitute : definition.blockDetectorSubtitutes) {
            for (const Ref<BlockDetector> &detector : substitute.blockDetectors)
                mappings.emplace(IdOf(detector), &substitute.blocks);
        }
    }

    // Adds 1 for an open goal that takes the block itself, and 1 more for each modifier with HP
    // left that the goal takes. With two open goals for the block, one of which also takes its one
    // modifier, the score is 2 + 1 = 3.
    int32_t GetComparisonValue(BlockModel &block, const Vector3Int &targetCubeKey) override {
        const Vector2Int cell = targetCubeKey.XY();
        const BlockModel *onDefaultDepth = scene.BlockAt(cell, DepthOf(definition.defaultDepthId));
        // Whatever depth the scored block has, a protected block at the default depth rules out
        // the cell.
        if (!scene.blockGoalSet || (onDefaultDepth && scene.IsProtected(*onDefaultDepth)) || !HasPair(block, cell))
            return 0;
        int32_t value = 0;
        // ServesOtherDepth reads this list, so it must hold just the goals that are open in this
        // call.
        otherDepthGoals.clear();
        for (const BlockGoal &goal : scene.blockGoalSet->Goals()) {
            if (goal.IsComplete() || !goal.blockDetector ||
                ContainsName(definition.ignoredGoals, goal.blockDetector->Id()))
                continue;
            const BlockDetector &detector = *goal.blockDetector;
            if (ContainsName(definition.breakOtherDepthGoals, detector.Id()))
                otherDepthGoals.push_back(&detector);
            value += detector.Detect(block.name, block.VariantIndex(), &mappings) ? 1 : 0;
            for (const ModifierVariant &modifier : block.modifiers)
                value += modifier.variant.hp > 0 && detector.DetectModifier(modifier.name, &mappings) ? 1 : 0;
        }
        // The other depths are a fallback worth at most 1, used if nothing matched directly.
        // Without the depth check, blocks at further depths of the cell could score for the same
        // find.
        const bool looksElsewhere =
            value == 0 && !otherDepthGoals.empty() && block.Depth() == DepthOf(definition.defaultDepthId);
        return looksElsewhere ? ServesOtherDepth(block, cell) : value;
    }
    void GatherDepths(std::vector<int32_t> &depths) const override {
        if (scene.blockGoalSet)
            scene.blockGoalSet->GatherDepths(depths, &mappings);
    }

private:
    // Searches from the back and passes over entries without a requiredPair, so these don't cancel
    // an earlier one: if A needs B, and a later entry for A names nothing, the result is still B.
    // Null means that the block needs no partner.
    const BlockDefinition *RequiredPair(const BlockModel &block) const {
        const auto &pairs = definition.requiredPairs;
        const auto found = std::find_if(pairs.rbegin(), pairs.rend(), [&](const auto &pair) {
            return pair.requiredPair && IdOf(pair.targetBlock) == block.name;
        });
        return found != pairs.rend() ? found->requiredPair.Get() : nullptr;
    }
    // Also true for a block without an entry, which is why ServesOtherDepth asks for the
    // RequiredPair itself first.
    bool HasPair(const BlockModel &block, const Vector2Int &cell) const {
        const BlockDefinition *pair = RequiredPair(block);
        return !pair || scene.HasBlock(cell, *pair);
    }
    // Whether one of the otherDepthGoals wants a block at another depth of this cell. Such a block only counts if its
    // RequiredPair lies in the cell, too.
    bool ServesOtherDepth(const BlockModel &block, const Vector2Int &cell) const {
        for (int depth = 0; depth < scene.boardModel->Size().z; depth++) {
            const BlockModel *other = depth != block.Depth() ? scene.BlockAt(block.GridKey(), depth) : nullptr;
            if (other && RequiredPair(*other) && HasPair(*other, cell) &&
                std::any_of(otherDepthGoals.begin(), otherDepthGoals.end(), [&](const BlockDetector *detector) {
                    return detector->Detect(other->name, other->VariantIndex(), &mappings);
                }))
                return true;
        }
        return false;
    }

    BlockDetector::SubstituteMap mappings;
    // Valid within one GetComparisonValue call. The detectors belong to the goals.
    std::vector<const BlockDetector *> otherDepthGoals;
};

// Reset walks from the wanted collectibles and notes the cells on their ways; GetComparisonValue
// then just counts how often the target cell was noted. After a change of the board or the goals,
// the notes are out of date until the next Reset.
class WayToCollectorRule final : public TargetRuleOf<WayToCollectorRuleDefinition> {
public:
    WayToCollectorRule(const WayToCollectorRuleDefinition &definition, const TargetScene &scene)
        : TargetRuleOf(definition, scene), pathFinder(DepthOf(definition.depthId), definition.portalInletDefinitions,
                                                      definition.portalOutletDefinitions) {}

    int32_t GetComparisonValue(BlockModel &block, const Vector3Int &targetCubeKey) override {
        if (block.Depth() != DepthOf(definition.depthId))
            return 0;
        return static_cast<int32_t>(std::count(cellsBelow.begin(), cellsBelow.end(), targetCubeKey.XY()));
    }
    void Reset() override {
        cellsBelow.clear();
        collectibles.clear();
        scene.boardModel->GetBlocksWithName(IdOf(definition.collectibleBlockDefinition), collectibles);
        std::erase_if(collectibles, [this](const BlockModel *collectible) { return !IsWanted(*collectible); });
        if (collectibles.empty())
            return;
        // The pathFinder must know the current board before AddCellsBelow asks it for tiles.
        pathFinder.Sync(*scene.boardModel, true);
        for (const BlockModel *collectible : collectibles)
            AddCellsBelow(*collectible);
    }

private:
    // Asks the detectors without substitutes, unlike ObjectivesRule. Without a set of goals
    // nothing is wanted, and the rule scores 0.
    bool IsWanted(const BlockModel &block) const {
        if (!scene.blockGoalSet)
            return false;
        const std::vector<BlockGoal> &goals = scene.blockGoalSet->Goals();
        return std::any_of(goals.begin(), goals.end(), [&](const BlockGoal &goal) {
            return !goal.IsComplete() && goal.blockDetector &&
                   goal.blockDetector->Detect(block.name, block.VariantIndex());
        });
    }
    // Notes the cells after the collectible's own, up to and including the collector's: from A
    // over B to a collector on C, the list gains B and C. Without a collectorBlockDefinition the
    // walk goes on until the way ends or repeats. Cells noted by then stay on the list.
    void AddCellsBelow(const BlockModel &collectible) {
        // The search for circles must not look further back than this, or a cell shared with
        // another collectible's way would end the walk and miss its second count.
        const size_t begin = cellsBelow.size();
        const TileModel *tile = &scene.boardModel->GetTileModel(collectible.GridKey());
        while (!definition.collectorBlockDefinition ||
               !scene.HasBlock(tile->gridKey, *definition.collectorBlockDefinition)) {
            tile = pathFinder.GetNextTile(*tile);
            // Portals can lead in a circle.
            if (!tile || std::find(cellsBelow.begin() + static_cast<ptrdiff_t>(begin), cellsBelow.end(),
                                   tile->gridKey) != cellsBelow.end())
                return;
            cellsBelow.push_back(tile->gridKey);
        }
    }

    PathFinder pathFinder;
    Blocks collectibles;
    // The cells on the ways of all collectibles. A cell that is on several ways is listed several times.
    std::vector<Vector2Int> cellsBelow;
};

// Has two modes. With a GoalContainerConfigDefinition, the order of the containers sets the score
// and goalTargets is not read. Without one, a block from goalTargets scores 1 if some container
// has the same variant.
class GoalContainerRule final : public TargetRuleOf<GoalContainerRuleDefinition> {
public:
    GoalContainerRule(const GoalContainerRuleDefinition &definition, const TargetScene &scene)
        : TargetRuleOf(definition, scene),
          config(scene.boardModel->TryGetDefinitionOfType<GoalContainerConfigDefinition>()) {}

    int32_t GetComparisonValue(BlockModel &block, const Vector3Int &) override {
        if (!config && !ContainsName(definition.goalTargets, block.name))
            return 0;
        containers.clear();
        for (const Ref<BlockDefinition> &kind : definition.goalContainers)
            scene.boardModel->GetBlocksWithName(IdOf(kind), containers);
        if (config)
            return containers.empty() ? 0 : ValueByOrder(block);
        return std::any_of(containers.begin(), containers.end(), [&](const BlockModel *container) {
            return container->VariantIndex() == block.VariantIndex();
        });
    }

private:
    // Returns a higher score for a block that an earlier container wants.
    int32_t ValueByOrder(const BlockModel &block) {
        // With containers of order 0, 1 and 2, a block that the first one wants scores 2 + 1 - 0 =
        // 3, for the second it is 2 and for the last 1. If none wants it, minOrder stays above
        // maxOrder and the score is 0.
        int32_t maxOrder = 0;
        int32_t minOrder = std::numeric_limits<int32_t>::max();
        seenIds.clear();
        for (const BlockModel *container : containers) {
            const int32_t id = container->GetDataField(BlockDataField::Key::GoalContainerId, true);
            const int32_t order = container->GetDataField(BlockDataField::Key::OrderId, true);
            maxOrder = std::max(maxOrder, order);
            // The first container with an id speaks for that id. The order of a repeated one has
            // still gone into maxOrder, as has that of a container whose id has no detector.
            if (std::find(seenIds.begin(), seenIds.end(), id) != seenIds.end())
                continue;
            seenIds.push_back(id);
            const auto &detectors = config->goalDetectors;
            const BlockDetector *detector =
                IsInside(id, static_cast<int>(detectors.size())) ? detectors[id].Get() : nullptr;
            NameId modifier;
            if (detector && detector->Detect(block, modifier))
                minOrder = std::min(minOrder, order);
        }
        return minOrder <= maxOrder ? maxOrder + 1 - minOrder : 0;
    }

    const GoalContainerConfigDefinition *config;
    Blocks containers;
    std::vector<int32_t> seenIds;
};

// Scoring has a side effect: a priority that is given out uses up one place of the cap, so scoring
// the same block twice counts twice until Reset.
class SeekerPriorityBlocksRule final : public TargetRuleOf<SeekerPriorityBlocksRuleDefinition> {
public:
    SeekerPriorityBlocksRule(const SeekerPriorityBlocksRuleDefinition &definition, const TargetScene &scene)
        : TargetRuleOf(definition, scene), config(scene.boardModel->TryGetDefinitionOfType<SeekerConfigDefinition>()) {}

    int32_t GetComparisonValue(BlockModel &block, const Vector3Int &) override {
        if (!config || !scene.simulator || scene.IsGameOver())
            return 0;
        const int32_t movesLeft = scene.simulator->CurrentMoveCount();
        const int32_t movesMade = scene.simulator->InitialMoveCount() - movesLeft;
        // The first entry that fits wins. With 20 moves at the start and 12 left, 8 are made: a
        // turnStart of 5 and a turnEnd of 10 fit, while a turnStart of 9 or a turnEnd of 13
        // doesn't.
        for (const SeekerConfigDefinition::PriorityData &data : config->priorityData) {
            // A full cap passes the block on to later entries: with priority 1 and cap 2, then
            // priority 5 without a cap, the first two blocks get 1 and the third gets 5. Raising
            // the moves left to 0 keeps a turnEnd of 0 from setting a limit.
            if (IdOf(data.block) != block.name || (data.turnStart >= 1 && movesMade < data.turnStart) ||
                std::max(movesLeft, 0) < data.turnEnd || (data.cap >= 1 && CountOf(block.name) >= data.cap))
                continue;
            // Counted by kind of block and not by entry, so several entries for one block fill the
            // same count.
            CountOf(block.name)++;
            return data.priority;
        }
        return 0;
    }
    void Reset() override { counts.clear(); }
    int32_t CompareScore(float x, float y) const override { return LowestPositiveFirst(x, y); }
    // The source must be a SeekerPriorityBlocksRule, as the cast doesn't check it. Without the
    // counts, the copy would start its caps anew.
    void CopyState(const TargetRule &source) override {
        TargetRule::CopyState(source);
        counts = static_cast<const SeekerPriorityBlocksRule &>(source).counts;
    }

private:
    // Adds a count of 0 for a new name. The reference points into the vector, so don't keep it
    // across another call, which may move the entries.
    int32_t &CountOf(NameId name) {
        for (auto &[counted, count] : counts) {
            if (counted == name)
                return count;
        }
        return counts.emplace_back(name, 0).second;
    }

    const SeekerConfigDefinition *config;
    // How often the rule has given a priority to each kind of block since the last Reset.
    std::vector<std::pair<NameId, int32_t>> counts;
};

// A flagged tile gives its value to the block that lies there when the rule is built. If that
// value is 3, the block keeps the 3 wherever it goes, and a block that takes its place gets 0 from
// this tile.
class TileMetaDataRule final : public TargetRuleOf<TileMetaDataRuleDefinition> {
public:
    TileMetaDataRule(const TileMetaDataRuleDefinition &definition, const TargetScene &scene)
        : TargetRuleOf(definition, scene) {
        if (definition.followBlockKey.empty() || !definition.tileMetaDataId)
            return;
        for (TileModel &tile : scene.boardModel->Tiles())
            Follow(tile);
    }

    int32_t GetComparisonValue(BlockModel &block, const Vector3Int &) override {
        if (!definition.tileMetaDataId || definition.key.empty() || scene.IsGameOver())
            return 0;
        for (const auto &[key, value] : followBlocks) {
            if (key == block.key)
                return value;
        }
        const TileModel::MetaData *data = scene.boardModel->GetTileModel(block).GetMetaData(*definition.tileMetaDataId);
        // The tile speaks for itself only while its flag is not set and its stored depth is the
        // block's. An empty key leaves out its check.
        const bool speaks =
            data && (definition.followBlockKey.empty() || data->GetValue(definition.followBlockKey) < 1) &&
            (definition.checkDepthKey.empty() || data->GetValue(definition.checkDepthKey) == block.Depth());
        return speaks ? data->GetValue(definition.key) : 0;
    }
    void GatherDepths(std::vector<int32_t> &depths) const override {
        for (const int32_t depth : tileTargetDepths)
            AddDepth(depths, depth);
    }
    int32_t CompareScore(float x, float y) const override {
        return definition.lowestToHighestSort ? LowestPositiveFirst(x, y) : HigherFirst(x, y);
    }
    // The source's lists show the board as it was when the source was built. A rule built later
    // may find other blocks on the flagged tiles, so its own lists are replaced. The source must
    // be a TileMetaDataRule.
    void CopyState(const TargetRule &source) override {
        TargetRule::CopyState(source);
        const auto &other = static_cast<const TileMetaDataRule &>(source);
        followBlocks = other.followBlocks;
        tileTargetDepths = other.tileTargetDepths;
    }

private:
    void Follow(TileModel &tile) {
        const TileModel::MetaData *data = tile.GetMetaData(*definition.tileMetaDataId);
        if (!data)
            return;
        const int32_t depth = definition.checkDepthKey.empty() ? DepthOf(definition.defaultDepthId)
                                                               : data->GetValue(definition.checkDepthKey);
        const BlockModel *block = scene.BlockAt(tile.gridKey, depth);
        if (!block)
            return;
        // Comes before the check of the flag, so that GatherDepths also reports the depths of
        // unflagged tiles with a block.
        AddDepth(tileTargetDepths, depth);
        // If a block comes up on several flagged tiles, the first one sets its value: 3 and then 5
        // leaves 3.
        const bool isKnown = std::any_of(followBlocks.begin(), followBlocks.end(),
                                         [&](const auto &followed) { return followed.first == block->key; });
        if (!isKnown && data->GetValue(definition.followBlockKey) >= 1)
            followBlocks.emplace_back(block->key, data->GetValue(definition.key));
    }

    // The values that blocks have got from their tiles and keep when they move: pairs of a block's key and its value.
    std::vector<std::pair<int32_t, int32_t>> followBlocks;
    std::vector<int32_t> tileTargetDepths;
};

}

// Counts the open goals that the spreading block would serve and the current block doesn't. If two
// goals want the spreading block and one of them takes the current block as well, the score is 1.
// Both are tested with the current block's variant.
int32_t SpreadObjectiveRule::GetComparisonValue(BlockModel &block, const Vector3Int &targetCubeKey) {
    const SpreadObjectiveRuleDefinition::InvertedGoal &inverted = definition.invertedGoal;
    if (!inverted.targetBlock || !scene.blockGoalSet ||
        (inverted.allowedBlockList && !inverted.allowedBlockList->Contains(block.name)))
        return 0;
    const NameId spreading = inverted.targetBlock->Id();
    // The effect is asked about the depth where the spreading block lies by default, which can
    // differ from the scored block's depth.
    const Vector3Int cubeKey(targetCubeKey.XY(), inverted.targetBlock->DefaultDepth());
    if (inverted.relatedEffect && !inverted.relatedEffect->IsTargetPosValid(cubeKey, *scene.boardModel, std::nullopt,
                                                                            spreading, definition.checkGoalProperties))
        return 0;
    const std::vector<BlockGoal> &goals = scene.blockGoalSet->Goals();
    return static_cast<int32_t>(std::count_if(goals.begin(), goals.end(), [&](const BlockGoal &goal) {
        return !goal.IsComplete() && goal.blockDetector &&
               goal.blockDetector->Detect(spreading, block.VariantIndex()) &&
               !goal.blockDetector->Detect(block.name, block.VariantIndex());
    }));
}

void SpreadObjectiveRule::GatherDepths(std::vector<int32_t> &depths) const {
    if (definition.invertedGoal.targetBlock)
        AddDepth(depths, definition.invertedGoal.targetBlock->DefaultDepth());
}

// Other source files get an ObjectivesRule through this function, as they can't name a class from
// the unnamed namespace.
std::unique_ptr<TargetRule> ObjectivesRuleDefinition::Create(const TargetScene &scene) const {
    return std::make_unique<ObjectivesRule>(*this, scene);
}
std::unique_ptr<TargetRule> WayToCollectorRuleDefinition::Create(const TargetScene &scene) const {
    return std::make_unique<WayToCollectorRule>(*this, scene);
}
std::unique_ptr<TargetRule> SpreadObjectiveRuleDefinition::Create(const TargetScene &scene) const {
    return std::make_unique<SpreadObjectiveRule>(*this, scene);
}
std::unique_ptr<TargetRule> GoalContainerRuleDefinition::Create(const TargetScene &scene) const {
    return std::make_unique<GoalContainerRule>(*this, scene);
}
std::unique_ptr<TargetRule> SeekerPriorityBlocksRuleDefinition::Create(const TargetScene &scene) const {
    return std::make_unique<SeekerPriorityBlocksRule>(*this, scene);
}
std::unique_ptr<TargetRule> TileMetaDataRuleDefinition::Create(const TargetScene &scene) const {
    return std::make_unique<TileMetaDataRule>(*this, scene);
}

void ObjectivesRuleDefinition::ObjectivesRequiredPair::Describe(TypeDescription<ObjectivesRequiredPair> type) {
    type.Fields<&ObjectivesRequiredPair::targetBlock, &ObjectivesRequiredPair::requiredPair>();
}

// A field that isn't listed is missing from the type's description, so a new setting needs an
// entry here, too.
void ObjectivesRuleDefinition::Describe(TypeDescription<ObjectivesRuleDefinition> type) {
    type.Base<TargetRuleDefinition>()
        .Fields<&ObjectivesRuleDefinition::blockDetectorSubtitutes, &ObjectivesRuleDefinition::requiredPairs,
                &ObjectivesRuleDefinition::breakOtherDepthGoals, &ObjectivesRuleDefinition::defaultDepthId,
                &ObjectivesRuleDefinition::ignoredGoals>();
}
DESCRIBED_TYPE(ObjectivesRuleDefinition, "MatchGame.ObjectivesRuleDefinition")

void WayToCollectorRuleDefinition::Describe(TypeDescription<WayToCollectorRuleDefinition> type) {
    using Self = WayToCollectorRuleDefinition;
    type.Base<TargetRuleDefinition>()
        .Fields<&Self::collectibleBlockDefinition, &Self::collectorBlockDefinition, &Self::depthId,
                &Self::portalInletDefinitions, &Self::portalOutletDefinitions>();
}
DESCRIBED_TYPE(WayToCollectorRuleDefinition, "MatchGame.WayToCollectorRuleDefinition")

void SpreadObjectiveRuleDefinition::InvertedGoal::Describe(TypeDescription<InvertedGoal> type) {
    type.Fields<&InvertedGoal::targetBlock, &InvertedGoal::relatedEffect, &InvertedGoal::allowedBlockList>();
}

void SpreadObjectiveRuleDefinition::Describe(TypeDescription<SpreadObjectiveRuleDefinition> type) {
    type.Base<TargetRuleDefinition>()
        .Fields<&SpreadObjectiveRuleDefinition::invertedGoal, &SpreadObjectiveRuleDefinition::checkGoalProperties>();
}
DESCRIBED_TYPE(SpreadObjectiveRuleDefinition, "MatchGame.SpreadObjectiveRuleDefinition")

void GoalContainerConfigDefinition::Describe(TypeDescription<GoalContainerConfigDefinition> type) {
    // GoalContainerRule uses a container's id as the index into goalDetectors, so moving an entry
    // changes what containers want.
    type.Base<AbstractMechanicsConfigDefinition>().Fields<&GoalContainerConfigDefinition::goalDetectors>();
}
DESCRIBED_TYPE(GoalContainerConfigDefinition, "MatchGame.GoalContainerConfigDefinition")

void GoalContainerRuleDefinition::Describe(TypeDescription<GoalContainerRuleDefinition> type) {
    type.Base<TargetRuleDefinition>()
        .Fields<&GoalContainerRuleDefinition::goalContainers, &GoalContainerRuleDefinition::goalTargets>();
}
DESCRIBED_TYPE(GoalContainerRuleDefinition, "MatchGame.GoalContainerRuleDefinition")

void SeekerConfigDefinition::PriorityData::Describe(TypeDescription<PriorityData> type) {
    using Self = PriorityData;
    type.Fields<&Self::block, &Self::priority, &Self::turnStart, &Self::turnEnd, &Self::cap>();
}

void SeekerConfigDefinition::Describe(TypeDescription<SeekerConfigDefinition> type) {
    type.Base<AbstractMechanicsConfigDefinition>().Fields<&SeekerConfigDefinition::priorityData>();
}
DESCRIBED_TYPE(SeekerConfigDefinition, "MatchGame.SeekerConfigDefinition")

void SeekerPriorityBlocksRuleDefinition::Describe(TypeDescription<SeekerPriorityBlocksRuleDefinition> type) {
    // Has no fields of its own, as the rule takes its priorities from the board's
    // SeekerConfigDefinition.
    type.Base<TargetRuleDefinition>();
}
DESCRIBED_TYPE(SeekerPriorityBlocksRuleDefinition, "MatchGame.SeekerPriorityBlocksRuleDefinition")

void TileMetaDataRuleDefinition::Describe(TypeDescription<TileMetaDataRuleDefinition> type) {
    // Without a tileMetaDataId or a key the rule scores 0. The other two keys may be empty.
    type.Base<TargetRuleDefinition>()
        .Fields<&TileMetaDataRuleDefinition::tileMetaDataId, &TileMetaDataRuleDefinition::key,
                &TileMetaDataRuleDefinition::checkDepthKey, &TileMetaDataRuleDefinition::followBlockKey,
                &TileMetaDataRuleDefinition::defaultDepthId, &TileMetaDataRuleDefinition::lowestToHighestSort>();
}
DESCRIBED_TYPE(TileMetaDataRuleDefinition, "MatchGame.TileMetaDataRuleDefinition")

}
