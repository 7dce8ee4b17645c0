/*
 * Shortens paths of linked blocks from the tail: a hit on any piece of a roll breaks its last
 * piece, and the piece before it becomes the new tail. A roll is a range in the shared list
 * state.pieces, with the head at index 0 and the tail at count - 1. OnBreakBlock checks the
 * protection and passes the hit to BreakTail, which breaks the tail, protects the rest and updates
 * its looks. Apply later lifts the mark against targeting, while OnClearProtection ends the
 * protection against hits. OnDirtyBoard finds the rolls anew, even in the middle of a break, so
 * code that runs after one must read the roll again.
 */
#include "MatchGame/Mechanics/Spawners/FruitRoll.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Commands/PreviewCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Effects/BreakActionDefinition.h"
#include "MatchGame/Mechanics/Difficulty/Recoloring.h"
#include "MatchGame/Mechanics/Movers/PathOrientation.h"
#include "MatchGame/Mechanics/Spawners/PreviewGenerator.h"
#include "MatchGame/Mechanics/Spawners/Spawning.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

namespace {

// A piece of a path has three looks for each side from which the path can enter it: straight on, then the two corners.
constexpr int32_t FormsPerSide = 3;
// Forms run from 0 to 11: form / FormsPerSide is the side and form % FormsPerSide the look. Form 7
// is side 2 with look 1, the first of its corners.
constexpr int32_t PathForms = 4 * FormsPerSide;

const BlockDataField *DirectionFieldOf(const BlockModel &piece) {
    const Variant *variant = piece.TryGetPrimaryVariant();
    return variant ? FindDataField(variant->dataFields, BlockDataField::Key::Direction) : nullptr;
}

// The last animation is also for indices behind the end.
const Norvex::AnimatorViewParameter *RollAnimation(const FruitRollSettings::Animations &animations, size_t index) {
    // The list must not be empty, as size() - 1 would wrap around. InitFruitRolls ensures this by
    // leaving no rolls when NumStates is 0. With three entries, index 5 gives entry 2.
    return animations[std::min(index, animations.size() - 1)].Get();
}

}

// Only the ranges in use are visited. A broken tail stays in the list behind its roll's count, and
// no block needs to match it.
void FruitRollState::Visit(KeptBlocks &kept) {
    for (const Roll &roll : rolls) {
        for (int32_t i = 0; i < roll.count; i++)
            kept.Same(pieces[roll.first + i]);
    }
}

void FruitRoll::Initialize() {
    state.enableParallelEffect = simulator->Configuration().gameplay.enableFruitRollParallelEffect;
    state.fruitRollCornerTailUpdateDir = simulator->Configuration().blocks.fruitRollCornerTailUpdateDir;
    InitFruitRolls();
}

void FruitRoll::CopyState(const Mechanic &source) {
    MechanicOf::CopyState(source);
    // These entries point to queues made for the state that is replaced here, so a later hit must
    // not add to them.
    existingBreakQueues.clear();
}

void FruitRoll::OnDirtyBoard() {
    InitFruitRolls();
    // There is no queue here for the new looks, so they wait for the next Apply. The rolls
    // themselves are already up to date for hits that come before it.
    state.dirty = true;
}

void FruitRoll::Finalize(Queue &queue) {
    if (isEnabled)
        UpdateStates(queue);
}

bool FruitRoll::Apply(Queue &queue) {
    if (simulator->GetBoolData(Simulator::DataKey::GameOver))
        return false;
    if (std::exchange(state.dirty, false))
        UpdateStates(queue);
    // The mark against targeting outlasts the hit by one call. A hit sets didBreak, the next Apply
    // moves it to previousDidBreak and returns true, and the Apply after that lifts the marks and,
    // without a new hit, returns false. isProtected isn't touched, so hits can still be held off
    // after that.
    if (state.previousDidBreak) {
        for (Roll &roll : state.rolls)
            roll.isTargetProtected = false;
        UpdateStates(queue);
    }
    state.previousDidBreak = std::exchange(state.didBreak, false);
    return state.previousDidBreak;
}

