#include "LevelEditor/Soak/LevelPlayerLite.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Foundation/Describe.h"
#include "Game/Levels/InputControllers.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "MatchGame/Presentation/BoardController.h"

namespace LevelEditor {

using namespace MatchGame;
using Norvex::ServiceRef;
using Tarrowby::SwapBlockController;

// Settings

void LevelPlayerLiteConfig::FromObject(const Value &value) {
    const Norvex::ConfigReader reader(value);
    if (!reader || !value.AsDictionary().Has("aiQuality"))
        return;
    reader.Read("autoStart", AutoStart)
        .Read("aiQuality", AiQuality)
        .Read("useStrategy", UseStrategy)
        .Read("autoFirePowers", AutoFirePowers)
        .Read("forceBypassTutorials", ForceBypassTutorials)
        .Read("timeScale", TimeScale)
        .Read("extraWait", ExtraWait);
    TimeScale = std::clamp(TimeScale, 0.1F, 10.0F);
    ExtraWait = std::clamp(ExtraWait, 0.0F, 10.0F);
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

const Type *LevelPlayerLiteInstaller::GetImplementationType() const { return &Type::Of<StartOfLevels>(); }
void LevelPlayerLiteInstaller::Describe(TypeDescription<LevelPlayerLiteInstaller> type) {
    type.Base<AbstractServiceInstaller<Tarrowby::ILevelPlayerLiteConfig>>();
}
DESCRIBED_TYPE(LevelPlayerLiteInstaller, "LevelEditor.LevelPlayerLiteInstaller")

// The level

void LevelPlayerLite::Play(IBoardController &controller, const AbstractLevelDefinition &) {
    if (!IsGameOver() || !controller.CurrentBoard() || controller.CurrentBoard()->GetSimulator().IsResolving())
        return;
    levelController = &controller;
    controllerState = State::Startup;
    progressInfo.Clear();
    LoadPexlarAssets();
    cachedTimeScale = FrameTime::Scale();
    if (const LevelPlayerLiteConfig *const config = Config())
        FrameTime::SetScale(config->TimeScale);
    // No swap of a person's may come between.
    SwapBlockController::ENABLE_DETECTION() = false;
    playing = StartRoutine(PlayOn());
}

void LevelPlayerLite::LoadPexlarAssets() {
    ContentLoader &content = ContentLoader::Current();
    // Outside of the workbench nobody has loaded it.
    if (!PexlarConfig::Instance())
        PexlarConfig::SetInstance(content.Load<PexlarConfig>("pexlar/Config").Get());
    settings = content.Load<MoveAISettings>(moveAISettings);
    availableBoardMovesHelper =
        content.Load<AvailableBoardMovesHelperDefinition>(availableBoardMovesHelperDef)->Create();
    moveAI = settings->Create();
    board = nullptr;
    if (const LevelPlayerLiteConfig *const config = Config()) {
        moveAI->AiQuality = config->AiQuality;
        moveAI->UseStrategy = config->UseStrategy;
    }
}

Simulator &LevelPlayerLite::BoardSimulator() const { return levelController->CurrentBoard()->GetSimulator(); }

void LevelPlayerLite::SetupForBoard() {
    if (board == levelController->CurrentBoard())
        return;
    board = levelController->CurrentBoard();
    moveAI->Setup(BoardSimulator(), -1);
}

// However the level ends, and also where the player leaves it.
void LevelPlayerLite::OnUpdate() {
    if (!levelController)
        return;
    const ServiceRef<ILevelManager> level;
    if (!level || level->GetBoardController() != levelController)
        End(State::Exit);
    else if (level->LevelStatus() != LevelState::PLAYING)
        End(level->LevelStatus() == LevelState::WON ? State::GameWon : State::GameLost);
}

void LevelPlayerLite::End(State newState) {
    if (!levelController)
        return;
    levelController = nullptr;
    controllerState = newState;
    playing.Stop();
    moveAI.reset();
    FrameTime::SetScale(cachedTimeScale);
    SwapBlockController::ENABLE_DETECTION() = true;
}

// A move

bool LevelPlayerLite::MayMove() const {
    const ServiceRef<Tarrowby::InputControllerService> input;
    return input->InputController().InputState() == InputState::SWAP && !Tarrowby::IsPlayPaused() &&
           levelController->CurrentBoard()->ResolveCount() == 0;
}

Routine LevelPlayerLite::PlayOn() {
    if (const LevelPlayerLiteConfig *const config = Config())
        co_await WaitForSeconds(config->ExtraWait);
    while (true) {
        controllerState = State::MakeMove;
        co_await BypassTutorials();
        while (!MayMove())
            co_await NextFrame();
        controllerState = State::GetMoveAI;
        if (UsesPower()) {
            co_await NextFrame();
            continue;
        }
        SetupForBoard();
        GetBestMove();
        // Also where there is none: the game then shuffles the board.
        do {
            co_await NextFrame();
        } while (controllerState == State::GetMoveAI || controllerState == State::WaitForResolve);
    }
}

Routine LevelPlayerLite::BypassTutorials() {
    const PexlarConfigSoakTester *const config = PexlarConfigSoakTester::Current();
    if (!config || !config->rpcDefs.bypassTutorials.IsValid())
        co_return;
    const PexlarError result = config->rpcDefs.bypassTutorials.ExecuteStatic({Value::Box(this)});
    if (const Routine *const routine = result.data.Unbox<Routine>())
        co_await *routine;
}

bool LevelPlayerLite::UsesPower() {
    const PexlarConfigSoakTester *const workbench = PexlarConfigSoakTester::Current();
    const LevelPlayerLiteConfig *const config = Config();
    if (!workbench || !workbench->rpcDefs.tryPowerUseRPC.IsValid() || (config && !config->AutoFirePowers))
        return false;
    bool isUsed = false;
    LevelPlayer::PowerStatusHandlers handlers;
    handlers.OnNone = [] {};
    handlers.OnFire = [&](const std::string &) {
        isUsed = true;
        controllerState = State::WaitForResolvePowers;
    };
    handlers.OnActive = [&] {
        isUsed = true;
        controllerState = State::WaitForPowersReady;
    };
    workbench->rpcDefs.tryPowerUseRPC.ExecuteStatic({Value(), Value::Box(&handlers)});
    return isUsed;
}

void LevelPlayerLite::GetBestMove() {
    availableBoardMovesHelper->FindBlocks(BoardSimulator().Board(), possibleMoves);
    moveAI->GetBestMove(possibleMoves, *levelController, progressInfo, nullptr,
                        MoveAI::GetBestMoveCallback(this, [this](const DualVector2 *move, const auto *) {
                            liveMoveEventInfo.Clear();
                            if (!move || *move == MoveAI::NO_MOVE) {
                                controllerState = State::MakeMove;
                                return;
                            }
                            liveMoveEventInfo.move = *move;
                            ApplyLiveMove();
                        }));
}

// As if a person had swapped.
void LevelPlayerLite::ApplyLiveMove() {
    static constexpr std::string_view context = "LevelPlayerLite.ApplyLiveMove()";
    const DualVector2 &move = liveMoveEventInfo.move;
    Simulator &simulator = BoardSimulator();
    if (move.vector0 == move.vector1 && simulator.GetInput<DoubleTapInput>())
        simulator.InjectInput<DoubleTapInput>(context, move.vector0);
    else
        simulator.InjectInput<SwapInput>(context, move);
    controllerState = State::WaitForResolve;
    ServiceRef<Tarrowby::InputControllerService>()->InputController().OnResolveStart();
    levelController->Resolve(context, IBoardController::ResolveCallback(this, [this](bool) {
                                 ServiceRef<Tarrowby::InputControllerService>()->InputController().OnResolveComplete();
                                 if (!IsGameOver())
                                     controllerState = State::MakeMove;
                             }));
}

void LevelPlayerLite::Describe(TypeDescription<LevelPlayerLite> type) {
    type.Base<Component>()
        .Interface<Tarrowby::ILevelPlayerLite>()
        .Fields<&LevelPlayerLite::moveAISettings, &LevelPlayerLite::availableBoardMovesHelperDef>();
}
DESCRIBED_TYPE(LevelPlayerLite, "LevelEditor.LevelPlayerLite")

}
