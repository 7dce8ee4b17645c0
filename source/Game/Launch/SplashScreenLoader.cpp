/*
 * Runs the start of the game as a chain of callbacks. OnCreated prepares the cache, the input and
 * the splash; Launch then installs the coordinator and instantiates the root context. When the
 * built-in services are resolved, the scene root is loaded and instantiated, and
 * FinishedLoadingTitleScreen finally removes the splash. Failures caught on the way go to
 * RootProjectContext::EndLaunch.
 */
#include "Game/Launch/SplashScreenLoader.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/State/DeviceLocalStore.h"
#include "Foundation/Describe.h"
#include "Game/Events/LaunchEvents.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Canvas/EventSystem.h"

namespace Tarrowby {

using namespace Norvex;

void SplashScreenLoader::OnCreated() {
    AssetService::ClearBundleCacheIfNecessary();
    DeviceLocalStore::IncrementLaunchCount();
    // The event system outlives scene loads, so one is made only if none exists yet.
    if (!EventSystem::Current()) {
        SceneObject *input = SceneObject::New("EventSystem");
        input->AddComponent<EventSystem>();
        input->SurviveSceneLoads();
    }
    deviceSplash->SetActive(true);
    hurry.emplace();
    // Must be registered before Launch creates the context, or the signal could be missed.
    // OnStart, which starts Launch, runs later than this method.
    RootProjectContext::OnBuiltInServicesResolved().Add(Delegate(this, &SplashScreenLoader::LoadGameSceneRoot));
}

Routine SplashScreenLoader::Launch() {
    try {
        co_await launchCoordinator->Install();
        const auto context = Services::Asset()->LoadAndInstantiate<RootProjectContext>(rootProjectContext);
        co_await context;
        // A context that comes back null is treated as a failure, too, and is reported below.
        Require(context->Value(), "root project context");
    } catch (...) {
        RootProjectContext::EndLaunch(Foundation::Describe(std::current_exception()));
    }
}

void SplashScreenLoader::LoadGameSceneRoot() {
    Services::Asset()->Load<SceneObject>(gameSceneRoot)->WithValue(Delegate(this, &SplashScreenLoader::ShowGame));
}

void SplashScreenLoader::ShowGame(const Ref<SceneObject> &sceneRoot) {
    if (!sceneRoot)
        return RootProjectContext::EndLaunch("The game's scene root could not be loaded");
    Instantiate(sceneRoot);
    // Listening starts only now, so the event has to come after Instantiate has returned. It is
    // heard once: later dispatches do not call Leave again.
    Services::Event()->OnNextDispatch<FinishedLoadingTitleScreen>(this, &SplashScreenLoader::Leave);
}

// Fades the splash out. The title screen shows the same picture in the same place, so only the loading bar is seen to
// go.
void SplashScreenLoader::Leave() {
    constexpr float seconds = 0.15f;
    hurry.reset();
    deviceSplash->SetActive(false);
    TweenSequence().Append(TweenStep::Change(loadingBar.Get(), "alpha", 0, seconds));
    // The delay equals the length of the fade, so that the host is not destroyed before the bar
    // has faded.
    Destroy(Host(), seconds);
}

void SplashScreenLoader::Describe(TypeDescription<SplashScreenLoader> type) {
    type.Base<Component>()
        .Fields<&SplashScreenLoader::rootProjectContext, &SplashScreenLoader::gameSceneRoot,
                &SplashScreenLoader::deviceSplash, &SplashScreenLoader::loadingBar,
                &SplashScreenLoader::launchCoordinator>();
}
DESCRIBED_TYPE(SplashScreenLoader, "Tarrowby.SplashScreenLoader")

}
