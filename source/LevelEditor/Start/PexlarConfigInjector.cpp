/*
 * Sets up the workbench when its scene is created, then starts, restarts and ends the game beside
 * it. OnCreated publishes the configuration and registers StartGame and StopGame with the game
 * host; both lead to routines that run over several frames. RestartProjectContext ends a running
 * game through EndRunningGame, installs the launch coordinator and creates the project context,
 * whose OnAppInitialized event leads on to Initialize and PostProjectContextResolve. The flag
 * isChangingGame keeps the starting and closing routines from overlapping, and boardServices
 * exists only while no game runs.
 */
#include "LevelEditor/Start/PexlarConfigInjector.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Launch/GameHost.h"
#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Engine/UI/Desktop/NotificationsManager.h"
#include "Foundation/Preferences.h"
#include "Game/Launch/SoftReset.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Window/ScreenArea.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"
#include "LevelEditor/Fields/BlockSnapshotTaker.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Files/ProjectPaths.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"
#include "LevelEditor/LiveOps/PexlarTavroManager.h"
#include "LevelEditor/Project/ProjectInspector.h"
#include "LevelEditor/Project/ProjectInspectorManager.h"
#include "LevelEditor/UserSettings/DialogUserSettings.h"
#include "LevelEditor/Workbench/GameFrame.h"
#include "LevelEditor/Workbench/SparedContent.h"
#include "LevelEditor/Workbench/WorkbenchLists.h"

