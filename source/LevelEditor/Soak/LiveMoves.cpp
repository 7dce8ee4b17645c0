/*
 * Drives the level on the screen: it sets up the AI for the current board, collects the possible
 * moves, lets the AI choose one and has the level play it. FindMoves must run before GetBestMove,
 * which chooses from the list that it leaves in possibleMoves. Searching and resolving both block
 * the board through the input controller, and GiveBoardBack lifts that block again.
 */
#include "LevelEditor/Soak/LiveMoves.h"

#include "Game/Levels/InputControllers.h"
#include "Game/UI/Guides/SimpleSpotlightBinder.h"
#include "Hostside/Scene/Stage.h"
#include "LevelEditor/Soak/LevelPlayer.h"
#include "MatchGame/Presentation/BoardController.h"

namespace LevelEditor {

using namespace MatchGame;
using Norvex::ServiceRef;
using Tarrowby::InputControllerService;
using Tarrowby::SwapBlockController;

LiveMoves::LiveMoves(IBoardController &level, const MoveAISettings &settings,
                     const AvailableBoardMovesHelperDefinition &finder)
    : level(level), moveAI(settings.Create()), availableBoardMovesHelper(finder.Create()),
      hadSwaps(std::exchange(SwapBlockController::ENABLE_DETECTION(), false)) {}

// Lets the player use the board again, which is blocked during a search for moves and during a turn.
static void GiveBoardBack() {
    // The destructor and a late turn callback come here too, so without the service nothing is
    // done.
    if (const ServiceRef<InputControllerService> input; input)
        input->InputController().OnResolveComplete();
}

LiveMoves::~LiveMoves() {
    EndLife();
    // A search that is still running has blocked the board, so the block must be lifted here, or
    // the player could not go on.
    if (isSearching)
        GiveBoardBack();
    SwapBlockController::ENABLE_DETECTION() = hadSwaps;
}

Simulator &LiveMoves::BoardSimulator() const { return level.CurrentBoard()->GetSimulator(); }

// All four conditions must hold. Even with swap input on, a running resolve or a pause rules out a
// move.
bool LiveMoves::MayMove() const {
    return ServiceRef<ILevelManager>()->LevelStatus() == LevelState::PLAYING && CurrentInput() == InputState::SWAP &&
           !Tarrowby::IsPlayPaused() && level.CurrentBoard()->ResolveCount() == 0;
}

int32_t LiveMoves::CurrentInput() { return ServiceRef<InputControllerService>()->InputController().InputState(); }

bool LiveMoves::IsPowerActive() { return CurrentInput() == InputState::POWER; }

void LiveMoves::CloseHint() {
    // Clicks one button under each spotlight, as a tap would. A spotlight without a button is
    // passed over.
    for (const auto *const scrim : Stage::Current().FindComponents<Tarrowby::SimpleSpotlightBinder>()) {
        if (Button *const anywhere = scrim->GetComponentInChildren<Button>())
            anywhere->Click();
    }
}

bool LiveMoves::SetupForBoard(int32_t seed) {
    // Stores the current board and compares the previous one with it in one step. As `board`
    // starts out null, the first call on an open board sets up the AI, and later calls leave it
    // alone until the board changes.
    if (std::exchange(board, level.CurrentBoard()) == level.CurrentBoard())
        return false;
    moveAI->Setup(BoardSimulator(), seed);
    return true;
}

size_t LiveMoves::FindMoves() {
    availableBoardMovesHelper->FindBlocks(BoardSimulator().Board(), possibleMoves);
    return possibleMoves.size();
}

std::vector<MoveAI::MoveQualityInfo> LiveMoves::GetMoveDebugInfo(MoveAI::LevelProgressInfo &progressInfo) {
    std::vector<MoveAI::MoveQualityInfo> qualities;
    // This refills possibleMoves, the same list that GetBestMove uses. No callback is passed, so
    // the ratings must be complete when the AI's call returns.
    FindMoves();
    moveAI->GetBestMove(possibleMoves, level, progressInfo, &qualities);
    return qualities;
}

Routine LiveMoves::GetBestMove(MoveAI::LevelProgressInfo &progressInfo) {
    ServiceRef<InputControllerService>()->InputController().OnResolveStart();
    // The flag is set and the old result cleared before the call, so that a callback that comes at
    // once isn't overwritten and the loop below ends without waiting.
    isSearching = true;
    bestMove.reset();
    moveAI->GetBestMove(possibleMoves, level, progressInfo, nullptr,
                        MoveAI::GetBestMoveCallback(this, [this](const DualVector2 *move, const auto *) {
                            isSearching = false;
                            if (move && *move != MoveAI::NO_MOVE)
                                bestMove = *move;
                        }));
    while (isSearching)
        co_await NextFrame();
    // Without a move, no turn follows that would unblock the board. With one, it stays blocked
    // until the callback in Resolve, so the caller has to play the move.
    if (!bestMove)
        GiveBoardBack();
}

Routine LiveMoves::Resolve(std::string_view context, std::optional<DualVector2> swap, bool &hasChanged) {
    Simulator &simulator = BoardSimulator();
    // Two equal cells, such as (3,4) and (3,4), stand for a double tap on that cell, provided the
    // simulator has such an input. Otherwise the pair goes in as a swap.
    if (swap && swap->vector0 == swap->vector1 && simulator.GetInput<DoubleTapInput>())
        simulator.InjectInput<DoubleTapInput>(context, swap->vector0);
    else if (swap)
        simulator.InjectInput<SwapInput>(context, *swap);
    ServiceRef<InputControllerService>()->InputController().OnResolveStart();
    // The callback shares this variable, as the turn goes on even if the routine is stopped.
    const auto change = std::make_shared<std::optional<bool>>();
    level.Resolve(context, IBoardController::ResolveCallback([change](bool didChange) {
                      GiveBoardBack();
                      *change = didChange;
                  }));
    // This tests whether there is an answer, not what it is: a turn that changed nothing stores
    // false and still ends the wait.
    while (!*change)
        co_await NextFrame();
    hasChanged = **change;
}

Routine LiveMoves::ExecuteAsRoutine(PexlarFuncRPC PexlarConfigSoakTester::RPCs::*hook, Value player) {
    // `result` must stay alive during the wait, since `routine` points into it. If the hook
    // returns no routine, this finishes at once.
    const PexlarError result = PexlarConfigSoakTester::Call(hook, {player});
    if (const Routine *const routine = result.data.Unbox<Routine>())
        co_await *routine;
}

// The handlers refer to local variables, so the hook must call them before it returns. If it calls
// none, the outcome stays None. `name` is set only when a power has fired, not when one is active.
LiveMoves::Outcome LiveMoves::TryPower(SoakGameStats *gameStats, std::string &name) {
    Outcome outcome = Outcome::None;
    LevelPlayer::PowerStatusHandlers handlers;
    handlers.OnNone = [] {};
    handlers.OnFire = [&](const std::string &power) {
        outcome = Outcome::Fired;
        name = power;
    };
    handlers.OnActive = [&] { outcome = Outcome::Active; };
    PexlarConfigSoakTester::Call(&PexlarConfigSoakTester::RPCs::tryPowerUseRPC,
                                 {Value::Box(gameStats), Value::Box(&handlers)});
    return outcome;
}

}
