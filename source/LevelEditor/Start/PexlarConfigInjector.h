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

// The root of the workbench's scene: makes its configuration the one in use, brings up what everything else needs, and
// has the game run beside it where the user wants that.
//
// All that the game makes lies outside of this object, and only that is ended when the game restarts.
class PexlarConfigInjector final : public GameBeside {
public:
    Transform *GameContextTransform() const { return gameContext.Get(); }
    Transform *GenericContextTransform() const override { return genericContext.Get(); }
    EventSystem *GameContextEventSystem() const override { return gameContextEventSystem.Get(); }

    Routine RestartProjectContext(Action completeCb = {},
                                  Ref<Norvex::RootProjectContext> rpContextTemplate = {}) override;
    // For buttons. While it is about to begin or end, they do nothing.
    void StartGame();
    void StopGame();
    // Starts it too, unless it runs behind the project.
    void ShowGame();
    void SetGameBehind(bool isBehind) override;
    void ShowUserSettings();
    void FixupRootProjectContextTemplate() override;
    // Every part of the configuration loads what the user has set about it.
    void InitializeUserSettings();
    // The game has all its services.
    void Initialize();

    static void Describe(TypeDescription<PexlarConfigInjector> type);

protected:
    void OnCreated() override;
    void OnStart() override;
    void OnDestroyed() override;
    // Others may have changed files meanwhile.
    void OnApplicationFocus(bool hasFocus) override;

private:
    void OnUpdate() override;
    void FitToWindow();
    // True as long as this exists.
    struct Changing {
        explicit Changing(bool &flag) : flag(flag) { flag = true; }
        ~Changing() { flag = false; }
        bool &flag;
    };

    Routine CloseGame();
    Routine EndRunningGame();
    Routine PostProjectContextResolve(Action whenComplete);
    // Waits for the routine that the hook gives.
    Routine ExecuteAsRoutine(PexlarFuncRPC rpc);
    PexlarError Call(const PexlarFuncRPC &rpc);
    void BindInspectors();
    ProjectInspectorManager *Tabs() const;
    void TellOfFailedLaunch();

    // Named without loading them: most starts of the workbench do without the game.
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

    // For boards, as long as no game brings its own.
    std::unique_ptr<MatchGame::BaseBoardServices> boardServices;
    Ref<Norvex::RootProjectContext> projectContextInstance;
    Owned<Norvex::ClientLaunchCoordinator> launchCoordinatorInstance;
    Ref<SceneObject> audioInstance;
    Action completeCb;
    Vector2Int windowSize;
    bool isChangingGame = false;
};

}
