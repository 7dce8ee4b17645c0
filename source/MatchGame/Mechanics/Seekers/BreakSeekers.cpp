/*
 * Lets blocks that are hit fly off and break at a chosen target. During the breaks, OnBreakBlock
 * only notes each seeker that takes off in the state; a later Apply turns these notes into
 * flights, gives each a target, moves it there in the model at once, and then breaks it with
 * another action. Seekers without a target go back into the notes for the next Apply. Priority
 * marks on tiles steer the choice: a chosen cell has its priority set to 0, and OnResolveEnd gives
 * it back. The commands for the views are written alongside, moves before breaks.
 */
#include "MatchGame/Mechanics/Seekers/BreakSeekers.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/CharacterCommands.h"
#include "MatchGame/Commands/EffectViewCommands.h"
#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Effects/BreakActionDefinition.h"
#include "MatchGame/Effects/GoalTargetRules.h"
#include "MatchGame/Simulator/MechanicTuningData.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

// The bonus amount stays 0 unless there is tuning data and the bonus seeker is also one of the
// seekers. LaunchBonusSeekers relies on this when it uses the definition without a check.
void BreakSeekers::Initialize() {
    selector.Initialize(Scene());
    const auto *tuning = simulator->GetTuningData<BonusSeekerTuningData>();
    if (tuning && settings.bonusSeekerDefinition &&
        ContainsName(settings.seekers, settings.bonusSeekerDefinition->Id()))
        state.bonusSeekers = tuning->amount;
}

// The selector isn't part of the state, so the base class doesn't copy it. It is given this
// mechanic's own scene, not that of the source.
void BreakSeekers::CopyState(const Mechanic &source) {
    MechanicOf::CopyState(source);
    selector.CopyFrom(static_cast<const BreakSeekers &>(source).selector, Scene());
}

TargetScene BreakSeekers::Scene() const { return {&Board(), simulator, simulator->GetBlockGoalSet()}; }

// Searches from the back, so that the last entry that names the seeker wins. Null if none does.
const BreakSeekersSettings::EffectData *BreakSeekers::EffectDataOf(const BlockModel &seeker) const {
    const auto found = std::find_if(settings.effectsData.rbegin(), settings.effectsData.rend(),
                                    [&](const auto &data) { return ContainsName(data.seekers, seeker.name); });
    return found != settings.effectsData.rend() ? &*found : nullptr;
}

// --- Taking off ---

void BreakSeekers::OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) {
    BlockModel *block = context.target;
    if (!block)
        return;
    // A damage of 0 is the sign of a take-off. A listed seeker that arrives with any other damage
    // is treated like an ordinary block here.
    const bool takesOff = context.damage == 0 && ContainsName(settings.seekers, block->name);
    // A seeker that takes off leaves its cell, so it wears the mark just as a block that is
    // completely broken does.
    if (settings.priorityTileId && (takesOff || context.TargetIsCompletelyBroken()))
        WearMark(*block);
    if (!takesOff)
        return;

    // Kept by id, not by pointer: the note may wait through several calls of Apply and is copied
    // with the state. Apply looks the block up on its own board.
    state.brokenSeekers.push_back({block->Id(), context.effectorVariant});
    simulator->AddProtectedBlockKey(*block, false, false);
    const Settings::EffectData *effects = EffectDataOf(*block);
    if (effects && effects->originEffector)
        effects->originEffector->Apply(*simulator, *block, queue, {.parentDelay = delay});
    LaunchBonusSeekers(*block, delay, queue);
}

// Puts the bonus seekers on the seeker's cell and breaks them right away, so that they come back
// through OnBreakBlock. With an amount of 3, the count reads 0 during the three breaks, so calls
// from within launch nothing, and it is 3 again afterwards.
void BreakSeekers::LaunchBonusSeekers(const BlockModel &seeker, uint32_t delay, Queue &queue) {
    const bool isBonus =
        seeker.name == IdOf(settings.bonusSeekerDefinition) && seeker.VariantIndex() == settings.bonusSeekerVariant;
    if (isBonus)
        return;
    // Set to 0 while the bonus seekers take off, so that they don't launch further ones.
    const int32_t amount = std::exchange(state.bonusSeekers, 0);
    for (int32_t i = 0; i < amount; i++) {
        BlockModel &bonus = settings.bonusSeekerDefinition->CreateModel(settings.bonusSeekerVariant, Board());
        Board().SetBlockModel(seeker.cubeKey, &bonus, false);
        simulator->ShowCreatedBlock(bonus, queue, InParallel, {.delay = delay, .ignoreForStats = true});
        BreakContext context;
        context.target = &bonus;
        context.damage = bonus.GetHp(true);
        simulator->TryBreakBlock(context, delay, queue);
    }
    state.bonusSeekers = amount;
}