bool FruitRoll::UnprotectTarget() const { return simulator->Configuration().unprotectOnBreakerBreak.value_or(false); }

PreviewGenerator *FruitRoll::PreviewGenerator() {
    if (!previewGenerator)
        previewGenerator = simulator->GetMechanic<MatchGame::PreviewGenerator>();
    return *previewGenerator;
}

// --- Finding the rolls ---

void FruitRoll::InitFruitRolls() {
    activeFruitRolls.clear();
    GatherKinds(Board(), settings.fruitRolls, activeFruitRolls);
    isEnabled = !activeFruitRolls.empty() && NumStates() > 0;
    // With no pieces gathered, CreateGroups gives every roll a count of 0, which the other methods
    // treat as absent.
    if (!isEnabled)
        activeFruitRolls.clear();
    state.totalCount = static_cast<int32_t>(activeFruitRolls.size());
    state.brokenCount = 0;
    CreateGroups();
}

// Finds all rolls and their pieces. Earlier entries of state.rolls stay, since protections are stored by a roll's
// index.
void FruitRoll::CreateGroups() {
    state.pieces.clear();
    // Entries that find no head below keep a count of 0. If there were three rolls and two are
    // found now, the third entry stays but is empty.
    for (Roll &roll : state.rolls)
        roll.count = 0;
    size_t next = 0;
    for (const BlockModel *piece : activeFruitRolls) {
        if (piece->GetDataField(BlockDataField::Key::Origin, true) <= 0)
            continue;
        Roll &roll = next < state.rolls.size() ? state.rolls[next] : state.rolls.emplace_back();
        next++;
        roll.first = static_cast<int32_t>(state.pieces.size());
        AssignGroupId(*piece);
        // The pieces of a roll are added in one run, so first and count describe it fully.
        // maxCount starts again from the length found here, and with it the shares in
        // GetConvertAnim.
        roll.count = roll.maxCount = static_cast<int32_t>(state.pieces.size()) - roll.first;
    }
}

// Follows the path from the head and adds its pieces in order. It ends where no piece lies ahead,
// where two pieces can't link, or at a piece whose Origin isn't 0, such as another head. The
// search through all of state.pieces also ends a path that closes into a ring, and keeps a piece
// from belonging to two rolls.
void FruitRoll::AssignGroupId(const BlockModel &head) {
    for (const BlockModel *piece = &head;;) {
        state.pieces.push_back(piece->Id());
        BlockModel *next = GetFruitRoll(PathOrientation::GetTargetKey(*piece));
        if (!next || std::ranges::count(state.pieces, next->Id()) || !PathOrientation::CanLink(piece, next) ||
            next->GetDataField(BlockDataField::Key::Origin, true) != 0)
            return;
        next->refCubeKey = head.cubeKey;
        piece = next;
    }
}

BlockModel *FruitRoll::GetFruitRoll(const Vector2Int &gridKey) const {
    const auto found = std::ranges::find(activeFruitRolls, gridKey, &BlockModel::GridKey);
    return found != activeFruitRolls.end() ? *found : nullptr;
}

// Gives no roll for a null piece, and none for a tail that was already subtracted, since it lies
// outside the range.
std::optional<size_t> FruitRoll::RollOf(const BlockModel *piece) const {
    for (size_t i = 0; piece && i < state.rolls.size(); i++) {
        const Roll &roll = state.rolls[i];
        if (roll.count > 0 && std::ranges::count(std::span(state.pieces).subspan(roll.first, roll.count), piece->Id()))
            return i;
    }
    return std::nullopt;
}

// --- Hits ---

