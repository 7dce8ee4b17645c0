/*
 * Turns what happens on a simulated clone of the board into the qualities of a move. Handlers on
 * the clone score created blocks and collected goals at once, but only list the broken blocks,
 * since what a hit collects is known after it; a later pass scores that list. Further passes look
 * for combos around the moved blocks and compare where collectibles were and are. The multipliers
 * per block have to be set up before the broken blocks are scored. Many methods fill
 * boardBlockList as scratch space, so its contents don't survive a call to another of them.
 */
#include "LevelEditor/MoveAI/MoveAI.h"

#include "Foundation/Random.h"
#include "LevelEditor/Workbench/NumbersAndTexts.h"
#include "MatchGame/Levels/BlockGoal.h"
#include "MatchGame/Mechanics/MechanicConfigs.h"

// Rates the moves that were tried.
namespace LevelEditor {

using namespace MatchGame;
using PexlarUtils::Interpolate;

// The kind that a goal asks for first: a block's, or else a modifier's.
static NameId KindOf(const BlockGoal &goal) {
    // A goal with nothing to detect gives a default name. Otherwise only the first entry of the
    // detector counts, even if it lists more.
    if (!goal.blockDetector || goal.blockDetector->blocks.empty())
        return {};
    const BlockDetector::Block &first = goal.blockDetector->blocks.front();
    return first.definition ? first.definition->Id() : IdOf(first.modifier);
}

// --- Value multipliers ---

void MoveAI::SetupFixedPerBlockMultipliers() {
    // Values each block of the configured kind by what it would produce: its factory makes a
    // preview on the clone, and the weights of that product become the block's multiplier. The
    // entries belong to single blocks, as two of the same kind can have different factories.
    perBlockMultipliersFixed.clear();
    const BoardModel &board = originalSimulator->Board();
    const auto *const factories = board.TryGetDefinitionOfType<FactoriesConfigDefinition>();
    const Ref<BlockDefinition> &kind = aiSettings->perBlockDefinitionHelpers.lavaCakeDefinition;
    boardBlockList.clear();
    if (factories && kind)
        board.GetBlocksWithName(kind->Id(), boardBlockList);
    if (boardBlockList.empty())
        return;

    // A factory remembers what it has made, so the clone's factories create the blocks here. The real board's factories
    // stay as they are.
    boardSimulator->CopyFrom(*originalSimulator);
    BoardModel &clone = boardSimulator->Board();
    // The fixed seed keeps the random choices the same from one setup to the next, so that ratings
    // can be compared.
    RandomGenerator random(1234);
    const BlockGoalSet *const goals = originalSimulator->GetBlockGoalSet();
    for (const BlockModel *block : boardBlockList) {
        // A block that is skipped here or below gets no entry, and UpdateScoreFromBrokenBlocks
        // then uses a multiplier of 1 for it.
        const int32_t index = block->GetDataField(BlockDataField::Key::FactoryId, true);
        if (!IsInside(index, static_cast<int>(factories->factories.size())) || !factories->factories[size_t(index)])
            continue;
        BlockModelFactory *const factory = clone.GetBlockModelFactory(factories->factories[size_t(index)].Get(),
                                                                      {FactoryOwner::Kind::Block, block->key});
        const BlockModel *const preview = factory ? factory->Create(random) : nullptr;
        if (!preview)
            continue;
        // The weights for board elements come first; those for created blocks are used only if the
        // product isn't among them.
        const TargetInfo *target = boardElementTargetMap.Find(preview->name);
        if (!target)
            target = createdBlockQualityMap.Find(preview->name);
        if (!target)
            continue;

        PerBlockMultiplierInfo info{.blockKey = block->key, .gridKey = block->GridKey()};
        // A badBlockMultiplier below 1 takes the place of the base weight: 0.2 with a base weight
        // of 3 gives 0.2, while 1 gives 3. If a goal still asks for the product, both are
        // overruled below: a base weight of 3 and a goal weight of 10 give 13.
        info.multiplier = target->badBlockMultiplier < 1 ? target->badBlockMultiplier : target->baseWeight;
        // The first goal for this product decides. If its count is 0, the loop still ends and the
        // multiplier stays as it is.
        for (size_t i = 0; goals && i < goals->Goals().size(); ++i) {
            if (KindOf(goals->Goals()[i]) != preview->name)
                continue;
            if (goals->Goals()[i].count > 0) {
                info.goalIndex = static_cast<int32_t>(i);
                info.multiplier = target->baseWeight + target->goalWeight;
            }
            break;
        }
        // Keeps the full value, because UpdatePerBlockMultipliers computes each reduction from it.
        // Reducing the current multiplier instead would shrink it further with every update.
        info.cachedMultipler = info.multiplier;
        perBlockMultipliersFixed.push_back(info);
    }
    UpdatePerBlockMultipliers(board);
}

// Lowers the value of blocks that produce what a goal asks for, if the board already has more of that than the goal
// needs.
void MoveAI::UpdatePerBlockMultipliers(const BoardModel &board) {
    // The goals are those of the original simulator, to which goalIndex refers, whichever board is
    // passed in.
    const BlockGoalSet *const goals = originalSimulator->GetBlockGoalSet();
    for (PerBlockMultiplierInfo &info : perBlockMultipliersFixed) {
        if (!goals || info.goalIndex < 0 || info.goalIndex >= std::ssize(goals->Goals()))
            continue;
        const BlockGoal &goal = goals->Goals()[size_t(info.goalIndex)];
        const BlockDetector *const detector = goal.blockDetector.Get();
        // The count below is of blocks, so a goal whose first entry is a modifier has to be left
        // out.
        if (!detector || detector->blocks.empty() || !detector->blocks.front().definition)
            continue;
        // An excess of 1 keeps the full value and one of 5 leaves nothing: for a goal of 10, the
        // multiplier is whole with 11 blocks on the board and 0 with 15.
        const int32_t excess = board.CountBlocksWithName(KindOf(goal)) - goal.count;
        if (excess > 0)
            info.multiplier = Interpolate(static_cast<float>(excess), 1, 5, info.cachedMultipler, 0);
    }
}

// Lowers the value of created combos if specials have no effect on much of the board.
void MoveAI::UpdateCreatedComboGlobalMultiplier(const BoardModel &board) {
    // Also keeps the division below from having a divisor of 0 on an empty board.
    if (unaffectedByBreakerList.empty() || numNonEmptyBoardTiles == 0)
        return;
    boardBlockList.clear();
    for (const NameId kind : unaffectedByBreakerList)
        board.GetBlocksWithName(kind, boardBlockList);
    // Counts cells and not blocks, so a block of 2 by 2 adds 4.
    int32_t area = 0;
    for (const BlockModel *block : boardBlockList)
        area += block->GridSize().x * block->GridSize().y;
    const float share = Math::Clamp01(static_cast<float>(area) / static_cast<float>(numNonEmptyBoardTiles));
    // At a share of 0.3 created combos keep their full value and at 0.8 they have none: of 50
    // tiles, that is 15 and 40.
    createdComboGlobalMultiplier = Interpolate(share, 0.3F, 0.8F, 1, 0);
}

// --- Events in the simulation ---

void MoveAI::ListenToClone() {
    // The clone may have other goals than last time, and these need the handlers.
    BlockGoalSet *const goals = boardSimulator->GetBlockGoalSet();
    if (goals && goals->onCollect.IsEmpty())
        goals->onCollect.Add(Delegate(this, &MoveAI::OnCollectGoal));
    // The handlers below are added together, so one of them shows that all are there. Without this
    // check each call would add them again, and every event would be scored more than once.
    if (!boardSimulator->onIncrementCascade.IsEmpty())
        return;
    boardSimulator->Board().onCreateBlock.Add(Delegate(this, &MoveAI::OnCreateBlock));
    boardSimulator->onBreakBlock.Add(Delegate(this, &MoveAI::OnBreakBlock));
    boardSimulator->onPostBreakBlock.Add(Delegate(this, &MoveAI::OnPostBreakBlock));
    boardSimulator->onIncrementCascade.Add(Delegate(this, &MoveAI::OnIncrementCascades));
    // Stops the turn after the move, as no player can foresee the rest of it, such as a shuffle.
    boardSimulator->onMoveComplete.Add([clone = boardSimulator.get()] { clone->SetBreakResolveProcessing(true); });
}

// Scores a new block only if it was put on the board and its kind has a weight for being created.
// It may also form combos with its neighbors right where it appears.
void MoveAI::OnCreateBlock(BlockModel &block, bool addedToCube) {
    const TargetInfo *const created = addedToCube ? createdBlockQualityMap.Find(block.name) : nullptr;
    if (!created)
        return;
    CheckCreatedCombos(block);
    Add(MoveQuality::CreatedBlocks, created->baseWeight);
}

// Adds the goal weight for each piece collected: a count of 3 with a weight of 2 adds 6. Goals
// whose kind has no weights add nothing.
void MoveAI::OnCollectGoal(int32_t goalIndex, int32_t count) {
    const std::vector<BlockGoal> &goals = std::as_const(*boardSimulator->GetBlockGoalSet()).Goals();
    if (goalIndex >= std::ssize(goals))
        return;
    if (const TargetInfo *const target = boardElementTargetMap.Find(KindOf(goals[size_t(goalIndex)])))
        Add(MoveQuality::CollectedGoals, target->goalWeight * static_cast<float>(count));
}

// Notes the hit for later scoring. Name, key and variant are copied, as the block may have changed
// or gone by then. The value of collectGoals is provisional until OnPostBreakBlock replaces it.
void MoveAI::OnBreakBlock(BreakContext &context, uint32_t, Queue &) {
    const BlockModel &target = *context.target;
    simulatedBrokenBlocks.push_back(
        {&context, IdOf(context.targetDefinition), target.key, target.VariantIndex(), context.collectGoals, {}});
    RecordDependentBlocks(IdOf(context.targetDefinition), context.targetCubeKey);
}

// Stores what the hit collects for goals, as that is only known after the hit.
void MoveAI::OnPostBreakBlock(BreakContext &context, uint32_t, Queue &) {
    // The hit is recognized by the address of its context. Since a later context can have the same
    // address, the search runs from the back and finds the newest entry. Dependent blocks are
    // listed with a null context and never match.
    const auto broken = std::find_if(simulatedBrokenBlocks.rbegin(), simulatedBrokenBlocks.rend(),
                                     [&](const BrokenBlock &candidate) { return candidate.context == &context; });
    if (broken == simulatedBrokenBlocks.rend())
        return;
    broken->collectsGoals = context.collectGoals;
    broken->modifierGoals = context.modifierGoalsToCollect;
    // This can append to the list that `broken` points into and so invalidate it; everything has
    // to be written to the entry before this loop.
    for (const BreakContext::ModifierGoalToCollect &modifier : context.modifierGoalsToCollect)
        RecordDependentBlocks(modifier.name, context.targetCubeKey);
}

// Lists further blocks on the hit cell that the broken kind names as its dependents, so that they
// earn their weight too. Each is looked up at its default depth. Their own dependents are not
// followed.
void MoveAI::RecordDependentBlocks(NameId name, const Vector3Int &cubeKey) {
    const TargetInfo *const target = boardElementTargetMap.Find(name);
    if (!target)
        return;
    for (const Ref<BlockDefinition> &dependent : target->dependentBlockTargets) {
        const BlockModel *const block =
            dependent ? boardSimulator->Board().TryGetBlockModel({cubeKey.XY(), dependent->DefaultDepth()}) : nullptr;
        // The `true` marks the entry as already collecting, so IsHitOnOpenGoal rejects it and it
        // counts as a broken block, not as progress on a goal.
        if (block)
            simulatedBrokenBlocks.push_back({nullptr, dependent->Id(), block->key, block->VariantIndex(), true, {}});
    }
}

// --- Broken blocks ---

bool MoveAI::IsHitOnOpenGoal(const BrokenBlock &broken) const {
    // Tells whether a hit matched an unfinished goal without collecting for it. Hits that do
    // collect are left to OnCollectGoal, which would otherwise score the same progress a second
    // time. Goals are judged as they stand when this runs, not as they stood at the hit.
    const BlockGoalSet *const goals = boardSimulator->GetBlockGoalSet();
    if (broken.collectsGoals || !goals)
        return false;
    return std::ranges::any_of(goals->Goals(), [&](const BlockGoal &goal) {
        // A complete goal gives a null detector here and so can't match.
        const BlockDetector *const detector = goal.IsComplete() ? nullptr : goal.blockDetector.Get();
        return detector && (detector->Detect(broken.definition, broken.variantIndex) ||
                            std::ranges::any_of(broken.modifierGoals, [&](const auto &modifier) {
                                return bool(detector->DetectModifier(modifier.name));
                            }));
    });
}

void MoveAI::UpdateScoreFromBrokenBlocks() {
    for (const BrokenBlock &broken : simulatedBrokenBlocks) {
        // The answer holds for the whole hit, so the block and its modifiers go to the same
        // quality. With a goal weight of 10 and an intermediateGoalBreakMultiplier of 0.5, a goal
        // hit adds 5 to CollectedGoals; otherwise a base weight of 2 with a multiplier of 3 adds 6
        // to BlocksBroken.
        const bool isGoalHit = IsHitOnOpenGoal(broken);
        const auto add = [&](const TargetInfo &target, float multiplier) {
            if (isGoalHit)
                Add(MoveQuality::CollectedGoals, target.goalWeight * aiSettings->intermediateGoalBreakMultiplier);
            else
                Add(MoveQuality::BlocksBroken, multiplier * target.baseWeight);
        };
        // Modifiers come before the checks of the block, since they count even if the block has no
        // weights or its variant is excluded.
        for (const BreakContext::ModifierGoalToCollect &modifier : broken.modifierGoals) {
            if (const TargetInfo *const target = boardElementTargetMap.Find(modifier.name))
                add(*target, 1);
        }
        const TargetInfo *const target = boardElementTargetMap.Find(broken.definition);
        if (!target || !target->CountsVariant(broken.variantIndex))
            continue;
        // The multipliers were set up with keys from the original board, so this relies on the
        // clone's blocks having the same keys.
        const auto own = std::ranges::find(perBlockMultipliersFixed, broken.key, &PerBlockMultiplierInfo::blockKey);
        add(*target, own == perBlockMultipliersFixed.end() ? 1 : own->multiplier);
    }
}

// --- Combos of specials ---

void MoveAI::UpdateScoreFromCreatedCombos(const DualVector2 &move) {
    // Pairs are remembered from here until the next call. If the two moved blocks form a combo
    // with each other, it counts once and not once from each side.
    usedComboSet.clear();
    for (const Vector2Int &gridKey : {move.vector0, move.vector1}) {
        if (const BlockModel *const block = BlockAt(boardSimulator->Board(), gridKey))
            CheckCreatedCombos(*block);
    }
}

void MoveAI::CheckCreatedCombos(const BlockModel &origin) {
    const Combos *const combos = bonusComboMap.Find(origin.name);
    if (!combos)
        return;
    float sum = 0;
    // Overwrites the shared list, so a caller must not be iterating over it.
    boardBlockList.clear();
    boardSimulator->Board().GetNeighbors(origin, boardBlockList);
    for (const BlockModel *neighbor : boardBlockList) {
        const auto combo = std::ranges::find(*combos, neighbor->name, &Combos::value_type::first);
        if (combo == combos->end())
            continue;
        // Sorting the keys gives a pair the same number from either side: 3 and 7 become 7 in the
        // upper half and 3 in the lower. The casts to 32 bits keep a negative key from spilling
        // into the other half.
        const auto [low, high] = std::minmax(origin.key, neighbor->key);
        const uint64_t pair = uint64_t(uint32_t(high)) << 32 | uint32_t(low);
        if (std::ranges::count(usedComboSet, pair))
            continue;
        usedComboSet.push_back(pair);
        sum += combo->second.createdQuality;
    }
    Add(MoveQuality::CreatedCombos, sum);
}

// --- Movement of collectibles ---

void MoveAI::UpdateScoreFromBoardDifferential() {
    if (originalCollectibleList.empty())
        return;
    const NameId kind = IdOf(aiSettings->perBlockDefinitionHelpers.collectibleDefinition);
    boardBlockList.clear();
    boardSimulator->Board().GetBlocksWithName(kind, boardBlockList);
    for (const Collectible &collectible : originalCollectibleList) {
        // Collectibles are matched by key. One that is no longer on the board has no new position
        // to compare and adds nothing here.
        const auto moved = std::ranges::find(boardBlockList, collectible.key, &BlockModel::key);
        if (moved != boardBlockList.end())
            Add(MoveQuality::BoardDifferential, BoardDifferentialOf(collectible, **moved));
    }
}

// The key of the belt, turntable or lift that carries what lies on the cell; -1 for none.
static int32_t GetMovingObjKey(const BoardModel &board, const Vector2Int &gridKey) {
    constexpr int32_t movingObjectDepth = 2;
    const BlockModel *const mover = board.TryGetBlockModel({gridKey, movingObjectDepth});
    return mover ? mover->key : -1;
}

// Rates the way of a collectible from its old cell to its new one: a fall earns points, and a
// change of column is rated by the collectors and obstacles in both columns. The result can be
// negative.
float MoveAI::BoardDifferentialOf(const Collectible &collectible, const BlockModel &moved) const {
    const BoardModel &before = originalSimulator->Board(), &after = boardSimulator->Board();
    const Vector2Int from = collectible.gridKey, to = moved.GridKey(), way = to - from;
    bool isCloser = false;
    if (collectible.closestCollector) {
        // The product is positive if the way taken points toward what is left of the way to the
        // collector. From (2,5) to (3,5) with a collector at (5,0), the way is (1,0), the rest is
        // (2,-5) and the product is 2.
        const Vector2Int left = *collectible.closestCollector - to;
        isCloser = left.x * way.x + left.y * way.y > 0;
    }
    const int32_t oldMover = GetMovingObjKey(before, from), newMover = GetMovingObjKey(after, to);
    // A collectible that ends on a mover counts only if it changed to that mover and came closer.
    // Riding along on the same one earns nothing.
    if (newMover >= 0 && !(isCloser && oldMover != newMover))
        return 0;

    const int32_t distance = std::abs(way.x) + std::abs(way.y);
    // Rows count upward, so a negative y is a fall. One cell gives 2 points and five cells give 5;
    // sideways steps add to the distance.
    const float fall = distance >= 1 && way.y < 0 ? Interpolate(static_cast<float>(distance), 1, 5, 2, 5) : 0;
    // Columns are compared only after a change of column that doesn't end on a mover.
    if (newMover >= 0 || way.x == 0)
        return fall;
    const ColumnPath oldPath = HasCollectorInColumn(before, from), newPath = HasCollectorInColumn(after, to);
    // A column with a more valuable collector wins whatever lies in it: from 0.4 to 1 adds 3.
    if (newPath.collector > oldPath.collector)
        return fall + (newPath.collector - oldPath.collector) * 5;
    // Otherwise the obstacles decide: a path that is easier by 10 adds 5, and one that is harder
    // by 10 takes 5 away.
    return fall + Interpolate(newPath.difficulty - oldPath.difficulty, -10, 10, 5, -5);
}

MoveAI::ColumnPath MoveAI::HasCollectorInColumn(const BoardModel &board, const Vector2Int &gridKey) const {
    // If a column has several collectors, the first in the list is used.
    const auto collector = std::ranges::find_if(
        collectorList, [&](const PerBlockMultiplierInfo &candidate) { return candidate.gridKey.x == gridKey.x; });
    if (collector == collectorList.end())
        return {};
    ColumnPath path{.collector = collector->multiplier};
    const auto add = [&](NameId name) {
        const TargetInfo *const target = boardElementTargetMap.Find(name);
        path.difficulty += target ? target->baseWeight : 0;
    };
    // Adds up the base weights from the collector's row to the one below the collectible. With the
    // collector in row 0 and the collectible in row 3, these are rows 0, 1 and 2. If the collector
    // is higher, nothing is added.
    for (int32_t y = collector->gridKey.y; y < gridKey.y; ++y) {
        const BlockModel *const block = BlockAt(board, {gridKey.x, y});
        if (!block)
            continue;
        add(block->name);
        for (const ModifierVariant &modifier : block->modifiers)
            add(modifier.name);
    }
    return path;
}

}
