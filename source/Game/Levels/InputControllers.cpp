/*
 * Decides when the player may act on the board and turns gestures into turns. TBInputController
 * holds the input state and sends an event before each change. A gesture accepted by
 * SwapBlockController passes IsReady and reaches DoResolve, which sets RESOLVING, injects the swap
 * and resolves the board; the callback then asks for SWAP again. If play was left in between, the
 * state stays as it is until play is entered again. GameEntranceInputController runs the board's
 * entrance in the same way and then reports it as completed.
 */
#include "Game/Levels/InputControllers.h"

#include "Game/Events/BoosterEvents.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Flow/IGameController.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/Views/TileViews.h"
#include "MatchGame/Simulator/SimulatorStateLogger.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"

namespace Tarrowby {

using namespace MatchGame;
using Norvex::Services;
using State = Tarrowby::InputState;

static bool IsPaused() {
    return Norvex::ServiceRef<IGameController>()->StateAnimator().GetBool(GameControllerState::PAUSED);
}
// Stricter than IsPaused, since a blockade of the input counts, too. IsReady asks this one before
// a turn begins.
bool IsPlayPaused() { return IsPaused() || Services::Blockade()->IsBlocked(Norvex::BlockadeType::Input); }

// --- The state of the input ---

void TBInputController::SetInputState(int32_t state) {
    // Each request for SWAP passes here, so callers needn't know whether a power holds the input.
    if (state == State::SWAP && isHeldByPower)
        state = State::POWER;
    if (state == InputState())
        return;
    // Listeners run before the state changes, so InputState() still gives them the old one. If one
    // of them turns RESOLVING into DISABLED during a change to SWAP, the call below starts over
    // and sends a second event, from DISABLED to SWAP. If the listener has already reached the
    // wanted state, the new call ends at once.
    InputStateChangeEvent event;
    event.InputStateFrom = InputState();
    event.InputStateTo = state;
    Services::Event()->Dispatch(event);
    // A listener may have switched a booster off, which changes the state, too. Then the change starts again from that
    // state.
    if (InputState() != event.InputStateFrom)
        return SetInputState(state);
    InputController::SetInputState(state);
}

void TBInputController::OnLoadLevel() {
    // A power's hold doesn't outlast its level. Left set, it would turn the first SWAP of this
    // level into POWER.
    isHeldByPower = false;
    SetInputState(State::DISABLED);
    // These handlers live as long as the level: OnUnloadLevel removes them, and the next load adds
    // them again.
    handlers.Add<EnterPlayGameBehaviour>(this, &TBInputController::OnEnterPlay);
    handlers.Add<ExitPlayGameBehaviour>(this, &TBInputController::OnExitPlay);
    handlers.Add<Norvex::DebugMenuOpen>(this, &TBInputController::OnDebugMenuOpen);
    handlers.Add<Norvex::DebugMenuClose>(this, &TBInputController::OnDebugMenuClose);
    handlers.Add<PowerChangeInputEvent>(this, &TBInputController::OnPowerChangeInput);
}

void TBInputController::OnUnloadLevel() {
    SetInputState(State::DISABLED);
    handlers.Remove();
}

void TBInputController::OnResolveStart() { SetInputState(State::RESOLVING); }

// Gives the input back after a turn, and returns whether it did. If play was left during the turn,
// the state is DISABLED and must stay so, and ChangePlayState chooses the state on return. True
// can also mean POWER, if a power holds the input.
bool TBInputController::OnResolveComplete() {
    if (!inPlayState || InputState() != State::RESOLVING)
        return false;
    SetInputState(State::SWAP);
    return true;
}

void TBInputController::OnEnterPlay(EnterPlayGameBehaviour &event) { ChangePlayState(true, event.Context); }
void TBInputController::OnExitPlay() { ChangePlayState(false, {}); }

// Whether a turn is still in progress on the board. Turns may go on behind popups.
static bool IsTurnShown() {
    return Norvex::ServiceRef<ILevelManager>()->GetBoardController()->CurrentBoard()->ResolveCount() > 0;
}

// Sets the state before it tells the controllers, so they find the new one. If a popup closes
// while a turn is still running, the state becomes RESOLVING, and the end of that turn makes it
// SWAP.
void TBInputController::ChangePlayState(bool isPlaying, const std::string &context) {
    inPlayState = isPlaying;
    if (isPlaying)
        // The player can't swap while a turn is in progress. During a power's own turn, the power keeps the input:
        // SetInputState turns SWAP into POWER.
        SetInputState(IsTurnShown() && !isHeldByPower ? State::RESOLVING : State::SWAP);
    else
        SetInputState(State::DISABLED);
    for (const Ref<AbstractInputController> &controller : controllers)
        controller->OnPlayStateChanged(isPlaying, context);
}

// Touches nothing but SWAP, so a running turn or a power keeps its state while the menu is open.
void TBInputController::OnDebugMenuOpen() {
    if (InputState() == State::SWAP)
        SetInputState(State::DISABLED);
}

void TBInputController::OnDebugMenuClose() {
    // A state other than DISABLED was not set by the menu's opening, and outside play the input
    // has to stay off.
    if (inPlayState && InputState() == State::DISABLED)
        SetInputState(State::SWAP);
}

// A power takes the input for itself, or gives it back. In the middle of a turn, this has an effect only when the turn
// is over.
void TBInputController::OnPowerChangeInput(PowerChangeInputEvent &event) {
    isHeldByPower = !event.isValid;
    // Asks for SWAP in both cases: SetInputState makes it POWER if the power has just taken the
    // input, and leaves it SWAP if the power has let go.
    if (InputState() == State::SWAP || InputState() == State::POWER)
        SetInputState(State::SWAP);
}

// --- The service ---

InputControllerService::InputControllerService(const Config &config) {
    for (const Ref<AbstractInputController> &controller : config.controllers)
        inputController.RegisterInput(*controller);
}

void InputControllerServiceInstaller::BindDependencies() {
    Services().Bind<IInputControllerService, InputControllerService>().NonLazy();
}

// The service gets a copy of the configuration, not the installer's own object.
void InputControllerServiceInstaller::SetConfigurationObject() {
    Services().SetServiceConfigurationObject<InputControllerService>(
        std::make_shared<InputControllerService::Config>(config));
}

// --- Swaps ---

bool &SwapBlockController::ENABLE_DETECTION() {
    // One flag for the whole process, true at first. It is returned by reference, so callers can
    // switch it, and while it is false, IsReady refuses swaps and taps.
    static constinit ProcessWide<bool> isEnabled([] { return std::make_unique<bool>(true); });
    return isEnabled.Get();
}

void SwapBlockController::PostInit() {
    const auto events = Services::Event();
    events->AddEventHandler<LevelLoadComplete>(this, &SwapBlockController::OnLevelLoadComplete);
    events->AddEventHandler<LevelUnloadComplete>(this, &SwapBlockController::OnLevelUnloadComplete);
    events->AddEventHandler<BoosterInputEnableEvent>(this, &SwapBlockController::OnBoosterInputEnable);
    events->AddEventHandler<BoosterUseCanceledEvent>(this, &SwapBlockController::OnBoosterEnd);
    events->AddEventHandler<BoosterUseCompletedEvent>(this, &SwapBlockController::OnBoosterEnd);
    tutorialLock.Initialize();
}

// Builds a new gesture handler for each level. The predicates decide where a gesture or tap may
// begin, and the delegates receive it when it is recognised.
void SwapBlockController::OnLevelLoadComplete() {
    SwapBlocks::Options options;
    options.reqMagnitude = reqMagnitudeForSwap;
    options.predicate = [this](TileView &tile) { return GestureIsValid(tile); };
    options.handleTapInput = true;
    options.onTapPredicate = [this](const Vector2Int &gridKey) { return TapIsValid(gridKey); };
    options.onTapDetected = Delegate(this, &SwapBlockController::OnTapDetected);
    handler = std::make_unique<SwapBlocks>(MainCamera(), updater, Delegate(this, &SwapBlockController::OnDetected),
                                           std::move(options));
}

void SwapBlockController::OnLevelUnloadComplete() {
    // Without a handler, EnableHandler does nothing, so changes of the play state between levels
    // are harmless.
    handler.reset();
    swapContext.clear();
    isTapBlock = false;
    tutorialLock.Reset();
}

void SwapBlockController::OnPlayStateChanged(bool inPlayState, const std::string &context) {
    isInPlayState = inPlayState;
    swapContext = context;
    EnableHandler(inPlayState);
}

void SwapBlockController::EnableHandler(bool isEnabled) {
    if (!handler)
        return;
    handler->SetEnabled(isEnabled);
    // Drops a half-finished gesture, whether the handler goes on or off, so that it can't be
    // completed afterwards with an old starting tile. The mark on the board goes with it.
    handler->Reset();
    SelectTile({});
}

void SwapBlockController::SelectTile(const std::optional<Vector2Int> &gridKey) const {
    if (BoardController *board = Board())
        board->Part<TileSetController>().SetTileSelectorPosition(gridKey);
}

// Ignores gestures as long as a booster has the board's input for itself.
void SwapBlockController::OnBoosterInputEnable() {
    // Outside play the handler is off already. The same test in OnBoosterEnd keeps a booster that
    // ends outside play from switching gestures on.
    if (isInPlayState)
        EnableHandler(false);
}
void SwapBlockController::OnBoosterEnd() {
    if (isInPlayState)
        EnableHandler(true);
}

// Uses Board() without a check, so callers must make sure that there is one.
bool SwapBlockController::MeetsSwapRequirements(const Vector2Int &gridKey) const {
    const BoardModel &board = Board()->Board();
    return board.MeetsSwapRequirements(gridKey, DepthOf(depthId), true,
                                       board.variables.GetBool(Variables::Key::AllowSwapWithNoBlock));
}

bool SwapBlockController::GestureIsValid(TileView &tile) const {
    // A quick swipe that closes a panel above the board is not meant for the pieces below.
    if (IsPaused())
        return false;
    BoardController *board = Board();
    // The tutorial's lock is asked about a point on the screen, so the tile's position in the
    // world is converted first.
    const Vector2 point = MainCamera()->WorldToScreenPoint(tile.GetTransform()->Position()).XY();
    return board && tutorialLock.Allows(point) && board->Part<TileSetController>().Owns(tile) &&
           MeetsSwapRequirements(tile.gridKey);
}

// Besides answering, it notes in isTapBlock whether the block breaks when tapped, and
// OnTapDetected uses that up. Such a block accepts the tap even if it can't be swapped.
bool SwapBlockController::TapIsValid(const Vector2Int &gridKey) {
    const BoardController *board = Board();
    BlockModel *block = board ? board->Board().GetBlockModel(Vector3Int(gridKey, DepthOf(depthId)), true) : nullptr;
    isTapBlock = block && board->Board().GetBool(*block, Properties::Key::BreakableTap);
    return isTapBlock || (board && MeetsSwapRequirements(gridKey));
}

// The first group of reasons is part of normal play and refuses silently. A board that still
// resolves while the state is SWAP contradicts the turn's order, so that is logged with the
// simulator's report. The caller's name serves the log only.
bool SwapBlockController::IsReady(std::string_view caller) const {
    const BoardController *board = Board();
    if (!board || inputController->InputState() != State::SWAP || IsPlayPaused() || !ENABLE_DETECTION())
        return false;
    if (board->ResolveCount() == 0)
        return true;
    Services::GetLogger<SwapBlockController>().Error(
        "SwapBlockController.{0}() trying to process while resolve in progress. {1} {2}", caller, swapContext,
        board->GetSimulator().StateLogger().BuildReport());
    return false;
}

void SwapBlockController::OnDetected(const DualVector2 &cells) {
    // The mark goes even if the swap is refused below.
    SelectTile({});
    if (!IsReady("OnDetected"))
        return;
    const BoardModel &board = Board()->Board();
    if (board.IsPossibleSwap(cells.vector0, cells.vector1, DepthOf(depthId), true,
                             board.variables.GetBool(Variables::Key::AllowSwapWithNoBlock)))
        DoResolve(cells);
}

void SwapBlockController::OnTapDetected(const DualVector2 &cells, int32_t count) {
    // Reads and clears the flag at once, so that it can't carry over to a later tap.
    const bool breaksBlock = std::exchange(isTapBlock, false);
    // The second tap completes a pair: the first, with a count of 1, marks a piece, and the next,
    // with 2, is treated like a swipe between both cells. A first tap on a block that breaks goes
    // straight to DoResolve instead.
    if (count == 2)
        return OnDetected(cells);
    const bool isTap = count == 1 && IsReady("OnTapDetected");
    if (isTap && !breaksBlock)
        return SelectTile(cells.vector0);
    // Deselects the marked piece, so that the next tap isn't taken for a swap with it.
    handler->Reset();
    SelectTile({});
    if (isTap)
        DoResolve(cells);
}

void SwapBlockController::DoResolve(const DualVector2 &cells) {
    // Must be built before OnResolveStart, or it would name RESOLVING instead of the state in
    // which the swap began. The text is the same for swipes and taps.
    std::string context = Format("SwapBlockController.OnDetected(),{0},False,{1}", inputController->InputState(),
                                 ENABLE_DETECTION() ? "True" : "False");
    if (!swapContext.empty())
        context += "," + std::exchange(swapContext, {});
    // The order matters: the state blocks further swaps first, then the input is injected, and
    // Resolve works with it. swapContext was emptied above, so the callback's note shows up in the
    // next turn's context, and it is written only if the input really came back.
    inputController->OnResolveStart();
    Board()->GetSimulator().InjectInput<SwapInput>(context, cells);
    Board()->Resolve(context, IBoardController::ResolveCallback(this, [this](bool) {
                         if (inputController->OnResolveComplete())
                             swapContext = "SelfResolveDone";
                     }));
}

// --- Game entrance ---

void GameEntranceInputController::PostInit() {
    Services::Event()->AddEventHandler<ShowGameEntrance>(this, &GameEntranceInputController::OnShowGameEntrance);
}

// Lets the game's state machine go on after the entrance.
static void TellOfEntrance() {
    StateMachineTrigger completed;
    completed.Trigger = GameControllerState::COMPLETED;
    Services::Event()->Dispatch(completed);
}

void GameEntranceInputController::OnShowGameEntrance() {
    // A level of this type has no entrance to play on the usual board, so it is reported as done
    // at once.
    if (levelManager && levelManager->GetLevelType() == LevelType::NEW_ENGINE)
        return TellOfEntrance();
    static constexpr std::string_view context = "GameEntranceInputController.OnShowGameEntrance()";
    static constexpr std::string_view endContext = "GameEntranceInputController.OnShowGameEntrance().onComplete()";
    BoardController *board = Board();
    if (!board || !board->GetSimulator().GetInput<GameEntranceInput>()) {
        Services::GetLogger<GameEntranceInputController>().Error(board ? "The board has no GameEntranceInput"
                                                                       : "There is no board");
    }
    if (!board)
        return;
    // Holds the input for the entrance as for any turn. If play hasn't begun when it ends,
    // OnResolveComplete changes nothing, and entering play sets the state.
    inputController->OnResolveStart();
    board->GetSimulator().InjectInput<GameEntranceInput>(context, true);
    board->Resolve(context, IBoardController::ResolveCallback(this, [this, board](bool) {
                       inputController->OnResolveComplete();
                       // Takes the input back, so that later turns don't find the entrance still
                       // switched on. The completion is sent last, when the board and the input
                       // are done with it.
                       board->GetSimulator().InjectInput<GameEntranceInput>(endContext, false);
                       TellOfEntrance();
                   }));
}

// --- Descriptions ---

void InputControllerService::Config::Describe(TypeDescription<Config> type) { type.Fields<&Config::controllers>(); }
void InputControllerService::Describe(TypeDescription<InputControllerService> type) {
    // The constructor's Config is the type named in the attribute, the same that the installer
    // hands over in SetConfigurationObject. The two must stay in step.
    type.Interface<IInputControllerService>().Constructor<const Config &>().Mark(
        Norvex::ServiceConfigurationAttribute::Of<Config>());
}
void InputControllerServiceInstaller::Describe(TypeDescription<InputControllerServiceInstaller> type) {
    type.Base<AbstractServiceInstaller<InputControllerService>>().Fields<&InputControllerServiceInstaller::config>();
}
// Describes the settings alone. The handler and swapContext belong to a running level and are
// cleared when it unloads.
void SwapBlockController::Describe(TypeDescription<SwapBlockController> type) {
    type.Base<AbstractInputController>()
        .Fields<&SwapBlockController::reqMagnitudeForSwap, &SwapBlockController::depthId>();
}
void GameEntranceInputController::Describe(TypeDescription<GameEntranceInputController> type) {
    type.Base<AbstractInputController>();
}
DESCRIBED_TYPE(InputControllerService, "Tarrowby.InputControllerService")
DESCRIBED_TYPE(InputControllerServiceInstaller, "Tarrowby.InputControllerServiceInstaller")
DESCRIBED_TYPE(SwapBlockController, "Tarrowby.SwapBlockController")
DESCRIBED_TYPE(GameEntranceInputController, "Tarrowby.GameEntranceInputController")

}
