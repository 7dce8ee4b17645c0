/*
 * Turns hits on rolls into steps across the board. OnBreakBlock collects the hits in the state;
 * the next Apply spends them, one Step per hit, and empties the list. Step changes the board at
 * once and queues the commands that show it, but it merely notes what has to break in rollsToBreak
 * and neighborsToBreak. BreakAll works through both lists after the last roll has moved, so later
 * rolls still meet what earlier ones have bumped into.
 */
#include "MatchGame/Mechanics/Movers/CinnamonRoll.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Mechanics/StableSort.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

#include <bit>

namespace MatchGame {

void CinnamonRoll::Initialize() {
    // Without a block the mechanic is switched off and OnBreakBlock records no hits. Step and
    // TurnAwayFromPortal rely on this: they use the block without a null check.
    if (!settings.cinnamonRollBlock)
        isEnabled = false;
    else if (settings.usePortals)
        PairPortals();
}

void CinnamonRoll::OnBreakBlock(BreakContext &context, uint32_t, Queue &) {
    BlockModel *roll = context.target;
    if (!isEnabled || !roll || roll->name != IdOf(settings.cinnamonRollBlock) || roll->HasModifier() ||
        !simulator->CanBreakBlock(context) || context.instigator.name == roll->name)
        return;
    // Each roll has one entry. A second hit raises its count to 2, and Apply then tries two steps.
    const auto known = std::ranges::find(state.cinnamonRollsToMove, roll->Id(), &CinnamonRollState::Hits::roll);
    if (known != state.cinnamonRollsToMove.end())
        known->count++;
    else
        state.cinnamonRollsToMove.push_back({roll->Id(), 1});
    simulator->AddProtectedBlockKey(*roll, false, false);
}

// The variant's own direction wins; 0 means that it has none. Otherwise the result is 1 to 4 for
// north, south, east and west: the variant at index 2 gives 2 + 1 = 3, east, and the random
// variant with displayFlag 4 gives bit_width(4) = 3, east as well.
Directions::Key CinnamonRoll::CinDir(const BlockModel &roll) const {
    const Variant *variant = roll.TryGetPrimaryVariant();
    if (!variant)
        return Directions::Key::None;
    if (const int32_t own = Board().GetProperties().GetIntFromVariantName(variant->name, Properties::Key::Direction))
        return Directions::Key(own);
    const bool isFlagged = variant->index == settings.randomVariantIndex;
    return Directions::Key(isFlagged ? static_cast<int32_t>(std::bit_width(variant->displayFlag)) : variant->index + 1);
}

bool CinnamonRoll::Apply(Queue &queue) {
    std::vector<CinnamonRollState::Hits> &rolls = state.cinnamonRollsToMove;
    if (rolls.empty() || simulator->GetBoolData(Simulator::DataKey::GameOver)) {
        rolls.clear();
        return false;
    }
    // Rolls that face west go first, then east, south and north.
    StableSortBy(rolls, [&](const auto &hits) { return -static_cast<int32_t>(CinDir(*Board().Find(hits.roll))); });
    // BreakAll leaves both lists filled, so they must be emptied before the first Step.
    rollsToBreak.clear();
    neighborsToBreak.clear();
    Queue &acts = simulator->NewQueue(Queue::Order::Parallel);
    for (const auto &[id, count] : rolls) {
        BlockModel &roll = *Board().Find(id);
        Queue &steps = simulator->NewQueue(Queue::Order::Series);
        // A roll that has left the board takes no step. With 3 hits and the edge one cell away,
        // the first Step moves the roll, the second returns false, and the last hit is dropped.
        for (int32_t left = Board().IsOnBoard(roll) ? count : 0; left > 0 && Step(roll, steps, acts);)
            left--;
        if (!steps.IsEmpty())
            queue.Enqueue(steps, InParallel);
    }
    BreakAll(acts);
    queue.Enqueue(acts, InParallel);
    rolls.clear();
    return true;
}

// A bump into an immovable block returns true although the roll stays where it is, so it uses up
// one hit and the next hit bumps again. Only the edge and the blocks in breakSelfOnHit end the
// walk.
bool CinnamonRoll::Step(BlockModel &roll, Queue &steps, Queue &acts) {
    const Directions::Key direction = CinDir(roll);
    const BlockModel *exit = OnPortal(roll, direction);
    const Vector2Int target = exit ? exit->GridKey() : roll.GridKey() + GetDirectionalStep(direction);
    const TileModel *tile = Board().TryGetTileModel(target);
    // The portal is checked first, so a roll at the edge goes on if it stands on one that leads
    // somewhere.
    if (!exit && (!tile || tile->isEmpty)) {
        rollsToBreak.push_back({&roll, direction});
        return false;
    }
    const bool breaksSelf = BreaksSelfAt(target);
    BlockModel *other = BlockInTheWay(target, settings.cinnamonRollBlock->DefaultDepth());
    if (breaksSelf)
        rollsToBreak.push_back({&roll, direction});
    if (other && (breaksSelf || !Board().GetBool(*other, Properties::Key::Movable)))
        HitImmovableObject(roll, *other, acts);
    else if (!breaksSelf)
        Move(roll, target, other, exit != nullptr, steps);
    return !breaksSelf;
}

// Each kind is looked up at its own default depth, so a roll can also break on a block that lies
// above or below its own layer.
bool CinnamonRoll::BreaksSelfAt(const Vector2Int &gridKey) const {
    return std::ranges::any_of(settings.breakSelfOnHit, [&](const Ref<BlockDefinition> &kind) {
        const BlockModel *block = kind ? Board().TryGetBlockModel(Vector3Int(gridKey, kind->DefaultDepth())) : nullptr;
        return block && block->name == kind->Id();
    });
}

Queue &CinnamonRoll::NewBatch(const BlockModel &roll) const {
    Queue &batch = simulator->NewQueue(Queue::Order::Parallel);
    batch.MarkAsBatch(CommandBatchManager::BatchType::CINNAMON_ROLL, {roll.CubeHashKey()});
    return batch;
}

void CinnamonRoll::Move(BlockModel &roll, const Vector2Int &gridKey, BlockModel *other, bool throughPortal,
                        Queue &steps) {
    // Taken before the swap, because other->cubeKey changes with it. The roll takes over the depth
    // of the block it trades places with.
    const Vector3Int cubeKey = other ? other->cubeKey : Vector3Int(gridKey, roll.Depth());
    Queue &batch = NewBatch(roll);
    if (batch.IsRecording())
        batch.AddDependencyKey(CubeToHashKey(cubeKey));
    Animate(roll, settings.moveAnims, CinDir(roll), 0, batch);
    if (settings.moveSound != -1)
        batch.Enqueue<PlayAudio>(InParallel, settings.moveSound, 0u);
    if (throughPortal)
        AnimatePortal(roll, 0, batch);

    // The calls above need the roll in its old cell, and TurnAwayFromPortal below needs it at the
    // exit.
    Board().MoveBlock(roll, cubeKey, true);
    // Without a tween, neither block is seen sliding across the board between the two portals.
    const MoveBlock::Options options{.tweenPrototype = throughPortal ? nullptr : settings.blockTween.Get()};
    batch.Enqueue<MoveBlock>(InParallel, roll, 0u, options);
    if (other)
        batch.Enqueue<MoveBlock>(InParallel, *other, 0u, options);
    if (throughPortal && settings.moveAwayFromPortals)
        TurnAwayFromPortal(roll, batch);
    steps.Enqueue(batch, InSeries);
}

void CinnamonRoll::TurnAwayFromPortal(BlockModel &roll, Queue &queue) const {
    const Directions::Key away = UpdateDirectionFromPortal(roll);
    // Reverses the index + 1 of CinDir: 3, east, is the variant at index 2. The next Step asks
    // CinDir again, so a roll with hits left goes on in the new direction.
    const VariantDefinition *facing = settings.cinnamonRollBlock->TryGetVariant(static_cast<int32_t>(away) - 1);
    if (away == CinDir(roll) || !facing || roll.variants.empty())
        return;
    roll.variants[0].SyncDefinition(*facing);
    roll.ResetCachedProperties();
    queue.Enqueue<MorphBlock>(InParallel, roll, roll, MorphBlock::Options{.ignoreForStats = true}, 0u);
}

void CinnamonRoll::HitImmovableObject(const BlockModel &roll, const BlockModel &obstacle, Queue &acts) {
    Queue &batch = NewBatch(roll);
    Animate(roll, settings.breakAnims, CinDir(roll), 0, batch);
    acts.Enqueue(batch, InParallel);
    // Bumps are compared by cell. If two rolls run into the same block, both play their animation,
    // but the second adds no hit unless enableBreakSameNeighbor is set.
    const bool wasBumped = std::ranges::count(neighborsToBreak, obstacle.cubeKey, &BreakContext::targetCubeKey) > 0;
    if (!ContainsName(settings.doNotHit, obstacle.name) && (!wasBumped || settings.enableBreakSameNeighbor))
        neighborsToBreak.push_back(BumpOf(roll, obstacle));
}

// A roll is in rollsToBreak at most once, since Step returns false after adding it and Apply then
// stops walking it.
void CinnamonRoll::BreakAll(Queue &acts) {
    for (const auto &[roll, direction] : rollsToBreak) {
        simulator->RemoveProtectedBlockKey(*roll);
        Animate(*roll, settings.breakAnims, direction, 0, acts);
        BreakForGood(*roll, 0, acts);
    }
    for (BreakContext &bump : neighborsToBreak) {
        // The bump was noted while rolls were still moving, and the rolls above have broken since,
        // so the target is looked up afresh. It can be null by now.
        simulator->FillBreakContextTargetData(bump);
        if (settings.forceBreakNeighbor && bump.target)
            simulator->RemoveProtectedBlockKey(*bump.target);
        simulator->TryBreakBlock(bump, 0, acts);
    }
}

void CinnamonRollSettings::Describe(TypeDescription<CinnamonRollSettings> type) {
    using Self = CinnamonRollSettings;
    type.Base<RollerSettings>()
        .Fields<&Self::cinnamonRollBlock, &Self::randomVariantIndex, &Self::breakSelfOnHit, &Self::usePortals,
                &Self::moveAwayFromPortals, &Self::enableBreakSameNeighbor, &Self::forceBreakNeighbor, &Self::moveSound,
                &Self::waitForSwapAnim>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<CinnamonRoll>, "MatchGame.CinnamonRollDefinition")

}
