/*
 * Leads from the launch to the map, or takes a new player straight to level 1. FirstMapEntry
 * decides which, loads the canvases, prepares the first level if needed, registers a one-time
 * handler for GameEventFinishedLoading and chooses the world. That handler sets the trigger that
 * moves the flow on. The steps share shouldEnterFtue: a failed level load clears it, the new
 * player's handler decides it again, and OnLoadLevel finally uses it up.
 */
#include "Game/Accounts/ILaunchSteps.h"
#include "Game/Configuration/GameConfig.h"
#include "Game/Configuration/LevelMappingConfig.h"
#include "Game/Debug/IDebugService.h"
#include "Game/EventKit/Flow/IEventControllers.h"
#include "Game/Events/LoadingEvents.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/Flow/GameController.h"
#include "Game/Levels/AssetServiceExtensions.h"
#include "Game/Levels/PrototypeLevelDataPayload.h"
#include "Game/Levels/Sources/PrototypeBoards.h"
#include "Game/Map/IIslandTransitions.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/RainbowRun/IRainbowRunManager.h"
#include "Game/Themes/IThemeService.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/UIService.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Hostside/Scene/ContentLoader.h"

// The game controller's way from the launch to the map, or to the first level.
namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// The default argument is evaluated at the call, so the log names the caller's place and not this
// helper's.
static void LogFirstEntry(std::string_view message, Norvex::CallSite site = std::source_location::current()) {
    Services::GetLogger<GameController>().Info({message, site});
}

void GameController::StartLoadingFirstMapEntry() {
    StartRoutine(FirstMapEntry());
    LogFirstEntry("StartLoadingFirstMapEntry");
}

Routine GameController::FirstMapEntry() {
    Services::Event()->Dispatch<GameEventLoadingStarted>();
    if (const ServiceRef<IEventModelInstanceManager> models; models)
        models->RefreshEventModelInstanceManagers();
    if (const ServiceRef<IRestoreProgressPrompt> restore; restore && restore->Active())
        Services::Event()->Dispatch<HideLoadingTooltip>();

    // A new player is in his first session, has nothing beyond level 1 unlocked and has tutorials
    // enabled. This must be settled before LoadRootCanvases, which reads it to know what to load
    // and wait for.
    shouldEnterFtue = ServiceRef<User>()->Sessions().FirstSession() && Progression().UnlockedLevel() == 1 &&
                      Services::Config()->Get<GameConfig>()->TutorialEnabled;
    co_await LoadRootCanvases();
    ServiceRef<IThemeService>()->UpdateTheme();
    if (shouldEnterFtue)
        co_await PrepareFirstLevel();

    LogFirstEntry("Waiting for GameEventFinishedLoading");
    // Tested a second time because PrepareFirstLevel clears the flag when the level can't be
    // loaded.
    if (shouldEnterFtue) {
        // In both branches the handler is registered before the world is switched, so that the
        // event isn't missed if the switch leads to it.
        Services::Event()->OnNextDispatch<GameEventFinishedLoading>(this,
                                                                    &GameController::OnGameEventFinishedLoadingFTUE);
        Progression().SwitchModel(WorldType::DEFAULT, true, true);
    } else {
        Services::Event()->OnNextDispatch<GameEventFinishedLoading>(this, &GameController::OnGameEventFinishedLoading);
        ChooseFirstWorld();
    }
}

// Loads the canvases that the launch needs, and waits for the first of them. A missing one counts as loaded: it has
// been logged already.
Routine GameController::LoadRootCanvases() {
    using ViewAction = Norvex::IUserInterfaceService::ViewAction;
    const ServiceRef<IUIService> screens;
    const ViewAction canvasLoadFinished(this, [this](Norvex::CanvasView *) { --waitForCanvasCount; });
    // Set before the first request: if a callback ran inside the call, a later assignment would
    // undo its decrement and the loop below would not end.
    waitForCanvasCount = shouldEnterFtue ? 2 : 1;
    screens->LoadRootCanvasViewIfNeeded(CanvasViewType::ISLAND_CANVAS_V2, canvasLoadFinished);
    // Only new players need this canvas now. For all others, the popup before a level loads it.
    if (shouldEnterFtue)
        screens->LoadRootCanvasViewIfNeeded(CanvasViewType::LEVEL_CANVAS, canvasLoadFinished);
    // These are requested without a callback, so the launch doesn't wait for them.
    for (const int32_t other : otherCanvasViewTypes)
        screens->LoadRootCanvasViewIfNeeded(other);
    if (const ServiceRef<IDebugService> debug; debug)
        debug->LoadMainDebugCanvas();
    while (waitForCanvasCount > 0)
        co_await NextFrame();
}