// --- Seeking and landing ---

bool BreakSeekers::Apply(Queue &queue) {
    if (state.brokenSeekers.empty())
        return false;
    flights.clear();
    for (const auto &[block, effectorVariant] : state.brokenSeekers) {
        Flight &flight = flights.emplace_back(Flight{Board().Find(block), effectorVariant});
        // Must happen before PlaceSeekers, which overwrites the seeker's position with that of its
        // target.
        flight.instigator.Set(flight.seeker);
    }
    // Must be cleared before PlaceSeekers, which adds the seekers without a target to the same
    // list.
    state.brokenSeekers.clear();

    // All seekers are moved before the first one breaks, so every target is chosen on the board as
    // it was before the landings. The two queues are then played one after the other.
    Queue &moves = simulator->NewQueue(Queue::Order::Parallel);
    PlaceSeekers(moves);
    Queue &breaks = simulator->NewQueue(Queue::Order::Parallel);
    for (const Flight &flight : flights)
        BreakSeeker(flight, breaks);
    for (Queue *written : {&moves, &breaks}) {
        if (!written->IsEmpty())
            queue.Enqueue(*written, InSeries);
    }
    // False if no seeker found a target, so seekers that merely wait don't count as a change.
    return !flights.empty();
}

void BreakSeekers::PlaceSeekers(Queue &queue) {
    selector.Reset(Scene());
    std::optional<bool> spread;
    uint32_t delay = 0;
    // Goes from the last flight to the first, so that erasing one doesn't shift those still to
    // come. The delay grows only for seekers with a target: with flights A, B, C and an interval
    // of 100, C starts at 0; if B finds nothing, A starts at 100.
    for (int32_t i = static_cast<int32_t>(flights.size()) - 1; i >= 0; i--) {
        BlockModel &seeker = *flights[i].seeker;
        const std::optional<Vector3Int> target = FindTarget(seeker, spread);
        if (!target) {
            state.brokenSeekers.push_back({seeker.Id(), flights[i].effectorVariant});
            flights.erase(flights.begin() + i);
            continue;
        }
        // Comes before the next search, so that the next seeker no longer sees this cell's
        // priority.
        SuspendMark(target->XY());
        MoveSeeker(seeker, *target, delay, MOVE_SORTING_ORDER + i, queue);
        simulator->InvokeOnSeekerTargeted(*target);
        delay += settings.breakInterval;
    }
}

// Reads the seeker's cell as the place of its take-off, so it must run before MoveSeeker. Returns
// nothing if the location is invalid or holds no block with a real key at this mechanic's depth.
std::optional<Vector3Int> BreakSeekers::FindTarget(const BlockModel &seeker, std::optional<bool> &lastSpread) {
    bool spread = true;
    if (!ContainsSpreadBlock(seeker.GridKey())) {
        for (const std::unique_ptr<TargetRule> &rule : selector.AllRules()) {
            const auto *spreadRule = dynamic_cast<const SpreadObjectiveRule *>(rule.get());
            // `spread` turns false only if a rule was really switched off. Without such a rule,
            // the order is the same for all seekers and needs no reset.
            if (spreadRule && spreadRule->CanBeDisabled())
                rule->enabled = spread = false;
        }
    }
    // Switching the rules for spreading on or off changes the order of the cells.
    if (lastSpread.value_or(spread) != spread)
        selector.Reset();
    // For the first seeker lastSpread is empty and counts as equal, since PlaceSeekers has just
    // reset the selector.
    lastSpread = spread;

    const TargetLocation location = selector.GetValidTarget(static_cast<int32_t>(flights.size()));
    // The rules are shared by all seekers, so each search must leave them switched on for the
    // next.
    for (const std::unique_ptr<TargetRule> &rule : selector.AllRules())
        rule->enabled = true;
    const Vector3Int cubeKey(location.gridKey, Depth());
    const BlockModel *block = location.IsValid() ? Board().TryGetBlockModel(cubeKey) : nullptr;
    return block && block->key != -1 ? std::optional(cubeKey) : std::nullopt;
}

bool BreakSeekers::ContainsSpreadBlock(const Vector2Int &gridKey) const {
    return settings.spreadBlock && Scene().HasBlock(gridKey, *settings.spreadBlock);
}

