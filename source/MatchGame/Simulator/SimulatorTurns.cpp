/*
 * Resolves a turn by applying the mechanics in list order and repeating one while it reports a
 * change. Resolve takes the lock, lets StartResolve open a turn unless a paused one is waiting,
 * and runs ResolveMechanics, which closes the turn through EndResolve or leaves it paused.
 * turn.current ties these together: it is the index of the running mechanic, or -1 if there is
 * none. Record must see the queue first, since NewQueue relies on what it sets. The rest hands out
 * queues, counts moves and cascades, and raises events.
 */
#include "MatchGame/Simulator/Simulator.h"

#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Mechanics/MechanicList.h"

// How a turn is resolved.
namespace MatchGame {

// Returns whether anything has changed since the turn started, so a call that continues a paused
// turn also reports changes from before the pause. A nested call is refused and leaves the running
// turn as it is.
bool Simulator::Resolve(std::string_view context, Queue *commandQueue, bool allowBreakMechanicProcessing) {
    if (resolveLock) {
        services->LogError("Simulator", "Resolve",
                           "Error trying to resolve simulator " + std::string(context) +
                               " while resolve is currently running " + stateLogger.Context + ".");
        return false;
    }
    Queue &queue = commandQueue ? *commandQueue : noQueue;
    resolveLock = true;
    resolveCount++;
    Record(queue);
    // Also clears the break flag that a pause has left set; otherwise ResolveMechanics would stop
    // again after one mechanic.
    SetAllowBreakMechanicProcessing(allowBreakMechanicProcessing);
    try {
        if (turn.current < 0)
            StartResolve(context, queue);
        ResolveMechanics(queue);
    } catch (...) {
        CloseAfterError();
        throw;
    }
    resolveLock = false;
    return turn.resolveDidChange;
}

void Simulator::ResolveMechanics(Queue &queue) {
    while (turn.current >= 0) {
        Mechanic &mechanic = *mechanics[turn.current];
        const bool changed = ResolveMechanic(queue, mechanic);
        turn.resolveDidChange |= changed;
        if (turn.breakMechanicProcessing)
            break;
        // With three mechanics, if the second reports a change twice and the others none, the
        // indexes run 0, 1, 1, 1, 2 and then -1.
        if (!changed || turn.breakResolveProcessing)
            SetNextMechanic();
        else if (++turn.repetitions > MechanicList::MAX_LOOPS)
            StopRunaway(mechanic);
    }
    // A paused turn isn't ended: it continues with the same mechanic later.
    if (turn.current < 0)
        EndResolve(queue);
}

// Called for the change that takes repetitions past MAX_LOOPS; with a limit of 3, that would be
// the fourth in a row. The forced break ends the loop, and EndResolve still runs. Clones don't
// log.
void Simulator::StopRunaway(const Mechanic &mechanic) {
    if (!isClone)
        services->LogError("Simulator", "Resolve",
                           "CRITICAL ERROR: Mechanic " + mechanic.Name().Text() + " has reported a change " +
                               std::to_string(turn.repetitions) + " times in a row. The turn is ended.");
    TryBreakMechanicProcessing(true);
}

void Simulator::StartResolve(std::string_view context, Queue &queue) {
    if (turn.resolving)
        return;
    FreeBoard();
    if (!resolveLock)
        Record(queue);
    // Lets NewQueue hand out the counting queues of the last turn again, so none of them may be
    // held across turns.
    usedCountingQueues = 0;
    if (!isClone && configuration != services->Configuration())
        configuration = services->Configuration();
    turn.cascadesCount = 0;
    turn.resolving = true;
    turn.resolveDidChange = false;
    turn.breakResolveProcessing = false;

    stateLogger.ClearStacks();
    stateLogger.Context = context;
    stateLogger.SetMoveCounts(moves.initialMoveCount, moves.currentMoveCount);
    if (isRecording)
        stateLogger.SetInputState(inputs);

    // The flags are reset before this event. If a subscriber sets breakResolveProcessing,
    // SetNextMechanic leaves the index at -1 and the turn ends without applying a mechanic.
    onResolveStart.Raise(stateLogger, "OnResolveStart");
    queue.Enqueue<ResolveStart>(InSeries, 0u);
    turn.current = -1;
    SetNextMechanic();
}

// The index goes from -1 to 0 for the first mechanic. After the last one, or with an empty list,
// it equals the size and becomes -1.
void Simulator::SetNextMechanic() {
    turn.repetitions = 0;
    if (turn.breakResolveProcessing || ++turn.current == static_cast<int32_t>(mechanics.size()))
        turn.current = -1;
}

bool Simulator::ResolveMechanic(Queue &queue, Mechanic &mechanic) {
    if (!turn.resolving)
        return false;
    if (resolveMechanicLock) {
        services->LogError("Simulator", "ResolveMechanic",
                           "Error trying to resolve mechanic while resolve mechanic is currently running.");
        return false;
    }
    resolveMechanicLock = true;
    Record(queue);
    bool changed = false;
    try {
        changed = mechanic.isEnabled && Apply(mechanic, queue);
        // Skipped if the mechanic has paused or ended the turn. After a pause it is applied again, and these steps
        // follow then.
        if (!turn.breakMechanicProcessing) {
            // If this mechanic has changed nothing, a request for post-processing stays pending
            // for a later one that does.
            if (changed && turn.shouldRunPostProcessing)
                RunPostProcessMechanic(queue);
            turn.resolveDidChange |= changed;
            ClearProtectedBlockKeys(BreakCadence::OncePerCascade);
            ClearProtectedBlockKeysInstigator();
        }
    } catch (...) {
        CloseAfterError();
        throw;
    }
    resolveMechanicLock = false;
    return changed;
}

// The mechanic is on the logger's stack while it runs. If it throws, the pop is skipped, and
// CloseAfterError clears the stacks instead.
bool Simulator::Apply(Mechanic &mechanic, Queue &queue) {
    stateLogger.PushMechanic(mechanic);
    const bool changed = mechanic.Apply(queue);
    stateLogger.PopMechanic();
    return changed;
}

// The result is ignored, so post-processing doesn't make the mechanic before it repeat. The flag
// is cleared last, which drops a request made while post-processing runs.
void Simulator::RunPostProcessMechanic(Queue &queue) {
    if (postProcessMechanic && postProcessMechanic->isEnabled)
        Apply(*postProcessMechanic, queue);
    turn.shouldRunPostProcessing = false;
}

// Subscribers already see the turn as closed, and what they add to this queue comes before the
// ResolveEnd command. The check keeps a turn from being ended twice.
void Simulator::EndResolve(Queue &queue) {
    if (!turn.resolving)
        return;
    ClearProtectedBlockKeys(BreakCadence::OncePerTurn);
    turn.resolving = false;
    onResolveEnd.Raise(stateLogger, "OnResolveEnd", queue, turn.resolveDidChange);
    queue.Enqueue<ResolveEnd>(InSeries, turn.resolveDidChange, 0u);
}

// Opens both locks and sets turn.current to -1, so the next Resolve starts a new turn instead of
// continuing the broken one. No OnResolveEnd is raised for the broken turn.
void Simulator::CloseAfterError() {
    resolveLock = false;
    resolveMechanicLock = false;
    turn.resolving = false;
    turn.breakMechanicProcessing = false;
    turn.shouldRunPostProcessing = false;
    turn.current = -1;
    protection = {};
    stateLogger.ClearStacks();
    for (const std::unique_ptr<Mechanic> &mechanic : mechanicsMap.Mechanics())
        mechanic->Abandon();
}

// The deferred break and the state of the mechanics are visited before anything is freed, because
// the visits determine what is still needed. Turn memory is kept if they found data in it.
void Simulator::FreeBoard() {
    PruneSpawnedBlocks();
    KeptBlocks kept(*board);
    kept(deferredBreak);
    for (const std::unique_ptr<Mechanic> &mechanic : mechanicsMap.Mechanics())
        mechanic->VisitState(kept);
    board->FreeBlocks();
    if (!kept.KeepsTurnData())
        board->Memory().FreeTurn();
}

// Pauses the turn, or ends it if forced. At index 3, an allowed pause keeps the 3, and the next
// Resolve applies that mechanic again; a forced break sets -1, so the turn ends even if pausing
// isn't allowed.
bool Simulator::TryBreakMechanicProcessing(bool forceBreakResolve) {
    if (!turn.allowBreakMechanicProcessing && !forceBreakResolve)
        return false;
    turn.breakMechanicProcessing = true;
    if (forceBreakResolve)
        turn.current = -1;
    return true;
}

void Simulator::SetAllowBreakMechanicProcessing(bool allow) {
    turn.allowBreakMechanicProcessing = allow;
    turn.breakMechanicProcessing = false;
}

void Simulator::Finalize(Queue *commandQueue) {
    Queue &queue = commandQueue ? *commandQueue : noQueue;
    Record(queue);
    if (finalizeMechanic && finalizeMechanic->isEnabled)
        finalizeMechanic->Finalize(queue);
    // Counts the goals again, since the server's changes to the level may have replaced them.
    initialGoalCount = TotalGoalCount(false);
    goalCountWithBlockerHits = TotalGoalCount(true);
}

void Simulator::FinalizeVisual(Queue *commandQueue) {
    Queue &queue = commandQueue ? *commandQueue : noQueue;
    Record(queue);
    if (finalizeVisualMechanic && finalizeVisualMechanic->isEnabled)
        finalizeVisualMechanic->FinalizeVisual(queue);
}

// --- Queues ---

void Simulator::Record(Queue &queue) {
    isRecording = queue.IsRecording();
    if (isRecording)
        commands = &queue.Store();
}

CommandStore &Simulator::UnusedStore() {
    for (const std::unique_ptr<CommandStore> &store : stores) {
        if (!store->IsInUse())
            return *store;
    }
    return *stores.emplace_back(std::make_unique<CommandStore>(stateLogger));
}

Queue &Simulator::RecordingQueue() {
    isRecording = true;
    commands = &UnusedStore();
    return commands->Get<Queue>().Set(Queue::Order::Series, 0);
}
Queue &Simulator::CountingQueue() { return countingQueue.Set(Queue::Order::Series, 0); }

// Without recording, queues come from a pool that grows as needed: with two queues, both used, a
// third is added and usedCountingQueues becomes 3.
Queue &Simulator::NewQueue(Queue::Order order, uint32_t delay) {
    if (isRecording)
        return commands->Get<Queue>().Set(order, delay);
    if (usedCountingQueues == countingQueues.size())
        countingQueues.push_back(std::make_unique<Queue>(Queue::Sink::Counting));
    return countingQueues[usedCountingQueues++]->Set(order, delay);
}

// The command pointers of the spawned blocks are cleared before the release, so that they don't
// outlive the commands. This also clears pointers to commands in other stores.
void Simulator::ReleaseCommands(Queue &queue) {
    for (SpawnedBlock &spawned : spawnedBlocks)
        spawned.command = nullptr;
    queue.Store().Release();
}

void Simulator::ReleaseCommands() {
    for (SpawnedBlock &spawned : spawnedBlocks)
        spawned.command = nullptr;
    for (const std::unique_ptr<CommandStore> &store : stores)
        store->Release();
}

// --- Moves, cascades and score ---

void Simulator::IncrementMove(Queue &queue) {
    Queue &moveQueue = NewQueue(Queue::Order::Parallel);
    moveQueue.MarkAsBatch(CommandBatchManager::BatchType::INCREMENT_MOVE);
    queue.Enqueue(moveQueue, InSeries);
    // Changed before the event, so with 20 moves left, subscribers see 19.
    moves.currentMoveCount--;
    moves.incrementMoveCount++;
    onMoveIncrement.Raise(stateLogger, "OnMoveIncrement", moveQueue);
    moveQueue.Enqueue<MatchGame::IncrementMove>(InSeries, 0u);
}

// Uses up the request, so several requests between two calls count as one cascade. The count
// restarts in StartResolve, so the first cascade of a turn is sent as 1.
bool Simulator::TryIncrementCascades(Queue &queue) {
    if (!turn.shouldIncrementCascades)
        return false;
    turn.shouldIncrementCascades = false;
    turn.cascadesCount++;
    queue.Enqueue<Cascade>(InSeries, turn.cascadesCount, 0u);
    onIncrementCascade.Raise(turn.cascadesCount);
    return true;
}

void Simulator::IncrementScore(int32_t count, Queue &queue) {
    if (count != 0)
        onScoreDelta.Raise(count, queue);
}

// --- Raising events ---

void Simulator::OnCreateBlock(BlockModel &block, bool addedToCube) {
    onCreateBlock.Raise(stateLogger, "OnCreateBlock", block, addedToCube);
}
void Simulator::OnDirtyBoard() { onDirtyBoard.Raise(stateLogger, "OnDirtyBoard"); }
void Simulator::InvokeOnMoveComplete() { onMoveComplete.Raise(stateLogger, "OnMoveComplete"); }
void Simulator::InvokeOnCreatedBlockEvent(BlockModel &block, uint32_t delay, Queue &queue) {
    onCreatedBlock.Raise(stateLogger, "OnCreatedBlock", block, delay, queue);
}
void Simulator::InvokeUpdateBlockEvent(BlockModel &block) { onUpdateBlock.Raise(stateLogger, "OnUpdateBlock", block); }
void Simulator::InvokeOnBreakBlockEvent(BreakContext &context, uint32_t delay, Queue &queue) {
    onBreakBlock.Raise(stateLogger, "OnBreakBlock", context, delay, queue);
}
void Simulator::InvokeOnPostBreakBlockEvent(BreakContext &context, uint32_t delay, Queue &queue) {
    onPostBreakBlock.Raise(stateLogger, "OnPostBreakBlock", context, delay, queue);
    // Read after the event, so a subscriber that ends the game also keeps this break from counting
    // towards the goals.
    if (GetBoolData(DataKey::GameOver))
        return;
    if (blockGoalSet)
        blockGoalSet->CollectBreak(context, delay, queue);
    if (questGoalSet)
        questGoalSet->Collect(context, delay, queue);
}
void Simulator::InvokeOnEmptyBreakEvent(BreakContext &context, uint32_t delay, Queue &queue) {
    onEmptyBreak.Raise(stateLogger, "OnEmptyBreak", context, delay, queue);
}
void Simulator::InvokeOnMorphBlockEvent(BreakContext &context, uint32_t delay, Queue &queue) {
    onMorphBlock.Raise(stateLogger, "OnMorphBlock", context, delay, queue);
}
void Simulator::InvokeOnPopulateEvent(Queue &queue) { onPopulate.Raise(stateLogger, "OnPopulate", queue); }
void Simulator::InvokeOnBoosterEvent(Mechanic::BoosterContext &context, Queue &queue) {
    onBooster.Raise(stateLogger, "OnBooster", queue, context);
}
void Simulator::InvokeOnGravityChanged(Queue &queue) { onGravityChanged.Raise(stateLogger, "OnGravityChanged", queue); }
void Simulator::InvokeOnSeekerTargeted(const Vector3Int &cubeKey) {
    onSeekerTargeted.Raise(stateLogger, "OnSeekerTargeted", cubeKey);
}
void Simulator::InvokeOnInvalidSwap(const Vector2Int &gridKey0, const Vector2Int &gridKey1, Queue &queue) {
    onInvalidSwap.Raise(stateLogger, "OnInvalidSwap", gridKey0, gridKey1, queue);
}
void Simulator::InvokeOnTransitionBoardStart(int32_t newBoardIndex, Queue &queue) {
    onTransitionBoardStart.Raise(stateLogger, "OnTransitionBoardStart", newBoardIndex, queue);
}
void Simulator::InvokeOnTransitionBoardEnd(int32_t newBoardIndex, Queue &queue) {
    onTransitionBoardEnd.Raise(stateLogger, "OnTransitionBoardEnd", newBoardIndex, queue);
}

}
