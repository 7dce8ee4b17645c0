/*
 * Lets the AI play a level that is already open, as a state machine that OnUpdate drives frame by
 * frame. Play builds the move search, subscribes to the level's events and starts a short wait,
 * after which the state becomes MakeMove. From then on OnUpdate starts a move routine when the
 * state is MakeMove and the board takes a swap, and the routine or a later frame leads back to
 * MakeMove. End undoes what Play set up. A levelController that isn't null marks a running
 * session, so routines and callbacks check IsGameOver after they have waited.
 */
#include "LevelEditor/Soak/LevelPlayerLite.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Foundation/Describe.h"
#include "Game/Flow/Speed/AnimationSpeedController.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"
#include "LevelEditor/Configuration/ConfigInGame.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Workbench/Sequences.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"
#include "MatchGame/Presentation/Input/InputController.h"

namespace LevelEditor {

using namespace MatchGame;
using Norvex::ServiceRef;

// --- Settings ---

// Reads a number, and limits it to the given range. If the text isn't a number, the field stays as it is.
static void ReadClamped(const Norvex::ConfigReader &reader, std::string_view key, float &field, float least,
                        float most) {
    std::string text;
    reader.ReadRequired(key, text);
    if (const auto number = TryParse<float>(text))
        field = std::clamp(*number, least, most);
}

void LevelPlayerLiteConfig::FromObject(const Value &value) {
    const Norvex::ConfigReader reader(value);
    // Without the key aiQuality the whole object is ignored, so the fields keep their values even
    // if other keys, such as timeScale, are present.
    if (!reader || !reader.Find("aiQuality"))
        return;
    std::string quality;
    reader.ReadRequired("autoStart", AutoStart).ReadRequired("aiQuality", quality);
    AiQuality = PexlarUtils::ToEnum<AIQuality>(quality);
    reader.ReadRequired("useStrategy", UseStrategy)
        .ReadRequired("autoFirePowers", AutoFirePowers)
        .ReadRequired("forceBypassTutorials", ForceBypassTutorials);
    // A timeScale of 50 becomes 10, and 0 becomes 0.1, so this setting can't bring the game to a
    // standstill.
    ReadClamped(reader, "timeScale", TimeScale, 0.1F, 10);
    ReadClamped(reader, "extraWait", ExtraWait, 0, 10);
}
void LevelPlayerLiteConfig::Describe(TypeDescription<LevelPlayerLiteConfig> type) {
    type.Mark(Norvex::ConfigRootAttribute{"levelPlayerLite"});
}
DESCRIBED_TYPE(LevelPlayerLiteConfig, "LevelEditor.LevelPlayerLiteConfig")
DESCRIBED_TYPE(Norvex::ConfigRootHandler<LevelPlayerLiteConfig>, "LevelEditor.LevelPlayerLiteConfigHandler")

const LevelPlayerLiteConfig *LevelPlayerLite::Config() {
    const auto config = Norvex::Services::Config();
    return config ? config->Get<LevelPlayerLiteConfig>() : nullptr;
}

namespace {

// Asks for the configuration at each call and keeps no copy. While there is none, levels don't
// start by themselves.
class StartOfLevels final : public Tarrowby::ILevelPlayerLiteConfig {
public:
    bool AutoStart() const override {
        const LevelPlayerLiteConfig *const config = LevelPlayerLite::Config();
        return config && config->AutoStart;
    }
    static void Describe(TypeDescription<StartOfLevels> type) {
        type.Interface<Tarrowby::ILevelPlayerLiteConfig>().Constructor<>();
    }
};
DESCRIBED_TYPE(StartOfLevels, "LevelEditor.StartOfLevels")

}

// Hands over the described type, so StartOfLevels can stay private to this source file.
const Type *LevelPlayerLiteInstaller::GetImplementationType() const { return &Type::Of<StartOfLevels>(); }
void LevelPlayerLiteInstaller::Describe(TypeDescription<LevelPlayerLiteInstaller> type) {
    type.Base<AbstractServiceInstaller<Tarrowby::ILevelPlayerLiteConfig>>();
}
DESCRIBED_TYPE(LevelPlayerLiteInstaller, "LevelEditor.LevelPlayerLiteInstaller")

// --- The level ---

bool LevelPlayerLite::Play(IBoardController &controller, const AbstractLevelDefinition &ld) {
    const BoardController *const board = controller.CurrentBoard();
    // Refuses while another level is being played or the board is still resolving. At this point
    // nothing has been changed yet.
    if (!IsGameOver() || !board || board->GetSimulator().IsResolving())
        return false;
    // The previous level may have been won without a call of OnLevelWon, so it is ended here.
    End(State::Exit);
    // The search is built before any session state is set, so a failure leaves levelController
    // null and IsGameOver true.
    if (!LoadPexlarAssets(controller, ld.GameMode()))
        return false;
    levelController = &controller;
    controllerState = State::Startup;
    progressInfo.Clear();
    BindServices();
    // End puts this value back, so it is stored even if no configuration changes the scale.
    cachedTimeScale = Tarrowby::AnimationSpeedController::PlayersTimeScale();
    const LevelPlayerLiteConfig *const config = Config();
    if (config)
        FrameTime::SetScale(config->TimeScale);
    // The state stays at Startup during this wait, and OnUpdate makes no move in it. Without a
    // configuration the wait is 0, not the 2 seconds that are the field's default.
    playing = StartRoutine(Begin(config ? config->ExtraWait : 0));
    return true;
}

bool LevelPlayerLite::LoadPexlarAssets(IBoardController &controller, const std::string &gameMode) {
    ConfigInGame();
    const PexlarConfigBoardInspector *const board = PexlarConfigBoardInspector::Current();
    const MoveAISettings *const settings = board ? board->goalSettings.GetMoveAISettings(gameMode) : nullptr;
    const auto finder =
        ContentLoader::Current().Load<AvailableBoardMovesHelperDefinition>(availableBoardMovesHelperDef);
    // LiveMoves takes both by reference, so neither may be null from here on.
    if (!settings || !finder)
        return false;
    moves = std::make_unique<LiveMoves>(controller, *settings, *finder);
    if (const LevelPlayerLiteConfig *const config = Config()) {
        moves->AI().AiQuality = config->AiQuality;
        moves->AI().UseStrategy = config->UseStrategy;
    }
    // The hook gets a typed null in place of statistics, as nothing is recorded here. LiveGame
    // passes its own SoakGameStats to the same hook.
    PexlarConfigSoakTester::Call(
        &PexlarConfigSoakTester::RPCs::setupPowersConsumerRPC,
        {Value::Box(static_cast<SoakGameStats *>(nullptr)), ToValue(PexlarConfig::Instance())});
    return true;
}

void LevelPlayerLite::BindServices() {
    handlers.Add<LevelPreWinEvent>(this, &LevelPlayerLite::OnLevelPreWon);
    handlers.Add<LevelWinEvent>(this, &LevelPlayerLite::OnLevelWon);
    // Both events lead to End. The first one clears levelController and removes the handlers, so a
    // second one changes nothing.
    handlers.Add<LevelPreLoseEvent>(this, &LevelPlayerLite::OnLevelLost);
    handlers.Add<LevelLoseEvent>(this, &LevelPlayerLite::OnLevelLost);
}

void LevelPlayerLite::End(State newState) {
    // This makes repeated calls harmless: if the component is destroyed after a win, the state
    // stays GameWon and the time scale isn't set again.
    if (!levelController)
        return;
    levelController = nullptr;
    controllerState = newState;
    handlers.Remove();
    // The routine uses moves whenever it resumes, so it has to stop before moves is destroyed.
    playing.Stop();
    moves.reset();
    FrameTime::SetScale(cachedTimeScale);
}

// --- Moves ---

Routine LevelPlayerLite::Begin(float extraWait) {
    co_await WaitForSeconds(extraWait);
    controllerState = State::MakeMove;
}

void LevelPlayerLite::OnUpdate() {
    if (!levelController)
        return;
    // The player may have left the level before its end. Then there is nothing more to play.
    const ServiceRef<ILevelManager> level;
    if (!level || level->GetBoardController() != levelController)
        return End(State::Exit);
    if (LiveMoves::CurrentInput() != InputState::SWAP)
        return;
    // A power has no routine that waits for it. Once swaps are accepted again, its state returns
    // to MakeMove, and a later frame starts the move. Other states are left alone, so no second
    // routine starts while one is at work.
    if (controllerState == State::MakeMove)
        playing = StartRoutine(MakeMoveRoutine());
    else if (controllerState == State::WaitForPowersReady || controllerState == State::WaitForResolvePowers)
        controllerState = State::MakeMove;
}

// Sets the speed again in each frame, as the game itself changes it during a turn.
void LevelPlayerLite::OnLateUpdate() {
    const LevelPlayerLiteConfig *const config = Config();
    // With a configured scale of 3, a change to 1 by the game is undone in the same frame. With a
    // configured scale of 1, the game's own changes stand.
    if (!IsGameOver() && config && config->TimeScale != 1 && FrameTime::Scale() != config->TimeScale)
        FrameTime::SetScale(config->TimeScale);
}

Routine LevelPlayerLite::MakeMoveRoutine() {
    // Leaving MakeMove first keeps OnUpdate from starting another routine while this one waits for
    // the hook and the board.
    controllerState = State::GetMoveAI;
    co_await LiveMoves::ExecuteAsRoutine(&PexlarConfigSoakTester::RPCs::bypassTutorials, Value::Box(this));
    LiveMoves::CloseHint();
    while (!moves->MayMove())
        co_await NextFrame();
    co_await MakeMove();
}

Routine LevelPlayerLite::MakeMove() {
    static constexpr std::string_view context = "LevelPlayerLite.ApplyLiveMove()";
    const LevelPlayerLiteConfig *const config = Config();
    std::string power;
    const LiveMoves::Outcome outcome =
        config && !config->AutoFirePowers ? LiveMoves::Outcome::None : LiveMoves::TryPower(nullptr, power);
    // A power takes the place of a swap. Both states lead back to MakeMove through OnUpdate, so
    // further powers are tried before a swap is searched for.
    if (outcome != LiveMoves::Outcome::None) {
        controllerState =
            outcome == LiveMoves::Outcome::Fired ? State::WaitForResolvePowers : State::WaitForPowersReady;
        co_return;
    }
    moves->SetupForBoard(-1);
    moves->FindMoves();
    co_await moves->GetBestMove(progressInfo);
    // Without a possible move, the state stays at GetMoveAI, so no further moves are made in this level.
    if (IsGameOver() || !moves->BestMove())
        co_return;
    controllerState = State::WaitForResolve;
    bool hasChanged = false;
    co_await moves->Resolve(context, moves->BestMove(), hasChanged);
    // If the level ended while the board resolved, the final state is kept. If a power is still
    // active, OnUpdate sets MakeMove later.
    if (!IsGameOver())
        controllerState = moves->IsPowerActive() ? State::WaitForResolvePowers : State::MakeMove;
}

void LevelPlayerLite::Describe(TypeDescription<LevelPlayerLite> type) {
    type.Base<Component>()
        .Interface<Tarrowby::ILevelPlayerLite>()
        .Field<&LevelPlayerLite::availableBoardMovesHelperDef>("availableBoardMovesHelperDef");
}
DESCRIBED_TYPE(LevelPlayerLite, "LevelEditor.LevelPlayerLite")

}
