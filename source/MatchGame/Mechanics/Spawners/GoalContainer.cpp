/*
 * Broken blocks, and morphed ones if the settings allow it, fill containers on the board instead
 * of counting for the goals, and a container with no room left breaks. SetActiveGoalContainers
 * sorts the containers into sets in state.goalMap, and CurrentSet picks the one set of a key that
 * collects. OnPostBreakBlock hands the goals of a broken block to Feed, which fills the active
 * container and calls BreakContainer once it is full; direct hits get there through HitContainer.
 * The fill changes at once, while flights, sounds and texts go to the queue. Apply moves the turn
 * on, and Finalize regroups and redraws.
 */
#include "MatchGame/Mechanics/Spawners/GoalContainer.h"

#include "MatchGame/Commands/CharacterCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Commands/GoalCommands.h"
#include "MatchGame/Effects/BreakActionDefinition.h"
#include "MatchGame/Effects/GoalTargetRules.h"
#include "MatchGame/Mechanics/Spawners/Spawning.h"
#include "MatchGame/Mechanics/StableSort.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

namespace {

int32_t CapacityOf(const BlockModel &container) { return container.GetDataField(BlockDataField::Key::GoalCount, true); }
int32_t FillOf(const BlockModel &container) {
    return container.GetDataField(BlockDataField::Key::CurrentGoalCount, false);
}
// Clamped at 0, since a fill above the capacity would otherwise make Feed take a negative amount.
int32_t RoomIn(const BlockModel &container) { return std::max(0, CapacityOf(container) - FillOf(container)); }
// Stores the new total, not the amount: a fill of 2 and an amount of 3 store 5.
void AddFill(BlockModel &container, int32_t amount) {
    container.AddDataField(BlockDataField::Key::CurrentGoalCount, FillOf(container) + amount);
}
// Returns how full the container is, in whole percent.
float FillRatioOf(const BlockModel &container) {
    const int32_t capacity = CapacityOf(container);
    // Multiplies before dividing, as 2 / 3 alone would be 0 in integers: 2 of 3 gives 200 / 3 =
    // 66. Without a capacity, the container counts as full, which also avoids a division by zero.
    return static_cast<float>(capacity > 0 ? FillOf(container) * 100 / capacity : 100);
}

}

void GoalContainer::Initialize() {
    // The config must be known before the grouping, because KeyOfContainer chooses the kind of key
    // by it.
    if (settings.useConfig)
        state.config = Board().TryGetDefinitionOfType<GoalContainerConfigDefinition>();
    SetActiveGoalContainers();
}

// Regroups at once, so that blocks collected from now on find the right sets, but leaves the
// redrawing to the next Apply, which sees the dirty flag.
void GoalContainer::OnDirtyBoard() {
    SetActiveGoalContainers();
    state.dirty |= isEnabled;
}

void GoalContainer::Finalize(Queue &queue) {
    // Regrouping makes new sets with an activeIndex of 0, so each set starts again with its
    // container of the lowest OrderId.
    SetActiveGoalContainers();
    state.dirty = false;
    for (GoalData &set : state.goalMap)
        UpdateGoalData(set, &set == CurrentSet(set.key), queue, false, true);
    currentBoosterTargets = nullptr;
}

bool GoalContainer::Apply(Queue &queue) {
    if (simulator->GetBoolData(Simulator::DataKey::GameOver))
        return false;
    // Taken and reset before the dirty check, so that a break is reported by one Apply only.
    bool changed = std::exchange(state.didBreak, false);
    // A rebuilt board is only redrawn. The turn doesn't move on, so the first container of each
    // set stays active for this move.
    if (state.dirty) {
        Finalize(queue);
        return true;
    }
    for (GoalData &set : state.goalMap) {
        if (&set != CurrentSet(set.key))
            continue;
        // The flag is cleared even if the setting already forbids the step. After a removal, the
        // next container has moved into the freed place, so a step would skip it. Otherwise the
        // turn wraps around: with 3 containers, index 2 is followed by 0. CurrentSet returns no
        // empty sets, so count is never 0 here.
        if (!std::exchange(set.dontUpdateActiveIndex, false) && !settings.dontUpdateActiveIndexEachTurn)
            set.activeIndex = (set.activeIndex + 1) % set.count;
        UpdateGoalData(set, true, queue, true, false);
        changed = true;
    }
    return changed;
}