// The override replaces the action that would make the seeker take off again. The delay is 0
// because the breaks are queued behind all moves.
void BreakSeekers::BreakSeeker(const Flight &flight, Queue &queue) {
    flight.seeker->SetOverrideBreakAction(true, settings.overrideBreakAction.Get());
    BreakContext context;
    context.target = flight.seeker;
    context.damage = flight.seeker->GetHp(true);
    context.secondaryInstigator = flight.instigator;
    context.effectorVariant = flight.effectorVariant;
    simulator->TryBreakBlock(context, 0, queue);
}

// --- Priority marks ---

TileModel::MetaData *BreakSeekers::MarkAt(const Vector2Int &gridKey) const {
    TileModel *tile = settings.priorityTileId ? Board().TryGetTileModel(gridKey) : nullptr;
    return tile ? tile->GetMetaData(*settings.priorityTileId) : nullptr;
}

// Counts down the mark on the block's cell, if the block is at the mark's depth and on the board.
// An hp of 2 becomes 1, and the next break removes the mark. An hp of 0 isn't touched here;
// SuspendMark removes such a mark once a seeker chooses the cell.
void BreakSeekers::WearMark(const BlockModel &brokenBlock) {
    TileModel::MetaData *mark = MarkAt(brokenBlock.GridKey());
    if (!mark || mark->GetValue(PRIORITY_DEPTH_ID) != brokenBlock.Depth() || !Board().IsOnBoard(brokenBlock))
        return;
    const int32_t hp = mark->GetValue(PRIORITY_HP_ID);
    if (hp == 1)
        Board().GetTileModel(brokenBlock).RemoveMetaData(*settings.priorityTileId);
    else if (hp > 1)
        mark->SetValue(PRIORITY_HP_ID, hp - 1);
}

void BreakSeekers::SuspendMark(const Vector2Int &gridKey) {
    TileModel::MetaData *mark = MarkAt(gridKey);
    if (!mark)
        return;
    if (mark->GetValue(PRIORITY_HP_ID) == 0)
        return Board().GetTileModel(gridKey).RemoveMetaData(*settings.priorityTileId);
    std::vector<BreakSeekersState::Priority> &saved = state.prevPriorities;
    // Only the first value is saved. If a cell with priority 5 is chosen twice in a turn, the
    // second call would read 0 and the 5 would be lost.
    if (std::ranges::find(saved, gridKey, &BreakSeekersState::Priority::gridKey) == saved.end())
        saved.push_back({gridKey, mark->GetValue(PRIORITY_ID)});
    mark->SetValue(PRIORITY_ID, 0);
}

void BreakSeekers::OnResolveEnd(Queue &, bool) {
    for (const auto &[gridKey, value] : state.prevPriorities) {
        // The mark may have been worn away since its priority was saved; then there is nothing to
        // restore.
        if (TileModel::MetaData *mark = MarkAt(gridKey))
            mark->SetValue(PRIORITY_ID, value);
    }
    state.prevPriorities.clear();
}

// --- The flight ---

template <typename T>
const T *BreakSeekers::SelectSeekerTargetOption(const std::vector<T> &options) const {
    // An option outside the list falls back to the first entry: option 2 of a list of two gives
    // entry 0. Null only for an empty list.
    const int32_t option = simulator->Configuration().effects.seekerTargetEffectOption;
    return options.empty() ? nullptr : &options[IsInside(option, static_cast<int>(options.size())) ? option : 0];
}

void BreakSeekers::MoveSeeker(BlockModel &seeker, const Vector3Int &target, uint32_t delay, int32_t sortingOrder,
                              Queue &queue) {
    // The model moves even if nothing is recorded, as BreakSeeker needs the seeker at its target.
    // From here on the old cell is known only through `origin`.
    const Vector3Int origin = std::exchange(seeker.cubeKey, target);
    Queue &batch = simulator->NewQueue(Queue::Order::Parallel);
    batch.MarkAsBatch(CommandBatchManager::BatchType::SEEKER_MOVE, {CubeToHashKey(target)});
    queue.Enqueue(batch, InSeries);
    if (!queue.IsRecording())
        return;
    if (settings.lookAtSeeker)
        batch.Enqueue<LookTarget>(InSeries, seeker, 0u);
    Queue &flight = simulator->NewQueue(Queue::Order::Series);
    batch.Enqueue(flight, InSeries);

    const Ref<Norvex::View> *highlight = SelectSeekerTargetOption(settings.targetHighlightView);
    if (!highlight || !*highlight)
        return ShowFlight(seeker, origin, delay, sortingOrder, flight);
    // FindTarget has made sure that there is a block at the target.
    const BlockModel &block = *Board().GetBlockModel(target);
    // This pair of keys is unique, since a seeker flies only once.
    const AttachViewToBlock::Identifier identifier{uint64_t(seeker.key), uint64_t(block.key)};
    // The flight is a series: the target is raised and marked, the seeker flies, and then the
    // layers are put back in reverse order. The repeated identifier ties the last command to the
    // view attached here.
    ChangeSortingDepths(target.XY(), false, flight);
    ChangeSortingLayer(&block, false, flight);
    flight.Enqueue<AttachViewToBlock>(InSeries, highlight->Get(), block.key, 0u, false, true, identifier);
    ShowFlight(seeker, origin, delay, sortingOrder, flight);
    ChangeSortingLayer(&block, true, flight);
    ChangeSortingDepths(target.XY(), true, flight);
    flight.Enqueue<AttachViewToBlock>(InSeries, highlight->Get(), block.key, 0u, true, true, identifier);
}

