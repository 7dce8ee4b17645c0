#include "LevelEditor/Soak/LevelPlayerLite.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/Configuration/ConfigInGame.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

namespace LevelEditor {

using namespace MatchGame;
using Norvex::ServiceRef;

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
    playing = StartRoutine(PlayOn());
}

void LevelPlayerLite::LoadPexlarAssets() {
    ContentLoader &content = ContentLoader::Current();
    ConfigInGame();
    settings = content.Load<MoveAISettings>(moveAISettings);
    moves = std::make_unique<LiveMoves>(
        *levelController, *settings, *content.Load<AvailableBoardMovesHelperDefinition>(availableBoardMovesHelperDef));
    if (const LevelPlayerLiteConfig *const config = Config()) {
        moves->AI().AiQuality = config->AiQuality;
        moves->AI().UseStrategy = config->UseStrategy;
    }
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
    moves.reset();
    FrameTime::SetScale(cachedTimeScale);
}

// A move

Routine LevelPlayerLite::PlayOn() {
    if (const LevelPlayerLiteConfig *const config = Config())
        co_await WaitForSeconds(config->ExtraWait);
    while (true) {
        controllerState = State::MakeMove;
        co_await LiveMoves::ExecuteAsRoutine(&PexlarConfigSoakTester::RPCs::bypassTutorials, Value::Box(this));
        while (!moves->MayMove())
            co_await NextFrame();
        co_await MakeMove();
        co_await NextFrame();
    }
}

Routine LevelPlayerLite::MakeMove() {
    static constexpr std::string_view context = "LevelPlayerLite.ApplyLiveMove()";
    controllerState = State::GetMoveAI;
    const LevelPlayerLiteConfig *const config = Config();
    std::string power;
    const LiveMoves::Outcome outcome =
        config && !config->AutoFirePowers ? LiveMoves::Outcome::None : LiveMoves::TryPower(nullptr, power);
    if (outcome != LiveMoves::Outcome::None) {
        controllerState =
            outcome == LiveMoves::Outcome::Fired ? State::WaitForResolvePowers : State::WaitForPowersReady;
        co_return;
    }
    moves->SetupForBoard(-1);
    moves->FindMoves();
    co_await moves->GetBestMove(progressInfo);
    // Without one, the game shuffles the board.
    if (!moves->BestMove())
        co_return;
    controllerState = State::WaitForResolve;
    bool hasChanged = false;
    co_await moves->Resolve(context, moves->BestMove(), hasChanged);
}

void LevelPlayerLite::Describe(TypeDescription<LevelPlayerLite> type) {
    type.Base<Component>()
        .Interface<Tarrowby::ILevelPlayerLite>()
        .Fields<&LevelPlayerLite::moveAISettings, &LevelPlayerLite::availableBoardMovesHelperDef>();
}
DESCRIBED_TYPE(LevelPlayerLite, "LevelEditor.LevelPlayerLite")

}