// Uses the capacities noted at the last grouping, so a container that has broken since then still
// counts.
int32_t GoalContainer::TotalGoalCount() const {
    int32_t sum = 0;
    for (const GoalContainerState::Container &container : state.activeGoalContainers)
        sum += container.capacity;
    return sum;
}

int32_t GoalContainer::CurrentGoalCount() const {
    int32_t sum = 0;
    for (const GoalContainerState::Container &container : state.activeGoalContainers) {
        const BlockModel &block = *Board().Find(container.block);
        // A block that has left the board or become another kind is done and counts with its whole
        // capacity. With capacities of 5 and 3, the first gone and the second holding 1, the
        // result is 5 + 1 = 6.
        const bool isPresent = Board().IsOnBoard(block) && ContainsName(settings.goalContainers, block.name);
        sum += isPresent ? FillOf(block) : container.capacity;
    }
    return sum;
}

// --- Groups and sets ---

void GoalContainer::SetActiveGoalContainers() {
    found.clear();
    GatherKinds(Board(), settings.goalContainers, found);
    isEnabled = !found.empty();
    const auto setIdOf = [](const BlockModel *block) { return block->GetDataField(BlockDataField::Key::SetId, true); };
    // Members of a set must be neighbours for the grouping below, and sets with the same key must
    // follow each other by SetId for CurrentSet. Containers that tie on all three values keep the
    // order in which they were gathered.
    StableSortBy(found, [&](const BlockModel *block) {
        return std::tuple(KeyOfContainer(*block), setIdOf(block),
                          block->GetDataField(BlockDataField::Key::OrderId, true));
    });

    state.activeGoalContainers.clear();
    state.goalMap.clear();
    for (const BlockModel *block : found) {
        // The size is read before the container is added, so first is this container's own index.
        // Containers with (key, SetId) of (0, 1), (0, 1), (0, 2) yield two sets: first 0 with
        // count 2, and first 2 with count 1.
        const GoalData fresh{.key = KeyOfContainer(*block),
                             .setId = setIdOf(block),
                             .first = static_cast<int32_t>(state.activeGoalContainers.size())};
        if (state.goalMap.empty() || state.goalMap.back().key != fresh.key || state.goalMap.back().setId != fresh.setId)
            state.goalMap.push_back(fresh);
        state.goalMap.back().count++;
        state.activeGoalContainers.push_back({block->Id(), CapacityOf(*block)});
    }
}

// Must yield the same kind of number as KeyOfFood: a detector's index in the config, or else a
// variant index.
int32_t GoalContainer::KeyOfContainer(const BlockModel &container) const {
    return state.config ? container.GetDataField(BlockDataField::Key::GoalContainerId, true) : container.VariantIndex();
}

std::optional<int32_t> GoalContainer::KeyOfFood(const BlockModel &block) const {
    if (!state.config)
        return ContainsName(settings.goalTargets, block.name) ? std::optional(block.VariantIndex()) : std::nullopt;
    const std::vector<Ref<BlockDetector>> &detectors = state.config->goalDetectors;
    // The first detector that matches wins, so their order matters for blocks that fit several.
    for (int32_t i = 0; i < std::ssize(detectors); i++) {
        NameId modifier;
        if (detectors[i] && detectors[i]->Detect(block, modifier))
            return i;
    }
    return std::nullopt;
}

// The result points into goalMap, which SetActiveGoalContainers clears, so don't keep it across a
// regrouping. Emptied sets stay in goalMap with a count of 0 and are passed over, which lets the
// next SetId take its turn.
GoalContainer::GoalData *GoalContainer::CurrentSet(int32_t key) {
    const auto set =
        std::ranges::find_if(state.goalMap, [&](const GoalData &other) { return other.key == key && other.count > 0; });
    return set != state.goalMap.end() ? &*set : nullptr;
}

