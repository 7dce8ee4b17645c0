#include "Game/Flow/GameController.h"

#include "Game/Events/GameControllerEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Levels/GameMoves.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/LevelProgression.h"
#include "Game/Player/User.h"
#include "Game/Themes/IThemeService.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/UIService.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/UI/Screens/CanvasOverlay.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Stage.h"

namespace Tarrowby {

using namespace MatchGame;
using State = GameControllerState;
using Norvex::Services;

void GameController::OnCreated() {
    Norvex::RootProjectContext::OnAppInitialized().Add(Delegate(this, &GameController::Initialize));
}

void GameController::Initialize() {
    const auto events = Services::Event();
    events->AddEventHandler<StateMachineTrigger>(this, &GameController::OnTrigger);
    events->AddEventHandler<Tarrowby::LoadLevel>(this, &GameController::OnLoadLevel);
    events->AddEventHandler<RestartLevel>(this, &GameController::OnRestartLevel);
    events->AddEventHandler<LevelLoadComplete>(this, &GameController::OnLevelLoadComplete);
    events->AddEventHandler<LevelMoveConsume>(this, &GameController::OnMove);
    events->AddEventHandler<QuitApplication>(this, &GameController::OnQuitApplication);
    Norvex::ServiceRef<IThemeService>()->UpdateTheme();
    events->Dispatch<GameControllerReady>();
}

bool GameController::IsInState(std::string_view stateName) const { return animator->CurrentState().Is(stateName); }

void GameController::OnTrigger(StateMachineTrigger &event) { animator->SetTrigger(event.Trigger); }

void GameController::OnQuitApplication() { Stage::Current().AskToQuit(); }

Action GameController::Answer(std::string_view trigger) {
    return Action(this, [this, trigger] { animator->SetTrigger(trigger); });
}

// To a level and away from it

void GameController::PlayLevel(int32_t) { Services::Event()->Dispatch<Tarrowby::PlayLevel>(); }

void GameController::ExitGame() { animator->SetTrigger(State::EXIT_GAME); }

void GameController::OnLoadLevel() {
    animator->SetBool(State::HANDLED_PGBS, false);
    // The level shows its goals there.
    Norvex::ServiceRef<IUIService>()->LoadRootCanvasViewIfNeeded(
        CanvasViewType::LEVEL_CANVAS, {this, [this](Norvex::CanvasView *) {
                                           levelManager->LoadLevel(Delegate(this, &GameController::OnLevelLoaded));
                                       }});
}

void GameController::OnLevelLoaded() {
    Norvex::ServiceRef<Norvex::IUserInterfaceService>()->SwapRootCanvasView(CanvasViewType::LEVEL_CANVAS);
    Services::Event()->Dispatch<EnteringLevel>();
    animator->SetTrigger(State::AFFIRMATIVE);
}

// The level manager loads it anew on the same event.
void GameController::OnRestartLevel() {
    animator->SetBool(State::HANDLED_PGBS, false);
    Services::Event()->OnNextDispatch<LevelLoadComplete>(Answer(State::AFFIRMATIVE));
}

void GameController::LoadMap() {
    Norvex::ServiceRef<IThemeService>()->UpdateTheme();
    Services::Event()->Dispatch<ExitingLevel>();
}

void GameController::QuitLevel() {
    if (IsInState(State::PLAY_GAME_STATE) || IsInState(State::SHOW_GAME_TUTORIALS_STATE))
        animator->SetTrigger(State::QUIT_LEVEL);
}

// While it is played

void GameController::ReEnterGame() {
    Tarrowby::ReEnterGame event;
    event.Callback = Answer(State::COMPLETED);
    Services::Event()->Dispatch(event);
}

void GameController::ConsumeRemainingMoves() {
    // The celebration has left it up.
    Norvex::ServiceRef<Norvex::CanvasOverlay>()->HideOverlay(true);
    PostWinLevelFlow event;
    event.Callback = Answer(State::COMPLETED);
    Services::Event()->Dispatch(event);
}

// How it ended

template <typename Event>
Event GameController::EndEvent() const {
    Event event;
    event.levelNumber = payload->CurrentLevel();
    event.levelDifficulty = payload->DifficultyIndicator();
    return event;
}

void GameController::DispatchWinEvent() {
    auto event = EndEvent<LevelWinEvent>();
    const auto &progression = *Norvex::ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
    // The win has opened the next level already.
    event.isLevelingUp = progression.UnlockedLevel() == event.levelNumber + 1;
    event.score = levelManager->GetModule<GameScore>()->GetValue();
    event.stars = payload->GetLevelDefinition()->modelPrototype.GetStarsWithScore(event.score);
    Services::Event()->Dispatch(event);
}

void GameController::DispatchPostWinEvent() { Services::Event()->Dispatch<LevelPostWinEvent>(); }
void GameController::DispatchPreLoseEvent() { Services::Event()->Dispatch(EndEvent<LevelPreLoseEvent>()); }

void GameController::DispatchLoseEvent() {
    if (hasMadeFirstMove)
        Services::Event()->Dispatch(EndEvent<LevelLoseEvent>());
    else
        Services::Event()->Dispatch(EndEvent<LevelQuitEvent>());
}

// Descriptions

void GameController::Describe(TypeDescription<GameController> type) {
    type.Base<SceneStateController>()
        .Interface<IGameController>()
        .Field<&GameController::animator>("animator")
        .Method<&GameController::LoadMap>("LoadMap")
        .Method<&GameController::ReEnterGame>("ReEnterGame")
        .Method<&GameController::ConsumeRemainingMoves>("ConsumeRemainingMoves")
        .Method<&GameController::DispatchWinEvent>("DispatchWinEvent")
        .Method<&GameController::DispatchPostWinEvent>("DispatchPostWinEvent")
        .Method<&GameController::DispatchPreLoseEvent>("DispatchPreLoseEvent")
        .Method<&GameController::DispatchLoseEvent>("DispatchLoseEvent");
}

void GameControllerInstaller::LoadSceneObject(const Ref<SceneObject> &model) {
    GameController &controller = Require(New(model)->GetComponent<GameController>(), "game controller");
    Services().BindInstance<IGameController>(&controller);
    Services().BindInstance(&controller);
}

void GameControllerInstaller::Describe(TypeDescription<GameControllerInstaller> type) {
    type.Base<AssetTemplateInstaller<IGameController, GameController>>();
}
DESCRIBED_TYPE(GameController, "Tarrowby.GameController")
DESCRIBED_TYPE(GameControllerInstaller, "Tarrowby.GameControllerInstaller")

}
