#include "Game/Levels/LevelManager.h"

#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Levels/LevelSimulator.h"
#include "MatchGame/Mechanics/Shuffle.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/TileViews.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace MatchGame;
using Norvex::Services;

LevelManager::LevelManager(const Config &config, InputControllerService &input)
    : levelViewPrototype(config.levelViewPrototype), inputController(input.InputController()),
      playState(input.InputController()), levelRoot(SceneObject::New("LevelRoot")) {
    levelRoot->SurviveSceneLoads();
}

LevelManager::~LevelManager() {
    EndLife();
    boardController.reset();
    if (levelRoot)
        Destroy(levelRoot.Get());
}

// Loading

void LevelManager::CommitLevel(int32_t number, const Ref<Tarrowby::LevelDefinition> &newDefinition) {
    currentLevel = number;
    definition = newDefinition;
    Services::Event()->Dispatch<LevelDefinitionSetEvent>();
}

void LevelManager::LoadLevel(const Action &onComplete) {
    NumNoMoveShuffle = 0;
    if (currentLevelSeed == 0)
        currentLevelSeed = Norvex::Randomizer::RandomSeed();
    inputController.OnLoadLevel();

    levelRoot->SetActive(true);
    levelView = Instantiate(levelViewPrototype, levelRoot->GetTransform());
    boardController = definition->CreateBoardController(currentLevelSeed, {});
    BoardController &board = Board();
    LevelSimulator::ApplyPropertyOverrides(board.GetSimulator());
    board.Part<TileSetController>().Sync();
    levelView->Show(board, currentLevel, gameMoves, gameScore);
    board.FinalizeBoard(true);
    board.InitializeBlockGoalViews();

    const BlockGoalSet *goals = board.GetSimulator().GetBlockGoalSet();
    gameStartGoalCount = goals ? goals->TotalGoalCount() : 0;
    gameMoves.Bind(*boardController);
    levelStateManager.OnLevelLoaded(board.GetSimulator().GetBlockGoalSet());
    ListenToBoard();
    onComplete();

    LevelLoadComplete loaded;
    loaded.levelId = currentLevel;
    loaded.difficultyIndicator = definition->modelPrototype.difficultyIndicator;
    Services::Event()->Dispatch(loaded);
}

void LevelManager::ListenToBoard() {
    Board().GetSimulator().onScoreDelta.Add(Delegate(this, &LevelManager::OnScore));
    Executor &commands = Board().Commands();
    commands.Subscribe<MatchedBlocks>(Delegate(this, &LevelManager::OnMatched));
    commands.Subscribe<IncrementMove>(Delegate(this, &LevelManager::OnMove));
    commands.Subscribe<GenericAlert>(Delegate(this, &LevelManager::OnAlert));
    commands.Subscribe<ResolveEnd>(Delegate(this, &LevelManager::OnResolveEnd));
}

void LevelManager::UnloadLevel() {
    if (!levelStateManager.IsLevelLoaded())
        return;
    LevelUnloadComplete unloaded;
    unloaded.levelId = currentLevel;
    Services::Event()->Dispatch(unloaded);
    levelStateManager.OnLevelUnloaded();
    currentLevelSeed = 0;
    announcedScore = 0;
    gameScore.Reset();
    gameMoves.Reset();
    inputController.OnUnloadLevel();
    boardController.reset();
    // It ends with the frame; until then its camera must not be taken for that of the next level.
    levelView->Host()->SetActive(false);
    Destroy(levelView->Host());
    levelView = nullptr;
    levelRoot->SetActive(false);
}

void LevelManager::RestartLevel() {
    UnloadLevel();
    Services::Async()->OnNextFrame(Action(this, [this] { LoadLevel({}); }));
}

// While it is played

void LevelManager::OnMatched(MatchedBlocks &command) {
    announcedScore += command.matchBlockData.score;
    gameScore.AddUIValue(command.matchBlockData.score);
}

void LevelManager::ShowWholeScore() {
    gameScore.AddUIValue(gameScore.GetValue() - announcedScore);
    announcedScore = gameScore.GetValue();
}

void LevelManager::OnMove(IncrementMove &) {
    gameMoves.ConsumeMove();
    LevelMoveConsume consumed;
    consumed.value = gameMoves.GetValue();
    Services::Event()->Dispatch(consumed);
}

void LevelManager::OnAlert(GenericAlert &command) {
    if (dynamic_cast<const MatchGame::Shuffle *>(command.dispatchedBy))
        ++NumNoMoveShuffle;
}

void LevelManager::OnResolveEnd(ResolveEnd &) {
    ShowWholeScore();
    if (!playState.InPlayState())
        return;
    switch (levelStateManager.CheckState()) {
    case LevelState::LOST:
        return Lose();
    case LevelState::WON:
        if (!OnMoveComplete(true))
            Win();
        return;
    default:
        OnMoveComplete(false);
    }
}

void LevelManager::Win() {
    gameScore.AddValue(gameMoves.GetValue() * ScorePerMove);
    ShowWholeScore();
    LevelPreWinEvent event;
    event.levelNumber = currentLevel;
    event.levelDifficulty = definition->modelPrototype.difficultyIndicator;
    event.currentScore = gameScore.GetValue();
    Services::Event()->Dispatch(event);
    Trigger("WinLevel");
}

void LevelManager::Lose() { Trigger("LoseLevel"); }

void LevelManager::Trigger(std::string_view name) {
    StateMachineTrigger trigger;
    trigger.Trigger = name;
    Services::Event()->Dispatch(trigger);
}

// Goals

int32_t LevelManager::GoalStartingAmount(int32_t index) const {
    const auto &goals = definition->ActiveBoardState()->blockGoalSet.Goals();
    return IsInside(index, static_cast<int>(goals.size())) ? goals[index].count : 0;
}

int32_t LevelManager::GoalCurrentAmount(int32_t index) const {
    const BlockGoalSet *goals = boardController ? Board().GetSimulator().GetBlockGoalSet() : nullptr;
    return goals && IsInside(index, static_cast<int>(goals->Goals().size())) ? goals->Goals()[index].count : 0;
}

std::optional<float> LevelManager::GoalRatio(int32_t index) const {
    const int32_t start = GoalStartingAmount(index);
    if (start == 0)
        return {};
    return 100.0f * static_cast<float>(start - GoalCurrentAmount(index)) / static_cast<float>(start);
}

// Descriptions

void LevelManager::Config::Describe(TypeDescription<Config> type) {
    type.Field<&Config::levelViewPrototype>("levelViewPrototype");
}
void LevelManager::Describe(TypeDescription<LevelManager> type) {
    type.Interface<ILevelManager>().Constructor<const Config &, InputControllerService &>().Mark(
        Norvex::ServiceConfigurationAttribute::Of<Config>());
}
void LevelManagerInstaller::SetConfigurationObject() {
    Services().SetServiceConfigurationObject<ILevelManager>(std::make_shared<LevelManager::Config>(config));
}
void LevelManagerInstaller::Describe(TypeDescription<LevelManagerInstaller> type) {
    type.Base<AbstractServiceInstaller<ILevelManager, LevelManager>>().Field<&LevelManagerInstaller::config>("config");
}
DESCRIBED_TYPE(LevelManager, "Tarrowby.LevelManager")
DESCRIBED_TYPE(LevelManagerInstaller, "Tarrowby.LevelManagerInstaller")

}
