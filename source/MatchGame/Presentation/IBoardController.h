#pragma once

#include "Foundation/Geometry.h"
#include "Foundation/Signal.h"

#include <string_view>
#include <vector>

namespace Hostside {
class Transform;
}

namespace MatchGame {

class BoardController;
class MechanicDefinition;

// What is played on the screen: a single board, or a level of several boards. Use this to play turns, and the current
// board for everything about its blocks and views.
class IBoardController : public Target {
public:
    // Called with whether the board has changed.
    using ResolveCallback = Delegate<void(bool)>;

    // The board that is being played; a single board returns itself. Null before a level has selected one.
    virtual BoardController *CurrentBoard() = 0;
    virtual std::vector<BoardController *> Boards() = 0;

    // Plays a turn with the current values of the inputs. onComplete is called once, when everything has been shown,
    // and may start the next turn. Without a command queue nothing is shown, and onComplete is called at once.
    virtual void Resolve(std::string_view context, const ResolveCallback &onComplete = {},
                         bool useCommandQueue = true) = 0;
    // Applies one mechanic by itself. If an earlier single mechanic is still being shown, the new commands join its
    // queue.
    virtual void ResolveMechanic(std::string_view context, const ResolveCallback &onComplete,
                                 const MechanicDefinition &mechanic, bool useCommandQueue = true) = 0;
    // Raised after the onComplete of a turn or single mechanic. The bool tells whether the board has changed.
    Signal<IBoardController, bool> onResolve;

    virtual int32_t GetCurrentMoveCount() const = 0;
    virtual void SetCurrentMoveCount(int32_t value) = 0;
    virtual bool IsGameOver() const = 0;

    // Completes a new board before the first turn, such as by choosing its random colours. With `syncViews`, also shows
    // the result.
    virtual void FinalizeBoard(bool syncViews) = 0;
    // Puts the board's view below another transform, at its position and scale.
    virtual void MountBoardView(Hostside::Transform &root) = 0;

protected:
    void RaiseResolve(bool didChange) { onResolve.Raise(didChange); }
};

}
