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

// What is played on the screen: a single board, or a level of several boards. Whoever drives the play works with this,
// and with the current board for everything about its blocks and views.
class IBoardController : public Target {
public:
    // Gets whether the board has changed.
    using ResolveCallback = Delegate<void(bool)>;

    // The one that is being played; a board gives itself. None before a level has selected one.
    virtual BoardController *CurrentBoard() = 0;
    virtual std::vector<BoardController *> Boards() = 0;

    // Plays a turn with the inputs as they are set. The callback comes once, when everything has been shown; the next
    // turn may be started from there. Without a command queue nothing is shown, and it comes at once.
    virtual void Resolve(std::string_view context, const ResolveCallback &onComplete = {},
                         bool useCommandQueue = true) = 0;
    // Applies one mechanic by itself. While another such call is being shown, this one's commands join its queue.
    virtual void ResolveMechanic(std::string_view context, const ResolveCallback &onComplete,
                                 const MechanicDefinition &mechanic, bool useCommandQueue = true) = 0;
    // A turn or single mechanic has been shown, and its callback has been called.
    Signal<IBoardController, bool> onResolve;

    virtual int32_t GetCurrentMoveCount() const = 0;
    virtual void SetCurrentMoveCount(int32_t value) = 0;
    virtual bool IsGameOver() const = 0;

    // The rules' start of the level, and then all views as the board has become.
    virtual void FinalizeBoard(bool syncViews) = 0;
    // Below another transform, at its place and scale.
    virtual void MountBoardView(Hostside::Transform &root) = 0;

protected:
    void RaiseResolve(bool didChange) { onResolve.Raise(didChange); }
};

}
