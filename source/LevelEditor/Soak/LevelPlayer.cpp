#include "LevelEditor/Soak/LevelPlayer.h"

#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Random.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Frames/SteppedTime.h"
#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/Configuration/PexlarConfig.h"

namespace LevelEditor {

using namespace MatchGame;
using enum EControllerState;
using StatType = SoakGameStats::StatType;
using SessionType = SoakTesterDefinition::SessionType;

// Of a frame, for what has become ready. The window keeps its rate.
static constexpr std::chrono::milliseconds bookingTime{6};

using RPCs = PexlarConfigSoakTester::RPCs;
static Value Workbench() { return ToValue(PexlarConfig::Instance()); }

// State

void LevelPlayer::SetState(EControllerState state) {
    controllerState = state;
    statusChangeEvent.Raise(*this, state);
}

std::string LevelPlayer::StatusString() const {
    return isPaused ? "Paused..." : Convert<std::string>(Value(controllerState)) + "...";
}

MoveAISettings::AIQuality LevelPlayer::DefaultAIQuality() const {
    return moveAISettings ? moveAISettings->defaultAiQuality : MoveAISettings::AIQuality::Medium;
}

Simulator *LevelPlayer::BoardSimulator() {
    return blindGame ? &blindGame->Board() : liveGame ? liveGame->BoardSimulator() : nullptr;
}

void LevelPlayer::OnDestroyed() {
    livePlay.Stop();
    liveGame = nullptr;
    gamesAhead = nullptr;
    blindGame = nullptr;
}

void LevelPlayer::PreDeviceReboot() {
    stopSessionCB = {};
    stopSessionQueued = isPaused = isWaitingForGame = false;
    FrameTime::SetScale(1);
    SetState(Exit);
    StopAllRoutines();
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
    if (stopSessionQueued)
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

void LevelPlayer::DropBlindGames() {
    isWaitingForGame = false;
    ClearGamesAhead();
    if (std::exchange(blindGame, nullptr))
        StopAllRoutines();
}

void LevelPlayer::Complete(bool wasStopped) {
    SetState(Idle);
    // The next game may begin within this call.
    const std::shared_ptr<const PlayConfig> config = playConfig;
    const Stats stats = gameStats;
    if (config->onComplete)
        config->onComplete(stats, wasStopped);
}

// Before a game

LevelPlayer::Stats LevelPlayer::PlayLevel(const std::shared_ptr<const PlayConfig> &config) {
    PexlarConfig *const workbench = PexlarConfig::Instance();
    const auto refuse = [&](std::string_view reason) {
        if (workbench)
            workbench->ShowNotifyAutohide(reason);
        return nullptr;
    };
    if (!config->levelDef)
        return refuse("There is no level to play!");
    if (!moveAISettings)
        return refuse("No MoveAI Settings found!");
    if (config->IsLive() && !Norvex::RootProjectContext::Instance())
        return refuse("RootProjectContext not created!");

    playConfig = config;
    gameStats = std::make_shared<SoakGameStats>();
    gameStats->aiQuality = config->aiQuality;
    const auto moves = static_cast<float>(config->levelDef->MoveCount());
    gameStats->SetStat(StatType::LEVEL_MOVES, moves);
    gameStats->SetStat(StatType::LEVEL_MOVES_ORIGINAL, moves);
    gameStats->SetStat(StatType::NUM_SHUFFLES, 0);
    // The running game chooses a level of its own after each one.
    if (preparedConfig != config || config->IsLive())
        SetupForGames();
    const Stats begun = gameStats;
    StartGame();
    return begun;
}

// Once for all games that are alike: only their seeds are others.
void LevelPlayer::SetupForGames() {
    if (gamesAhead)
        gamesAhead->Clear();
    preparedConfig = playConfig;
    begunCount = 0;
    boardResults.reset();
    seeds.Seed(static_cast<int32_t>(SharedRandom().NextWord()));
    AbstractLevelDefinition &level = *playConfig->levelDef;
    PexlarConfigSoakTester::Call(&RPCs::setupLevelPayload, {ToValue(&level), Value::Box(playConfig)});
    if (playConfig->isFullSoakTester)
        ActivateTunings();
    if (SoakTesterDefinition::IsProcessingOnly(playConfig->runType))
        return;

    const PexlarConfigSoakTester *const config = PexlarConfigSoakTester::Current();
    const bool usesRuntimeColors = playConfig->scenario ? playConfig->scenario->useRuntimeColorGenerator
                                                        : config && config->soakTesterSetup.useRuntimeColorByDefault;
    services = std::make_unique<QuietBoardServices>(BoardServices::Current(), &level, usesRuntimeColors);
    // The running game tunes its levels itself, and what tools have set for that counts only once.
    const LevelInitData initData = playConfig->IsLive() ? LevelInitData() : GetLevelInitData();
    prepared = {};
    prepared.level = &level;
    prepared.aiSettings = moveAISettings.Get();
    prepared.availableBoardMovesHelperDefinition = availableBoardMovesHelperDefinition.Get();
    prepared.services = services.get();
    prepared.runType = playConfig->runType;
    prepared.maxAiMoves = playConfig->maxAiMoves;
    prepared.aiQuality = playConfig->aiQuality;
    prepared.useAIStrategy = playConfig->useAIStrategy;
    prepared.tuningData = initData.tuningData;
    prepared.gameMode = initData.gameMode;
    prepared.extraMoves = GetExtraMovesDB();
    prepared.movesLeftScores = CalculateMovesLeftScores(std::max(playConfig->maxAiMoves, level.MoveCount()) + 50);
    prepared.blockRemapping = playConfig->blockRemapping;
    if (const std::optional<SessionScenario> &scenario = playConfig->scenario) {
        const auto &more = scenario->blockRemapping.list;
        prepared.blockRemapping.list.insert(prepared.blockRemapping.list.end(), more.begin(), more.end());
    }
    // These may add to what each game does.
    const auto shared = std::make_shared<BlindGameInit>(std::move(prepared));
    if (playConfig->scenario && playConfig->autoFirePowers)
        PexlarConfigSoakTester::Call(&RPCs::addPowersRPC, {Value::Box(playConfig->scenario->powers), ToValue(&level),
                                                           Workbench(), Value::Box(shared)});
    if (playConfig->scenario)
        PexlarConfigSoakTester::Call(
            &RPCs::addPGBoosterRPC,
            {Value::Box(shared), Value::Box(playConfig->scenario->pregameBoosters), Workbench()});
    prepared = *shared;
    ValidateBoards(*BlindGame::PrepareDefinitions(prepared));
    if (playConfig->onUpdateLevelTuningDetails)
        playConfig->onUpdateLevelTuningDetails();
}

// An adapter that the scenario doesn't name is off.
void LevelPlayer::ActivateTunings() {
    const PexlarConfigSoakTester *const config = PexlarConfigSoakTester::Current();
    PexlarConfig *const workbench = PexlarConfig::Instance();
    if (!config || config->soakTesterSetup.levelTuningAdaptors.empty())
        return;
    auto *const tuning = workbench->ResolveService<ILevelTuningManager>();
    if (!tuning) {
        if (!SoakTesterDefinition::IsProcessingOnly(playConfig->runType))
            Norvex::Services::GetLogger<LevelPlayer>().Error(
                "Can't activate tuning because couldn't resolve service ILevelTuningManager.");
        return;
    }
    for (const Ref<DataAsset> &asset : config->soakTesterSetup.levelTuningAdaptors) {
        const auto *const definition = dynamic_cast<const LevelTuningAdapterDefinition *>(asset.Get());
        const std::unique_ptr<ILevelTuningAdapter> alike = definition ? definition->CreateAdapter() : nullptr;
        ILevelTuningAdapter *const adapter = alike ? tuning->GetAdapter(typeid(*alike)) : nullptr;
        if (!adapter)
            continue;
        std::shared_ptr<TuningAdaptorInfo> named;
        if (playConfig->scenario) {
            const auto &adaptors = playConfig->scenario->tuningAdaptors;
            const auto found = std::ranges::find(adaptors, asset->Name(), &TuningAdaptorInfo::itemId);
            if (found != adaptors.end())
                named = std::make_shared<TuningAdaptorInfo>(*found);
        }
        adapter->SetEnabled(named && named->enabled);
        PexlarConfigSoakTester::Call(&RPCs::setupTuningAdaptor,
                                     {Value::Box(adapter), named ? Value::Box(named) : Value()});
    }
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
    for (const BoardSimulatorComponent &board : level.Boards()) {
        const auto results = std::make_shared<PexlarError>(PexlarError::ErrorContext::AssetValidation);
        PexlarConfigSoakTester::Call(&RPCs::validateSimulator,
                                     {Value::Box(board.simulator.get()), Value::Box(results)});
        if (!boardResults || !results->NoError() || !results->data.IsNull())
            boardResults = *results;
    }
}

void LevelPlayer::StartGame() {
    gameStats->validateResults = boardResults;
    if (CheckStopSession(false))
        return Complete(true);
    SetState(Startup);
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
            livePlay = StartRoutine(PlayLiveMode());
            break;
        }
        isWaitingForGame = RunsAhead();
        if (isWaitingForGame)
            SetState(MakeMove);
        else
            StartRoutine(PlayBlindMode());
    }
}

