/*
 * Carries out the steps between map and level for the state machine in animator. Events and the
 * flow's calls come in, services do the work, and results go back as triggers, often from a
 * callback or a one-time handler. OnLoadLevel, BuildLevel and OnLevelLoaded form the chain that
 * loads a level, the Dispatch methods report its end, and LoadMap and OnMapReady lead back. The
 * payload carries the current level between them, and hasMadeFirstMove tells a quit from a loss.
 */
#include "Game/Flow/GameController.h"

#include "Game/Configuration/DifficultyMappingConfig.h"
#include "Game/EventKit/Flow/IEventControllers.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Events/LoadingEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Flow/StateActions.h"
#include "Game/Levels/GameMoves.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Map/IIslandTransitions.h"
#include "Game/Map/Worlds/IIslandManager.h"
#include "Game/Pets/IPetAvatarManager.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/SessionDataStorage.h"
#include "Game/Player/User.h"
#include "Game/RainbowRun/IRainbowRunManager.h"
#include "Game/Themes/IThemeService.h"
#include "Game/Tutorials/WendalTutorialManager.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/UIService.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/GameHost.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Sound/SoundService.h"
#include "Foundation/Format.h"
#include "GameServices/Client.h"
#include "GameServices/GSEvent.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Window/Input.h"