bool GoalContainer::IsAtWork() const { return isEnabled && !simulator->GetBoolData(Simulator::DataKey::GameOver); }

// --- Filling ---

void GoalContainer::OnMorphBlock(BreakContext &context, uint32_t delay, Queue &queue) {
    if (settings.allowMorphs)
        OnPostBreakBlock(context, delay, queue);
}

void GoalContainer::OnPostBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) {
    if (!IsAtWork() || !context.collectGoals || context.numGoalsToCollect < 1 || !context.target)
        return;
    const std::optional<int32_t> key = KeyOfFood(*context.target);
    GoalData *set = key ? CurrentSet(*key) : nullptr;
    if (!set)
        return;
    // Collected blocks that don't fit into this set count for the level's goal. They don't go to the next set.
    const int32_t setId = set->setId;
    Queue &steps = simulator->NewQueue(Queue::Order::Series, delay);
    int32_t remaining = context.numGoalsToCollect;
    // Each round either uses up the remaining goals or removes a full container, so the loop ends.
    // The set is looked up again because Feed may have emptied it. With 5 goals and room for 3 and
    // 1 in the set, two rounds take 4, and 1 is left for the level's goal.
    for (; remaining > 0 && set && set->setId == setId; set = CurrentSet(*key))
        remaining -= Feed(*set, *context.target, remaining, steps);
    context.numGoalsAbsorbed = context.numGoalsToCollect - remaining;
    context.numGoalsToCollect = remaining;
    if (!steps.IsEmpty())
        queue.Enqueue(steps, InParallel);
}

int32_t GoalContainer::Feed(GoalData &set, const BlockModel &food, int32_t amount, Queue &queue) {
    BlockModel &container = ContainerOf(set, set.activeIndex);
    const int32_t taken = std::min(RoomIn(container), amount);
    // The fill must change before ShowFeeding, which reads the room and the ratio as they are
    // after the feeding.
    AddFill(container, taken);
    Queue &flights = simulator->NewQueue(Queue::Order::Parallel);
    if (taken > 0)
        ShowFeeding(container, food, taken, flights);
    // Queued before the container breaks, so that the break is shown after the flights.
    queue.Enqueue(flights, InSeries);
    if (RoomIn(container) == 0)
        BreakContainer(set, set.activeIndex, queue);
    return taken;
}

void GoalContainer::ShowFeeding(const BlockModel &container, const BlockModel &food, int32_t amount,
                                Queue &queue) const {
    const float seconds = settings.tweener ? simulator->Services().DurationOf(*settings.tweener) : 0;
    // The tween's length in milliseconds, 500 for half a second. It delays the collecting sound
    // and the character's reaction until the block arrives.
    const auto arrival = static_cast<uint32_t>(seconds * 1000);
    if (settings.flyingSound != -1)
        queue.Enqueue<PlayAudio>(InSeries, settings.flyingSound, 0u);
    if (settings.collectSound != -1)
        queue.Enqueue<PlayAudio>(InSeries, settings.collectSound, arrival);
    if (settings.numberReveal && settings.useCharacter)
        queue.Enqueue<AnimateCharacter>(InSeries, container, arrival, settings.numberReveal.Get(), false, false);
    // One flight for each goal taken, and each lowers the shown number by 1. Only the first
    // animates, and if the container is now full, the last one waits for its animation to
    // complete.
    for (int32_t i = 0; i < amount; i++) {
        Queue &flight = simulator->NewQueue(Queue::Order::Series);
        flight.Enqueue<ConsumeBlockGoal>(
            InSeries, container, food, 0u,
            ConsumeBlockGoal::Options{.tweenPrototype = settings.tweener.Get(),
                                      .animate = i == 0,
                                      .waitForAnimComplete = RoomIn(container) == 0 && i == amount - 1,
                                      .animKey = settings.animBounce.Get(),
                                      .ratio = FillRatioOf(container),
                                      .countChange = -1});
        queue.Enqueue(flight, InSeries);
    }
}

