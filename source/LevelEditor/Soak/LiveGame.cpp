/*
 * Plays one level in the running game, with moves from the AI or from a person's gestures, and
 * writes the result to the session's statistics. PlayLiveMode leads through it: it opens the
 * level, starts MakeMoves, waits for a win, a loss or the unloading, and then leaves. The load
 * event creates the search and the list of boards, and the unload event drops them, so they may
 * only be used in between. The routines and the game's events meet in the state, which the waiting
 * loops poll and ChangeState guards. Moves are counted in OnResolveEnd, inside the game's own
 * turn, and not after it.
 */
#include "LevelEditor/Soak/LiveGame.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Errors.h"
#include "Foundation/Format.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Levels/LevelManager.h"
#include "Game/UI/CanvasViewType.h"
#include "Hostside/Frames/FrameTime.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Soak/LevelPlayer.h"
#include "LevelEditor/Soak/LiveGestures.h"
#include "LevelEditor/Soak/PexlarIGBPanel.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Levels/LiveBoardServices.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelController.h"

namespace LevelEditor {

using namespace MatchGame;
using enum EControllerState;
using Norvex::ServiceRef;
using Norvex::Services;
using RPCs = PexlarConfigSoakTester::RPCs;
using StatType = SoakGameStats::StatType;

static constexpr std::string_view APPLY_LIVE_MOVE_CONTEXT = "LevelPlayer.ApplyLiveMove()";
// In seconds of game time: how long the level is seen before the first move, how long it may take to open or close, and
// how long the board may accept no move.
static constexpr float pauseBeforeFirstMove = 2, longestWayToBoard = 60, longestTurn = 60;
// In seconds. A person sees the board for this time before a power acts.
static constexpr float pauseBeforePower = 0.2F;

// Switches runtime colours on or off. With nullopt, the game's configuration decides again.
static void SwitchRuntimeColors(std::optional<bool> isOn) {
    // The override reaches only a container that holds LiveBoardServices. With another kind of
    // BoardServices, or with none, nothing happens.
    auto *const services = Services::Container().ResolveOpt<BoardServices>();
    if (auto *const boards = dynamic_cast<LiveBoardServices *>(services))
        boards->OverrideRuntimeColorSystem(isOn);
}

// The handlers are added before PlayLiveMode opens the level, so its load event can't be missed.
// The seeds are stored at once, so the statistics have them even if the level never opens.
LiveGame::LiveGame(LevelPlayer &player, const PlayConfig &config, const SoakGameInit &init, SoakGameStats &stats)
    : player(player), config(config), init(init), gameStats(stats), recorder(stats) {
    gameStats.seed = init.seed;
    gameStats.seedAI = init.seedAI;
    handlers.Add<LevelLoadComplete>(this, &LiveGame::OnLoadLevelComplete);
    handlers.Add<LevelUnloadComplete>(this, &LiveGame::OnUnloadLevelComplete);
    handlers.Add<EnterPlayGameBehaviour>(this, &LiveGame::OnEnterPlayGameBehaviour);
    handlers.Add<LevelPreWinEvent>(this, &LiveGame::OnLevelPreWon);
    handlers.Add<LevelWinEvent>(this, &LiveGame::OnLevelWon);
    handlers.Add<LevelPreLoseEvent>(this, &LiveGame::OnLevelLost);
    handlers.Add<LevelLoseEvent>(this, &LiveGame::OnLevelLost);
    // The detectors that the booster hook creates report here with the booster's name. The plain
    // swap and double tap call OnGesture with an empty name.
    handleGestureDelegate.delegateAction = [this](const DualVector2 &cells, const std::string &booster) {
        OnGesture(cells, booster);
    };
    SwitchRuntimeColors(init.services->Configuration()->useRuntimeColorSystem);
}

// Removes what this object has added to the level, as a person may play on.
LiveGame::~LiveGame() {
    ClearGestures();
    if (config.igbPanel)
        config.igbPanel->Host()->SetActive(false);
    const ServiceRef<ILevelManager> levels;
    // The boards are touched only if the level manager still holds this very controller, as
    // another level may be open by now.
    if (levels && levelController && levels->GetBoardController() == levelController) {
        // The boards can outlive this object, so the callback that points to it is replaced by an
        // empty one.
        for (BoardController *const board : levelController->Boards())
            board->Commands().SetPreProcessor<ResolveEnd>({});
    }
    SwitchRuntimeColors({});
    StopAllRoutines();
    EndLife();
}

// Changes between final states stay possible: a win goes from GameOver in OnLevelPreWon to GameWon
// in OnLevelWon. Listeners are also told if the new state equals the old one.
void LiveGame::ChangeState(EControllerState newState) {
    // Once the game is over, nothing that still runs can set it back to another state.
    if (IsGameOver(state) && !IsGameOver(newState))
        return;
    state = newState;
    onStateChange.Raise(newState);
}

Routine LiveGame::PlayLiveMode() {
    ChangeState(Startup);
    co_await LiveMoves::ExecuteAsRoutine(&RPCs::soakGameStartReady, Value::Box(&player));
    co_await EnterLevel();
    if (levelController) {
        // The level may be closed before play begins. Then levelController becomes null, which
        // ends a wait that isInPlay might never end.
        co_await WaitUntil([this] { return isInPlay || !levelController; });
        ChangeState(Idle);
        onLevelShown.Raise();
        // The moves run as a routine of their own, so the wait below can stop them as soon as the
        // level is won, lost or closed.
        if (!init.isOnlyLoaded)
            playing = StartRoutine(MakeMoves());
        else if (!player.CheckStopSession(false))
            co_await GameExitFlow();
        // GameOver and GameErrored don't end this wait, because the win or loss event that
        // completes the result is still to come.
        co_await WaitUntil([this] { return !levelController || state == GameWon || state == GameLost; });
        playing.Stop();
        co_await LeaveLevel();
    } else {
        gameStats.errorString = "The game has not opened the level";
    }
    LiveExitCleanup();
}

// --- From the map to the board ---

// Whether the popup is open in which the player chooses boosters for the level.
static bool IsCardOpen() {
    const Norvex::AbstractPopup *const popup = Services::Popup()->CurrentPopup();
    return popup && popup->Config()->type == Tarrowby::CanvasViewType::PRE_LEVEL && popup->IsShowing();
}

Routine LiveGame::EnterLevel() {
    // The seed has to be in place before the next statement starts the level. A level manager of
    // another type doesn't get it.
    if (auto *const levels = dynamic_cast<Tarrowby::LevelManager *>(ServiceRef<ILevelManager>().Get()))
        levels->CurrentLevelSeed().Value = init.seed;
    ServiceRef<Tarrowby::IGameController>()->Pexlar_PlayLevel(config.levelDef.Get());
    // The hook runs beside this routine and is awaited further down, so the boosters can be chosen
    // while it is still at work.
    const Routine start = StartRoutine(LiveMoves::ExecuteAsRoutine(&RPCs::soakGameStartFlow, Value::Box(&player)));
    // Boosters can only be chosen once the popup is open, as it forgets earlier choices.
    while (!start.IsOver() && !IsCardOpen())
        co_await NextFrame();
    // This is also reached if the hook ends without opening the popup, so the scenario is applied
    // in both cases.
    ApplyScenarioLive();
    co_await start;
    // The load event may come after the hook has ended. After 60 seconds the wait gives up with
    // levelController still null, which PlayLiveMode reports as an error.
    for (float waited = 0; !levelController && waited < longestWayToBoard; waited += FrameTime::Delta())
        co_await NextFrame();
}

void LiveGame::ApplyScenarioLive() {
    const SessionScenario scenario = config.scenario.value_or(SessionScenario());
    PexlarConfigSoakTester::Call(&RPCs::addPowersRPC, {Value::Box(scenario.powers), ToValue(config.levelDef.Get()),
                                                       ToValue(PexlarConfig::Instance()), Value()});
    PexlarConfigSoakTester::Call(&RPCs::addPGBoosterRPC,
                                 {Value(), Value::Box(scenario.pregameBoosters), ToValue(PexlarConfig::Instance())});
}

void LiveGame::OnLoadLevelComplete() {
    levelController = ServiceRef<ILevelManager>()->GetBoardController();
    moves = std::make_unique<LiveMoves>(*levelController, *init.aiSettings, *init.availableBoardMovesHelperDefinition);
    moves->AI().AiQuality = init.aiQuality;
    moves->AI().UseStrategy = init.useAIStrategy;
    for (BoardController *const board : levelController->Boards()) {
        // These pointers belong to the controller's boards, so the list must be cleared when the
        // level is unloaded.
        boards.push_back(&board->GetSimulator());
        init.blockRemapping.Register(board->Board());
        board->Commands().SetPreProcessor<ResolveEnd>(Delegate(this, &LiveGame::OnResolveEnd));
    }
    // front() needs at least one board in the level.
    recorder.SetMoveInfoAfterLoad(levelController->GetCurrentMoveCount(), *boards.front());
    progressInfo.baselineLevelMoveCount = config.levelDef->MoveCount();
    if (config.IsRunUntilWin()) {
        // For a level of 30 moves and a maxAiMoves of 100, the padding is 70, and the level then
        // starts with 100 moves.
        progressInfo.extraMovesPadding = config.maxAiMoves - progressInfo.baselineLevelMoveCount;
        SetMovesLeft(config.maxAiMoves);
    }
    gameStats.InitGoalsPerBoardLeft(static_cast<int32_t>(boards.size()));
    recorder.InitializeListForGoalAndBoardAmounts(boards);
    PexlarConfigSoakTester::Call(&RPCs::setupPowersConsumerRPC,
                                 {Value::Box(&gameStats), ToValue(PexlarConfig::Instance())});
    SetupForBoard();
}

void LiveGame::SetupForBoard() {
    // This runs after loading and again before each turn. If LiveMoves returns false, the score
    // registration, the panel and the gestures stay as they are.
    if (!moves->SetupForBoard(init.seedAI))
        return;
    recorder.RegisterScores(moves->BoardSimulator());
    InitializeIGBPanel();
    TellOfTuning();
}

void LiveGame::TellOfTuning() const {
    if (config.onUpdateLevelTuningDetails)
        config.onUpdateLevelTuningDetails();
}

// Called before the boards are destroyed.
void LiveGame::OnUnloadLevelComplete() {
    // The moves stop first, as they use the gestures, boards and search that are removed below.
    playing.Stop();
    ClearGestures();
    recorder.UnregisterScores();
    boards.clear();
    moves.reset();
    // PlayLiveMode and LeaveLevel take this null as the sign that the level is gone.
    levelController = nullptr;
    isInPlay = false;
}

// --- Moves ---

Routine LiveGame::MakeMoves() {
    // The game first shows several boards that form one field, one after the other. This waits until it has done so.
    const auto *const field = dynamic_cast<const ILevelController *>(levelController);
    if (field && field->Contiguous())
        co_await WaitUntil([field] { return field->PreviewCompleted(); });
    TellOfTuning();
    co_await WaitForSeconds(pauseBeforeFirstMove);
    // The number of moves is read again, as boosters may have added some.
    recorder.SetOwnMovesLeft(levelController->GetCurrentMoveCount());
    while (!IsGameOver(state)) {
        // If the game has ended in the meantime, ChangeState refuses this, and WaitForBoard
        // returns at once.
        ChangeState(EControllerState::MakeMove);
        // A hint may have appeared when the board came to rest.
        if (!IsManual())
            LiveMoves::CloseHint();
        co_await WaitForBoard();
        if (IsGameOver(state))
            break;
        std::string problem;
        // An exception must not simply end this routine, as PlayLiveMode would go on waiting for a
        // result. Its text becomes the game's error instead, and GiveUp ends the level.
        try {
            co_await MakeMove();
        } catch (...) {
            problem = Foundation::Describe(std::current_exception());
        }
        if (!problem.empty())
            GiveUp(problem);
    }
}

Routine LiveGame::WaitForBoard() {
    float waited = 0;
    while (!IsGameOver(state) && (isPaused || !moves->MayMove())) {
        const int32_t currentInput = LiveMoves::CurrentInput();
        if (state == EControllerState::MakeMove && !IsManual() && !isPaused && currentInput != InputState::SWAP)
            Services::GetLogger<LevelPlayer>().Warn(Format("currentInput: {0}", currentInput));
        co_await NextFrame();
        // The time doesn't count while a person chooses a power's target, or has opened a menu.
        const bool isChoosing = IsManual() && moves->IsPowerActive();
        // The frame's time is added last in the condition, so frames that fail an earlier check
        // don't count. GiveUp sets a final state, which also ends this loop.
        if (!isPaused && !isChoosing && !Tarrowby::IsPlayPaused() && (waited += FrameTime::Delta()) > longestTurn)
            GiveUp(lastPowerUsed.empty() ? "The board takes no further move" : BlindGame::TellOfEndless(lastPowerUsed));
    }
}

Routine LiveGame::MakeMove() {
    SetupForBoard();
    // A gesture left from the previous turn would otherwise be taken as this turn's move, and
    // TakesGestures would refuse a new one.
    gesture.reset();
    // By hand, the state stays at MakeMove, as TakesGestures requires it. A gesture made during
    // this pause takes precedence over an automatic power.
    if (IsManual())
        co_await WaitForSeconds(pauseBeforePower);
    else
        ChangeState(GetMoveAI);
    // Once a person has made his last move, no power is used automatically.
    const bool isLastMoveMade = gameStats.GetStat(StatType::MOVES_MADE) == gameStats.GetStat(StatType::LEVEL_MOVES);
    // TryPower comes last because it acts on the board, so it must not run unless all other
    // conditions hold. After a power the turn ends, and MakeMoves begins the next one, where
    // another power may follow.
    if (config.autoFirePowers && !(IsManual() && isLastMoveMade) && !gesture && moves->MayMove() && TryPower()) {
        co_await WaitForPower();
        co_return;
    }
    powersInARow = 0;
    MoveEventInfo info;
    if (IsManual()) {
        co_await WaitUntil([this] { return gesture || moves->IsPowerActive() || IsGameOver(state); });
        // A power has become active without a gesture. WaitForBoard then sets no time limit while
        // its target is being chosen.
        if (!gesture && !IsGameOver(state)) {
            ChangeState(WaitForResolvePowers);
            co_await WaitForPower();
            co_return;
        }
        // If the game ended without a gesture, info stays empty, and the check below returns
        // before it is used.
        info = gesture.value_or(info);
    } else {
        gameStats.AddStat(StatType::AVAIL_MATCHES, static_cast<float>(moves->FindMoves()));
        co_await moves->GetBestMove(progressInfo);
        gameStats.noValidMoveFound = !moves->BestMove();
        info.move = moves->BestMove();
    }
    if (IsGameOver(state))
        co_return;
    if (gameStats.noValidMoveFound) {
        // The final state ends the loop in MakeMoves. The result itself is recorded in
        // OnLevelLost.
        ChangeState(GameOver);
        Services::Event()->Dispatch<Tarrowby::LoseLevelFlow>();
        co_return;
    }
    // Only a normal move is handed to the board as a swap. For a booster, Resolve is called
    // without one.
    const bool setInput = info.moveContext == MoveEventInfo::Context::Normal;
    co_await ApplyLiveMove(std::move(info), setInput);
}

bool LiveGame::TryPower() {
    // The hash must be taken before the power acts, as LogMoveInfo pairs it with the one
    // afterwards.
    CacheBoardHash();
    const LiveMoves::Outcome outcome = LiveMoves::TryPower(&gameStats, lastPowerUsed);
    // By hand, a power that is only active doesn't end the turn here. MakeMove goes on to its own
    // wait, which IsPowerActive ends.
    if (outcome == LiveMoves::Outcome::None || (IsManual() && outcome == LiveMoves::Outcome::Active))
        return false;
    ChangeState(outcome == LiveMoves::Outcome::Fired ? WaitForResolvePowers : WaitForPowersReady);
    // A swap or a turn by hand resets this count. Without the limit, powers that keep becoming
    // ready could hold the game forever without a move.
    if (++powersInARow > BlindGame::MAX_POWERS_IN_A_ROW)
        GiveUp(BlindGame::TellOfEndless(lastPowerUsed));
    return true;
}

Routine LiveGame::WaitForPower() {
    // The board may still accept moves in the frame in which the power starts, so WaitForBoard
    // could return too early without this frame.
    co_await NextFrame();
    co_await WaitForBoard();
    TellOfPower();
}

void LiveGame::TellOfPower() {
    // Only a fired power is reported. OnLevelPreWon and OnLevelLost call this before they change
    // the state, so a power that ends the level is reported too.
    if (state != WaitForResolvePowers)
        return;
    MoveEventInfo info;
    info.moveContext = MoveEventInfo::Context::Power;
    // The name is cleared here, so that a later standstill of the board isn't blamed on this
    // power.
    info.infoStr = std::exchange(lastPowerUsed, {});
    LogMoveInfo(std::move(info));
}

void LiveGame::LogMoveInfo(MoveEventInfo info) {
    if (config.WantsBoardHash() && moves)
        info.boardHashInfo = boardHashBefore + ", " + GameRecorder::HashOf(moves->BoardSimulator());
    info.score = recorder.CurrentScore();
    // The winning move is held back until OnLevelWon, as points may still be added to its score
    // after the goals are met.
    if (HasMetGoals())
        winningMove = std::move(info);
    else
        onMove.Raise(info);
}

bool LiveGame::HasMetGoals() const {
    const BlockGoalSet *const goals = moves ? moves->BoardSimulator().GetBlockGoalSet() : nullptr;
    // Only the last board decides: of three boards, it is the one with index 2, as 2 + 1 equals 3.
    return goals && goals->IsComplete() && moves->BoardSimulator().BoardIndex() + 1 == std::ssize(boards);
}

void LiveGame::CacheBoardHash() {
    if (config.WantsBoardHash())
        boardHashBefore = GameRecorder::HashOf(moves->BoardSimulator());
}

Routine LiveGame::ApplyLiveMove(MoveEventInfo info, bool setInput) {
    CacheBoardHash();
    recorder.piecesBrokenPerMove = 0;
    moveContext = info.moveContext;
    // OnResolveEnd takes this flag back, so one turn is counted at most once, even if the board is
    // resolved again for a shuffle.
    isTurnOpen = true;
    std::optional<DualVector2> swap;
    if (setInput)
        swap = info.move;
    // The index is read before the move, which may lead on to the next board, while the statistics
    // belong to the board it was made on.
    const int32_t board = moves->BoardSimulator().BoardIndex();
    bool hasChanged = false, isShuffled = false;
    ChangeState(WaitForResolve);
    co_await moves->Resolve(APPLY_LIVE_MOVE_CONTEXT, swap, hasChanged);
    // OnResolveEnd may have set this during the Resolve above, when extra moves began on a board
    // without a match. The shuffle waits until that turn is complete.
    if (std::exchange(needsShuffle, false) && !IsGameOver(state))
        co_await moves->Resolve(BlindGame::INCREMENT_MOVES_MADE_CONTEXT, std::nullopt, isShuffled);
    const bool isPowerActive = moves->IsPowerActive();
    // A swap that changes nothing isn't reported. If a power is still active, the statistics for
    // the move's end are left out.
    if (hasChanged) {
        if (!isPowerActive)
            recorder.HandleMoveEndStats(boards, board, false);
        LogMoveInfo(std::move(info));
    }
    if (!isPowerActive)
        co_return;
    ChangeState(WaitForResolvePowers);
    co_await WaitForPower();
}

// Counts the move. This happens before the game checks whether moves are left, and before it adds points for those that
// are left after a win.
void LiveGame::OnResolveEnd(ResolveEnd &command, BoardController &, const Action &next) {
    if (state == WaitForResolve && std::exchange(isTurnOpen, false)) {
        const bool isCounted = command.modelDidChange && moveContext == MoveEventInfo::Context::Normal;
        if (isCounted && recorder.IncrementMovesMade(levelController->GetCurrentMoveCount())) {
            const BlockGoalSet *const goals = moves->BoardSimulator().GetBlockGoalSet();
            // The extra moves are granted before next() lets the game check for the end, so it
            // already sees them. With the goals complete they aren't needed.
            if (init.extraMoves > 0 && !(goals && goals->IsComplete()))
                GrantExtraMoves();
            recorder.AddLostGameGoalStats(boards);
        }
        TellOfTuning();
    }
    // This is called in every case, as the game's own handling of the command continues from here.
    next();
}

// Sets how many moves are left, also on the screen.
void LiveGame::SetMovesLeft(int32_t count) {
    if (auto *const shown = ServiceRef<ILevelManager>()->GetModule<Tarrowby::GameMoves>())
        shown->SetValue(count);
    else
        levelController->SetCurrentMoveCount(count);
}

void LiveGame::GrantExtraMoves() {
    SetMovesLeft(init.extraMoves);
    recorder.BeginExtraMoves();
    needsShuffle = moves->FindMoves() == 0;
    moves->AI().Setup(moves->BoardSimulator(), init.seedAI);
}

void LiveGame::GiveUp(std::string reason) {
    gameStats.errorString = std::move(reason);
    // This must be set before the event below, so that the win it brings about isn't recorded as a
    // success or as a second end.
    hasFailed = true;
    // Without boards the level has been unloaded or was never loaded, and moves is null, so index
    // 0 is used.
    recorder.EndGame(false, boards, boards.empty() ? 0 : moves->BoardSimulator().BoardIndex());
    ChangeState(GameErrored);
    Services::Event()->Dispatch<QuickWinLevel>();
}

void LiveGame::Stop() {
    // The level is left by a quick win, and OnLevelWon uses this flag to record that the game
    // wasn't won.
    wasStopped = true;
    LeaveAtOnce();
}

void LiveGame::LeaveAtOnce() {
    ChangeState(GameOver);
    Services::Event()->Dispatch<QuickWinLevel>();
}

// --- Moves by hand ---

void LiveGame::InitializeIGBPanel() {
    // Old detectors go first, as a second set for the same board would report each gesture twice.
    ClearGestures();
    if (config.igbPanel)
        config.igbPanel->Host()->SetActive(IsManual());
    if (!IsManual())
        return;
    InitializeGestures();
    const PexlarError found = PexlarConfigSoakTester::Call(
        &RPCs::addIGBoosterRPC, {Value::Box(&player), Value::Box(&config), Value::Box(&moves->BoardSimulator()),
                                 Value::Box(&std::as_const(handleGestureDelegate)), ToValue(PexlarConfig::Instance())});
    // If the hook fails or returns no list, the board's own gestures still work.
    if (const Gestures *const boosters = found.NoError() ? found.data.Unbox<Gestures>() : nullptr)
        gestureDetectors.insert(gestureDetectors.end(), boosters->begin(), boosters->end());
}

void LiveGame::InitializeGestures() {
    const Simulator &board = moves->BoardSimulator();
    if (board.GetInput<SwapInput>())
        gestureDetectors.push_back(
            CreateLiveSwapGesture({this, [this](const DualVector2 &cells) { OnGesture(cells, {}); }}));
    // A double tap passes its cell twice, and OnGesture tells it from a swap by the equal cells.
    if (board.GetInput<DoubleTapInput>())
        gestureDetectors.push_back(
            CreateLiveDoubleTapGesture({this, [this](const Vector2Int &cell) { OnGesture({cell, cell}, {}); }}));
}

void LiveGame::ClearGestures() {
    // The list is emptied before the detectors are disposed of, so a further call finds nothing to
    // dispose of again.
    for (const std::shared_ptr<IPexlarGesture> &detector : std::exchange(gestureDetectors, {}))
        detector->Dispose();
}

void LiveGame::SetBoardInputEnabled(bool isEnabled) {
    for (const std::shared_ptr<IPexlarGesture> &detector : gestureDetectors)
        detector->SetEnabled(isEnabled);
}

bool LiveGame::TakesGestures() const {
    // One gesture is taken per turn. After it, this stays false until MakeMove resets the gesture.
    return state == EControllerState::MakeMove && !gesture && !isPaused && moves && moves->MayMove();
}

// While a booster is chosen, only gestures for this booster count.
void LiveGame::OnGesture(const DualVector2 &cells, const std::string &booster) {
    const bool isBoosterChosen = config.igbPanel && config.igbPanel->SelectedBooster();
    // With a booster chosen, a plain swap has an empty name, so both sides are true and it is
    // ignored. With none chosen, a booster's gesture makes both sides false and is ignored too.
    if (!TakesGestures() || isBoosterChosen == booster.empty())
        return;
    gesture.emplace();
    gesture->move = cells;
    gesture->infoStr = booster;
    if (!booster.empty())
        gesture->moveContext = MoveEventInfo::Context::IGB;
    else if (cells.vector0 != cells.vector1)
        gameStats.AddStat(StatType::AVAIL_MATCHES, static_cast<float>(moves->FindMoves()));
}

void LiveGame::ForceShuffle(std::string_view context) {
    // This needs a loaded level, as moves and levelController are used without a check.
    Simulator &board = moves->BoardSimulator();
    board.InjectInput<ShuffleInput>(context, true);
    board.SetBoolData(Simulator::DataKey::ForceShuffle, true);
    SetBoardInputEnabled(false);
    levelController->Resolve(context, IBoardController::ResolveCallback(this, [this](bool) {
                                 SetBoardInputEnabled(true);
                                 // The level may have been unloaded before this callback runs, and
                                 // then there is no flag left to reset.
                                 if (moves)
                                     moves->BoardSimulator().SetBoolData(Simulator::DataKey::ForceShuffle, false);
                             }));
}

// --- The end of the game ---

// Without a levelController, the event belongs to a level that somebody was still playing when the session began.
void LiveGame::OnLevelPreWon() {
    if (hasFailed || !levelController)
        return;
    TellOfPower();
    player.PauseSession(false);
    ChangeState(GameOver);
}

void LiveGame::OnLevelWon() {
    if (!levelController)
        return;
    if (std::optional<MoveEventInfo> move = std::exchange(winningMove, {})) {
        // The score is read again, as it may have grown since the move was held back.
        move->score = recorder.CurrentScore();
        onMove.Raise(*move);
    }
    if (!hasFailed && moves)
        recorder.EndGame(!wasStopped, boards, moves->BoardSimulator().BoardIndex());
    ChangeState(GameWon);
}

void LiveGame::OnLevelLost() {
    // The events before and at the loss both arrive here. The first sets GameLost, so the second
    // records nothing.
    if (state == GameLost || state == Exit || !moves)
        return;
    TellOfPower();
    player.PauseSession(false);
    if (!hasFailed) {
        // The assignment with |= keeps a true that MakeMove has already set.
        gameStats.noValidMoveFound |= levelController->CurrentBoard()->HasNoLegalMoves();
        recorder.EndGame(false, boards, moves->BoardSimulator().BoardIndex());
    }
    ChangeState(GameLost);
}

// Calls the hook until the level is left, as several popups may follow each other with pauses between them.
Routine LiveGame::LeaveLevel() {
    // The hook is chosen before the next line overwrites the state that tells a win from a loss.
    const Hook flow = state == GameWon ? &RPCs::soakGameWonFlow : &RPCs::soakGameLostFlow;
    ChangeState(Exit);
    float waited = 0;
    while (levelController && waited < longestWayToBoard) {
        const float begin = FrameTime::SinceStart();
        co_await LiveMoves::ExecuteAsRoutine(flow, Value::Box(&player));
        co_await NextFrame();
        // One call of the hook may span many frames, so its whole duration is added. The limit is
        // checked between calls, so a running hook isn't cut short.
        waited += FrameTime::SinceStart() - begin;
    }
}

// Leaves a level that hasn't ended.
Routine LiveGame::GameExitFlow() {
    co_await LiveMoves::ExecuteAsRoutine(&RPCs::soakGameExitFlow, Value::Box(&player));
    // The hook may have led out of the level already, and then there is nothing left to end.
    if (levelController && !IsGameOver(state))
        LeaveAtOnce();
}

void LiveGame::LiveExitCleanup() {
    // If somebody has left the level, or it was never opened, the game counts as lost.
    if (!gameStats.gameComplete())
        gameStats.SetStat(StatType::GAME_LOST, 1);
    // The steady clock measures real time, so the result doesn't depend on the game's time scale.
    gameStats.SetStat(StatType::TIME_TO_PLAY,
                      std::chrono::duration<float>(std::chrono::steady_clock::now() - timeStart).count());
}

}
