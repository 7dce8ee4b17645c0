/*
 * Sets up the simulator of a board, copies its state into clones, and answers questions about
 * moves, goals and tuning. The constructor creates mechanics and inputs from the board definition,
 * works out the number of moves, initializes the mechanics and connects them to events, and then
 * clears what this left in the state of the turn. A clone starts without mechanics and gets its
 * state from CopyFrom, which keeps the clone's mechanics if they match those of the source and
 * rebuilds them otherwise. Tuning records are found by their type, and mechanics exchange small
 * values through keyed slots.
 */
#include "MatchGame/Simulator/Simulator.h"

#include "MatchGame/Mechanics/Difficulty/DifficultyInterfaces.h"
#include "MatchGame/Simulator/BlockGoalHitCounter.h"

#include "Foundation/Numbers.h"

#include <typeindex>
#include <unordered_map>

namespace MatchGame {

// Members are initialized in the order of their declaration in the class, which matters here:
// `configuration` is read from `services`, and mechanicsMap takes a reference to `*board`.
Simulator::Simulator(std::unique_ptr<BoardModel> boardModel, const BoardInit &init)
    : board(std::move(boardModel)), services(init.services ? init.services : &BoardServices::Current()),
      configuration(services->Configuration()), mechanicsMap(*this, *board), boardIndex(init.boardIndex),
      lastBoard(init.lastBoard), skipProcessForNewEngine(init.levelManagerWillCreateNewEngine),
      blockGoalSet(init.blockGoalSet), questGoalSet(init.questGoalSet), runtimeColorInfo(init.runtimeColorInfo),
      tuningData(init.tuningData), commands(&UnusedStore()) {
    ListenToBoard();
    mechanicsMap.Reset(configuration);
    CreateMechanics();
    // Set before the mechanics' Initialize, which can therefore read it. Without a move count in
    // `init`, 0 goes in, and the clamp in GetMovesCount brings the result up to at least
    // minMoveCount.
    moves.initialMoveCount = moves.currentMoveCount = GetMovesCount(init.moveCount.value_or(0));
    // Counts blocks, not hits, because hitCounterStarts is filled only at the end of this
    // constructor.
    initialGoalCount = TotalGoalCount(false);

    // Mechanics may pass values to later ones in `turn`, which is reset after this loop.
    const size_t count = mechanicsMap.Mechanics().size();
    // Initialize may create further mechanics through GetMechanic. The loop therefore goes by
    // index, up to the count from before, and doesn't connect the late ones to events.
    for (size_t i = 0; i < count; i++) {
        Mechanic &mechanic = *mechanicsMap.Mechanics()[i];
        mechanic.Initialize();
        // Looked up after Initialize, so the override wins over whatever Initialize set. A
        // mechanic that is disabled here is still registered for its events.
        const auto enabled = configuration->mechanicEnableOverrides.find(mechanic.Name());
        if (enabled != configuration->mechanicEnableOverrides.end())
            mechanic.isEnabled = enabled->second;
        Observe(mechanic);
    }
    turn = {};
    protection = {};
    deferredBreak.clear();
    intData.clear();
    stringData.clear();
    ClearSpawnedBlocks();
    tuningEnabledSet.clear();
    currentViewOrderId = 0;
    // Must follow stringData.clear(), which would remove it again.
    SetStringData(DataKey::GameMode, init.gameMode);
    // Comes last so that the counter remembers cells of the board as the mechanics' Initialize
    // left it.
    if (const Ref<BlockGoalHitCounter> &counter = board->Definition().blockGoalHitCounter)
        hitCounterStarts = counter->Initialize(*board);
}

// Setting isClone is what allows CopyFrom to write to this object. The mechanics and inputs are
// created by the first CopyFrom that finds them different from the source's.
Simulator::Simulator()
    : board(std::make_unique<BoardModel>()), isClone(true), services(&BoardServices::Current()),
      configuration(services->Configuration()), mechanicsMap(*this, *board), commands(&UnusedStore()) {
    ListenToBoard();
}

Simulator::~Simulator() { EndLife(); }

// CopyFrom fills the existing board object instead of replacing it, so it doesn't have to call
// this again.
void Simulator::ListenToBoard() {
    board->simulator = this;
    board->onCreateBlock.Add(Delegate(this, &Simulator::OnCreateBlock));
    board->onDirtyBoard.Add(Delegate(this, &Simulator::OnDirtyBoard));
}

// The order of creation matters: CopyMechanics pairs the mechanics of two simulators by their
// index. A definition may be absent, and its pointer is then null.
void Simulator::CreateMechanics() {
    const BoardDefinition &definition = board->Definition();
    auto create = [&](const Ref<MechanicDefinition> &mechanic) {
        return mechanic ? &mechanicsMap.GetOrCreate(*mechanic) : nullptr;
    };
    finalizeMechanic = create(definition.finalizeMechanicDefinition);
    finalizeVisualMechanic = create(definition.finalizeVisualMechanicDefinition);
    spawnOverrideMechanic = create(definition.spawnOverrideMechanicDefinition);
    spawnReplaceMechanic = create(definition.spawnReplaceMechanicDefinition);
    postProcessMechanic = create(definition.postProcessMechanicDefinition);
    mechanics.clear();
    for (const Ref<MechanicDefinition> &mechanic : definition.mechanics) {
        if (mechanic)
            mechanics.push_back(create(mechanic));
    }
    // Looked up by ID instead of created, so this has to come after the mechanics above.
    runtimeColorWeightMechanic = mechanicsMap.Find(IdOf(definition.runtimeColorWeightMechanicDefinition));

    inputs.clear();
    for (const Ref<InputDefinition> &input : definition.inputDefinitions) {
        if (input)
            inputs.push_back(input->CreateInput(mechanicsMap));
    }
}

// Observe identifies an event by its position in this list, so the order must be the same in every
// call. Mechanics aren't connected to an event that is missing here.
template <typename Visitor>
void Simulator::ForEachEvent(Visitor visit) {
    visit(onResolveStart);
    visit(onResolveEnd);
    visit(onMoveIncrement);
    visit(onMoveComplete);
    visit(onCreatedBlock);
    visit(onBreakBlock);
    visit(onPostBreakBlock);
    visit(onEmptyBreak);
    visit(onCreateBlock);
    visit(onUpdateBlock);
    visit(onPopulate);
    visit(onDirtyBoard);
    visit(onBooster);
    visit(onMorphBlock);
    visit(onClearProtection);
    visit(onRemoveProtection);
    visit(onGravityChanged);
    visit(onSeekerTargeted);
    visit(onInvalidSwap);
    visit(onTransitionBoardStart);
    visit(onTransitionBoardEnd);
    visit(onTuningEnabled);
}

void Simulator::Observe(Mechanic &mechanic) {
    // Finding out whether a mechanic observes an event takes a cast, so this is done only once for each class.
    thread_local std::unordered_map<std::type_index, std::vector<bool>> observedEvents;
    // The map is separate for each thread, so threads that clone at the same time need no lock.
    // The first mechanic of a class tries all events and notes which observer lists grew. If that
    // was only the second one, the flags are false, true, false and so on, and later mechanics of
    // the class are offered just that event.
    const auto [known, isNew] = observedEvents.try_emplace(typeid(mechanic));
    std::vector<bool> &isObserved = known->second;
    size_t number = 0;
    ForEachEvent([&](auto &event) {
        if (isNew || isObserved[number]) {
            const size_t before = event.observers.size();
            event.Observe(mechanic);
            if (isNew)
                isObserved.push_back(event.observers.size() > before);
        }
        // Also counts the events that were skipped; otherwise the flags would no longer line up
        // with the events.
        ++number;
    });
}

// --- Cloning ---

std::unique_ptr<Simulator> Simulator::Clone() const {
    auto clone = std::make_unique<Simulator>();
    clone->CopyFrom(*this);
    return clone;
}

namespace {

// Copies the object itself, not the pointer. If `own` already has an object, that is overwritten.
template <typename T>
void CopyShared(std::shared_ptr<T> &own, const std::shared_ptr<T> &other) {
    // Overwriting the object in place keeps its address, so pointers to it within the clone remain
    // valid when the clone is reused.
    if (!other)
        own = nullptr;
    else if (!own)
        own = std::make_shared<T>(*other);
    else
        *own = *other;
}

}

void Simulator::CopyFrom(const Simulator &source) {
    if (!isClone)
        throw InvalidOperationError("A board that is played cannot become a clone of another");
    services = source.services;
    if (configuration != source.configuration)
        configuration = source.configuration;
    // The board goes first: the states of mechanics, the deferred breaks and the spawned blocks
    // are afterwards matched to this board's own blocks.
    board->CopyFrom(*source.board);
    // The goals are copied before the mechanics, which may refer to them.
    CopyShared(blockGoalSet, source.blockGoalSet);
    CopyMechanics(source);

    turn = source.turn;
    moves = source.moves;
    // The locks aren't taken from the source: the clone starts unlocked even if the source is in
    // the middle of a call.
    resolveLock = false;
    resolveMechanicLock = false;
    boardIndex = source.boardIndex;
    lastBoard = source.lastBoard;
    skipProcessForNewEngine = source.skipProcessForNewEngine;
    initialGoalCount = source.initialGoalCount;
    goalCountWithBlockerHits = source.goalCountWithBlockerHits;
    hitCounterStarts = source.hitCounterStarts;
    CopyShared(questGoalSet, source.questGoalSet);
    CopyShared(runtimeColorInfo, source.runtimeColorInfo);
    tuningData.resize(source.tuningData.size());
    for (size_t i = 0; i < tuningData.size(); i++) {
        const std::shared_ptr<TuningData> &original = source.tuningData[i];
        // The same pointer means that a shared record is already in place from an earlier copy.
        if (tuningData[i] == original)
            continue;
        // Shared records are used by both simulators. Others are duplicated, since changes in the
        // clone mustn't reach the source: into the record that the clone already has if its
        // CopyFrom succeeds, otherwise as a new object.
        if (original->IsShared())
            tuningData[i] = original;
        else if (!tuningData[i] || !tuningData[i]->CopyFrom(*original))
            tuningData[i] = original->Clone();
    }
    tuningEnabledSet = source.tuningEnabledSet;
    intData = source.intData;
    stringData = source.stringData;

    protection = source.protection;
    deferredBreak = source.deferredBreak;
    // The copied contexts still refer to blocks of the source's board, so they are moved to this
    // one.
    for (BreakContext &context : deferredBreak)
        context.MoveTo(*board, *source.board);
    currentViewOrderId = source.currentViewOrderId;
    gameEndWeightsReset = source.gameEndWeightsReset;
    spawnedBlocks = source.spawnedBlocks;
    // Translates the block pointer to this board's memory. The command is dropped because it
    // belongs to the source's queues.
    for (SpawnedBlock &spawned : spawnedBlocks)
        spawned = {board->Memory().Here(source.board->Memory(), spawned.block), nullptr};
    tileFactoryOverrides = source.tileFactoryOverrides;
    // The copies come from factories set up for the source's board, so they are initialized again
    // for this one.
    for (HarvestedBlockModelFactory &factory : tileFactoryOverrides)
        factory.Initialize(*board, 0, 0);
}

// Compares the definitions by address and in order. Lists of different length are unequal, so a
// clone that has created one more mechanic on demand than the source is rebuilt.
bool Simulator::HasMechanicsOf(const Simulator &source) const {
    const auto &own = mechanicsMap.Mechanics();
    const auto &others = source.mechanicsMap.Mechanics();
    // Mechanics depend on the configuration with which they were created, so it must be the same.
    return mechanicsMap.Configuration() == source.mechanicsMap.Configuration() &&
           std::equal(others.begin(), others.end(), own.begin(), own.end(),
                      [](const auto &a, const auto &b) { return &a->Definition() == &b->Definition(); });
}

void Simulator::CopyMechanics(const Simulator &source) {
    const auto &others = source.mechanicsMap.Mechanics();
    if (!HasMechanicsOf(source)) {
        // The observer lists refer to the old mechanics, so they are emptied before the map is
        // reset.
        ForEachEvent([](auto &event) { event.Forget(); });
        // Takes the configuration of the source's map, which can differ from the one that the
        // source currently uses.
        mechanicsMap.Reset(source.mechanicsMap.Configuration());
        CreateMechanics();
        for (const std::unique_ptr<Mechanic> &mechanic : mechanicsMap.Mechanics())
            Observe(*mechanic);
        // The copied simulator may have created more mechanics on demand, by GetMechanic. Those observe no events, here
        // as there.
        for (const std::unique_ptr<Mechanic> &mechanic : others)
            mechanicsMap.GetOrCreate(mechanic->Definition());
    }
    KeptBlocks kept(*board, *source.board);
    // Works by index, which is valid because the lists either matched or were just rebuilt in the
    // same order. VisitState must follow CopyState, as it goes over the values just copied with
    // `kept`, which knows both boards.
    for (size_t i = 0; i < others.size(); i++) {
        Mechanic &mechanic = *mechanicsMap.Mechanics()[i];
        mechanic.CopyState(*others[i]);
        mechanic.VisitState(kept);
    }
    // Relies on both simulators having created their inputs from the same list of definitions.
    for (size_t i = 0; i < inputs.size(); i++)
        inputs[i]->CopyFrom(*source.inputs[i]);
}

// --- Data slots, inputs and tuning ---

namespace {

// The return type follows the constness of `slots`, so getters and setters can share this search.
// The result points into the vector and is valid until a slot is added.
template <typename Slots, typename Key>
auto FindSlot(Slots &slots, Key key) -> decltype(&slots.begin()->second) {
    for (auto &[slotKey, value] : slots) {
        if (slotKey == key)
            return &value;
    }
    return nullptr;
}

}

// The default stands in for a missing key, not for a zero: a slot that was set to 0 returns 0 even
// if defaultValue is 3.
int32_t Simulator::GetIntData(DataKey key, int32_t defaultValue) const {
    const int32_t *value = FindSlot(intData, key);
    return value ? *value : defaultValue;
}

const std::string &Simulator::GetStringData(DataKey key) const {
    // Static, because the function returns a reference. A reference to a stored string, in
    // contrast, lasts only until a new key is added or the slots are replaced.
    static const std::string none;
    const std::string *value = FindSlot(stringData, key);
    return value ? *value : none;
}

void Simulator::SetIntData(DataKey key, int32_t value) {
    if (int32_t *slot = FindSlot(intData, key))
        *slot = value;
    else
        intData.emplace_back(key, value);
}

void Simulator::SetStringData(DataKey key, std::string value) {
    if (std::string *slot = FindSlot(stringData, key))
        *slot = std::move(value);
    else
        stringData.emplace_back(key, std::move(value));
}

Input *Simulator::GetInput(const Type &type) const {
    for (const std::unique_ptr<Input> &input : inputs) {
        // Requires the exact class, while the template version also accepts subclasses.
        if (&Type::OfObject(*input) == &type)
            return input.get();
    }
    return nullptr;
}

void Simulator::AddTuningEnabled(const std::string &tuningKey) {
    if (!TuningEnabled(tuningKey))
        tuningEnabledSet.push_back(tuningKey);
    // Raised even if the key was already in the list; observers receive the whole list, not the
    // new key.
    onTuningEnabled.Raise(stateLogger, "OnTuningEnabled", tuningEnabledSet);
}

bool Simulator::TuningEnabled(std::string_view name) const {
    return std::find(tuningEnabledSet.begin(), tuningEnabledSet.end(), name) != tuningEnabledSet.end();
}

// Applies the tuning in steps, each on the result of the one before. For example, 20 designed
// moves with a moveAdjustment of -3 give 17; a moveModifier of 0.9 makes that 15.3, rounded to 15;
// a modifier record of 2 gives 17 again, which is then clamped. Besides returning the count, it
// stores the base and final counts that GetTuningDetails reports.
int32_t Simulator::GetMovesCount(int32_t designedMoveCount) {
    int32_t count = designedMoveCount;
    moves.baseMoveCount = count;
    // A positive moveCount replaces the designed count, and the adjustment is then ignored. An
    // adjustment that would lead below 0 is dropped entirely: 20 with -25 stays 20.
    if (const auto *delta = GetTuningData<Tuning::LevelDelta>()) {
        if (delta->moveCount > 0)
            count = delta->moveCount;
        else if (count + delta->moveAdjustment >= 0)
            count += delta->moveAdjustment;
    }
    if (const auto *start = GetTuningData<LevelStartDTSTuningData>()) {
        // Discards the result of the LevelDelta and also bypasses the hard delta, but the
        // modifiers below are still added.
        count = start->moveCount;
    } else if (auto *hardDelta = GetTuningData<EveryoneHardDeltaTuningData>()) {
        // Halves are rounded to the even number.
        const int32_t rounded = Math::RoundToInt(hardDelta->moveModifier * static_cast<float>(count));
        // Records the change relative to the count after the LevelDelta. With 20 moves and a
        // modifier of 1.125, 22.5 is rounded to 22, so the delta is 2.
        hardDelta->moveCountDelta = rounded - count;
        count = rounded;
    }
    for (const std::shared_ptr<TuningData> &data : tuningData) {
        if (const auto *modifier = dynamic_cast<const IMovesModifierTuningData *>(data.get()))
            count += modifier->MovesModifier();
    }
    // std::clamp requires that minMoveCount isn't greater than maxMoveCount.
    count = std::clamp(count, configuration->minMoveCount, configuration->maxMoveCount);
    moves.finalMoveCount = count;
    return count;
}

// Reports the counts that the last GetMovesCount stored and calculates nothing anew. The branches
// follow the same precedence as there: a level start record hides the LevelDelta, and a fixed move
// count hides the adjustment.
std::string Simulator::GetTuningDetails() const {
    std::string details = "Design Moves: " + std::to_string(moves.baseMoveCount);
    const auto *delta = GetTuningData<Tuning::LevelDelta>();
    if (GetTuningData<LevelStartDTSTuningData>())
        details += " (DTS): ";
    else if (delta && delta->moveCount > 0)
        details += " Delta: Move Count: " + std::to_string(delta->moveCount);
    else if (delta && delta->moveAdjustment != 0)
        details += " Delta: Move Adjustment: " + std::to_string(delta->moveAdjustment);
    details += " Final Moves: " + std::to_string(moves.finalMoveCount) + "\n";

    for (const std::unique_ptr<Mechanic> &mechanic : mechanicsMap.Mechanics()) {
        const auto *difficulty = dynamic_cast<const IDifficultyController *>(mechanic.get());
        if (difficulty && mechanic->isEnabled)
            details += "DTS current PID: " + ToText(difficulty->PID()) + "\n";
    }
    if (const auto *hardDelta = GetTuningData<EveryoneHardDeltaTuningData>()) {
        details += "\nEveryHardDelta total: " + ToText(hardDelta->moveModifier);
        details += hardDelta->consecutiveWins >= 1 ? " Cons. wins: " + std::to_string(hardDelta->consecutiveWins)
                                                   : " Cons. losses: " + std::to_string(hardDelta->consecutiveLosses);
        details += " TimeDiff: " + std::to_string(hardDelta->timeDiff) + " " + hardDelta->details;
    } else
        details += "\nEHD: DISABLED";

    // Lets the heading appear once, and only if some modifier isn't 0.
    bool isFirst = true;
    for (const std::shared_ptr<TuningData> &data : tuningData) {
        const auto *modifier = dynamic_cast<const IMovesModifierTuningData *>(data.get());
        if (!modifier || modifier->MovesModifier() == 0)
            continue;
        const std::string name = data->id.empty() ? std::string(Type::OfObject(*data).Name()) : data->id;
        details += (isFirst ? "\n\nGeneric Move Modifiers:\n" : "") + name + ": " +
                   std::to_string(modifier->MovesModifier()) + "\n";
        isFirst = false;
    }
    return details;
}

// Without a hit counter, useHitCount has no effect and blocks are counted.
int32_t Simulator::TotalGoalCount(bool useHitCount) const {
    if (!blockGoalSet)
        return 0;
    const Ref<BlockGoalHitCounter> &counter = board->Definition().blockGoalHitCounter;
    if (!useHitCount || !counter)
        return blockGoalSet->TotalGoalCount();
    int32_t total = 0;
    for (const BlockGoal &goal : blockGoalSet->Goals()) {
        const bool hasBlocks = goal.blockDetector && !goal.blockDetector->blocks.empty();
        // The first kind in the detector stands for the whole goal, even if the goal accepts
        // several.
        const BlockDefinition *kind = hasBlocks ? goal.blockDetector->blocks.front().definition.Get() : nullptr;
        const std::optional<int32_t> hits =
            kind ? counter->TryGetBlockHitCount(*kind, *board, goal.count, hitCounterStarts) : std::nullopt;
        // A block takes at least one hit, so the goal's count is the lower limit: with a count of
        // 4, 9 hits give 9, but 2 hits give 4. A finished goal adds 0 whatever the counter says,
        // and without an estimate the plain count is used.
        total += hits && goal.count != 0 ? std::max(goal.count, *hits) : goal.count;
    }
    return total;
}

}