void GoalContainer::BreakContainer(GoalData &set, int32_t index, Queue &queue) {
    BlockModel &container = ContainerOf(set, index);
    // The container leaves its set before it breaks, since the break may yield more blocks to collect.
    const auto members = state.activeGoalContainers.begin() + set.first;
    // Moves the container behind the remaining ones without changing their order, so that the
    // totals can still count it. Removing index 1 from A, B, C gives A, C, B with a count of 2. An
    // activeIndex of 1 then means C, and one of 2 would wrap to A.
    std::rotate(members + index, members + index + 1, members + set.count);
    if (--set.count > 0)
        set.activeIndex %= set.count;
    // If this set is now empty, the flags go to the next set with the same key, which has to show
    // its active container.
    if (GoalData *current = CurrentSet(set.key))
        current->dontUpdateActiveIndex = current->updateOnPopulate = true;

    if (state.config) {
        // Protection from earlier hits would stand in the way of this break, so it is lifted
        // first.
        simulator->RemoveProtectedBlockKey(container);
        container.SetOverrideBreakAction(true, settings.breakAction.Get());
        SpareFromBooster(container);
    }
    BreakContext context;
    context.target = &container;
    // Damage equal to the container's hit points, so that a single break is enough.
    context.damage = container.GetHp(true);
    if (simulator->TryBreakBlock(context, 0, queue))
        state.didBreak = true;
}

// --- Hits on the containers themselves ---

void GoalContainer::OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) {
    // Targets with an overriding break action are passed over, so a full container that breaks
    // with settings.breakAction isn't taken for one that was hit.
    if (!IsAtWork() || !settings.allowDirectBreaks || !context.target || context.target->useOverrideBreakAction)
        return;
    BlockModel &block = *context.target;
    // Protection concerns any block that was hit, not just containers, and comes before
    // HitContainer, which may lift it again in BreakContainer.
    if (!ContainsName(settings.dontProtect, block.name) && Board().GetBool(block, Properties::Key::ProtectOnBreak)) {
        // The y axis is reversed: for a block at (3, 5) hit on the cell (4, 4), the offset is (1,
        // 1).
        const Vector2Int offset(context.targetCubeKey.x - block.cubeKey.x, block.cubeKey.y - context.targetCubeKey.y);
        simulator->AddProtectedBlockKey(block, false, false, offset);
    }
    if (Board().GetBool(block, Properties::Key::ProtectOnInstigator))
        simulator->AddProtectedBlockKeyInstigator(context);
    if (ContainsName(settings.goalContainers, block.name))
        HitContainer(block, delay, queue);
}

void GoalContainer::HitContainer(BlockModel &container, uint32_t delay, Queue &queue) {
    const int32_t added = std::min(RoomIn(container), settings.boosterDamage);
    // With room for 5 and a boosterDamage of 2, the fill grows by 2 and the shown number drops by
    // 2. With room for 2 or less, the container breaks instead, and its fill needs no update.
    if (added < RoomIn(container)) {
        SpareFromBooster(container);
        AddFill(container, added);
        queue.Enqueue<SetBlockText>(InParallel, container, delay, std::string(), BlockDataField::Key::DisplayGoalCount,
                                    -added);
        return;
    }
    // Only the current set is searched, so a container of a later set isn't broken here.
    GoalData *set = CurrentSet(KeyOfContainer(container));
    for (int32_t i = 0; set && i < set->count; i++) {
        if (&ContainerOf(*set, i) != &container)
            continue;
        Queue &steps = simulator->NewQueue(Queue::Order::Series, delay);
        BreakContainer(*set, i, steps);
        if (!steps.IsEmpty())
            queue.Enqueue(steps, InParallel);
        return;
    }
}

void GoalContainer::OnBooster(Queue &, BoosterContext &context) {
    // The list belongs to the booster's context. The pointer is dropped in OnResolveEnd and
    // Finalize.
    if (isEnabled && state.config && context.BreaksAnyBlocks())
        currentBoosterTargets = &context.Targets;
}

