/*
 * Keeps the difference between points the simulator has given and points already sent as score
 * events. Given points raise uncounted at once, and the commands that show them on the board lower
 * it again while sending the same amount. What remains at the end of a turn or at a skip goes out
 * as one sum.
 */
#include "Game/Levels/BlockScoreController.h"

#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/ScoreEvents.h"
#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Presentation/BoardController.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

using namespace MatchGame;
using Norvex::Services;

BlockScoreController::BlockScoreController(BoardController &board) : board(board) {
    board.GetSimulator().onScoreDelta.Add(Delegate(this, &BlockScoreController::OnPointsGiven));
    Executor &commands = board.Commands();
    commands.Subscribe<BreakBlock>(Delegate(this, &BlockScoreController::OnBreak));
    commands.Subscribe<MatchedBlocks>(Delegate(this, &BlockScoreController::OnMatch));
    commands.Subscribe<AddBlockScore>(Delegate(this, &BlockScoreController::OnBlockScore));
    commands.Subscribe<ResolveEnd>(Delegate(this, &BlockScoreController::OnResolveEnd));
    Services::Event()->AddEventHandler<SkipLevelWinFlow>(this, &BlockScoreController::OnSkip);
}

void BlockScoreController::IncrementScore(int32_t points) {
    if (points == 0)
        return;
    IncrementScoreEvent score;
    score.Value = points;
    Services::Event()->Dispatch(score);
    IncrementScoreUIEvent shown;
    shown.Value = points;
    Services::Event()->Dispatch(shown);
}

void BlockScoreController::OnPointsGiven(int32_t points, Queue &) {
    uncounted += points;
    if (isSkipped)
        CountRest();
}

void BlockScoreController::OnPointsShown(int32_t points) {
    // After a skip these points have already gone out through OnPointsGiven or CountRest, so
    // sending them here would count them twice.
    if (isSkipped)
        return;
    uncounted -= points;
    IncrementScore(points);
}

// Leaves out breaks by a match: OnMatch counts the match as a whole.
void BlockScoreController::OnBreak(BreakBlock &command) {
    if (command.breakContext.type != BreakContext::Type::Match)
        OnPointsShown(command.breakContext.score);
}

void BlockScoreController::OnMatch(MatchedBlocks &command) { OnPointsShown(command.matchBlockData.score); }

void BlockScoreController::OnBlockScore(AddBlockScore &command) {
    // Points that are only visual were never part of uncounted, so they leave it alone and are
    // sent even after a skip.
    if (command.visualOnly)
        IncrementScore(command.score);
    else
        OnPointsShown(command.score);
}

// Counts breaks that have no command of their own, such as those of blocks that fly away. Waits while another turn is
// still being shown, since that turn's commands are yet to come.
void BlockScoreController::OnResolveEnd(ResolveEnd &) {
    if (board.ResolveCount() <= 1)
        CountRest();
}

// Empties uncounted before sending, so a handler that calls back in can't count the same points
// again. If 50 points were given but 60 shown, uncounted is -10, which becomes 0 here, and
// IncrementScore then sends nothing.
void BlockScoreController::CountRest() { IncrementScore(std::max(0, std::exchange(uncounted, 0))); }

void BlockScoreController::OnSkip() {
    CountRest();
    isSkipped = true;
}

}
