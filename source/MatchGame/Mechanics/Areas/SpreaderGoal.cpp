/*
 * Spreads a cover across the board when covered cells take part in matches or hits, and collects
 * one goal for each cover added. Initialize activates this only if a goal detects spreaderBlock.
 * OnBreakBlock and OnBooster decide which cells qualify, and TryAddSpreader then does the
 * covering, the collecting and the sound. Two temporary lists, of cells that count as covered and
 * of ways that are blocked, hold for one cascade, so FollowCascade must run before they are used.
 */
#include "MatchGame/Mechanics/Areas/SpreaderGoal.h"

#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Effects/SpawnBlockEffectDefinition.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

namespace {

// The lists are plain vectors searched from the front, and AddHashKey keeps them free of
// duplicates.
bool HasHashKey(const std::vector<int32_t> &keys, int32_t key) { return std::ranges::find(keys, key) != keys.end(); }

void AddHashKey(std::vector<int32_t> &keys, int32_t key) {
    if (!HasHashKey(keys, key))
        keys.push_back(key);
}

}

// --- The goal ---

void SpreaderGoal::Initialize() {
    BlockGoalSet *goals = simulator->GetBlockGoalSet();
    // Each of these is needed later without a further check, and the board must also have the
    // position at which covers lie.
    if (!goals || !settings.spreaderBlock || !settings.createEffect || !Board().HasKey(CoverKey({})))
        return;
    for (BlockGoal &goal : goals->Goals()) {
        if (goal.blockDetector && goal.blockDetector->Detect(settings.spreaderBlock->Id(), 0)) {
            state.levelHasSpreaderGoal = true;
            // Replaces the goal's count with the number of cells that can be covered now. Only the
            // first matching goal is set.
            goal.count = NumSpreaderGoalsLeft();
            return;
        }
    }
}

int32_t SpreaderGoal::NumSpreaderGoalsLeft(BoardModel &board) const {
    if (!settings.spreaderBlock || !settings.createEffect)
        return 0;
    return static_cast<int32_t>(std::ranges::count_if(
        board.Tiles(), [&](const TileModel &tile) { return CanBeCovered(CoverKey(tile.gridKey), board); }));
}

bool SpreaderGoal::CanBeCovered(const Vector3Int &cubeKey, BoardModel &board) const {
    return settings.createEffect->IsTargetPosValid(cubeKey, board, std::nullopt, settings.spreaderBlock->Id(), false);
}

// --- Spreading ---

void SpreaderGoal::ResetTempValues() {
    state.tempInstigatorSpreaders.clear();
    state.tempBlockedNeighbors.clear();
}

// Resets the temporary values when a new cascade has begun. Called before each use of them, as a handler of
// onIncrementCascade would be missing in clones of the simulator.
void SpreaderGoal::FollowCascade() {
    // The exchange stores the current count and returns the previous one. Going from cascade 2 to
    // 3 clears the lists once, and further calls within 3 keep them.
    if (std::exchange(state.cascade, simulator->CascadesCount()) != simulator->CascadesCount())
        ResetTempValues();
}

void SpreaderGoal::OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) {
    if (!state.levelHasSpreaderGoal || !isEnabled || simulator->GetBoolData(Simulator::DataKey::GameOver))
        return;
    FollowCascade();
    // Must come first, as it fills in the target's data, from which the cell is read next.
    simulator->FillBreakContextTargetData(context);
    const Vector3Int target = context.targetCubeKey;
    if (target == BreakContext::invalidCubeKey)
        return simulator->Services().LogError("SpreaderGoal", "OnBreakBlock",
                                              "Attempted to spread pomble to invalid cube key");

    const BreakContext::Instigator &instigator = context.instigator;
    // Recorded while the blocker still stands. If this hit destroys it, the way from the
    // instigator stays blocked for the rest of the cascade.
    if (instigator.name && ContainsSpreadBlocker(target, instigator.cubeKey))
        AddHashKey(state.tempBlockedNeighbors, CalcNeighborHash(instigator.cubeKey, target));
    // A hit that only damages its target doesn't spread. One with no damage, or without a target,
    // goes on.
    if (context.target && !context.TargetIsCompletelyBroken() && context.damage != 0)
        return;
    // A match that spreads covers its cells itself, so the instigator is examined only if that
    // didn't happen.
    if (!TryDoMatchSpread(context, delay, queue) && InstigatorCarriesCover(context))
        TryAddSpreader(target, delay, queue);
}

