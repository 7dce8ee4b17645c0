#pragma once

#include "Engine/Services/Launch/ClientLaunchCoordinator.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Scene/HurriedLoading.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// The game begins here, in the first scene. This shows the splash until the title screen is there, and meanwhile makes
// the first services, then the RootProjectContext, which makes all others.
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
