/*
 * Each action here first lets the simulator change the model and write commands to a queue, and
 * then has the executor play that queue while a routine waits. Turns and single mechanics raise
 * resolveCount when they start and pass through EndResolve, which lowers it, notifies the
 * listeners and releases a queue it is given. The routines hold the queue by pointer or reference,
 * so it may only be released when its playing has ended.
 */
#include "MatchGame/Presentation/BoardController.h"

#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Presentation/Completion.h"
#include "MatchGame/Presentation/Views/GoalViews.h"

#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"

// How the controller plays turns. Its functions for views are in BoardControllerViews.cpp.
namespace MatchGame {

// The executor is made from the member simulator, because boardSimulator has been moved from by
// then. This relies on simulator being declared before executor in the class.
BoardController::BoardController(std::shared_ptr<Simulator> boardSimulator, BoardView &view)
    : simulator(std::move(boardSimulator)), boardView(&view), executor(*this, simulator->Board().Definition()) {}

std::shared_ptr<BoardController> BoardController::Create(const BoardStateDefinition &state, const BoardInit &init,
                                                         Transform *parent) {
    std::shared_ptr<Simulator> simulator = state.CreateSimulator(init);
    const BoardModel &board = simulator->Board();
    BoardView &view = BoardView::Create(board.Definition().boardViewPrototype.Get(), board.Size(), parent);
    return std::make_shared<BoardController>(std::move(simulator), view);
}

BoardController::~BoardController() {
    EndLife();
    // Suspended routines use the executor, the simulator and the view, so they are stopped before
    // any of these goes.
    StopAllRoutines();
    for (const Ref<BlockGoalViewSet> &goals : blockGoalViewSets) {
        if (!goals)
            continue;
        goals->Reset();
        // Restores the check marks, which the level may have switched off.
        for (GoalView *goal : goals->GoalViews())
            goal->SetEnableCheckmark(true);
    }
    // Parts are made from this controller, so they are destroyed while it still has its board
    // view.
    parts.clear();
    if (boardView)
        boardView->Dispose();
}

void BoardController::LogError(std::string_view context, const std::string &message) const {
    simulator->Services().LogError("BoardController", context, message);
}

std::string BoardController::CountedContext(std::string_view context) const {
    // The number counts what is running now, including this call: with nothing else running,
    // "Swap" becomes "Swap(1)", and a second one started meanwhile gets "(2)".
    return Format("{0}({1})", context, resolveCount);
}

void BoardController::Resolve(std::string_view context, const ResolveCallback &onComplete, bool useCommandQueue) {
    // With forceSkipResolve no recording queue is taken, since the other overload returns early
    // and would not release it.
    Resolve(context, onComplete, useCommandQueue && !forceSkipResolve ? &simulator->RecordingQueue() : nullptr);
}

void BoardController::Resolve(std::string_view context, const ResolveCallback &onComplete, Queue *queue) {
    if (forceSkipResolve)
        return onComplete(false);
    ++resolveCount;
    StartRoutine(PlayTurn(CountedContext(context), onComplete, queue));
}

// The context and the callback are taken by value, because the routine goes on after its caller
// has returned and references could dangle.
Routine BoardController::PlayTurn(std::string context, ResolveCallback onComplete, Queue *queue) {
    bool didChange;
    do {
        // A paused simulator is run again once its commands so far have been played. The callback
        // gets the result of the last run.
        didChange = RunSimulator(context, queue);
        if (queue) {
            Completion played;
            executor.Resolve(*queue, played.Callback());
            co_await played;
        }
    } while (simulator->IsPaused());
    EndResolve(onComplete, didChange, queue);
}

bool BoardController::RunSimulator(const std::string &context, Queue *queue) {
    // An error ends the run but not the turn: PlayTurn goes on with false, so EndResolve can still
    // lower resolveCount.
    try {
        return simulator->Resolve(context, queue, true);
    } catch (const std::exception &error) {
        LogError("Resolve", Format("{0}: {1}", Type::OfObject(error).Name(), error.what()));
        return false;
    }
}

void BoardController::ResolveMechanic(std::string_view context, const ResolveCallback &onComplete,
                                      const MechanicDefinition &mechanic, bool useCommandQueue) {
    ++resolveCount;
    const std::string counted = CountedContext(context);
    if (!useCommandQueue) {
        // The mechanic needs a queue to write to even if nothing is shown. EndResolve gets null,
        // as there is nothing to play or release.
        Queue none(Queue::Sink::None);
        return EndResolve(onComplete, RunMechanic(counted, mechanic, none), nullptr);
    }
    if (currentPowersQueue) {
        // This command runs when all earlier ones have been played. Its action is set below, since it needs didChange.
        auto *reached = currentPowersQueue->Enqueue<ExecuteAction>(InSeries, Action(), 0u);
        const bool didChange = RunMechanic(counted, mechanic, *currentPowersQueue);
        // EndResolve gets no queue here, because the routine of the first call is still playing it
        // and will release it.
        reached->action = Action(this, [this, onComplete, didChange] { EndResolve(onComplete, didChange, nullptr); });
        return;
    }
    Queue &queue = simulator->RecordingQueue();
    // Set before the mechanic runs, so that a ResolveMechanic called from here on joins this
    // queue.
    currentPowersQueue = &queue;
    const bool didChange = RunMechanic(counted, mechanic, queue);
    StartRoutine(PlayMechanic(onComplete, didChange, queue));
}

bool BoardController::RunMechanic(const std::string &context, const MechanicDefinition &mechanic, Queue &queue) {
    try {
        simulator->SetAllowBreakMechanicProcessing(false);
        simulator->StartResolve(context, queue);
        return simulator->ResolveMechanic(queue, simulator->GetMechanic(mechanic));
    } catch (const std::exception &error) {
        LogError("ResolveMechanic", std::string("ResolveMechanic: ResolveMechanic failed: ") + error.what());
        return false;
    }
}

Routine BoardController::PlayMechanic(ResolveCallback onComplete, bool didChange, Queue &queue) {
    // Plays on if another mechanic has added commands to the queue meanwhile.
    do {
        Completion played;
        executor.Resolve(queue, played.Callback());
        co_await played;
    } while (!queue.IsEmpty());
    // Cleared before the callbacks, or a ResolveMechanic called from one would add to a queue that
    // is about to be released.
    currentPowersQueue = nullptr;
    EndResolve(onComplete, didChange, &queue);
}

void BoardController::EndResolve(const ResolveCallback &onComplete, bool didChange, Queue *playedQueue) {
    // Lowered first, so that the callback of the last running turn finds ResolveCount() at 0 and
    // can start a move.
    --resolveCount;
    // The callbacks may start the next turn, or end the level and destroy this controller.
    const LifeMark life(*this);
    Guarded([&] { onComplete(didChange); });
    if (life.IsAlive())
        Guarded([&] { RaiseResolve(didChange); });
    if (!life.IsAlive() || !playedQueue)
        return;
    DisableBlockViewAnimators();
    simulator->ReleaseCommands(*playedQueue);
}

void BoardController::FinalizeBoard(bool syncViews) {
    Queue &queue = simulator->RecordingQueue();
    // The model is finalised before the views are made from it, and the visual commands are
    // recorded after that, when there are views for them to act on.
    simulator->Finalize(&queue);
    if (!syncViews)
        return simulator->ReleaseCommands(queue);
    SyncBlockViewsWithModel();
    SyncGoalViewsWithModel();
    SyncCharacterEffectsControllerWithModel();
    SyncLiquidViewWithModel();
    Queue &visualQueue = simulator->RecordingQueue();
    simulator->FinalizeVisual(&visualQueue);
    StartRoutine(PlayFinalization(queue, visualQueue));
}

Routine BoardController::PlayFinalization(Queue &queue, Queue &visualQueue) {
    Completion visual;
    // Both queues are started before the first wait, so they play side by side. Neither is
    // released until both are done.
    executor.ResolveAtOnce(visualQueue, visual.Callback());
    Completion played;
    executor.Resolve(queue, played.Callback());
    co_await played;
    co_await visual;
    simulator->ReleaseCommands(queue);
    simulator->ReleaseCommands(visualQueue);
}

Routine BoardController::PlayByItself(Queue &queue, Action onComplete) {
    Completion played;
    executor.Resolve(queue, played.Callback());
    co_await played;
    // Released before onComplete, which may destroy this controller.
    simulator->ReleaseCommands(queue);
    onComplete();
}

void BoardController::PlayAudio(int32_t audioIndex, const Action &onComplete) {
    if (audioIndex == -1)
        onComplete();
    else
        ExecuteCommand<MatchGame::PlayAudio>(onComplete, audioIndex, 0u);
}

}