void GoalContainer::SpareFromBooster(const BlockModel &container) {
    if (currentBoosterTargets)
        std::erase(*currentBoosterTargets, &container);
}

// --- Appearance ---

void GoalContainer::OnPopulate(Queue &queue) {
    for (GoalData &set : state.goalMap) {
        // The flag is tested last, so it is used up only when the set is really redrawn.
        if (isEnabled && &set == CurrentSet(set.key) && std::exchange(set.updateOnPopulate, false))
            UpdateGoalData(set, true, queue, true, false);
    }
}

void GoalContainer::OnResolveEnd(Queue &, bool) {
    // Neither flag may outlast the resolve in which a container was removed, or it would hold back
    // the turn in a later move.
    for (GoalData &set : state.goalMap)
        set.dontUpdateActiveIndex = set.updateOnPopulate = false;
    currentBoosterTargets = nullptr;
}

void GoalContainer::UpdateGoalData(const GoalData &set, bool activeSet, Queue &queue, bool wait, bool fullReset) {
    const Norvex::AnimatorViewParameter *inactiveFlag = settings.InactiveFlag();
    for (int32_t i = 0; i < set.count; i++) {
        BlockModel &container = ContainerOf(set, i);
        if (activeSet && inactiveFlag && settings.useCharacter)
            queue.Enqueue<AnimateCharacter>(InParallel, container, 0u, inactiveFlag, i != set.activeIndex, false);
        if (wait && settings.animWait)
            queue.Enqueue<AnimateBlock>(InParallel, container, 0u, settings.animWait.Get(), true);
        // The active container is tested before the next one, since in a set of one both have the
        // same index. With 3 containers and an activeIndex of 2, index 0 is next and index 1
        // inactive.
        const auto &animation = !activeSet                               ? settings.animTotallyInactive
                                : i == set.activeIndex                   ? settings.animActive
                                : i == (set.activeIndex + 1) % set.count ? settings.animNext
                                                                         : settings.animInactive;
        // If animInactive is a bool parameter, it was handled as a flag above and must not be
        // played as an animation too.
        if (animation && animation.Get() != inactiveFlag)
            queue.Enqueue<AnimateBlock>(InParallel, container, 0u, animation.Get(), false);
        if (fullReset)
            ShowContents(container, queue);
    }
}

void GoalContainer::ShowContents(BlockModel &container, Queue &queue) const {
    // The number shown is the room left, not the fill, so it counts down to 0. The field is
    // written before the command that shows it.
    container.AddDataField(BlockDataField::Key::DisplayGoalCount, RoomIn(container));
    queue.Enqueue<SetBlockText>(InParallel, container, 0u, std::string(), BlockDataField::Key::DisplayGoalCount, 0);
    const BlockDetector *detector = DetectorOf(state.config, container);
    if (detector && settings.useCharacter)
        queue.Enqueue<SetCharacterContainedBlock>(InParallel, container, 0u,
                                                  queue.IsRecording() ? detector->Icon().Get() : nullptr);
    if (const Norvex::AnimatorViewParameter *fill = settings.FillParameter())
        queue.Enqueue<SetAnimatorParam>(InParallel, container, 0u, fill, FillRatioOf(container));
}

void GoalContainerSettings::Describe(TypeDescription<GoalContainerSettings> type) {
    using Self = GoalContainerSettings;
    // Names each field of the settings, so a field added to the struct needs an entry here as
    // well.
    type.Base<MechanicSettings>()
        .Fields<&Self::goalContainers, &Self::goalTargets, &Self::boosterDamage, &Self::breakAction, &Self::tweener,
                &Self::dontUpdateActiveIndexEachTurn, &Self::allowDirectBreaks, &Self::allowMorphs, &Self::animNext,
                &Self::animActive, &Self::animInactive, &Self::animTotallyInactive, &Self::animWait, &Self::animFill,
                &Self::animBounce, &Self::numberReveal, &Self::dontProtect, &Self::useCharacter, &Self::useConfig,
                &Self::flyingSound, &Self::collectSound>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<GoalContainer>, "MatchGame.GoalContainerDefinition")

}
