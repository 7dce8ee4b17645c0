#include "Game/Map/Worlds/IslandManager.h"

#include "Game/Map/AmbientMotion.h"
#include "Game/Map/Island/IslandDictionary.h"
#include "Game/Map/Screen/IslandPagination.h"
#include "Game/Map/Worlds/IslandTransitionManager.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/UIService.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Physics/ColliderRaycaster.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

static ILevelProgressionManager &PlayersProgression() {
    return *ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
}

void IslandManager::OnCreated() {
    for (const Ref<AbstractWorld> &prototype : abstractWorldPrototypes) {
        if (prototype)
            abstractWorldPrototypeDict[prototype->Type()] = prototype;
    }
    Host()->SurviveSceneLoads();

    const SceneObject *tagged = SceneObject::FindWithTag("WorldCamera");
    worldCamera = tagged ? tagged->GetComponent<Camera>() : Norvex::ICameraService::Main();
    if (!tagged)
        Console::Error(
            "No WorldCamera found in scene. Please add one with the WorldCamera tag. Using MainCamera instead.");
    Services::Event()->AddEventHandler<MatchGame::LevelLoadComplete>(this, &IslandManager::OnLevelLoaded);
    Services::Event()->AddEventHandler<MatchGame::LevelUnloadComplete>(this, &IslandManager::OnLevelUnloaded);
}

// Decides whether the world takes touches. Behind a board, it takes none.
void IslandManager::SetTakesPointer(bool takes) const {
    if (auto *raycaster = worldCamera ? worldCamera->GetComponent<ColliderRaycaster>() : nullptr)
        raycaster->SetEnabled(takes);
}

int32_t IslandManager::CurrentEpisodeId() const {
    const IslandPagination *pagination = IslandPagination::Find();
    return pagination ? pagination->Current() : PlayersProgression().UnlockedEpisode();
}

// --- Requesting a world change ---

void IslandManager::TransitionToIsland(int32_t newWorldType) {
    if (HasPrototype(newWorldType, "IslandManager TransitionToIsland {0} failed due to missing prototype!"))
        islandTransitionManager->DoIslandTransition(currentIsland ? currentIsland->Type() : NoWorld, newWorldType);
    else
        FallBackToMainMap();
}

void IslandManager::TransitionFromIslandToIsland(int32_t previousWorldType, int32_t newWorldType) {
    const std::string failure = "IslandManager TransitionFromIslandToIsland {0} failed due to missing ";
    if (HasPrototype(previousWorldType, failure + "previousPrototype!") &&
        HasPrototype(newWorldType, failure + "newPrototype!"))
        islandTransitionManager->DoIslandTransition(previousWorldType, newWorldType);
    else
        FallBackToMainMap();
}

bool IslandManager::HasPrototype(int32_t worldType, std::string_view complaint) const {
    if (abstractWorldPrototypeDict.contains(worldType))
        return true;
    Services::GetLogger<IslandManager>().Error("{0} Does it exist in the IslandManager list of prototypes?",
                                               Format(complaint, worldType));
    return false;
}

// Takes the player to the main map. That also sends the MapReady that the caller waits for.
void IslandManager::FallBackToMainMap() {
    if (!abstractWorldPrototypeDict.contains(WorldType::DEFAULT))
        return;
    PlayersProgression().SwitchModel(WorldType::DEFAULT, true, false);
    TransitionToIsland(WorldType::DEFAULT);
}

// --- Building a world ---

void IslandManager::DestroyPreviousAndBuildNewWorldType(int32_t type) {
    if (const auto prototype = abstractWorldPrototypeDict.find(type); prototype != abstractWorldPrototypeDict.end()) {
        // Hides the old world at once: it lives on until the end of the frame, but must not be found any more.
        if (currentIsland) {
            currentIsland->Host()->SetActive(false);
            Destroy(std::exchange(currentIsland, nullptr)->Host());
        }
        currentIsland = Instantiate(prototype->second, worldRoot->GetTransform());
        currentIsland->Host()->SetActive(true);
    }
    if (!CloudManager::CloudsToAnimate().empty()) {
        CloudManager::SetAnimate(false);
        CloudManager::ResetClouds();
    }
    if (type == WorldType::RAINBOW_RUN) {
        CloudManager::PopulateClouds();
        CloudManager::SetAnimate(true);
    }
    LoadSky(type);
    SetCameraSizeAndActivateWorldRoot();
}

