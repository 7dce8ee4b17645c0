#pragma once

#include "Engine/Services/Launch/ClientLaunchCoordinator.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Scene/Component.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Plugins/PexlarFuncRPC.h"
#include "MatchGame/Levels/BaseBoardServices.h"

namespace LevelEditor {

// The root of the workbench's scene: makes its configuration the one in use, brings up what everything else needs, and
// has the game run beside it where the user wants that.
//
// All that the game makes lies outside of this object, and only that is ended when the game restarts.
class PexlarConfigInjector : public Component {
public:
    Transform *GameContextTransform() const { return gameContext.Get(); }
    Transform *GenericContextTransform() const { return genericContext.Get(); }
    EventSystem *GameContextEventSystem() const { return gameContextEventSystem.Get(); }

    // Starts the game, or ends the running one and starts it anew, out of this template or the usual one. The action
    // comes when the game is there and has been prepared.
    Routine RestartProjectContext(Action completeCb = {}, Ref<Norvex::RootProjectContext> rpContextTemplate = {});
    // For buttons. While it is about to begin or end, they do nothing.
    void StartGame();
    void StopGame();
    // Starts it too, unless it runs behind the project.
    void ShowGame();
    // Tools that only need what the game offers leave the room to the project.
    void SetGameBehind(bool isBehind);
    void ShowUserSettings();
    // The game's own chance to change what it starts from.
    void FixupRootProjectContextTemplate();
    // Every part of the configuration loads what the user has set about it.
    void InitializeUserSettings();
    // The game has all its services.
    void Initialize();

    // Nobody needs to wait for the game any longer. What the launch itself tells is forgotten with the game before.
    Signal<PexlarConfigInjector> launchFailed;
    // Of the game's view; the hook that prepares the game sets it.
    Ref<Camera> gameContextCamera;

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