// On the screen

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
    liveGame = nullptr;
    isPaused = false;
    CheckStopSession(false);
    Complete(false);
}

void LevelPlayer::OnUpdate() {
    BookReadyGames();
    if (!liveGame)
        return;
    if (IsValidPlayState(controllerState))
        CheckStopSession(true);
    // Somebody has closed the game.
    if (Norvex::RootProjectContext::Instance())
        return;
    livePlay.Stop();
    gameStats->errorString = "The game has ended";
    gameStats->SetStat(StatType::GAME_LOST, 1);
    EndLiveGame();
}

// Blind games

bool LevelPlayer::RunsAhead() const {
    return playConfig->maximizeBlindModeSpeed && playConfig->gamesAhead > 0 && playConfig->logMovesFlags.empty() &&
           !moveAISettings->injectTargetInfoOverrideRPC.IsValid();
}

std::shared_ptr<BlindGameInit> LevelPlayer::NextGame() {
    auto init = std::make_shared<BlindGameInit>(prepared);
    const auto draw = [&] { return seeds.NextInt(0, std::numeric_limits<int32_t>::max()); };
    const int32_t board = draw(), ai = draw();
    init->seed = playConfig->seedOverride == -1 ? board : playConfig->seedOverride;
    init->seedAI = playConfig->seedOverrideAI == -1 ? ai : playConfig->seedOverrideAI;
    ++begunCount;
    return init;
}