bool SpreaderGoal::TryDoMatchSpread(const BreakContext &context, uint32_t delay, Queue &queue) {
    const bool isMatch = context.type == BreakContext::Type::Match || context.type == BreakContext::Type::Combo;
    // One cell from which the cover can spread is enough for the whole match.
    if (!isMatch ||
        std::ranges::none_of(context.matchPositions, [&](const Vector3Int &cell) { return CanSpreadFrom(cell); }))
        return false;
    for (const Vector3Int &cell : context.matchPositions) {
        // Cells that got no new cover are remembered, so that ContainsSpreaderGoal treats them as
        // covered until the next cascade.
        if (!TryAddSpreader(cell, delay, queue))
            AddHashKey(state.tempInstigatorSpreaders, GridToHashKey(cell.XY()));
    }
    return true;
}

bool SpreaderGoal::InstigatorCarriesCover(const BreakContext &context) const {
    const BreakContext::Instigator &first = context.instigator;
    const BreakContext::Instigator &second = context.secondaryInstigator;
    // A first instigator in noShootThrough doesn't pick up covers on its way, unless the second
    // one is listed as an exception.
    const bool shootsThrough = !ContainsName(settings.noShootThrough, first.name) ||
                               ContainsName(settings.shootThroughSecondaryInstigators, second.name);
    if (first.name &&
        (CanSpreadFrom(first.cubeKey) || (shootsThrough && SpreaderBetween(first.cubeKey, context.targetCubeKey))))
        return true;
    // The second instigator matters only if the first is absent or can't shoot through.
    return second.name && ContainsSpreaderGoal(second.cubeKey) && (!shootsThrough || !first.name);
}

void SpreaderGoal::OnBooster(Queue &queue, BoosterContext &context) {
    if (!state.levelHasSpreaderGoal)
        return;
    FollowCascade();
    // The index also selects the delay, so each cover appears when the booster reaches its cell.
    // Only empty cells and those with an exempt block are covered here.
    for (uint32_t i = 0; i < context.TargetCubeKeys.size(); i++) {
        const Vector3Int &cell = context.TargetCubeKeys[i];
        const BlockModel *block = Board().TryGetBlockModel(cell);
        if (!ContainsSpreaderGoal(cell) && (!block || IsException(*block)))
            TryAddSpreader(cell, context.TotalDelay(i), queue);
    }
}

bool SpreaderGoal::TryAddSpreader(const Vector3Int &cell, uint32_t delay, Queue &queue) {
    // A blocked cell or an effect that fails ends this before any goal is collected, so goals and
    // covers stay in step.
    if (ContainsSpreadBlocker(cell) ||
        !settings.createEffect->Apply(*simulator, CoverKey(cell.XY()), queue, {.parentDelay = delay}))
        return false;
    if (BlockGoalSet *goals = simulator->GetBlockGoalSet()) {
        BreakContext collected;
        // This model only tells the goals what was collected, and isn't put on the board here.
        collected.target = &settings.spreaderBlock->CreateModel(0, Board());
        collected.dooberGridKey = cell.XY();
        collected.dooberGridSize = collected.target->GridSize();
        collected.numGoalsToCollect = 1;
        goals->CollectBreak(collected, delay, queue);
    }
    if (settings.audioClipIndex != -1)
        queue.Enqueue<PlayAudio>(InParallel, settings.audioClipIndex, delay);
    return true;
}

// --- Covered cells ---

