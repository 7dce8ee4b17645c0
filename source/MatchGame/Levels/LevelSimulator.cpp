/*
 * Runs the boards of a level one after another, with one move count and one score for all of them.
 * The constructor creates the boards, listens to their scores and breaks, and selects the first.
 * Goals can be met in the middle of a turn, which OnBoardBreakBlock notices, or be found met at
 * its end by Resolve; both then select the next board or call CompleteAllGoals. Commands that a
 * turn wrote reach their handlers last, through ExecuteCommand.
 */
#include "MatchGame/Levels/LevelSimulator.h"

namespace MatchGame {

LevelSimulator::LevelSimulator(const AbstractLevelDefinition &level, const BoardInit &init) {
    if (const auto *several = dynamic_cast<const LevelDefinition *>(&level))
        CreateBoards(*several, init);
    else
        CreateSingleBoard(level, init);
    for (const BoardSimulatorComponent &board : boards) {
        board.OnScoreDelta().Add(Delegate(this, &LevelSimulator::OnBoardScore));
        board.simulator->onPostBreakBlock.Add(Delegate(this, &LevelSimulator::OnBoardBreakBlock));
        ApplyPropertyOverrides(*board.simulator);
        board.simulator->Finalize();
    }
    // For a level without boards this changes nothing: currentIndex stays -1, and Resolve throws.
    SelectBoard(0);
}

LevelSimulator::~LevelSimulator() { EndLife(); }

void LevelSimulator::CreateSingleBoard(const AbstractLevelDefinition &level, const BoardInit &init) {
    BoardSimulatorComponent board;
    board.boardStateDefinition = level.ActiveBoardState();
    if (!board.boardStateDefinition)
        return;
    BoardInit complete = init;
    // Goals that the caller passes in take precedence over those of the definition.
    if (!complete.blockGoalSet && !board.boardStateDefinition->blockGoalSet.Goals().empty())
        complete.blockGoalSet = board.boardStateDefinition->CreateBlockGoalSet();
    board.goals = complete.blockGoalSet;
    board.simulator = board.boardStateDefinition->CreateSimulator(complete);
    board.initialBlockGoalTotal = board.goals ? board.goals->TotalGoalCount() : 0;
    movesGoal = IntGoal(board.simulator->InitialMoveCount(), 0);
    boards.push_back(std::move(board));
}

void LevelSimulator::CreateBoards(const LevelDefinition &level, const BoardInit &init) {
    settings = level.prototype;
    // Goals with any other key are left out here.
    for (const IntGoal &goal : level.CreateIntGoals()) {
        if (goal.bindingKey == level.prototype.movesBindingKey)
            movesGoal = goal;
        else if (goal.bindingKey == level.prototype.scoreBindingKey)
            scoreGoal = goal;
    }
    boards = level.CreateBoards(init);
}

void LevelSimulator::ApplyPropertyOverrides(Simulator &simulator) {
    for (const auto &[key, blocks] : simulator.Configuration().propertyOverrides) {
        for (const auto &[name, value] : blocks)
            simulator.Board().AddProperty(NameId(name), key, value);
    }
}

// --- Turns ---

void LevelSimulator::Resolve(std::string_view context, const std::function<void(bool)> &onComplete,
                             Queue *commandQueue) {
    BoardSimulatorComponent *board = CurrentBoard();
    if (!board)
        throw InvalidOperationError("The level has no board to resolve");
    // `board` stays the one on which the turn began, even if a break selects the next board
    // meanwhile.
    const bool changed = board->simulator->Resolve(context, commandQueue);
    bool hasAdvanced = false;
    // A loop, because the goals of the next board may already be met as well. A turn that changed
    // nothing doesn't advance.
    while (changed && HasMetGoals() && SelectBoard(currentIndex + 1))
        hasAdvanced = true;
    const bool isCompleted = changed && HasMetGoals();
    // By now the next board is selected, so listeners already see it as the current one.
    if (onComplete)
        onComplete(changed);
    onResolve.Raise(changed);
    if (isCompleted)
        CompleteAllGoals();
    else if (hasAdvanced)
        onAdvanceNextBoard.Raise();
    if (commandQueue)
        ExecuteCommand(*commandQueue);
}

void LevelSimulator::ExecuteCommand(Command &command) {
    // Queues may be nested. They are emptied in order, and only the commands inside them get to
    // handlers.
    if (auto *queue = dynamic_cast<Queue *>(&command)) {
        while (Command *next = queue->Dequeue())
            ExecuteCommand(*next);
        return;
    }
    // Looks up the command's dynamic class, so a handler for a base class isn't called. Commands
    // without a handler are dropped.
    const auto found = handlers.find(typeid(command));
    if (found != handlers.end())
        found->second.Raise(command);
}

void LevelSimulator::Preview(const std::function<void()> &onComplete) {
    previewCompleted = true;
    if (onComplete)
        onComplete();
    onPreviewComplete.Raise();
}

// --- Boards ---

bool LevelSimulator::SelectBoard(int32_t index) {
    if (!IsInside(index, static_cast<int>(boards.size())))
        return false;
    // Unused moves carry over: 5 left plus 3 extra moves of the prior board make 8. At the first
    // selection there is no prior board, and the count stays as it is.
    priorIndex = std::exchange(currentIndex, index);
    if (const BoardSimulatorComponent *prior = PriorBoard())
        movesGoal.SetCount(movesGoal.Count() + prior->extraMoves);
    CurrentBoard()->simulator->SetCurrentMoveCount(movesGoal.Count());
    return true;
}

bool LevelSimulator::HasMetGoals() {
    const BoardSimulatorComponent *board = CurrentBoard();
    const BlockGoalSet *goals = board ? board->simulator->GetBlockGoalSet() : nullptr;
    // A board without a goal set never counts as finished.
    return goals && goals->IsComplete();
}

void LevelSimulator::CompleteAllGoals() {
    // Later breaks on this board in the same turn then no longer reach OnBoardBreakBlock.
    CurrentBoard()->simulator->onPostBreakBlock.Remove(Delegate(this, &LevelSimulator::OnBoardBreakBlock));
    onCompletedAllGoals.Raise();
}

void LevelSimulator::OnBoardScore(int32_t points, Queue &queue) {
    const int32_t score = scoreGoal.Count() + settings.ScoreFor(points);
    // Without a key, writes no command: no view could use it, and some rules check whether the queue is empty.
    if (scoreGoal.bindingKey)
        scoreGoal.SetCount(score, queue);
    else
        scoreGoal.SetCount(score);
}

// Every board reports here, but the goals that are checked are those of the current board, which
// may already be the next one.
void LevelSimulator::OnBoardBreakBlock(BreakContext &, uint32_t, Queue &) {
    if (!HasMetGoals())
        return;
    // The next board takes over at once, but the rest of this turn still runs on the board on which it began.
    if (SelectBoard(currentIndex + 1))
        onAdvanceNextBoard.Raise();
    else
        CompleteAllGoals();
}

}