namespace Tarrowby {

using namespace MatchGame;
using Norvex::ServiceRef;
using Norvex::Services;

void GameController::OnCreated() {
    if (Hostside::Platform::IsEditor) {
        Norvex::SoundSettings &settings = Services::Sound()->Settings();
        settings.SetSfxOn(false);
        settings.SetMusicOn(false);
        // Listeners are told once, after both settings have changed.
        settings.NotifyListeners();
    }
    // Registering handlers needs the event service, so it waits until the app is initialized.
    Norvex::RootProjectContext::OnAppInitialized().Add(Delegate(this, &GameController::Initialize));
}

void GameController::Initialize() {
    const auto events = Services::Event();
    events->AddEventHandler<StateMachineTrigger>(this, &GameController::OnTrigger);
    events->AddEventHandler<Tarrowby::LoadLevel>(this, &GameController::OnLoadLevel);
    events->AddEventHandler<MapReady>(this, &GameController::OnMapReady);
    events->AddEventHandler<QuitApplication>(this, &GameController::OnQuitApplication);
    events->AddEventHandler<RestartLevel>(this, &GameController::OnRestartLevel);
    events->AddEventHandler<LevelLoadComplete>(this, &GameController::OnLevelLoadComplete);
    events->AddEventHandler<LevelUnloadComplete>(this, &GameController::OnLevelUnloadComplete);
    events->AddEventHandler<LevelMoveConsume>(this, &GameController::OnMove);
    events->AddEventHandler<Norvex::ConfigChangeEvent>(this, &GameController::OnConfigChange);
    // Updates the theme this early, since the title screen shows it, too.
    ServiceRef<IThemeService>()->UpdateTheme();
    // Comes last, so that whoever reacts to it by sending events finds the handlers in place.
    events->Dispatch<GameControllerReady>();
}

bool GameController::IsInState(std::string_view stateName) const { return animator->CurrentState().Is(stateName); }

// Looks the component up on each call and keeps no reference. A User with this component has to
// exist by then.
ILevelProgressionManager &GameController::Progression() {
    return *ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
}

void GameController::OnTrigger(StateMachineTrigger &event) { animator->SetTrigger(event.Trigger); }

void GameController::ExitGame() { animator->SetTrigger(GameControllerState::EXIT_GAME); }

void GameController::OnQuitApplication() {
    // The host's own quit action has precedence. Without one, the stage asks the player, except on
    // the web, where nothing happens.
    if (const Action quit = Norvex::GameHost::Current().quit)
        quit();
    else if (!Hostside::Platform::IsWeb)
        Stage::Current().AskToQuit();
}

void GameController::OnConfigChange() {
    // A new config may change the choice of tutorials, but not while a new player's start is
    // pending or a level is in the payload.
    if (!shouldEnterFtue && !payload->GetLevelDefinition())
        ChooseTutorials();
}

void GameController::ChooseTutorials() {
    // The cast gives null both when no manager is bound and when it is of another kind, so one
    // test covers both.
    auto *tutorials =
        dynamic_cast<WendalTutorialManager *>(Services::Container().ResolveOpt<Norvex::ITutorialManager>());
    if (tutorials && !tutorials->IsRunning())
        tutorials->SetValidatedData();
}

void GameController::DispatchLoadingEvent(std::string eventName, bool isEnd) {
    LoadingEvent event;
    event.LoadingEventName = std::move(eventName);
    event.IsEnd = isEnd;
    Services::Event()->Dispatch(event);
}

// --- Starting a level ---

void GameController::PlayLevel(int32_t) {
    // The event needs its namespace here, because inside the class the plain name means this
    // method.
    if (IsInState(GameControllerState::WAIT_FOR_INPUT_STATE))
        Services::Event()->Dispatch<Tarrowby::PlayLevel>();
    else
        Services::Event()->Dispatch<RequestPreLevelPopup>();
}

void GameController::Pexlar_PlayLevel(const AbstractLevelDefinition *) {
    ICurrency &hearts = *ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(Store::Currencies::HEARTS);
    // A level can be started from the tools even without hearts: 0 becomes 1, while 3 stays 3.
    if (hearts.Quantity() == 0)
        hearts.Add(1);
    animator->SetTrigger(GameControllerState::PLAY_LEVEL);
}

void GameController::OnLoadLevel() {
    // The flag belongs to one attempt. OnRestartLevel clears it too, since a restart doesn't pass
    // through here.
    animator->SetBool(GameControllerState::HANDLED_PGBS, false);
    // Reads and clears the flag in one step, so only the first load after the launch counts as the
    // new player's. The callbacks below get the copy, as the member is already false when they
    // run.
    const bool endsFtue = std::exchange(shouldEnterFtue, false);
    // Begins a loading span named after the kind of world being left. A new player comes straight
    // from the launch and has no map to leave.
    if (!endsFtue)
        DispatchLoadingEvent(Progression().Type() == WorldType::DEFAULT ? "MapScene" : "SideContent", false);
    // Loads the canvas on which the level shows its goals.
    ServiceRef<IUIService>()->LoadRootCanvasViewIfNeeded(
        CanvasViewType::LEVEL_CANVAS,
        {this, [this, endsFtue](Norvex::CanvasView *canvas) { BuildLevel(canvas != nullptr, endsFtue); }});
}

// Success returns from inside the try block. A missing canvas and an exception both fall through
// to the shared ending, which sends the flow back with "Negative".
void GameController::BuildLevel(bool hasCanvas, bool endsFtue) {
    try {
        if (hasCanvas)
            return levelManager->LoadLevel(Action(this, [this, endsFtue] { OnLevelLoaded(endsFtue); }));
    } catch (...) {
        Norvex::CaughtExceptionLogger::Error<GameController>();
    }
    // The exit event is due on failure too, or the new player's start would stay open for its
    // listeners. On success OnLevelLoaded sends it.
    if (endsFtue)
        Services::Event()->Dispatch<ExitFirstSeesionFTUE>();
    animator->SetTrigger(GameControllerState::NEGATIVE);
}

void GameController::OnLevelLoaded(bool endsFtue) {
    ServiceRef<Norvex::IUserInterfaceService>()->SwapRootCanvasView(CanvasViewType::LEVEL_CANVAS,
                                                                    levelManager->LevelRoot());
    if (endsFtue)
        Services::Event()->Dispatch<ExitFirstSeesionFTUE>();
    Services::Event()->Dispatch<EnteringLevel>();
    // Stays off during the level; LoadMap turns it on again.
    Hostside::Input::SetMultiTouchEnabled(false);
    Services::GetLogger<GameController>().Info("OnLoadLevel world {0} level {1}", Progression().Type(),
                                               payload->CurrentLevel());
    GoOnOnceLevelHasLoaded();
}

void GameController::GoOnOnceLevelHasLoaded() {
    // The handler runs for one dispatch only, so each load or restart registers its own. A lasting
    // handler would pile up with every level and set the trigger several times.
    Services::Event()->OnNextDispatch<LevelLoadComplete>(AnswerWith(*animator, GameControllerState::AFFIRMATIVE));
}

// Prepares the flow for another try. The level manager loads the level again on the same event.
void GameController::OnRestartLevel() {
    animator->SetBool(GameControllerState::HANDLED_PGBS, false);
    ServiceRef<Norvex::IUserInterfaceService>()->RefreshRootCanvasView(CanvasViewType::LEVEL_CANVAS);
    GoOnOnceLevelHasLoaded();
}

void GameController::OnLevelLoadComplete() {
    // Each attempt begins without a move, also after a restart, so leaving it at once counts as a
    // quit.
    hasMadeFirstMove = false;
    DispatchLoadingEvent("GameScene", true);
    DispatchLoadingEvent("PreLevelPopup_RoundStart", true);
}

// --- During a level ---

void GameController::QuitLevel() {
    // Ignored in other states, where the trigger could stay set and end a later state.
    if (IsInState(GameControllerState::PLAY_GAME_STATE) || IsInState(GameControllerState::SHOW_GAME_TUTORIALS_STATE))
        animator->SetTrigger(GameControllerState::QUIT_LEVEL);
}

void GameController::ReEnterGame() {
    // The namespace is needed, since the plain name means this method. Whoever handles the event
    // calls the callback when done, and only then does the flow get "Completed".
    Tarrowby::ReEnterGame event;
    event.Callback = AnswerWith(*animator, GameControllerState::COMPLETED);
    Services::Event()->Dispatch(event);
}

void GameController::ConsumeRemainingMoves() {
    PostWinLevelFlow event;
    event.Callback = AnswerWith(*animator, GameControllerState::COMPLETED);
    Services::Event()->Dispatch(event);
}

// --- The end of a level ---

template <typename Event>
Event GameController::EndEvent() const {
    // Fills in what the end events share. The payload must still hold the level that has ended, so
    // this has to run before another level is set.
    Event event;
    event.levelNumber = payload->CurrentLevel();
    event.levelDifficulty = payload->DifficultyIndicator();
    return event;
}

void GameController::DispatchRoundEnd(LevelEndType result) {
    RoundEndEvent event;
    event.ResultType = result;
    Services::Event()->Dispatch(event);
}

void GameController::DispatchWinEvent() {
    const auto &level = payload->GetLevelDefinition()->modelPrototype;
    // The win has already unlocked the next level, whose difficulty is the one that is reported.
    const int32_t unlockedLevel = Progression().UnlockedLevel();
    auto event = EndEvent<LevelWinEvent>();
    // Replaces the difficulty that EndEvent took from the payload.
    event.levelDifficulty = DifficultyMappingConfig::LevelDifficultyIndicator(level.difficultyIndicator, unlockedLevel);
    // True only for a first win of the newest level. Winning level 12 unlocks 13, and 13 equals 12
    // + 1; replaying level 5 with 13 unlocked compares 13 with 6 and gives false.
    event.isLevelingUp = unlockedLevel == event.levelNumber + 1;
    event.score = levelManager->GetModule<GameScore>()->GetValue();
    event.stars = level.GetStarsWithScore(event.score);
    Services::Event()->Dispatch(event);
    DispatchRoundEnd(LevelEndType::Win);
}

void GameController::DispatchPostWinEvent() { Services::Event()->Dispatch<LevelPostWinEvent>(); }
void GameController::DispatchPreLoseEvent() { Services::Event()->Dispatch(EndEvent<LevelPreLoseEvent>()); }

void GameController::DispatchLoseEvent() {
    // Only the type of event differs; level number and difficulty are filled in the same way.
    if (hasMadeFirstMove)
        Services::Event()->Dispatch(EndEvent<LevelLoseEvent>());
    else
        Services::Event()->Dispatch(EndEvent<LevelQuitEvent>());
    // The round counts as lost only if a move was made and fewer than 1 is left. A player who
    // leaves after some moves with 3 remaining sends LevelLoseEvent, yet the round ends as Quit.
    const bool isOutOfMoves = hasMadeFirstMove && levelManager->GetModule<GameMoves>()->GetValue() < 1;
    DispatchRoundEnd(isOutOfMoves ? LevelEndType::Lose : LevelEndType::Quit);
}

// --- Back to the map ---

void GameController::LoadMap() {
    Services::Event()->Dispatch<ExitingLevel>();
    // Comes before the choice of world, so that the choice is made with refreshed event models.
    if (const ServiceRef<IEventModelInstanceManager> models; models)
        models->RefreshEventModelInstanceManagers();
    ServiceRef<IThemeService>()->UpdateTheme();
    Hostside::Input::SetMultiTouchEnabled(true);
    ChooseWorldToReturnTo();
    // Asked after the world has been chosen, because it concerns the world the player returns to,
    // not the one he left.
    if (!Progression().IsSideContentActive()) {
        static constexpr std::string_view returns = "mainline_map_ready_count";
        const ServiceRef<ISessionDataStorage> session;
        // A missing entry reads as 0, so the first return to a main world stores 1.
        session->Set(returns, session->Get<int32_t>(returns, 0) + 1);
    }
    Services::GetLogger<GameController>().Info("LoadMap {0}", Progression().Type());
}

// The first rule that applies wins, so the order matters: a due change into or out of the rainbow
// run comes before staying in the present world. The current world is used only when none of the
// earlier rules holds.
void GameController::ChooseWorldToReturnTo() {
    ILevelProgressionManager &progression = Progression();
    const ServiceRef<IRainbowRunManager> rainbowRun;
    const ServiceRef<IIslandTransitions> islands;
    if (rainbowRun->TransitionToRainbowRun())
        return progression.SwitchModel(WorldType::RAINBOW_RUN, false, true);
    if (rainbowRun->TransitionToDefault())
        return progression.SwitchModel(WorldType::DEFAULT, false, true);
    if (progression.Type() == WorldType::FLEXIBLE_SIDE_CONTENT)
        return progression.ReturnToFlexibleSideContentCanvas();
    // Empty when no current world is known; then the fallback below decides.
    if (const std::optional<int32_t> shown = CurrentWorld::Type())
        return islands->TransitionToIsland(*shown);

    Services::GetLogger<GameController>().Warn("GameController LoadMap fallback case");
    // Kept for the comparison below, since Reset may change the type.
    const int32_t worldBefore = progression.Type();
    progression.Reset();
    // Loads the map here if Reset hasn't done so. Reset only does so when it changes the world.
    if (progression.Type() == worldBefore)
        islands->TransitionToIsland(worldBefore);
}

void GameController::OnMapReady() {
    // This is the answer to LoadMap, which returns before the map is there.
    animator->SetTrigger(GameControllerState::MAP_READY);
    Services::Client()->FireGameEvent(gs::GSEvent::MAP_READY);
    const ServiceRef<IPetAvatarManager> pets;
    // Passes the last level the player has completed: with level 13 unlocked that is 12. Skipped
    // if there is no pet manager, no unlock module or nothing left to unlock.
    if (auto *unlocks = pets ? pets->GetModule<IPetUnlockModule>() : nullptr; unlocks && !unlocks->IsAllPetUnlocked())
        unlocks->UnlockAllPets(true, Progression().UnlockedLevel() - 1);
}

// --- Descriptions ---

void GameController::Describe(TypeDescription<GameController> type) {
    // The flow finds these methods by name. Renaming one, or leaving it out of the list, breaks
    // the states that call it.
    type.Base<SceneStateController>()
        .Interface<IGameController>()
        .Fields<&GameController::animator, &GameController::otherCanvasViewTypes>()
        .Methods<&GameController::PlayLevel, &GameController::QuitLevel, &GameController::ExitGame,
                 &GameController::StartLoadingFirstMapEntry, &GameController::LoadMap, &GameController::ReEnterGame,
                 &GameController::ConsumeRemainingMoves, &GameController::DispatchWinEvent,
                 &GameController::DispatchPostWinEvent, &GameController::DispatchPreLoseEvent,
                 &GameController::DispatchLoseEvent>();
}

void GameControllerInstaller::LoadSceneObject(const Ref<SceneObject> &model) {
    // Require insists that the model carries a GameController, so that a wrong model shows up here
    // and not at the first use.
    GameController &controller = Require(New(model)->GetComponent<GameController>(), "game controller");
    // Both bindings refer to the same object, so users of the interface and of the class share one
    // state.
    Services().BindInstance<IGameController>(&controller);
    Services().BindInstance(&controller);
}

void GameControllerInstaller::Describe(TypeDescription<GameControllerInstaller> type) {
    type.Base<AssetTemplateInstaller<IGameController, GameController>>();
}
DESCRIBED_TYPE(GameController, "Tarrowby.GameController")
DESCRIBED_TYPE(GameControllerInstaller, "Tarrowby.GameControllerInstaller")

}
