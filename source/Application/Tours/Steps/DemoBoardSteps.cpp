/*
 * Plays the boards of the boards demo and of the profiler with a simulated finger. Each move waits
 * until a board is ready, asks the greedy player for a choice and drags between its two cells. The
 * board's resolve count shows how far a turn is: above zero the move has been taken, and back at
 * zero the turn is over.
 */
#include "Application/Demo/BoardsDemo.h"
#include "Application/Tours/Finger.h"
#include "Application/Tours/Tour.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/Stage.h"
#include "MatchGame/Levels/SimplePlayer.h"
#include "MatchGame/Presentation/Levels/BoardProfiler.h"

namespace Tarrowby {

namespace {

// The board of the boards demo or of the profiler; null while it takes no moves.
MatchGame::BoardController *ReadyDemoBoard() {
    // Returns in the first pass, so only the first demo counts. If there is one, the profiler
    // isn't asked, even while the demo takes no moves.
    for (const BoardsDemo *demo : Stage::Current().FindComponents<BoardsDemo>())
        return demo->TakesMoves() ? demo->Level()->CurrentBoard() : nullptr;
    for (const MatchGame::BoardProfiler *profiler : Stage::Current().FindComponents<MatchGame::BoardProfiler>())
        return profiler->Board() && profiler->Board()->ResolveCount() == 0 ? profiler->Board() : nullptr;
    return nullptr;
}

Objection WhyNoDemoMove() { return Unless(ReadyDemoBoard(), "The demo takes no moves"); }

MatchGame::BoardController &MoveInDemo(Tour &tour) {
    tour.WaitUntil(WhyNoDemoMove);
    MatchGame::BoardController &board = *ReadyDemoBoard();
    const auto move =
        MatchGame::SimplePlayer(MatchGame::SimplePlayer::Greedy, tour.Seed()).ChooseMove(board.GetSimulator());
    if (!move)
        throw TourFailure("The board has no move");
    const auto pointOf = [&](const Vector2Int &cell) {
        return Norvex::ICameraService::Main()->WorldToScreenPoint(board.View().GetWorldPosition({cell, 0})).XY();
    };
    Finger(tour).Drag(pointOf((*move)[0]), pointOf((*move)[1]), SteppedTime::usualFrame);
    // The start of the turn is awaited here because callers wait for a count of zero: without this
    // they could find the zero from before the move.
    tour.WaitUntil([&] { return Unless(board.ResolveCount() > 0, "The board did not take the move"); },
                   TimeSpan::FromSeconds(1));
    return board;
}

void FinishDemoBoard(Tour &tour, const TourArguments &) {
    const MatchGame::BoardController *board;
    // The board is known only after a move, so the goals are tested at the end of the loop. A
    // board whose goals were already met would thus get one more move.
    do {
        board = &MoveInDemo(tour);
        tour.WaitUntil([&] { return Unless(board->ResolveCount() == 0, "The turn is not over"); });
    } while (!board->GetSimulator().GetBlockGoalSet()->IsComplete());
}

Objection IsOnDemoBoard(Tour &, const TourArguments &with) {
    const MatchGame::BoardController *board = ReadyDemoBoard();
    if (!board)
        return WhyNoDemoMove();
    // The index begins at 0 and the step's number at 1, so index 2 is board 3.
    const int32_t number = board->GetSimulator().BoardIndex() + 1;
    return Unless(number == with.Number(0), Format("Board {0} is being played", number));
}

const TourVocabulary demoBoardWords(
    "The demos boards and profiler",
    {{"make a move in the demo", "the best one", [](Tour &tour, const TourArguments &) { MoveInDemo(tour); }},
     {"finish the board of the demo", "the best moves until its goals are met", FinishDemoBoard}},
    {{"board NUMBER of the demo", "it takes a move; the first is 1", IsOnDemoBoard}});

}

}