void IslandManager::LoadSky(int32_t worldType) {
    const WeakReference &sky = worldType == WorldType::RAINBOW_RUN      ? rainbowRunBackground
                               : worldType == WorldType::TIER_CHALLENGE ? tierChallengeBackground
                                                                        : defaultBackground;
    Services::Asset()->Load<Sprite>(sky)->WithValue(Delegate(this, &IslandManager::OnLoadIslandBgSky));
}

void IslandManager::OnLoadIslandBgSky(const Ref<Sprite> &sprite) {
    if (sprite && backgroundSky)
        backgroundSky->SetSprite(sprite.Get());
}

void IslandManager::SetCameraSizeAndActivateWorldRoot() {
    if (worldCamera)
        worldCamera->SetOrthographicSize(worldOrthographicCameraSize);
    worldRoot->SetActive(true);
}

// --- The world's screen ---

void IslandManager::SwapAndRefreshRootCanvasView(int32_t worldType) {
    const auto whenLoaded = [this](int32_t canvas) {
        const auto swap = [this, canvas](Norvex::CanvasView *) { SwapAndRefresh(canvas); };
        ServiceRef<IUIService>()->LoadRootCanvasViewIfNeeded(canvas, {this, swap});
    };
    if (worldType == WorldType::DEFAULT || worldType == WorldType::RAINBOW_RUN)
        SwapAndRefresh(CanvasViewType::ISLAND_CANVAS_V2);
    else if (worldType == WorldType::BISCANE_WALK)
        whenLoaded(CanvasViewType::BISCANE_WALK_CANVAS);
    else if (worldType == WorldType::TIER_CHALLENGE)
        whenLoaded(CanvasViewType::TIER_CHALLENGE_CANVAS);
}

void IslandManager::SwapAndRefresh(int32_t canvasViewType) {
    const ServiceRef<Norvex::IUserInterfaceService> screens;
    const Norvex::CanvasView *shown = screens->CurrentRootCanvasView();
    // Only refreshes a view that is already shown: another view binds all of its components anyway when it comes.
    if (shown && shown->ViewConfig()->type == canvasViewType)
        screens->RefreshRootCanvasView(canvasViewType);
    else
        screens->SwapRootCanvasView(canvasViewType, worldRoot.Get());
}

void IslandManagerInstaller::LoadSceneObject(const Ref<SceneObject> &model) {
    IslandManager &manager = Require(New(model)->GetComponent<IslandManager>(), "island manager");
    Services().BindInstance<IIslandManager>(&manager);
    Services().BindInstance<IIslandTransitions>(&manager);
    Services().BindInstance(&manager);
}

void IslandManager::Describe(TypeDescription<IslandManager> type) {
    type.Base<Component>()
        .Interface<IIslandManager>()
        .Interface<IIslandTransitions>()
        .Fields<&IslandManager::abstractWorldPrototypes, &IslandManager::worldRoot,
                &IslandManager::worldOrthographicCameraSize, &IslandManager::islandDictionary,
                &IslandManager::backgroundSky, &IslandManager::defaultBackground, &IslandManager::rainbowRunBackground,
                &IslandManager::tierChallengeBackground, &IslandManager::islandTransitionManager>();
}
void IslandManagerInstaller::Describe(TypeDescription<IslandManagerInstaller> type) {
    type.Base<AssetTemplateInstaller<IIslandManager, IslandManager>>();
}
DESCRIBED_TYPE(IslandManager, "Tarrowby.IslandManager")
DESCRIBED_TYPE(IslandManagerInstaller, "Tarrowby.IslandManagerInstaller")

}
