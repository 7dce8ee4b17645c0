// Turns, and the switch to the next board.

#include "MatchGame/Presentation/Levels/LevelController.h"

#include "MatchGame/Presentation/Completion.h"
#include "MatchGame/Presentation/Levels/BoardSetView.h"
#include "MatchGame/Presentation/Views/GoalViews.h"

#include "Engine/UI/Views/Views.h"
#include "Foundation/Format.h"

namespace MatchGame {

// Runs turns and carries the level from one board to the next. A turn resolves on the current
// board; if it changed something, TryAdvanceBoard waits for a completed board to settle and
// selects the next ones while the current board is complete. Each selection goes through
// SelectBoard, SwitchBoard and CarryMovesOver, whose callback wakes the waiting routine. Only then
// does EndResolve report the turn, so its callback finds the new board in place. Since callbacks
// can destroy the level, a LifeMark is checked before members are used again.
static void CopyRemappings(const BoardModel &from, BoardModel &to) {
    for (const Ref<BlockDefinition> &kind : from.Definition().blockDefinitions) {
        if (const BlockDefinition *replacement = kind ? from.GetBlockDefinitionRemapping(*kind) : nullptr)
            to.AddBlockDefinitionRemapping(*kind, *replacement);
    }
}

// --- Turns. Any callback may end the level, and destroy this object. ---

void LevelController::Resolve(std::string_view context, const ResolveCallback &onComplete, Queue *queue) {
    // Without controllers, the turn runs directly on the simulator and reports its result at once;
    // with no board selected, that result is false.
    if (!isAssembled) {
        const BoardSimulatorComponent *board = CurrentBoardSimulator();
        return onComplete(board && board->simulator->Resolve("LevelController.Resolve()", queue, true));
    }
    const LifeMark life(*this);
    // Ends a turn that is still pending with false. This is a loop because that callback may
    // itself begin a turn and leave a new callback behind.
    while (life.IsAlive() && onResolveOneShot.HasAction())
        onResolveOneShot.Invoke(false);
    if (!life.IsAlive() || !CurrentBoard())
        return onComplete(false);

    onResolveOneShot.Set(onComplete);
    // The number ties this callback to its turn, so that a late end can be told from the current
    // one.
    const ResolveCallback onBoardResolve(this, [this, number = ++resolveNumber](bool didChange) {
        if (didChange)
            StartRoutine(TryAdvanceBoard(number));
        else
            EndResolve(number, false);
    });
    if (queue)
        CurrentBoard()->Resolve(context, onBoardResolve, queue);
    else
        CurrentBoard()->Resolve(context, onBoardResolve, true);
}

void LevelController::EndResolve(uint32_t number, bool didChange) {
    ThenRaiseResolve([this, number](bool changed) {
        // If turn 3 ends after turn 4 has begun, the callback now stored belongs to turn 4 and is
        // left alone. The resolve event is still raised.
        if (number == resolveNumber)
            onResolveOneShot.Invoke(changed);
    })(didChange);
}

void LevelController::Resolve(std::string_view context, const ResolveCallback &onComplete, bool useCommandQueue) {
    if (!CurrentBoard())
        return onComplete(false);
    // Neither replaces the pending turn's callback nor advances to the next board, unlike the
    // overload with a queue.
    CurrentBoard()->Resolve(context, ThenRaiseResolve(onComplete), useCommandQueue);
}

void LevelController::ResolveMechanic(std::string_view context, const ResolveCallback &onComplete,
                                      const MechanicDefinition &mechanic, bool useCommandQueue) {
    if (!CurrentBoard())
        return onComplete(false);
    CurrentBoard()->ResolveMechanic(context, ThenRaiseResolve(onComplete), mechanic, useCommandQueue);
}

IBoardController::ResolveCallback LevelController::ThenRaiseResolve(const ResolveCallback &onComplete) {
    return {this, [this, onComplete](bool didChange) {
                // Taken before the call, as the level may be gone when onComplete returns.
                const LifeMark life(*this);
                onComplete(didChange);
                if (life.IsAlive())
                    RaiseResolve(didChange);
            }};
}

// --- The next board ---

bool LevelController::IsBoardComplete() const {
    const std::shared_ptr<BlockGoalSet> &goals = CurrentBoardSimulator()->goals;
    // A board without goals never counts as complete here, so the level does not advance past it
    // by itself.
    return goals && goals->IsComplete();
}

bool LevelController::IsBoardBusy() {
    return CurrentBoard()->ResolveCount() > 0 ||
           std::ranges::any_of(LevelGoalViewSets(), &BlockGoalViewSet::IsConsuming);
}

Routine LevelController::TryAdvanceBoard(uint32_t number) {
    if (IsBoardComplete()) {
        // Waits at least one frame before the first check, and then until no resolve is running
        // and no goal view is consuming.
        do
            co_await NextFrame();
        while (IsBoardBusy());
    }

    const LifeMark life(*this);
    bool hasAdvanced = false;
    // Passes over boards that are complete already: if board 1 of three is, the level goes from 0
    // through 1 to 2. The last board is never left.
    while (IsBoardComplete() && !boardSimulatorMux.LastMemberIsSelected()) {
        RaiseBoardComplete();
        if (!life.IsAlive())
            co_return;
        Completion switched;
        SelectNextBoard(switched.Callback());
        co_await switched;
        hasAdvanced = true;
    }
    // Worked out before EndResolve, whose callbacks may destroy the level or change the board.
    const bool goesOn = hasAdvanced && !IsBoardComplete();
    EndResolve(number, true);
    if (goesOn && life.IsAlive())
        RaiseAdvanceNextBoard();
}

void LevelController::SelectBoard(int32_t index, bool transitioning, const Action &onComplete) {
    // When the simulator cannot be selected, the views stay as they are, but onComplete still
    // runs.
    if (!boardSimulatorMux.TrySelect(index))
        return CarryMovesOver(onComplete);
    if (!boardControllerMux.TrySelect(index)) {
        LogError("SelectBoard", Format("No BoardController for index: {0}", index));
        return onComplete();
    }
    for (const Ref<Norvex::ProgressImageView> &bar : boardProgressViews) {
        // The bar starts over with the new board's own total, which was counted during assembly.
        if (bar)
            bar->Reset(static_cast<float>(CurrentBoardSimulator()->initialBlockGoalTotal));
    }
    const bool isSelected = boardSetView->Select(index, transitioning);
    BoardController &board = *CurrentBoard();
    board.View().Show();
    if (LiquidController *liquid = board.GetLiquidController())
        liquid->Show(liquid->CurrentLevel(), index, false);
    // Block kinds that were replaced on the prior board stay replaced on this one.
    if (const BoardController *prior = PriorBoardController())
        CopyRemappings(prior->Board(), board.Board());
    // If the view could not be selected, the switch goes on without the transition commands.
    StartRoutine(SwitchBoard(index, transitioning && isSelected, onComplete));
}

Routine LevelController::SwitchBoard(int32_t index, bool transitioning, Action onComplete) {
    // The block masks stay off until the new board has arrived.
    SetBlockMasksEnabled(false);
    if (transitioning) {
        ShowContiguousBorders(true);
        // The start commands play to their end before the boards begin to move.
        co_await PlayTransitionCommands(&Simulator::InvokeOnTransitionBoardStart, index);
    } else {
        boardSetView->UpdateLayout();
    }

    Completion arrived;
    boardSetView->SelectTransition(arrived.Callback(), true);
    co_await arrived;

    SetBlockMasksEnabled(true);
    ShowContiguousBorders(false);
    if (transitioning)
        co_await PlayTransitionCommands(&Simulator::InvokeOnTransitionBoardEnd, index);
    CarryMovesOver(onComplete);
}

Routine LevelController::PlayTransitionCommands(void (Simulator::*notify)(int32_t, Queue &), int32_t index) {
    BoardController &board = *CurrentBoard();
    Simulator &simulator = board.GetSimulator();
    Queue &queue = simulator.RecordingQueue();
    queue.order = Queue::Order::Parallel;
    (simulator.*notify)(index, queue);
    Completion played;
    board.Commands().Resolve(queue, played.Callback());
    co_await played;
    // The commands go back to the simulator only after they have played, since the handlers work
    // on this queue until then.
    simulator.ReleaseCommands(queue);
}

void LevelController::CarryMovesOver(const Action &onComplete) {
    const BoardSimulatorComponent *prior = PriorBoardSimulator();
    // With 7 moves left and 5 extraMoves on the prior board, play goes on with 12. The first
    // selection has no prior board and adds nothing.
    SetCurrentMoveCount(GetCurrentMoveCount() + (prior ? prior->extraMoves : 0));
    // Must come before onComplete, which may begin a turn. Otherwise, pieces of that turn that fly to a goal would be
    // counted twice: here, and when they arrive.
    SyncBlockGoalViews();
    onComplete();
}

void LevelController::SetBlockMasksEnabled(bool isEnabled) {
    for (BoardViewMask &mask : blockMasks)
        mask.SetEnabled(isEnabled);
}

// --- Preview ---

Routine LevelController::TryPreview(Action onComplete) {
    co_await WaitForSeconds(PREVIEW_WAIT_TIME);
    SetBlockMasksEnabled(false);
    for (BoardController *board : Boards())
        board->View().Show();
    ShowContiguousBorders(true);
    Completion toured;
    boardSetView->Preview(toured.Callback());
    co_await toured;

    Completion selected;
    // Also ends the preview's state: SwitchBoard turns the block masks on again and puts back the
    // borders of the single boards.
    SelectBoard(0, false, selected.Callback());
    co_await selected;
    // Both are cleared, to keep them in step and to let the level start without a prior board
    // whose moves or remappings could carry over.
    boardSimulatorMux.ClearPrior();
    boardControllerMux.ClearPrior();
    // Set before onComplete, so that the callback already sees the preview as completed.
    previewCompleted = true;
    const LifeMark life(*this);
    onComplete();
    if (life.IsAlive())
        RaisePreviewComplete();
}

}