// Fills the payload for level 1 before the flow asks for it. The loads are awaited one after the
// other, because the board is only needed once the definition has proved usable.
Routine GameController::PrepareFirstLevel() {
    LogFirstEntry("shouldEnterFtue");
    Services::Event()->Dispatch<EnterFirstSeesionFTUE>();
    co_await NextFrame();
    ChooseTutorials();

    const std::string name =
        Services::Config()->Get<LevelMappingConfig>()->GetLevelBundleMapping(WorldType::DEFAULT, "1");
    const auto loading = AssetServiceExtensions::LoadLevelDefinition<LevelDefinition>(name);
    co_await loading;
    const Ref<LevelDefinition> level = loading->Value();
    if (!level || !level->Check(ContentLoader::Current())) {
        Services::GetLogger<GameController>().Error("The first level could not be loaded: {0}", name);
        // Sends FirstMapEntry down the ordinary way to the map. The exit event closes what the
        // enter event above has opened.
        shouldEnterFtue = false;
        Services::Event()->Dispatch<ExitFirstSeesionFTUE>();
        co_return;
    }
    // Reset has to come first, or it would wipe the values that are set next.
    payload->Reset();
    payload->SetCurrentLevel(1);
    payload->SetLevelDefinition(level);
    payload->SetBlockGoalSet(level->ActiveBoardState()->CreateBlockGoalSet());
    // The board, if the second engine plays this level.
    const auto board = LoadPrototypeBoard(1);
    co_await board;
    // Only this kind of payload has a place for the second engine's board; with another kind the
    // cast gives null and the board is dropped.
    if (auto *prototype = dynamic_cast<PrototypeLevelDataPayload *>(payload.Get()))
        prototype->SetMatch3BoardState(board->Value().Get());
}

// Brings the rainbow run's state up to date before asking whether it has to be left. If not, the
// player starts in the rainbow run when IsEOC holds, otherwise in the default world.
void GameController::ChooseFirstWorld() {
    const ServiceRef<IRainbowRunManager> rainbowRun;
    rainbowRun->CheckForEndState();
    if (!rainbowRun->TransitionToDefault())
        return Progression().SwitchModel(ServiceRef<User>()->IsEOC() ? WorldType::RAINBOW_RUN : WorldType::DEFAULT,
                                         true, true);
    // The last argument is false here, unlike above, and the move between the two islands is
    // started explicitly on the next line.
    Progression().SwitchModel(WorldType::DEFAULT, true, false);
    ServiceRef<IIslandTransitions>()->TransitionFromIslandToIsland(WorldType::RAINBOW_RUN, WorldType::DEFAULT);
}

void GameController::OnGameEventFinishedLoading() {
    animator->SetTrigger(GameControllerState::AFFIRMATIVE);
    Services::Event()->Dispatch<AppInitEndEvent>();
    LogFirstEntry("GameController OnGameEventFinishedLoading AppInitEndEvent");
}

// Decides again whether the player is new, as his account's progress may have arrived during the loading.
void GameController::OnGameEventFinishedLoadingFTUE() {
    // If level 1 is still the newest, the flow gets the first-level trigger. If an account with
    // level 40 has arrived meanwhile, the flag becomes false, the exit event goes out and the flow
    // goes to the map.
    shouldEnterFtue = Progression().UnlockedLevel() == 1;
    if (!shouldEnterFtue)
        Services::Event()->Dispatch<ExitFirstSeesionFTUE>();
    animator->SetTrigger(shouldEnterFtue ? GameControllerState::FTUE_LEVEL1 : GameControllerState::AFFIRMATIVE);
    Services::Event()->Dispatch<AppInitEndEvent>();
    LogFirstEntry("GameController OnGameEventFinishedLoadingFTUE AppInitEndEvent");
}

}