namespace LevelEditor {

using Norvex::RootProjectContext;
using Norvex::Services;
using Tarrowby::AppUpdate::SoftReset;

// --- Startup and settings ---

void PexlarConfigInjector::OnApplicationFocus(bool hasFocus) {
    if (hasFocus)
        PexlarAssetDatabase::Refresh();
}

void PexlarConfigInjector::OnCreated() {
    // Otherwise this object would end when the game loads its scenes.
    Host()->SurviveSceneLoads();
    PexlarUtils::CacheProjectName();
    // Links the configuration and this object both ways before any hook runs.
    // DialogUserSettings::Open finds the configuration through PexlarConfig::Instance, and
    // ApplySettings reaches this object through configInjector.
    config->configInjector = this;
    PexlarConfig::SetInstance(config.Get());
    Norvex::GameHost::Current() = {Delegate(this, &PexlarConfigInjector::StartGame),
                                   Delegate(this, &PexlarConfigInjector::StopGame)};

    // Comes before the start below, so that RestartProjectContext installs the coordinator copied
    // here, if there is one.
    FixupRootProjectContextTemplate();
    InitializeUserSettings();
    if (UserSettingsDefinition::Instance().startGameAtStartup) {
        StartRoutine(RestartProjectContext());
    } else {
        // Without a game, boards still need services, and the hook runs here. With a game,
        // PostProjectContextResolve calls the same hook.
        boardServices = std::make_unique<MatchGame::BaseBoardServices>();
        Call(config->MainConfig()->rpcDefs.projectPreInitializerRPC);
    }

    if (pexlarCanvas) {
        pexlarCanvas->Host()->SetActive(true);
        config->canvasScaler = pexlarCanvas->GetComponent<CanvasScaler>();
    }
    if (SceneObject *const model = config->MainConfig()->uiSettings.notificationsTemplate.Get())
        config->notificationsManager =
            Instantiate(model, notificationParent.Get())->GetComponent<Norvex::NotificationsManager>();
    // Made a child of this object, since a root object would be destroyed when the game ends.
    if (blockSnapshotTakerTemplate) {
        config->blockSnapshotTaker = Instantiate(blockSnapshotTakerTemplate, GetTransform());
        config->blockSnapshotTaker->CameraComponent()->SetBackgroundColor(
            config->MainConfig()->uiSettings.objectSnapshotCameraBackgroundColor);
    }
    BindInspectors();
    if (ProjectInspectorManager *const tabs = Tabs())
        tabs->Initialize(config.Get());
    using enum PexlarConfigMain::TavroEnvironmentInfo::EnvironmentType;
    PexlarTavroManager::InitializeService({Production, Staging});
}

ProjectInspectorManager *PexlarConfigInjector::Tabs() const {
    return Host()->GetComponentInChildren<ProjectInspectorManager>();
}

void PexlarConfigInjector::OnStart() { FitToWindow(); }

// Adjusts the workbench to the window: a larger window shows more, not larger letters.
void PexlarConfigInjector::OnUpdate() {
    if (ScreenArea::Window().Size() != windowSize)
        FitToWindow();
}

void PexlarConfigInjector::FitToWindow() {
    // Remembering the size first lets OnUpdate skip all further work until the window changes
    // again.
    windowSize = ScreenArea::Window().Size();
    config->MainConfig()->UpdateCanvasScale(UserSettingsDefinition::Instance());
}

void PexlarConfigInjector::OnDestroyed() {
    // If another injector has taken over the current configuration, the delegates are its own and
    // must stay.
    if (PexlarConfig::Instance() && PexlarConfig::Instance()->configInjector == this)
        Norvex::GameHost::Current() = {};
}

PexlarError PexlarConfigInjector::Call(const PexlarFuncRPC &rpc) {
    // The hook gets this object as its only argument. An unset hook is skipped and gives a default
    // PexlarError.
    return rpc.IsValid() ? rpc.ExecuteStatic({ToValue(this)}) : PexlarError();
}

void PexlarConfigInjector::FixupRootProjectContextTemplate() {
    const PexlarFuncRPC &rpc = config->MainConfig()->rpcDefs.fixupRootProjectContextTemplate;
    if (projectContextTemplate.IsEmpty() || !rpc.IsValid())
        return;
    ContentLoader &content = ContentLoader::Current();
    const auto coordinator = content.Load<Norvex::ClientLaunchCoordinator>(launchCoordinator);
    // The copy is made once and kept until EndRunningGame drops it, so the hook works on the copy
    // and not on the loaded asset.
    if (!launchCoordinatorInstance && coordinator)
        launchCoordinatorInstance = CopyOf(*coordinator);
    // The hook can get a null coordinator, namely if no asset was loaded and no copy exists yet.
    rpc.ExecuteStatic({ToValue(content.Load<RootProjectContext>(projectContextModifiedTemplate).Get()),
                       ToValue(launchCoordinatorInstance.get())});
}

void PexlarConfigInjector::InitializeUserSettings() {
    for (const Ref<PexlarAbstractConfig> &part : config->configDB) {
        if (part && part->userSettingsInfo.initializeSettings.IsValid())
            part->userSettingsInfo.initializeSettings.ExecuteStatic({});
    }
    // Marks that older settings have been taken over, so that this happens only once.
    constexpr std::string_view mark = AbstractUserSettingsDefinition::LEGACY_MIGRATED_KEY;
    if (!Preferences::Current().Has(mark))
        Preferences::Current().SetInt(mark, 1);
}

void PexlarConfigInjector::ShowUserSettings() {
    if (Norvex::DesktopDialog::ModalCount() > 0)
        return;
    const ProjectInspectorManager *const tabs = Tabs();
    // An open project handles the button itself; the dialog is opened directly only without one.
    if (ProjectInspector *const project = tabs ? tabs->CurrentProjectInspector() : nullptr)
        project->OnUserSettingsButtonClick();
    else
        DialogUserSettings::Open(pexlarCanvas->GetComponent<Canvas>());
}

void PexlarConfigInjector::BindInspectors() {
    for (AbstractInspectorController *inspector : Host()->GetComponentsInChildren<AbstractInspectorController>()) {
        // An inspector with an asset is initialized in full, and one without gets only the
        // configuration.
        if (inspector->assetToEdit)
            inspector->Initialize(inspector->assetToEdit.Get(), config.Get());
        else
            inspector->editorConfig = config;
    }
}

// --- Running the game ---

// Called by buttons, and by the game itself through Norvex::GameHost.
void PexlarConfigInjector::StartGame() {
    // A press during a change is dropped, whereas a direct call of RestartProjectContext waits for
    // its turn.
    if (!isChangingGame)
        StartRoutine(RestartProjectContext());
}

void PexlarConfigInjector::StopGame() {
    if (!isChangingGame && projectContextInstance)
        StartRoutine(CloseGame());
}

void PexlarConfigInjector::ShowGame() {
    // Read before the next line, which would make it false. If the game runs behind, bringing it
    // forward is enough. If it was in front already or isn't running, StartGame follows.
    const bool wasBehind = gameContext->GetComponent<GameFrame>()->IsBehind();
    SetGameBehind(false);
    if (!wasBehind || !projectContextInstance)
        StartGame();
}

void PexlarConfigInjector::SetGameBehind(bool isBehind) { gameContext->GetComponent<GameFrame>()->SetBehind(isBehind); }

Routine PexlarConfigInjector::CloseGame() {
    // Lives in the routine's frame, so the flag stays set across the waits and is cleared even if
    // an exception ends the routine.
    const Changing changing(isChangingGame);
    co_await EndRunningGame();
    gameContext->Host()->SetActive(false);
    SetGameBehind(false);
    boardServices = std::make_unique<MatchGame::BaseBoardServices>();
}

Routine PexlarConfigInjector::RestartProjectContext(Action whenComplete, Ref<RootProjectContext> rpContextTemplate) {
    // The wait must come before the flag is set, or this routine would wait for itself forever.
    co_await WaitWhile([this] { return isChangingGame; });
    const Changing changing(isChangingGame);
    // A template from the caller has priority; the modified template is the fallback.
    if (!rpContextTemplate && !projectContextModifiedTemplate.IsEmpty())
        rpContextTemplate = ContentLoader::Current().Load<RootProjectContext>(projectContextModifiedTemplate);
    if (rpContextTemplate) {
        boardServices.reset();
        // The game's view is shown first, so that the game begins with the right screen size.
        if (gameContext)
            gameContext->Host()->SetActive(true);
        if (projectContextInstance) {
            co_await EndRunningGame();
            // The template was unloaded with the rest of the game's content, so it is loaded again.
            if (!rpContextTemplate)
                rpContextTemplate = ContentLoader::Current().Load<RootProjectContext>(projectContextModifiedTemplate);
        }
        if (!launchCoordinatorInstance)
            launchCoordinatorInstance =
                CopyOf(*ContentLoader::Current().Load<Norvex::ClientLaunchCoordinator>(launchCoordinator));
        // Added before Install, so that a failure raised during the installation is reported too.
        RootProjectContext::OnLaunchFailed().Add(Delegate(this, &PexlarConfigInjector::TellOfFailedLaunch));
        co_await launchCoordinatorInstance->Install();
        projectContextInstance = Instantiate(rpContextTemplate);
    }
    if (audioTemplate)
        DestroyImmediate(audioInstance);
    // Kept in a field, because Initialize is called later by the event, without arguments.
    completeCb = whenComplete;
    RootProjectContext::OnAppInitialized().Add(Delegate(this, &PexlarConfigInjector::Initialize));
}

// Takes the game down in order: objects, then services with their content, then statics, with
// frames in between so that each step can take effect. Both callers hold isChangingGame while they
// wait for it.
Routine PexlarConfigInjector::EndRunningGame() {
    // The root of this object's own tree is what the predicate below keeps, so that the workbench
    // outlives the game.
    const SceneObject *const own = GetTransform()->Root()->Host();
    SoftReset::EndObjects([own](const SceneObject &root) { return &root == own; });
    // A board turn that is still under way must end before the services do.
    co_await WaitForEndOfFrame();
    Call(config->MainConfig()->rpcDefs.projectSpecificReset);
    launchCoordinatorInstance.reset();
    SoftReset::EndServices([own] { UnloadContentExcept(*own, {"ui/desktop"}); });
    co_await NextFrame();
    SoftReset::ResetStatics();
    WorkbenchLists::ForgetContent();
    // The project's tree shows parts of files that have just been unloaded, so it is loaded again.
    if (ProjectInspectorManager *const tabs = Tabs())
        tabs->ForceReloadProjectHierarchy();
    // Waits until the destroyed objects are freed, which takes some frames.
    co_await NextFrame();
    co_await NextFrame();
}

void PexlarConfigInjector::TellOfFailedLaunch() {
    config->ShowNotifyAutohide("The game could not start", 0, Norvex::NotifySequence::None, Norvex::InfoType::Error);
    RaiseLaunchFailed();
}

void PexlarConfigInjector::Initialize() {
    // Each start adds this handler again, so it removes itself when called. Otherwise a later
    // start would run the project's hooks more than once.
    RootProjectContext::OnAppInitialized().Remove(Delegate(this, &PexlarConfigInjector::Initialize));
    Services::Async()->StartRoutine(PostProjectContextResolve(completeCb));
}

// Takes the callback by value, so that the copy in this routine's frame survives if a later
// restart replaces completeCb.
Routine PexlarConfigInjector::PostProjectContextResolve(Action whenComplete) {
    if (audioTemplate)
        audioInstance = Instantiate(audioTemplate.Get());
    const PexlarConfigMain::RPCs &hooks = config->MainConfig()->rpcDefs;
    Call(hooks.projectPreInitializerRPC);

    constexpr int busy = int(Norvex::BlockadeType::AppInitialized) | int(Norvex::BlockadeType::Loading);
    // Waits while either of the two blockades or an asset load is active. Without an asset
    // service, only the blockades count.
    while (Services::Blockade()->IsBlocked(busy) || (Services::Asset() && Services::Asset()->IsLoading()))
        co_await NextFrame();
    // The callback runs only after the routine of this hook has finished. If the hook fails, the
    // exception skips the callback.
    co_await ExecuteAsRoutine(hooks.projectInitializerRPC);
    whenComplete();
}

// Takes the hook by value, since a reference could dangle while the routine waits.
Routine PexlarConfigInjector::ExecuteAsRoutine(PexlarFuncRPC rpc) {
    const auto *const known = config->MainConfig()->namespaces.FindNamespace(rpc.funcNamespace);
    // A hook without a namespace, with one unknown to the configuration, or with one whose type
    // isn't found is passed over without an error.
    if (!rpc.HasNamespace() || !known || !Type::Find(known->FullNamespace()))
        co_return;
    const PexlarError result = Call(rpc);
    if (!result.NoError())
        throw InvalidOperationError(result.ErrorMessage());
    // If the hook returned something other than a routine, there is nothing to wait for. The
    // pointer leads into result, which stays alive in this routine's frame during the wait.
    if (const Routine *const routine = result.data.Unbox<Routine>())
        co_await *routine;
}

using Injector = PexlarConfigInjector;
// Lists the references to scene objects and assets, and the methods that buttons call. The state
// of a running game, such as projectContextInstance, is left out.
void Injector::Describe(TypeDescription<PexlarConfigInjector> type) {
    type.Base<Component>()
        .Fields<&Injector::projectContextTemplate, &Injector::launchCoordinator, &Injector::audioTemplate,
                &Injector::pexlarCanvas, &Injector::config, &Injector::notificationParent, &Injector::gameContext,
                &Injector::genericContext, &Injector::blockSnapshotTakerTemplate, &Injector::gameContextEventSystem,
                &Injector::projectContextModifiedTemplate>()
        .Methods<&Injector::StartGame, &Injector::StopGame, &Injector::ShowGame, &Injector::ShowUserSettings>();
}
DESCRIBED_TYPE(PexlarConfigInjector, "LevelEditor.PexlarConfigInjector")

}