void FruitRoll::OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) {
    // Ignores the breaks that this mechanic causes itself: TryBreak sets useOverrideBreakAction.
    if (!isEnabled || !context.target || context.target->useOverrideBreakAction)
        return;
    const std::optional<size_t> roll = RollOf(context.target);
    if (!roll || IsGuarded(*roll, context) || simulator->GetBoolData(Simulator::DataKey::GameOver))
        return;
    // All hits on a roll within one resolve share this queue, so its breaks follow each other.
    // Blocks that are spawned get a queue for each hit.
    Queue &breakQueue = *GetBreakQueue(*roll, delay).queue;
    Queue &spawnQueue = simulator->NewQueue(Queue::Order::Series, delay);
    BreakTail(*roll, context, breakQueue, spawnQueue);

    if (!spawnQueue.IsEmpty())
        queue.Enqueue(spawnQueue, InParallel);
    if (breakQueue.IsEmpty() || !queue.IsWanted())
        return;
    // The shared queue may enter the outer queue only once. A second hit in the same resolve finds
    // the flag set and has only added its steps.
    if (!std::exchange(GetBreakQueue(*roll, delay).isEnqueued, true))
        queue.Enqueue(breakQueue, InParallel);
    state.didBreak = true;
}

// The delay counts only for the hit that creates the queue: if the first comes with 10 and the
// second with 30, both use the queue made with 10.
FruitRoll::BreakQueue &FruitRoll::GetBreakQueue(size_t roll, uint32_t delay) {
    for (BreakQueue &existing : existingBreakQueues) {
        if (existing.roll == roll && existing.resolveCount == simulator->ResolveCount())
            return existing;
    }
    existingBreakQueues.push_back({roll, simulator->ResolveCount(), &simulator->NewQueue(Queue::Order::Series, delay)});
    return existingBreakQueues.back();
}

void FruitRoll::BreakTail(size_t index, const BreakContext &hit, Queue &breakQueue, Queue &spawnQueue) {
    // A copy, because the break below can lead to OnDirtyBoard, which rewrites the rolls and their
    // pieces.
    const Roll before = state.rolls[index];
    const BlockModel &head = PieceOf(before, 0);
    BlockModel &tail = PieceOf(before, before.count - 1);
    // Read before the break, as the head is itself the tail when one piece is left.
    const bool spawns = head.HasDataField(BlockDataField::Key::FactoryId, true);
    if (spawns && PreviewGenerator())
        PreviewGenerator()->Apply(breakQueue);
    const bool together = state.enableParallelEffect;
    // In parallel mode the break and the new looks share one step, and breakScrollDelay holds the
    // looks back. Otherwise the looks form a step of their own after the break and need no delay.
    Queue &step = together ? simulator->NewQueue(Queue::Order::Parallel) : breakQueue;
    if (!TryBreak(tail, before.count == 1, hit.damage, step))
        return;

    // Once the count drops, SetTileProperties no longer reaches this piece, so its entries must go
    // now.
    RemoveTileProperties(tail);
    Roll &roll = state.rolls[index];
    // Subtracts the tail, unless OnDirtyBoard has already counted the roll anew without it.
    if (RollOf(&tail) == index) {
        roll.count--;
        state.brokenCount++;
    }
    if (roll.count > 0) {
        // Must come before UpdateState, which writes the isTargetProtected set here to the tiles.
        Protect(index, hit);
        Queue &looks = together ? step : simulator->NewQueue(Queue::Order::Parallel);
        UpdateState(roll, looks, together ? settings.breakScrollDelay : 0);
        if (!together)
            breakQueue.Enqueue(looks, InSeries);
    }
    if (together && !step.IsEmpty())
        breakQueue.Enqueue(step, InSeries);
    // Comes last because the new block takes the place that the tail has left.
    if (spawns)
        FactorySpawn(head, tail, spawnQueue);
}

