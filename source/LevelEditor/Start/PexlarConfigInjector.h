#pragma once

#include "Engine/Services/Launch/ClientLaunchCoordinator.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Foundation/Describe.h"
#include "LevelEditor/Configuration/GameBeside.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Plugins/PexlarFuncRPC.h"
#include "MatchGame/Levels/BaseBoardServices.h"

namespace LevelEditor {

class ProjectInspectorManager;

// The root of the workbench's scene. Sets up the workbench with its configuration, and runs the game beside it if the
// user wants that. What the game creates lies outside of this object, and only that is destroyed when the game
// restarts.
class PexlarConfigInjector final : public GameBeside {
public:
    Transform *GameContextTransform() const { return gameContext.Get(); }
    Transform *GenericContextTransform() const override { return genericContext.Get(); }
    EventSystem *GameContextEventSystem() const override { return gameContextEventSystem.Get(); }

    Routine RestartProjectContext(Action completeCb = {},
                                  Ref<Norvex::RootProjectContext> rpContextTemplate = {}) override;
    // Called by buttons. Both do nothing while the game is starting or ending.
    void StartGame();
    void StopGame();
    // Shows the game again if SetGameBehind has hidden it, and otherwise restarts it.
    void ShowGame();
    void SetGameBehind(bool isBehind) override;
    void ShowUserSettings();
    void FixupRootProjectContextTemplate() override;
    // Lets every part of the configuration load its user settings.
    void InitializeUserSettings();
    // Called when the game has all its services.
    void Initialize();

    static void Describe(TypeDescription<PexlarConfigInjector> type);

protected:
    void OnCreated() override;
    void OnStart() override;
    void OnDestroyed() override;
    // Looks for files that others have changed.
    void OnApplicationFocus(bool hasFocus) override;

private:
    void OnUpdate() override;
    void FitToWindow();
    // Sets the flag as long as this object exists.
    struct Changing {
        explicit Changing(bool &flag) : flag(flag) { flag = true; }
        ~Changing() { flag = false; }
        bool &flag;
    };

    Routine CloseGame();
    Routine EndRunningGame();
    Routine PostProjectContextResolve(Action whenComplete);
    // Calls the hook, and waits for the routine that it returns.
    Routine ExecuteAsRoutine(PexlarFuncRPC rpc);
    PexlarError Call(const PexlarFuncRPC &rpc);
    void BindInspectors();
    ProjectInspectorManager *Tabs() const;
    void TellOfFailedLaunch();

    // Weak references, so that these assets are unloaded when the game ends. Its next start loads them again.
    WeakReference projectContextTemplate;
    WeakReference projectContextModifiedTemplate;
    WeakReference launchCoordinator;
    Ref<SceneObject> audioTemplate;
    Ref<Transform> pexlarCanvas;
    Ref<PexlarConfig> config;
    Ref<Transform> notificationParent;
    Ref<Transform> gameContext;
    Ref<Transform> genericContext;
    Ref<BlockSnapshotTaker> blockSnapshotTakerTemplate;
    Ref<EventSystem> gameContextEventSystem;

    // The services for boards while no game runs.
    std::unique_ptr<MatchGame::BaseBoardServices> boardServices;
    Ref<Norvex::RootProjectContext> projectContextInstance;
    Owned<Norvex::ClientLaunchCoordinator> launchCoordinatorInstance;
    Ref<SceneObject> audioInstance;
    Action completeCb;
    Vector2Int windowSize;
    bool isChangingGame = false;
};

}