bool SpreaderGoal::ContainsSpreaderGoal(const Vector3Int &cell) const {
    // Remembered cells count even if the board has no cover there.
    if (HasHashKey(state.tempInstigatorSpreaders, GridToHashKey(cell.XY())))
        return true;
    const BlockModel *cover = Board().TryGetBlockModel(CoverKey(cell.XY()));
    return cover && cover->name == settings.spreaderBlock->Id();
}

bool SpreaderGoal::ContainsSpreadBlocker(const Vector3Int &cell, const Vector3Int &source) const {
    return std::ranges::any_of(settings.blockerDepths, [&](const Ref<BoardDepthId> &depthId) {
        const BlockModel *block = Board().TryGetBlockModel(Vector3Int(cell.XY(), DepthOf(depthId)));
        // A zero source stands for none, and the cell then serves as its own source. The cover
        // itself and exempt blocks don't block.
        return IsWayBlocked(source == Vector3Int::Zero ? cell : source, cell) ||
               (block && block->name != settings.spreaderBlock->Id() && !IsException(*block));
    });
}

bool SpreaderGoal::IsWayBlocked(const Vector3Int &source, const Vector3Int &target) const {
    return HasHashKey(state.tempBlockedNeighbors, CalcNeighborHash(source, target));
}

bool SpreaderGoal::IsException(const BlockModel &block) const {
    return settings.spreadBlockerExceptions && settings.spreadBlockerExceptions->Contains(block.name);
}

// True if the cell is blocked, or if it could take a cover but has none yet. SpreaderBetweenStep
// rejects such cells.
bool SpreaderGoal::ValidButNotCurrently(const Vector3Int &cell, const Vector3Int &source) const {
    if (IsWayBlocked(source, cell) || IsWayBlocked(cell, cell) || ContainsSpreadBlocker(cell))
        return true;
    return !ContainsSpreaderGoal(cell) && CanBeCovered(Vector3Int(cell.XY(), source.z), Board());
}

// Walks from the target towards the source, straight along the longer axis or diagonally. From (2,
// 1) to a source at (5, 2), the way is (3, 1), so it tries (3, 1) first and then (3, 2). Every
// step shortens the longer distance by one, so the recursion ends.
bool SpreaderGoal::SpreaderBetween(const Vector3Int &source, const Vector3Int &target) const {
    const Vector2Int way = source.XY() - target.XY();
    const Vector2Int step(std::clamp(way.x, -1, 1), std::clamp(way.y, -1, 1));
    return (std::abs(way.x) > std::abs(way.y) && SpreaderBetweenStep(source, target, {step.x, 0})) ||
           (std::abs(way.y) > std::abs(way.x) && SpreaderBetweenStep(source, target, {0, step.y})) ||
           (way.x != 0 && way.y != 0 && SpreaderBetweenStep(source, target, step));
}

bool SpreaderGoal::SpreaderBetweenStep(const Vector3Int &source, const Vector3Int &target,
                                       const Vector2Int &step) const {
    // Takes the depth of the source, so that arriving at its cell makes the two keys equal and
    // stops the walk.
    const Vector3Int next(target.XY() + step, source.z);
    if (!Board().TryGetTileModel(next.XY()) || next == source)
        return false;
    // An unsuitable cell doesn't end the search, which goes on from there towards the source.
    return (ContainsSpreaderGoal(next) && !ContainsSpreadBlocker(next, source) &&
            !ValidButNotCurrently(next, source)) ||
           SpreaderBetween(source, next);
}

void SpreaderGoalSettings::Describe(TypeDescription<SpreaderGoalSettings> type) {
    using Self = SpreaderGoalSettings;
    type.Base<MechanicSettings>()
        .Fields<&Self::spreaderBlock, &Self::createEffect, &Self::audioClipIndex, &Self::noShootThrough,
                &Self::shootThroughSecondaryInstigators, &Self::spreadBlockerExceptions, &Self::blockerDepths>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<SpreaderGoal>, "MatchGame.SpreaderGoalDefinition")

}