bool FruitRoll::TryBreak(BlockModel &tail, bool isLast, int32_t damage, Queue &queue) {
    BreakContext context;
    context.target = &tail;
    context.propertyCheck = Properties::Key::Breakable;
    context.skipTilePropertyCheck = true;
    context.damage = damage;
    context.waitForBreakAnim = settings.waitForBreakAnim;
    // Only the last piece plays the final animation. The pieces before it don't collect goals, so
    // a roll of four leaves that to its fourth break.
    if (isLast) {
        context.animKeyBreak = settings.animFinalBreak.Get();
    } else {
        context.discardImmediately = settings.discardImmediately;
        context.collectGoals = false;
        context.viewIndex = -1;
    }
    // Must be set before the break, so that OnBreakBlock knows it as one of its own. If the break
    // fails it has to be taken back, or later hits on this piece would be ignored.
    tail.SetOverrideBreakAction(true, settings.breakAction.Get());
    if (simulator->TryBreakBlock(context, 0, queue))
        return true;
    tail.SetOverrideBreakAction(false, nullptr);
    return false;
}

void FruitRoll::FactorySpawn(const BlockModel &head, const BlockModel &tail, Queue &queue) {
    BlockModel *block = nullptr;
    // A block inside the tail comes before the head's factory, and only the first one is used.
    // BreakTail gets here only if the head has a FactoryId, so that holds for contained blocks
    // too.
    if (!tail.GetContainedBlocks().empty())
        block = &Board().CreateBlock(tail.GetContainedBlocks()[0]);
    else if (BlockModelFactory *factory = FactoryOf(Board(), head))
        block = factory->Create();
    if (!block)
        return;
    Board().SetBlockModel(tail.cubeKey, block);
    simulator->AddProtectedBlockKey(*block, false, false);
    simulator->ShowCreatedBlock(*block, queue, InSeries, {});
    queue.Enqueue<MoveBlock>(InSeries, *block, 0u, MoveBlock::Options());
}

// --- Protection ---

bool FruitRoll::IsGuarded(size_t index, const BreakContext &hit) const {
    const Roll &roll = state.rolls[index];
    const FruitRollState::InstigatorProtection against{hit.instigator.blockModelKey, index};
    // A roll can be closed to all hits, to one instigator, or to matches. With only
    // isMatchProtected set, a hit with matchId 5 is held off, while one with a negative matchId
    // gets through.
    const bool isGuarded = roll.isProtected || std::ranges::count(state.instigatorProtectedGroups, against) ||
                           (roll.isMatchProtected && hit.matchId >= 0);
    return isGuarded && !ContainsName(settings.noProtectionFromInstigators, hit.instigator.name);
}

void FruitRoll::Protect(size_t index, const BreakContext &hit) {
    using enum Properties::Key;
    if (ContainsName(settings.noProtectionFromInstigators, hit.instigator.name))
        return;
    Roll &roll = state.rolls[index];
    // The narrow protections apply if the configuration asks for them or the head has the
    // property. A match hit on a head that has only the instigator property falls through to the
    // second case. Only the full protection also stops targeting, since after the others different
    // hits can still break the roll.
    const auto isOnlyAgainst = [&](Properties::Key cause) {
        return UnprotectTarget() || Board().GetInt(PieceOf(roll, 0), cause) > 0;
    };
    if (hit.matchId >= 0 && isOnlyAgainst(BreakCadenceMatchBreakProtect))
        roll.isMatchProtected = true;
    else if (isOnlyAgainst(BreakCadenceInstigatorBreakProtect))
        state.instigatorProtectedGroups.push_back({hit.instigator.blockModelKey, index});
    else
        roll.isProtected = roll.isTargetProtected = true;
}

void FruitRoll::OnClearProtection(BreakCadence cadence) {
    // Hits from here on start new queues instead of adding to those of earlier hits.
    existingBreakQueues.clear();
    for (size_t index = 0; index < state.rolls.size(); index++) {
        Roll &roll = state.rolls[index];
        // Rolls are freed only at the cadence that their head names. An empty roll has no head to
        // ask, so its isProtected is cleared at any cadence.
        if (roll.count > 0) {
            if (BreakCadence(Board().GetInt(PieceOf(roll, 0), Properties::Key::BreakCadence)) != cadence)
                continue;
            roll.isMatchProtected = false;
            std::erase_if(state.instigatorProtectedGroups, [&](const auto &entry) { return entry.roll == index; });
        }
        // A mark that OnSeekerTargeted set on a roll without isProtected stays, and is left for
        // Apply to lift.
        if (std::exchange(roll.isProtected, false)) {
            roll.isTargetProtected = false;
            SetTileProperties(roll);
        }
    }
}

