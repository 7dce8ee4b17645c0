/*
 * Carries out what powers ask of the three kinds of boards. The live one looks up the level's
 * current board at each request and answers null, zero or a default value while there is none. The
 * blind one runs the simulator inside the call and reports through Complete, while requests that
 * need a view log a warning. The one for the second engine asks its two delegates for the
 * controller or simulator each time it needs them.
 */
#include "BoardPowers/Communicators/PowersBoardCommunicators.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/Views/TileViews.h"

namespace BoardPowers {

using MatchGame::BoardController;
using Norvex::Services;

// --- The board on the screen ---

LivePowersBoardCommunicator::LivePowersBoardCommunicator(MatchGame::IBoardController &level) : level(&level) {
    // The simulator is read once, here, whereas the methods below look the board up at each call.
    // Without a current board it stays unset until SetSimulator is called.
    if (const BoardController *board = Board())
        SetSimulator(&board->GetSimulator());
}

// Null both without a level and while the level has no current board, so callers need to test only
// one pointer.
BoardController *LivePowersBoardCommunicator::Board() const { return level ? level->CurrentBoard() : nullptr; }

int32_t LivePowersBoardCommunicator::ResolveCount() const {
    const BoardController *board = Board();
    return board ? board->ResolveCount() : 0;
}

void LivePowersBoardCommunicator::ResolveMechanic(const ResolveCallback &onResolveComplete,
                                                  const MatchGame::MechanicDefinition *mechanicDefinition,
                                                  bool useCommandQueue) {
    static constexpr std::string_view CONTEXT = "LivePowersBoardCommunicator.NextResolve()";
    // Without a level only the error is logged; onResolveComplete isn't called.
    if (!level) {
        Services::GetLogger<LivePowersBoardCommunicator>().Error(
            "LivePowersBoardCommunicator BoardResolve call when detached (board controller is null)");
    } else if (mechanicDefinition) {
        level->ResolveMechanic(CONTEXT, onResolveComplete, *mechanicDefinition, useCommandQueue);
    } else {
        level->Resolve(CONTEXT, onResolveComplete, useCommandQueue);
    }
}

// The signal belongs to the level, not to its current board. Commands are different: they come
// from the executor of one board.
void LivePowersBoardCommunicator::AddOnResolve(const ResolveCallback &onResolve) {
    if (level)
        level->onResolve.Add(onResolve);
}

void LivePowersBoardCommunicator::RemoveOnResolve(const ResolveCallback &onResolve) {
    if (level)
        level->onResolve.Remove(onResolve);
}

// SubscribeToCommand and UnsubscribeFromCommand both come through here, so each reaches the
// executor of the board that is current at that moment.
MatchGame::Executor *LivePowersBoardCommunicator::Commands(std::string_view, const Type &) {
    BoardController *board = Board();
    return board ? &board->Commands() : nullptr;
}

MatchGame::BlockView *LivePowersBoardCommunicator::GetBlockView(int32_t key) const {
    const BoardController *board = Board();
    return board ? board->TryGetBlockView(key) : nullptr;
}

void LivePowersBoardCommunicator::PlaceView(Norvex::View &view, const Vector3Int &cubeKey, const Vector2 &offset,
                                            int32_t depthOffset, bool rescale) {
    if (BoardController *board = Board())
        board->PlaceView(view, cubeKey, offset, depthOffset, rescale);
}

// Ownership is read from the hierarchy of transforms, which tells the tiles of several boards
// apart. Without a current board no tile view is owned.
bool LivePowersBoardCommunicator::OwnsTileView(const MatchGame::TileView &tileView) const {
    const BoardController *board = Board();
    return board && tileView.GetTransform()->IsChildOf(board->View().GetTransform());
}

Hostside::Transform *LivePowersBoardCommunicator::GetBoardViewTransform() const {
    const BoardController *board = Board();
    return board ? board->View().GetTransform() : nullptr;
}

// The default vector returned without a board can't be told from a real position.
// GetBoardViewTransform returns null in that case, so it can serve as the test.
Vector3 LivePowersBoardCommunicator::GetWorldPositionFromBoardView(const Vector3Int &cubeKey) const {
    const BoardController *board = Board();
    return board ? board->View().GetWorldPosition(cubeKey) : Vector3();
}

Vector3 LivePowersBoardCommunicator::GetLocalPositionFromBoardView(const Vector2Int &gridKey, int32_t depth) const {
    const BoardController *board = Board();
    return board ? board->View().GetLocalPosition(gridKey, depth) : Vector3();
}

// --- A board without views ---

static void WarnOfBlindMode(std::string_view attempt) {
    // The attempt fills the placeholder instead of being joined to the format text, so that braces
    // in a view's name aren't read as placeholders.
    Services::GetLogger<BlindPowersBoardCommunicator>().Warn("{0} This is not supported in Blind Mode!", attempt);
}

// The caller's own callback comes before the listeners of onResolve, and the count drops last, so
// both still see the resolve as running. From 0, a resolve whose callback starts another one
// counts 1, 2, 1, 0. The communicator must outlive the callbacks, since its members are used after
// them.
void BlindPowersBoardCommunicator::Complete(const ResolveCallback &onResolveComplete, bool didChange) {
    onResolveComplete(didChange);
    onResolve.Raise(didChange);
    --resolveCount;
}

void BlindPowersBoardCommunicator::Resolve(const ResolveCallback &onResolveComplete, bool) {
    // Raised before the simulation, so that code running during it sees a resolve in progress. The
    // simulator's result is an argument of Complete, so the turn is finished before any callback
    // runs.
    ++resolveCount;
    Complete(onResolveComplete,
             Simulator()->Resolve("BlindPowersBoardCommunicator.Resolve()", &Simulator()->CountingQueue()));
}

void BlindPowersBoardCommunicator::ResolveMechanic(const ResolveCallback &onResolveComplete,
                                                   const MatchGame::MechanicDefinition *mechanicDefinition,
                                                   bool useCommandQueue) {
    // This must return before the increment below: Resolve counts for itself, and Complete takes
    // away only one, so the count would never get back to 0.
    if (!mechanicDefinition)
        return Resolve(onResolveComplete, useCommandQueue);
    ++resolveCount;
    MatchGame::Simulator &simulator = *Simulator();
    // Runs a single mechanic in place of a turn. The flag is cleared before StartResolve, and the
    // start and the mechanic share one queue. What ResolveMechanic returns is what both kinds of
    // callbacks get as didChange.
    simulator.SetAllowBreakMechanicProcessing(false);
    MatchGame::Queue &queue = simulator.CountingQueue();
    simulator.StartResolve("BlindPowersBoardCommunicator.ResolveMechanic()", queue);
    Complete(onResolveComplete, simulator.ResolveMechanic(queue, simulator.GetMechanic(*mechanicDefinition)));
}

// Null makes the templates for subscribing and unsubscribing do nothing more. Their purpose and
// the command serve only the message, as in "Attempted to subscribe to X with a
// BlindPowersBoardCommunicator."
MatchGame::Executor *BlindPowersBoardCommunicator::Commands(std::string_view purpose, const Type &command) {
    WarnOfBlindMode(Format("Attempted to {0} {1} with a BlindPowersBoardCommunicator.", purpose, command.Name()));
    return nullptr;
}

void BlindPowersBoardCommunicator::PlaceView(Norvex::View &view, const Vector3Int &, const Vector2 &, int32_t, bool) {
    WarnOfBlindMode("Attempted to place View: " + view.Host()->Name() + " on board.");
}

static constexpr std::string_view NO_BOARD_VIEW = "Attempted to access board view.";

Hostside::Transform *BlindPowersBoardCommunicator::GetBoardViewTransform() const {
    WarnOfBlindMode(NO_BOARD_VIEW);
    return nullptr;
}

Vector3 BlindPowersBoardCommunicator::GetWorldPositionFromBoardView(const Vector3Int &) const {
    WarnOfBlindMode(NO_BOARD_VIEW);
    return {};
}

Vector3 BlindPowersBoardCommunicator::GetLocalPositionFromBoardView(const Vector2Int &, int32_t) const {
    WarnOfBlindMode(NO_BOARD_VIEW);
    return {};
}

// --- The second puzzle engine ---

Hostside::Transform *LivePuzzleGamePowersBoardCommunicator::GetBoardViewTransform() const {
    // The controller is asked for at each call and not kept, so the answer follows whatever the
    // level returns at that time.
    const PuzzleGame::IPuzzleGameBoardController *board = getBoardController();
    return board ? board->ViewParent() : nullptr;
}

Vector3 LivePuzzleGamePowersBoardCommunicator::GetWorldPositionFromBoardView(const Vector3Int &cubeKey) const {
    const PuzzleGame::IPuzzleGameBoardController *board = getBoardController();
    return board ? board->GetWorldPosition(cubeKey) : Vector3();
}

Vector3 LivePuzzleGamePowersBoardCommunicator::GetLocalPositionFromBoardView(const Vector2Int &gridKey,
                                                                             int32_t depth) const {
    // The controller shows only that there is a board. The position itself comes from a static
    // function of cell and depth, without the controller's transform.
    const PuzzleGame::IPuzzleGameBoardController *board = getBoardController();
    return board ? PuzzleGame::BoardSimulator::GetCellCenter(Vector3Int(gridKey, depth)).ToVector3() : Vector3();
}

LivePuzzleGamePowersBoardCommunicator::TryGetTarget LivePuzzleGamePowersBoardCommunicator::TryGetTargetWithCustomRules(
    std::vector<Ref<PuzzleGame::TargetRule>> targetRules) {
    // The function owns its rules, so the caller's list may go away. The simulator is asked for at
    // each call, not now, so the function can be made before there is one.
    return TryGetTarget(this, [this, rules = std::move(targetRules)](Vector3Int &target) {
        if (PuzzleGame::BoardSimulator *simulator = getBoardSimulator())
            return simulator->TryGetPowerTargetWithCustomRules(rules, target);
        // The cell is reset so that the caller doesn't go on with an old one. Only the returned
        // bool tells that nothing was found.
        target = {};
        return false;
    });
}

}
