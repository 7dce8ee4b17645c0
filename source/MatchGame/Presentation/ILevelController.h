#pragma once

#include "Engine/UI/Binding/OneShotAction.h"
#include "MatchGame/Presentation/IBoardController.h"

namespace MatchGame {

class BoardSimulatorComponent;
class Queue;

// A level of several boards on the screen. They are played in their order.
class ILevelController : public IBoardController {
public:
    // Shows every board, from the last to the first, and selects that one.
    virtual void Preview(const Action &onComplete = {}) = 0;
    virtual bool PreviewCompleted() const = 0;

    // A turn on the current board, after which play moves on if that board's goals are met. The callback comes when all
    // of this has been shown; with false if no board is selected, or a later call takes its place. The turns of a plain
    // board controller, which say whether to use a queue, never move on.
    using IBoardController::Resolve;
    virtual void Resolve(std::string_view context, const ResolveCallback &onComplete, Queue *queue) = 0;

    // The level gains the extra moves of the board that is left; also when there is no board of that index.
    virtual void SelectBoard(int32_t index, bool transitioning, const Action &onComplete = {}) = 0;
    void SelectNextBoard(const Action &onComplete = {}) { SelectBoard(BoardIndex() + 1, true, onComplete); }
    virtual int32_t BoardCount() const = 0;
    // -1 from the assembly until a board is selected.
    virtual int32_t BoardIndex() const = 0;
    // The prior one is the one that was selected before. None where there is no such board.
    virtual BoardSimulatorComponent *CurrentBoardSimulator() const = 0;
    virtual BoardSimulatorComponent *PriorBoardSimulator() const = 0;
    virtual BoardController *PriorBoardController() const = 0;

    // The boards form one playing field.
    virtual bool Contiguous() const = 0;
    // Those of all boards. Nothing else tells that the level is won.
    virtual bool GoalsAreMet() const = 0;

    Signal<ILevelController> onPreviewComplete;
    // The current board's goals are met, and a further one follows.
    Signal<ILevelController> onBoardComplete;
    // Play goes on there.
    Signal<ILevelController> onAdvanceNextBoard;
    // For the level's owner to set and to invoke.
    Norvex::OneShotAction<> onAllBoardsComplete;

protected:
    void RaisePreviewComplete() { onPreviewComplete.Raise(); }
    void RaiseBoardComplete() { onBoardComplete.Raise(); }
    void RaiseAdvanceNextBoard() { onAdvanceNextBoard.Raise(); }
};

}