// As many as may still be wanted, but no more than can be ready soon.
void LevelPlayer::PlayAhead() {
    if (!gamesAhead)
        gamesAhead = std::make_unique<BlindGames>(threadCount);
    const int32_t most = std::max(gamesAhead->ThreadCount() * 16, 64);
    while (begunCount < playConfig->gamesAhead && gamesAhead->Count() < most)
        gamesAhead->Add(NextGame());
    // Whoever goes on after that gets them one by one.
    if (gamesAhead->Count() == 0)
        gamesAhead->Add(NextGame());
}

void LevelPlayer::BookReadyGames() {
    // Where every run is to be the same, so is the number of games in a frame.
    if (SteppedTime::IsOn()) {
        BookGame(true);
        return;
    }
    const auto end = std::chrono::steady_clock::now() + bookingTime;
    while (std::chrono::steady_clock::now() < end && BookGame(false)) {
    }
}

bool LevelPlayer::BookGame(bool waits) {
    if (!isWaitingForGame || isPaused)
        return false;
    const bool wasStopped = controllerState == GameOver;
    if (wasStopped) {
        gameStats->SetStat(StatType::GAME_LOST, 1);
    } else {
        PlayAhead();
        const Stats played = waits ? gamesAhead->Take() : gamesAhead->TryTake();
        if (!played)
            return false;
        *gameStats = std::move(*played);
        gameStats->validateResults = boardResults;
    }
    isWaitingForGame = false;
    // Whoever wants another game asks for it from in there.
    Complete(wasStopped);
    return true;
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
        blindGame = std::make_unique<BlindGame>(*blindGameInit, *gameStats);
        blindGame->Start();
        SetState(blindGame->State());
    });
    CheckStopSession(true);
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

// What only looks at levels

Routine LevelPlayer::ValidateLevel() {
    SetState(Validating);
    co_await NextFrame();
    PexlarError results(PexlarError::ErrorContext::AssetValidation);
    const Ref<BoardStateDefinition> board = playConfig->levelDef->ActiveBoardState();
    if (!board)
        results.SetException("Null boardStateDefinition");
    else if (!board->Validate() || !playConfig->levelDef->Check(ContentLoader::Current()))
        results.SetException("Failed Board State Def validation");
    gameStats->MergeValidationResults(results);
    Complete(CheckStopSession(false));
}

Routine LevelPlayer::DoBlockUsageHistogram() {
    SetState(Processing);
    co_await NextFrame();
    const std::unique_ptr<BoardModel> board = playConfig->levelDef->ActiveBoardState()->CreateBoardModel(0);
    const auto count = [this](NameId name) {
        if (name)
            ++gameStats->blockUsageHistogram[name.Text()];
    };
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
