#pragma once

#include "Engine/UI/Binding/OneShotAction.h"
#include "MatchGame/Presentation/IBoardController.h"

namespace MatchGame {

class BoardSimulatorComponent;
class Queue;

// A level of several boards on the screen. The boards are played in their order.
class ILevelController : public IBoardController {
public:
    // Shows every board, from the last to the first, and selects the first.
    virtual void Preview(const Action &onComplete = {}) = 0;
    virtual bool PreviewCompleted() const = 0;

    // Plays a turn on the current board and, if its goals are met, goes on to the next board. The overload with
    // useCommandQueue never goes on. onComplete is called when all of this has been shown, or with false if no board is
    // selected or a later call replaces this one.
    using IBoardController::Resolve;
    virtual void Resolve(std::string_view context, const ResolveCallback &onComplete, Queue *queue) = 0;

    // Continues the level on the board with this index. The player also gets the extraMoves of the board that is left.
    // Don't pass an unknown index: it selects no board, but still adds moves.
    virtual void SelectBoard(int32_t index, bool transitioning, const Action &onComplete = {}) = 0;
    void SelectNextBoard(const Action &onComplete = {}) { SelectBoard(BoardIndex() + 1, true, onComplete); }
    virtual int32_t BoardCount() const = 0;
    // The current board's index: 0 before the boards have been created, then -1 until one is selected.
    virtual int32_t BoardIndex() const = 0;
    // The prior board is the one that was selected before. Both return null if there is no such board.
    virtual BoardSimulatorComponent *CurrentBoardSimulator() const = 0;
    virtual BoardSimulatorComponent *PriorBoardSimulator() const = 0;
    virtual BoardController *PriorBoardController() const = 0;

    // Whether the boards form one playing field.
    virtual bool Contiguous() const = 0;
    // Whether the goals of all boards are met. Nothing else tells that the level is won.
    virtual bool GoalsAreMet() const = 0;

    Signal<ILevelController> onPreviewComplete;
    // Raised when the current board's goals are met and another board follows.
    Signal<ILevelController> onBoardComplete;
    // Raised when play continues on the next board.
    Signal<ILevelController> onAdvanceNextBoard;
    // To be set and invoked by the owner of the level.
    Norvex::OneShotAction<> onAllBoardsComplete;

protected:
    void RaisePreviewComplete() { onPreviewComplete.Raise(); }
    void RaiseBoardComplete() { onBoardComplete.Raise(); }
    void RaiseAdvanceNextBoard() { onAdvanceNextBoard.Raise(); }
};

}