// Frees the whole roll whichever of its pieces is given, at once and whatever its cadence.
void FruitRoll::OnRemoveProtection(BlockModel &block) {
    const std::optional<size_t> index = RollOf(&block);
    if (!index)
        return;
    Roll &roll = state.rolls[*index];
    roll.isProtected = roll.isTargetProtected = roll.isMatchProtected = false;
    std::erase_if(state.instigatorProtectedGroups, [&](const auto &entry) { return entry.roll == index; });
    SetTileProperties(roll);
}

// One targeted piece marks the whole roll, so that no further seeker picks it. Hits still count,
// as IsGuarded doesn't read this mark.
void FruitRoll::OnSeekerTargeted(const Vector3Int &cubeKey) {
    const std::optional<size_t> index = RollOf(Board().TryGetBlockModel(cubeKey));
    if (index && !std::exchange(state.rolls[*index].isTargetProtected, true))
        SetTileProperties(state.rolls[*index]);
}

// Has to run after each change of count or isTargetProtected. With four pieces BreakableHider is
// true for index 3 only; after a break it must be true for index 2.
void FruitRoll::SetTileProperties(const Roll &roll) const {
    for (int32_t i = 0; i < roll.count; i++) {
        const BlockModel &piece = PieceOf(roll, i);
        const std::array<TilePropertyValue, 2> values{{
            {Properties::Key::BreakableHider, i == roll.count - 1, settings.depthId},
            {Properties::Key::DisableTargeting, roll.isTargetProtected, settings.depthId},
        }};
        Board().GetTileModel(piece).AddTileProperties(values, piece.key);
    }
}

void FruitRoll::RemoveTileProperties(const BlockModel &piece) const {
    Board().GetTileModel(piece).RemoveTileProperties(piece.key);
}

// --- Appearance ---

void FruitRoll::UpdateStates(Queue &queue) {
    for (const Roll &roll : state.rolls)
        UpdateState(roll, queue, 0);
}

void FruitRoll::UpdateState(const Roll &roll, Queue &queue, uint32_t delay) {
    if (roll.count == 0)
        return;
    SetTileProperties(roll);
    if (roll.count == 1)
        return UpdateLonelyHead(roll, queue, delay);
    queue.Enqueue<AnimateBlock>(InParallel, PieceOf(roll, 0), delay, GetConvertAnim(settings.animHead, roll), false);
    UpdateTail(roll, queue, delay);
    // Covers the pieces between the ends: 1 to 3 in a roll of five, none in a roll of two.
    for (int32_t i = 1; i < roll.count - 1; i++)
        queue.Enqueue<AnimateBlock>(InParallel, PieceOf(roll, i), delay, settings.animConvertToBody.Get(), false);
}

// A single piece is head and tail at once. It takes its look from animHead if it has a direction
// or the setting asks for it, otherwise from animTail.
void FruitRoll::UpdateLonelyHead(const Roll &roll, Queue &queue, uint32_t delay) {
    BlockModel &head = PieceOf(roll, 0);
    const bool hasDirection = DirectionFieldOf(head);
    if (hasDirection)
        head.AddDataField(BlockDataField::Key::Origin, -1);
    const bool looksLikeHead = hasDirection || settings.useHeadOnLastBlock;
    ShowAsEnd(head, GetConvertAnim(looksLikeHead ? settings.animHead : settings.animTail, roll), queue, delay);
}

