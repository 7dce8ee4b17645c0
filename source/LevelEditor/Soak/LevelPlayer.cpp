#include "LevelEditor/Soak/LevelPlayer.h"

#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Random.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Frames/SteppedTime.h"
#include "LevelEditor/Board/BoardEditingUtil.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Soak/UsualTuning.h"
#include "MatchGame/Presentation/ILevelManager.h"

namespace LevelEditor {

using namespace MatchGame;
using enum EControllerState;
using StatType = SoakGameStats::StatType;
using SessionType = SoakTesterDefinition::SessionType;

// The time in each frame for collecting the results of finished games. It is short, so that the window keeps its frame
// rate.
static constexpr std::chrono::milliseconds bookingTime{6};

using RPCs = PexlarConfigSoakTester::RPCs;
static Value Workbench() { return ToValue(PexlarConfig::Instance()); }

// --- State ---

void LevelPlayer::SetState(EControllerState state) {
    controllerState = state;
    statusChangeEvent.Raise(*this, state);
}

std::string LevelPlayer::StatusString() const {
    return isPaused ? "Paused..." : Convert<std::string>(Value(controllerState)) + "...";
}

// The settings of the board editor; null without a workbench.
static const BoardGoalSetting *EditorSettings() {
    const PexlarConfigBoardInspector *const editor = PexlarConfigBoardInspector::Current();
    return editor ? &editor->goalSettings : nullptr;
}

Ref<MoveAISettings> LevelPlayer::SettingsFor(const std::string &gameMode) const {
    const BoardGoalSetting *const editor = EditorSettings();
    return moveAISettings || !editor ? moveAISettings : editor->GetMoveAISettings(gameMode);
}

MoveAISettings::AIQuality LevelPlayer::DefaultAIQuality() const {
    const Ref<MoveAISettings> settings = aiSettings ? aiSettings : SettingsFor("");
    return settings ? settings->defaultAiQuality : MoveAISettings::AIQuality::Medium;
}

Simulator *LevelPlayer::BoardSimulator() {
    if (liveGame)
        return liveGame->BoardSimulator();
    return blindGame ? &blindGame->Board() : nullptr;
}

void LevelPlayer::OnDestroyed() {
    StopAllRoutines();
    chosenLevel = nullptr;
    usualTuning = nullptr;
    liveGame = nullptr;
    gamesAhead = nullptr;
    blindGame = nullptr;
}

void LevelPlayer::PreDeviceReboot() {
    stopSessionCB = {};
    stopSessionQueued = isPaused = isWaitingForGame = false;
    FrameTime::SetScale(1);
    SetState(Exit);
    ++setupCount;
    OnDestroyed();
}

void LevelPlayer::PauseSession(bool pause) {
    if (!IsValidPlayState(controllerState))
        return;
    isPaused = pause;
    if (gamesAhead)
        gamesAhead->Hold(pause);
    if (liveGame)
        liveGame->isPaused = pause;
}

bool LevelPlayer::StopSession(StopCallback callback) {
    // If a stop is already waiting, another call is ignored, unless it is the first one with a callback.
    if (stopSessionQueued && (stopSessionCB || !callback))
        return false;
    stopSessionCB = std::move(callback);
    if (IsValidPlayState(controllerState)) {
        StopSessionInternal();
        return false;
    }
    stopSessionQueued = true;
    return true;
}

bool LevelPlayer::CheckStopSession(bool checkState) {
    if (!stopSessionQueued || (checkState && !IsValidPlayState(controllerState)))
        return false;
    StopSessionInternal();
    return true;
}

void LevelPlayer::StopSessionInternal() {
    isPaused = false;
    stopSessionQueued = liveGame != nullptr;
    if (liveGame)
        return liveGame->Stop();
    ClearGamesAhead();
    if (playConfig && !SoakTesterDefinition::IsProcessingOnly(playConfig->runType))
        SetState(GameOver);
    if (const StopCallback callback = std::exchange(stopSessionCB, {}))
        callback(true);
}

void LevelPlayer::ClearGamesAhead() {
    if (!gamesAhead)
        return;
    gamesAhead->Clear();
    gamesAhead->Hold(false);
    preparedConfig = nullptr;
}

void LevelPlayer::DropGames() {
    ++setupCount;
    StopAllRoutines();
    isWaitingForGame = isPaused = false;
    chosenLevel = nullptr;
    usualTuning = nullptr;
    liveGame = nullptr;
    blindGame = nullptr;
    ClearGamesAhead();
    SetState(Idle);
}

void LevelPlayer::OnAssetsChanging() {
    if (!gamesAhead)
        return;
    gamesAhead->Interrupt();
    areDefinitionsOutdated = true;
}

void LevelPlayer::Complete(bool wasStopped) {
    usualTuning = nullptr;
    SetState(Idle);
    // The callback may begin the next game, which replaces these members.
    const std::shared_ptr<const PlayConfig> config = playConfig;
    const Stats stats = gameStats;
    if (config->onComplete)
        config->onComplete(stats, wasStopped);
}

// Waits a frame, so that PlayLevel has returned the record before onComplete is called.
Routine LevelPlayer::CompleteSoon(bool wasStopped) {
    co_await NextFrame();
    Complete(wasStopped);
}

// --- Before a game ---

LevelPlayer::Stats LevelPlayer::PlayLevel(const std::shared_ptr<const PlayConfig> &config) {
    PexlarConfig *const workbench = PexlarConfig::Instance();
    const auto refuse = [&](std::string_view reason) {
        if (workbench)
            workbench->ShowNotifyAutohide(reason);
        return nullptr;
    };
    if (!config->levelDef)
        return refuse("There is no level to play!");
    // Levels are played with the configuration of the running game.
    if (!SoakTesterDefinition::IsProcessingOnly(config->runType) && !Norvex::RootProjectContext::Instance())
        return refuse("RootProjectContext not created!");
    aiSettings = SettingsFor(config->levelDef->GameMode());
    if (!aiSettings)
        return refuse("No MoveAI Settings found!");

    playConfig = config;
    gameStats = std::make_shared<SoakGameStats>();
    gameStats->aiQuality = config->aiQuality;
    const auto moves = static_cast<float>(config->levelDef->MoveCount());
    gameStats->SetStat(StatType::LEVEL_MOVES, moves);
    gameStats->SetStat(StatType::LEVEL_MOVES_ORIGINAL, moves);
    gameStats->SetStat(StatType::NUM_SHUFFLES, 0);
    const Stats begun = gameStats;
    // Games on the screen are each set up anew, as a win takes the player on to the next level.
    if (preparedConfig != config || config->IsLive())
        SetupForGames();
    else
        StartGame();
    return begun;
}

// Called once for all games with the same configuration. Only their seeds differ.
void LevelPlayer::SetupForGames() {
    if (gamesAhead)
        gamesAhead->Clear();
    preparedConfig = playConfig;
    begunCount = 0;
    boardResults.reset();
    seeds.Seed(static_cast<int32_t>(SharedRandom().NextWord()));
    // The old objects are destroyed first, as they restore what the last games have changed.
    chosenLevel = nullptr;
    usualTuning = nullptr;
    usualTuning = std::make_shared<UsualTuning>(*playConfig->levelDef);
    if (!playConfig->IsLive())
        chosenLevel = std::make_unique<ChosenLevel>();
    PexlarConfigSoakTester::Call(&RPCs::setupLevelPayload,
                                 {ToValue(playConfig->levelDef.Get()), Value::Box(playConfig)});
    const Action begin(this, [this, setup = ++setupCount] {
        // This game has been given up, or another one was set up after it.
        if (setup != setupCount)
            return;
        try {
            if (!SoakTesterDefinition::IsProcessingOnly(playConfig->runType))
                PrepareGames();
            chosenLevel = nullptr;
            if (!playConfig->IsLive())
                usualTuning = nullptr;
            StartGame();
        } catch (...) {
            // The next game repeats the setup, as this one has failed.
            preparedConfig = nullptr;
            chosenLevel = nullptr;
            gameStats->errorString = Foundation::Describe(std::current_exception());
            gameStats->SetStat(StatType::GAME_LOST, 1);
            SetState(GameErrored);
            StartRoutine(CompleteSoon(false));
        }
    });
    if (playConfig->isFullSoakTester)
        ActivateTunings(begin);
    else
        begin();
}

const std::vector<Ref<LevelTuningAdapterDefinition>> &LevelPlayer::ValidTuningAdapterTypes() {
    const PexlarConfigSoakTester *const config = PexlarConfigSoakTester::Current();
    if (config && validTuningAdapterTypes.empty()) {
        for (const Ref<DataAsset> &asset : config->soakTesterSetup.levelTuningAdaptors) {
            if (auto *const definition = dynamic_cast<LevelTuningAdapterDefinition *>(asset.Get()))
                validTuningAdapterTypes.emplace_back(definition);
        }
    }
    return validTuningAdapterTypes;
}

// Sets up the tuning adapters that the scenario names, and switches off all others. The game may need some time for
// this, and then onActivated is called.
void LevelPlayer::ActivateTunings(const Action &onActivated) {
    PexlarConfig *const workbench = PexlarConfig::Instance();
    auto *const tuning = workbench ? workbench->ResolveService<ILevelTuningManager>() : nullptr;
    if (!tuning) {
        if (workbench && !SoakTesterDefinition::IsProcessingOnly(playConfig->runType))
            Norvex::Services::GetLogger<LevelPlayer>().Error(
                "Can't activate tuning because couldn't resolve service ILevelTuningManager.");
        return onActivated();
    }
    if (ValidTuningAdapterTypes().empty()) {
        workbench->ShowNotifyAutohide("No valid tuning adaptors found OR tuning namespace! Did namespaces change?", 3,
                                      Norvex::NotifySequence::None, Norvex::InfoType::Error);
        return onActivated();
    }
    // Counts the adapters that aren't set up yet. Starts at 1, so that onActivated isn't called before this loop is
    // over.
    const auto openCount = std::make_shared<size_t>(1);
    const auto report = [=] {
        if (--*openCount == 0)
            onActivated();
    };
    for (const Ref<LevelTuningAdapterDefinition> &definition : ValidTuningAdapterTypes()) {
        const std::unique_ptr<ILevelTuningAdapter> alike = definition->CreateAdapter();
        ILevelTuningAdapter *const adapter = tuning->GetAdapter(typeid(*alike));
        if (!adapter)
            continue;
        std::shared_ptr<TuningAdaptorInfo> named;
        if (playConfig->scenario) {
            const auto &adaptors = playConfig->scenario->tuningAdaptors;
            const auto found = std::ranges::find(adaptors, definition->Name(), &TuningAdaptorInfo::itemId);
            if (found != adaptors.end())
                named = std::make_shared<TuningAdaptorInfo>(*found);
        }
        usualTuning->Keep(*adapter);
        adapter->SetEnabled(named && named->enabled);
        ++*openCount;
        const auto isOpen = std::make_shared<bool>(true);
        const TuningCallback onSetUp = [=](const Value &) {
            if (std::exchange(*isOpen, false))
                report();
        };
        const PexlarError result = PexlarConfigSoakTester::Call(
            &RPCs::setupTuningAdaptor, {Value::Box(adapter), named ? Value::Box(named) : Value(), Value::Box(onSetUp)});
        // The hook won't call onSetUp, as it has failed or doesn't exist.
        if (!result.NoError() || !PexlarConfigSoakTester::Current()->rpcDefs.setupTuningAdaptor.IsValid())
            onSetUp({});
    }
    report();
}

void LevelPlayer::PrepareGames() {
    AbstractLevelDefinition &level = *playConfig->levelDef;
    const PexlarConfigSoakTester *const config = PexlarConfigSoakTester::Current();
    const std::optional<SessionScenario> &scenario = playConfig->scenario;
    const bool usesRuntimeColors =
        scenario ? scenario->useRuntimeColorGenerator : config && config->soakTesterSetup.useRuntimeColorByDefault;
    services = std::make_unique<QuietBoardServices>(BoardServices::Current(), &level, usesRuntimeColors);
    // In live mode, the game itself fetches the level's tuning. Fetching it here, too, would use up overrides that are
    // meant for one game.
    const LevelInitData initData = playConfig->IsLive() ? LevelInitData() : GetLevelInitData();
    const BoardGoalSetting *const editor = EditorSettings();
    // The hooks below may add to these settings, which all games share.
    const auto shared = std::make_shared<SoakGameInit>();
    shared->level = &level;
    shared->aiSettings = aiSettings.Get();
    shared->availableBoardMovesHelperDefinition = availableBoardMovesHelperDefinition || !editor
                                                      ? availableBoardMovesHelperDefinition.Get()
                                                      : editor->availableBoardMovesHelperDefinition.Get();
    shared->services = services.get();
    shared->isUntilWon = playConfig->IsRunUntilWin();
    shared->isOnlyLoaded = playConfig->runType == SessionType::TestLoadOnly;
    shared->maxMoves = playConfig->maxAiMoves;
    shared->aiQuality = playConfig->aiQuality;
    shared->useAIStrategy = playConfig->useAIStrategy;
    shared->autoFirePowers = playConfig->autoFirePowers;
    shared->tuningData = initData.tuningData;
    shared->gameMode = initData.gameMode;
    shared->extraMoves = GetExtraMovesDB();
    // The points for each number of moves that may be left. There are 50 more, as tuning may add moves.
    shared->movesLeftScores =
        CalculateMovesLeftScores(std::max(playConfig->maxAiMoves, level.MoveCount()) + shared->extraMoves + 50);
    shared->blockRemapping = playConfig->blockRemapping;
    if (scenario) {
        const auto &more = scenario->blockRemapping.list;
        shared->blockRemapping.list.insert(shared->blockRemapping.list.end(), more.begin(), more.end());
    }
    if (!playConfig->IsLive()) {
        PexlarConfigSoakTester::Call(&RPCs::addPowersRPC,
                                     {Value::Box(scenario ? scenario->powers : std::vector<PowersInfo>()),
                                      ToValue(&level), Workbench(), Value::Box(shared)});
        if (scenario)
            PexlarConfigSoakTester::Call(&RPCs::addPGBoosterRPC,
                                         {Value::Box(shared), Value::Box(scenario->pregameBoosters), Workbench()});
    }
    prepared = *shared;
    ValidateBoards(*BlindGame::PrepareDefinitions(prepared));
    if (!playConfig->IsLive() && RunsAhead())
        TellOfTuning();
}

// Starts a game only to report the tuning in force. The real games can't report it, as other threads play them in
// advance.
void LevelPlayer::TellOfTuning() {
    if (!playConfig->onUpdateLevelTuningDetails)
        return;
    SoakGameStats unused;
    try {
        blindGame = std::make_unique<SoakGame>(prepared, unused);
        blindGame->Start();
        playConfig->onUpdateLevelTuningDetails();
    } catch (const Error &) {
        // The error is ignored here, as the next game will report it.
    }
    blindGame = nullptr;
}

LevelPlayer::LevelInitData LevelPlayer::GetLevelInitData() const {
    const PexlarError answer =
        PexlarConfigSoakTester::Call(&RPCs::getLevelInitData, {ToValue(playConfig->levelDef.Get()), Workbench()});
    if (answer.NoError() && !answer.data.IsNull()) {
        if (const auto data = TryConvert<LevelInitData>(answer.data))
            return *data;
    }
    return {.gameMode = playConfig->levelDef->GameMode()};
}

int32_t LevelPlayer::GetExtraMovesDB() const {
    const Value scenario =
        playConfig->scenario ? Value::Box(std::make_shared<SessionScenario>(*playConfig->scenario)) : Value();
    const PexlarError answer = PexlarConfigSoakTester::Call(&RPCs::soakGetExtraMovesDB, {scenario});
    return answer.NoError() ? std::max(TryConvert<int32_t>(answer.data).value_or(0), 0) : 0;
}

std::vector<int32_t> LevelPlayer::CalculateMovesLeftScores(int32_t mostMoves) const {
    const PexlarConfigSoakTester *const config = PexlarConfigSoakTester::Current();
    std::vector<int32_t> scores;
    for (int32_t left = 0; config && left <= mostMoves; ++left) {
        const PexlarError answer = PexlarConfigSoakTester::Call(
            &RPCs::calculateMovesLeftScore, {left, 1.0F, config->soakTesterSetup.bonusScorePerRemainingMove,
                                             static_cast<float>(config->soakTesterSetup.movesLeftMultiplier)});
        scores.push_back(answer.NoError() ? TryConvert<int32_t>(answer.data).value_or(0) : 0);
    }
    return scores;
}

void LevelPlayer::ValidateBoards(const LevelSimulator &level) {
    SoakGameStats all;
    for (const BoardSimulatorComponent &board : level.Boards()) {
        const auto results = std::make_shared<PexlarError>(PexlarError::ErrorContext::AssetValidation);
        PexlarConfigSoakTester::Call(&RPCs::validateSimulator,
                                     {Value::Box(board.simulator.get()), Value::Box(results)});
        all.MergeValidationResults(*results);
    }
    boardResults = all.validateResults;
}

void LevelPlayer::StartGame() {
    gameStats->validateResults = boardResults;
    if (CheckStopSession(false)) {
        StartRoutine(CompleteSoon(true));
        return;
    }
    SetState(Startup);
    if (SoakTesterDefinition::IsProcessingOnly(playConfig->runType))
        std::tie(gameStats->seed, gameStats->seedAI) = DrawSeeds();
    switch (playConfig->runType) {
    case SessionType::ValidateOnly:
        StartRoutine(ValidateLevel());
        break;
    case SessionType::BlockUsageHistogram:
        StartRoutine(DoBlockUsageHistogram());
        break;
    case SessionType::Custom1:
    case SessionType::Custom2:
    case SessionType::Custom3:
        StartRoutine(DoCustomSession());
        break;
    default:
        if (playConfig->IsLive()) {
            StartRoutine(PlayLiveMode());
            break;
        }
        isWaitingForGame = RunsAhead();
        if (isWaitingForGame)
            SetState(MakeMove);
        else
            StartRoutine(PlayBlindMode());
    }
}

// --- Games on the screen ---

Routine LevelPlayer::PlayLiveMode() {
    co_await NextFrame();
    blindGameInit = NextGame();
    liveGame = std::make_unique<LiveGame>(*this, *playConfig, *blindGameInit, *gameStats);
    liveGame->onStateChange.Add({this, [this](EControllerState state) { SetState(state); }});
    liveGame->onMove.Add({this, [this](const MoveEventInfo &move) { madeMoveEvent.Raise(move); }});
    liveGame->onLevelShown.Add({this, [this] { levelLoadedEvent.Raise(*playConfig->levelDef); }});
    co_await liveGame->PlayLiveMode();
    EndLiveGame();
}

void LevelPlayer::EndLiveGame() {
    const bool wasStopped = liveGame->WasStopped();
    liveGame = nullptr;
    isPaused = false;
    CheckStopSession(false);
    Complete(wasStopped);
}

void LevelPlayer::OnUpdate() {
    // If somebody closes the running game, the whole session ends, as all levels are played with its configuration.
    if ((liveGame || blindGame || isWaitingForGame) && !Norvex::RootProjectContext::Instance())
        return DropGames();
    BookReadyGames();
    if (liveGame && IsValidPlayState(controllerState))
        CheckStopSession(true);
}

// --- Games without a screen ---

bool LevelPlayer::RunsAhead() const {
    return playConfig->maximizeBlindModeSpeed && playConfig->gamesAhead > 0 && playConfig->logMovesFlags.empty() &&
           !aiSettings->injectTargetInfoOverrideRPC.IsValid();
}

// Returns a seed for the board and one for the AI.
std::pair<int32_t, int32_t> LevelPlayer::DrawSeeds() {
    const auto draw = [&] { return seeds.NextInt(0, std::numeric_limits<int32_t>::max()); };
    const int32_t board = draw(), ai = draw();
    return {playConfig->seedOverride == -1 ? board : playConfig->seedOverride,
            playConfig->seedOverrideAI == -1 ? ai : playConfig->seedOverrideAI};
}

std::shared_ptr<SoakGameInit> LevelPlayer::NextGame() {
    auto init = std::make_shared<SoakGameInit>(prepared);
    std::tie(init->seed, init->seedAI) = DrawSeeds();
    ++begunCount;
    return init;
}

// Lets other threads play the planned games in advance, but gives them only as many at a time as they can finish soon.
void LevelPlayer::PlayAhead() {
    if (!gamesAhead)
        gamesAhead = std::make_unique<SoakGames>(threadCount);
    const int32_t most = std::max(gamesAhead->ThreadCount() * 16, 64);
    while (begunCount < playConfig->gamesAhead && gamesAhead->Count() < most)
        gamesAhead->Add(NextGame());
    // If more games are wanted than planned, they are played one by one.
    if (gamesAhead->Count() == 0)
        gamesAhead->Add(NextGame());
}

void LevelPlayer::BookReadyGames() {
    // With stepped time, every run must be the same. So each frame reports exactly one game, and waits for it if
    // necessary.
    if (SteppedTime::IsOn()) {
        BookGame(true);
        return;
    }
    const auto end = std::chrono::steady_clock::now() + bookingTime;
    while (std::chrono::steady_clock::now() < end && BookGame(false)) {
    }
}

void LevelPlayer::RenewDefinitions() {
    if (!std::exchange(areDefinitionsOutdated, false))
        return;
    try {
        BlindGame::PrepareDefinitions(prepared);
    } catch (const Error &) {
        // The error is ignored here, as the next game will report it.
    }
    gamesAhead->GoOnAnew();
}

bool LevelPlayer::BookGame(bool waits) {
    if (!isWaitingForGame || isPaused)
        return false;
    const bool wasStopped = controllerState == GameOver;
    if (wasStopped) {
        gameStats->SetStat(StatType::GAME_LOST, 1);
    } else {
        RenewDefinitions();
        PlayAhead();
        const Stats played = waits ? gamesAhead->Take() : gamesAhead->TryTake();
        if (!played)
            return false;
        *gameStats = std::move(*played);
        gameStats->validateResults = boardResults;
    }
    EndBlindGame();
    isWaitingForGame = false;
    // This comes last, as the callback may begin the next game.
    Complete(wasStopped);
    return true;
}

// Logs what was wrong with the game, and deactivates the active powers. If a level is on the screen, they stay active,
// as they belong to that level.
void LevelPlayer::EndBlindGame() const {
    // These errors are logged without a stack trace: there may be many, and all come from here.
    if (Norvex::ILogProvider *const log = Norvex::Services::GetLogger<LevelPlayer>().Error()) {
        for (int32_t turn = 0; turn < gameStats->idleTurns; ++turn)
            log->LogNoStack("BlindModeDoOneMove: Resolve did not change board");
        if (gameStats->maxMovesReached)
            log->LogNoStack("Soak Tester: Max moves reached without winning (" + playConfig->levelDef->Name() + ")");
    }
    PexlarConfig *const workbench = PexlarConfig::Instance();
    const auto *const levels = workbench ? workbench->ResolveService<ILevelManager>() : nullptr;
    if (levels && !levels->GetBoardController())
        PexlarConfigSoakTester::Call(&RPCs::soakDeactivatePowers, {});
}

template <typename Step>
void LevelPlayer::TryStep(Step step) {
    try {
        step();
    } catch (...) {
        gameStats->errorString = Foundation::Describe(std::current_exception());
        SetState(GameErrored);
    }
}

Routine LevelPlayer::PlayBlindMode() {
    co_await NextFrame();
    TryStep([this] {
        blindGameInit = NextGame();
        blindGame = std::make_unique<SoakGame>(*blindGameInit, *gameStats);
        blindGame->Start();
        SetState(MakeMove);
        // The game may be over already, for instance if the session only loads its levels.
        if (!CheckStopSession(true) && blindGame->State() != MakeMove)
            SetState(blindGame->State());
    });
    if (playConfig->onUpdateLevelTuningDetails)
        playConfig->onUpdateLevelTuningDetails();
    while (!IsGameOver()) {
        while (isPaused)
            co_await WaitForSecondsRealtime(0.5F);
        if (IsGameOver())
            break;
        TryStep([this] { MakeBlindMove(); });
        CheckStopSession(true);
        if (!playConfig->maximizeBlindModeSpeed)
            co_await NextFrame();
    }
    const bool wasStopped = controllerState == GameOver;
    TryStep([&] {
        if (wasStopped && blindGame)
            blindGame->Stop();
        if (blindGame)
            blindGame->Finish();
    });
    if (std::optional<MoveEventInfo> move = std::exchange(winningMove, {})) {
        move->score = blindGame->LastMove().score;
        madeMoveEvent.Raise(*move);
    }
    if (!gameStats->gameComplete())
        gameStats->SetStat(StatType::GAME_LOST, 1);
    EndBlindGame();
    blindGame = nullptr;
    Complete(wasStopped);
}

void LevelPlayer::MakeBlindMove() {
    const bool wantsHash = playConfig->WantsBoardHash();
    const std::string before = wantsHash ? GameRecorder::HashOf(blindGame->Board()) : "";
    blindGame->BlindModeDoOneMove();
    MoveEventInfo info = blindGame->LastMove();
    if (wantsHash)
        info.boardHashInfo = before + ", " + GameRecorder::HashOf(blindGame->Board());
    SetState(blindGame->State());
    if (controllerState == GameWon)
        winningMove = std::move(info);
    else
        madeMoveEvent.Raise(info);
}

std::optional<std::vector<MoveAI::MoveQualityInfo>> LevelPlayer::GetMoveDebugInfo() {
    if (!BoardSimulator() || (controllerState != MakeMove && !isPaused))
        return {};
    return blindGame ? blindGame->GetMoveDebugInfo() : liveGame->GetMoveDebugInfo();
}

// --- Sessions that only examine levels ---

Routine LevelPlayer::ValidateLevel() {
    SetState(Validating);
    co_await NextFrame();
    gameStats->MergeValidationResults(BoardEditingUtil::ValidateLevel(*playConfig->levelDef));
    Complete(CheckStopSession(false));
}

Routine LevelPlayer::DoBlockUsageHistogram() {
    SetState(Processing);
    co_await NextFrame();
    const Ref<BoardStateDefinition> state = playConfig->levelDef->ActiveBoardState();
    const std::unique_ptr<BoardModel> board = state ? state->CreateBoardModel(0) : nullptr;
    const auto count = [this](NameId name) {
        if (name)
            ++gameStats->blockUsageHistogram[name.Text()];
    };
    if (board)
        board->ForEachBlock([&](const BlockModel &block) {
            count(block.name);
            for (const ModifierVariant &modifier : block.modifiers)
                count(modifier.name);
        });
    Complete(CheckStopSession(false));
}

Routine LevelPlayer::DoCustomSession() {
    co_await NextFrame();
    Complete(CheckStopSession(false));
}

DESCRIBED_ENUM(EControllerState, "LevelEditor.EControllerState", {"Idle", Idle}, {"Startup", Startup},
               {"MakeMove", MakeMove}, {"GetMoveAI", GetMoveAI}, {"WaitForResolve", WaitForResolve},
               {"WaitForPowersReady", WaitForPowersReady}, {"WaitForResolvePowers", WaitForResolvePowers},
               {"Validating", Validating}, {"Processing", Processing}, {"GameOver", GameOver}, {"GameWon", GameWon},
               {"GameLost", GameLost}, {"GameErrored", GameErrored}, {"Exit", Exit})

void LevelPlayer::Describe(TypeDescription<LevelPlayer> type) {
    type.Base<Component>()
        .Fields<&LevelPlayer::moveAISettings, &LevelPlayer::availableBoardMovesHelperDefinition,
                &LevelPlayer::threadCount>();
}
DESCRIBED_TYPE(LevelPlayer, "LevelEditor.LevelPlayer")

}