void BreakSeekers::ShowFlight(const BlockModel &seeker, const Vector3Int &origin, uint32_t delay, int32_t sortingOrder,
                              Queue &queue) const {
    const Ref<Norvex::TweenDefinition> *tween = SelectSeekerTargetOption(settings.tween);
    const float speed =
        settings.configSpeedGetter ? EffectorDefinition::ConfiguredSpeed(settings.effectorSpeedType, *simulator) : 1;
    queue.Enqueue<MoveBlock>(InParallel, seeker, delay,
                             MoveBlock::Options{.tweenPrototype = tween ? tween->Get() : nullptr,
                                                .speed = speed,
                                                .sortingOrder = sortingOrder,
                                                .disableAnimator = true});

    const Settings::EffectData *effects = EffectDataOf(seeker);
    const auto *option = effects ? SelectSeekerTargetOption(effects->fireworkIndicesOption) : nullptr;
    if (!option || option->fireworkIndices.empty())
        return;
    const std::vector<int32_t> &indices = option->fireworkIndices;
    const int32_t variant = seeker.VariantIndex();
    // With the indices {7, -1}, variant 0 shows firework 7, variant 1 none, and variant 5 falls
    // back to 7.
    const int32_t firework = indices[IsInside(variant, static_cast<int>(indices.size())) ? variant : 0];
    if (firework != -1)
        queue.Enqueue<ShowFirework>(InParallel, firework, origin, Vector2::Zero, seeker.cubeKey, 0u, -1.0f, 0.0f,
                                    settings.syncTweensWithFirework ? seeker.key : -1, speed);
}

// Does nothing for layer 0, neither when raising nor when restoring, so the two calls always
// match. The block may be null, as a cell needn't have one at each shifted depth.
void BreakSeekers::ChangeSortingLayer(const BlockModel *block, bool restoreCached, Queue &queue) const {
    if (block && settings.highlightedSortingLayer != 0)
        queue.Enqueue<SetSortingLayer>(InSeries, *block, 0u, settings.highlightedSortingLayer, std::string(),
                                       !restoreCached, restoreCached);
}

void BreakSeekers::ChangeSortingDepths(const Vector2Int &gridKey, bool restoreCached, Queue &queue) const {
    for (const Ref<BoardDepthId> &shifted : settings.highlightShiftedDepths)
        ChangeSortingLayer(Board().TryGetBlockModel({gridKey, DepthOf(shifted)}), restoreCached, queue);
}

// --- Descriptions ---

void BreakSeekersSettings::FireworkIndicesOption::Describe(TypeDescription<FireworkIndicesOption> type) {
    type.Fields<&FireworkIndicesOption::fireworkIndices>();
}
void BreakSeekersSettings::EffectData::Describe(TypeDescription<EffectData> type) {
    type.Fields<&EffectData::seekers, &EffectData::fireworkIndicesOption, &EffectData::originEffector>();
}
void BreakSeekersSettings::Describe(TypeDescription<BreakSeekersSettings> type) {
    using Self = BreakSeekersSettings;
    type.Base<MechanicSettings>()
        .Fields<&Self::seekers, &Self::overrideBreakAction, &Self::priorityTileId, &Self::tween, &Self::targetSelector,
                &Self::effectsData, &Self::bonusSeekerDefinition, &Self::targetHighlightView,
                &Self::highlightedSortingLayer, &Self::highlightShiftedDepths, &Self::bonusSeekerVariant,
                &Self::lookAtSeeker, &Self::syncTweensWithFirework, &Self::spreadBlock, &Self::breakInterval,
                &Self::effectorSpeedType, &Self::configSpeedGetter>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<BreakSeekers>, "MatchGame.BreakSeekersDefinition")

}