void FruitRoll::UpdateTail(const Roll &roll, Queue &queue, uint32_t delay) {
    BlockModel &tail = PieceOf(roll, roll.count - 1);
    const Variant *variant = tail.TryGetPrimaryVariant();
    const bool hasSubType = variant && HasDataField(variant->Definition()->dataFields, BlockDataField::Key::SubType);
    const Norvex::AnimatorViewParameter *animation = GetConvertAnim(settings.animTail, roll);
    if (const BlockDataField *direction = DirectionFieldOf(tail)) {
        // The index in animTail for each direction in which the path reaches the tail: up, down, left, right.
        constexpr std::array<size_t, 4> bySide{4, 1, 2, 3};
        const int32_t form = direction->value;
        // Form 7 has side 2, and bySide gives entry 2 of animTail. A form outside 0 to 11 takes
        // entry 0.
        animation = RollAnimation(settings.animTail, IsInside(form, PathForms) ? bySide[form / FormsPerSide] : 0);
        tail.AddDataField(BlockDataField::Key::Origin, -1);
    } else if (state.fruitRollCornerTailUpdateDir || !ContainsName(settings.fruitRollCornerTailUpdateList, tail.name)) {
        Straighten(tail, queue, delay);
    }
    // A tail whose kind has a SubType isn't shown as an end, but the changes above still apply to
    // it.
    if (!hasSubType)
        ShowAsEnd(tail, animation, queue, delay);
}

// Turns a corner into the straight piece of the same side: form 7 becomes 7 - 1 = 6. Forms 0, 3, 6
// and 9 are straight already and stay as they are.
void FruitRoll::Straighten(BlockModel &tail, Queue &queue, uint32_t delay) const {
    const int32_t form = tail.VariantIndex();
    if (!IsInside(form, PathForms) || form % FormsPerSide == 0)
        return;
    SetColor(Board(), tail, tail.variants[0], form - form % FormsPerSide);
    // The model has changed already; this command shows it. The tail is passed twice because it
    // remains the same block.
    queue.Enqueue<MorphBlock>(InParallel, tail, tail, MorphBlock::Options{.ignoreForStats = true}, delay);
}

void FruitRoll::ShowAsEnd(BlockModel &piece, const Norvex::AnimatorViewParameter *animation, Queue &queue,
                          uint32_t delay) {
    simulator->InvokeUpdateBlockEvent(piece);
    queue.Enqueue<AnimateBlock>(InParallel, piece, delay, animation, false);
    if (settings.convertToTailEffect)
        queue.Enqueue<AttachViewToBlock>(InSeries, settings.convertToTailEffect.Get(), piece.key, delay, false, false,
                                         std::nullopt);
    queue.Enqueue<UpdatePreviews>(InParallel, true, piece, delay);
}

const Norvex::AnimatorViewParameter *FruitRoll::GetConvertAnim(const Settings::Animations &animations,
                                                               const Roll &roll) const {
    // By share, the index falls with the part of the roll that is left. With 4 states and a
    // maxCount of 8, a count of 8 gives 3, 4 gives 1, and 2 gives 0, which is raised to 1. Entry 0
    // is thus kept for a single piece. Without shares the index is count - 1, and RollAnimation
    // limits it to the list.
    const bool byShare = settings.usePercentConversion && roll.count >= 2;
    return RollAnimation(animations,
                         byShare ? std::max(1, roll.count * NumStates() / roll.maxCount - 1) : roll.count - 1);
}

// The shorter list decides, so that a share leads to an entry that both lists have. If either is
// empty, the mechanic stays off.
int32_t FruitRoll::NumStates() const {
    return static_cast<int32_t>(std::min(settings.animHead.size(), settings.animTail.size()));
}

void FruitRollSettings::Describe(TypeDescription<FruitRollSettings> type) {
    using Self = FruitRollSettings;
    type.Base<MechanicSettings>()
        .Fields<&Self::fruitRolls, &Self::breakAction, &Self::usePercentConversion, &Self::useHeadOnLastBlock,
                &Self::waitForBreakAnim, &Self::discardImmediately, &Self::animFinalBreak, &Self::animConvertToBody,
                &Self::animHead, &Self::animTail, &Self::noProtectionFromInstigators, &Self::convertToTailEffect,
                &Self::fruitRollCornerTailUpdateList, &Self::breakScrollDelay>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<FruitRoll>, "MatchGame.FruitRollDefinition")

}
