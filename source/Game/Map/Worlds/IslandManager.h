#pragma once

#include "Game/Map/IIslandTransitions.h"
#include "Game/Map/Worlds/IIslandManager.h"
#include "Game/Map/Worlds/IWorld.h"

#include "Engine/Services/Launch/AssetTemplateInstaller.h"

namespace Hostside {
class Camera;
class Image;
class Sprite;
}

namespace Tarrowby {

class IslandDictionary;
class IslandTransitionManager;

// Owns the world that the map shows, with its camera and its sky. Every change of world ends with MapReady. A change
// can also lead to the same world: that is how the map comes back after a level, and how it turns a page.
class IslandManager final : public Norvex::CoreBehaviour, public IIslandManager, public IIslandTransitions {
public:
    // The previous world type when the map shows its first world.
    static constexpr int32_t NoWorld = -1;

    AbstractWorld *CurrentIsland() const override { return currentIsland.Get(); }
    Tarrowby::IslandDictionary *IslandDictionary() const { return islandDictionary.Get(); }
    // The id of the episode that the map shows, or is about to show.
    int32_t CurrentEpisodeId() const;

    // If a world has no template, the player is taken to the main map instead.
    void TransitionToIsland(int32_t newWorldType) override;
    void TransitionFromIslandToIsland(int32_t previousWorldType, int32_t newWorldType) override;

    // Steps of the transition flows.
    void DestroyPreviousAndBuildNewWorldType(int32_t type);
    void SwapAndRefreshRootCanvasView(int32_t worldType);

    static void Describe(TypeDescription<IslandManager> type);

protected:
    void OnCreated() override;

private:
    bool HasPrototype(int32_t worldType, std::string_view complaint) const;
    void FallBackToMainMap();
    void OnLevelLoaded() const { SetTakesPointer(false); }
    void OnLevelUnloaded() const { SetTakesPointer(true); }
    void SetTakesPointer(bool takes) const;
    void LoadSky(int32_t worldType);
    void OnLoadIslandBgSky(const Ref<Sprite> &sprite);
    void SetCameraSizeAndActivateWorldRoot();
    void SwapAndRefresh(int32_t canvasViewType);

    // At most one of each type.
    std::vector<Ref<AbstractWorld>> abstractWorldPrototypes;
    Ref<SceneObject> worldRoot;
    // The camera's usual size, which every zoom multiplies.
    float worldOrthographicCameraSize = 1;
    Ref<Tarrowby::IslandDictionary> islandDictionary;
    Ref<Image> backgroundSky;
    WeakReference defaultBackground;
    WeakReference rainbowRunBackground;
    WeakReference tierChallengeBackground;
    Ref<IslandTransitionManager> islandTransitionManager;

    std::map<int32_t, Ref<AbstractWorld>> abstractWorldPrototypeDict;
    Ref<Camera> worldCamera;
    Ref<AbstractWorld> currentIsland;
};

// Makes the manager at once, and binds it under its class and its interfaces.
class IslandManagerInstaller final : public Norvex::AssetTemplateInstaller<IIslandManager, IslandManager> {
public:
    static void Describe(TypeDescription<IslandManagerInstaller> type);

protected:
    void LoadSceneObject(const Ref<SceneObject> &model) override;
};

}
