#pragma once

#include "Engine/Services/Launch/ClientLaunchCoordinator.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Scene/HurriedLoading.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// Where the game begins: the one component of the first scene that does something. It shows the splash, has the first
// services made, then the root project context, which makes all others, and leaves when the title screen is there.
class SplashScreenLoader final : public Component {
public:
    static void Describe(TypeDescription<SplashScreenLoader> type);

protected:
    void OnCreated() override;
    void OnStart() override { StartRoutine(Launch()); }

private:
    Routine Launch();
    void LoadGameSceneRoot();
    void ShowGame(const Ref<SceneObject> &sceneRoot);
    void Leave();

    WeakReference rootProjectContext;
    // The template that is shown after the splash, such as the title screen.
    WeakReference gameSceneRoot;
    Ref<SceneObject> deviceSplash;
    Ref<CanvasGroup> loadingBar;
    Ref<Norvex::ClientLaunchCoordinator> launchCoordinator;

    std::optional<HurriedLoading> hurry;
};

}
