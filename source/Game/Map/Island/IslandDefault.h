#pragma once

#include "Game/Map/Island/BaseLevelIsland.h"

#include "Engine/Assets/SceneObjectPool.h"
#include "Engine/UI/Views/View.h"
#include "Hostside/Canvas/PointerEvent.h"

namespace Hostside {
class ClipPlayer;
}
namespace MatchGame {
struct LevelPreWinEvent;
}
namespace Norvex {
class SoundDefinition;
}

namespace Tarrowby {

class IslandAirship;
class IslandDot;
class IslandLandingPad;
class LoopingTweenManager;
class MapHUDThemeData;

class IWantAirshipFlow {
public:
    virtual ~IWantAirshipFlow() = default;
    // Whether a flight of the airship is still to come. Until then, the map is shown one level back.
    virtual bool WantAirshipFlow() const = 0;
};

// The island of the main map: a page for each episode, with a road from the landing pad over all its buttons, and the
// airship over the level that comes next. After a win it shows what has changed.
//
// Each section below has a source file of its own.
class IslandDefault : public BaseLevelIsland, public IDragHandler, public IWantAirshipFlow {
public:
    using Path = std::vector<Ref<IslandObject>>;

    // --- The island and what stands on it ---

    Routine Load(int32_t theId) override;
    void Clean() override;
    int32_t UnlockedLevel() const override;
    IslandAirship *Airship() const { return airShip.Get(); }
    static bool LevelButtonABTest() { return IslandConfig().levelButtonABTest; }

    bool WantAirshipFlow() const override { return wantAirshipFlow; }
    void SetWantAirshipFlow(bool wants) { wantAirshipFlow = wants; }
    bool IsUnlockingIsland() const { return isUnlockingIsland; }

    // --- Flows ---

    // The clouds part over a new island. This has to run before EnterFlow, which resets isUnlockingIsland.
    Routine UnlockFlow() override;
    // The airship flies from the level that was won to the next one, which opens.
    Routine EnterFlow() override;

    Routine IslandPanToAirship(float seconds);
    // Returns a null routine for a speed of 0.
    Routine IslandPanToAirshipSpeed(float speed);
    Routine ZoomToObject(Ref<IslandObject> object, TimeSpan duration);
    Routine LandAirshipOnObject(Ref<IslandObject> target);
    // Moves the object along a curve through the whole path, shifted by the offset. Dots light up as it passes, and
    // input is blocked until it arrives.
    Routine TweenObjectOnPath(Ref<IslandObject> movingObject, Path path, bool followObject, TimeSpan time,
                              Vector2 offset = {});

    // --- Pan and zoom ---

    void PanZoomEnabled(bool enabled);
    // Called when two fingers or the wheel zoom, and when the last finger leaves the screen.
    void IslandZoom();
    void IslandRelease();
    void OnBeginDrag(PointerEvent &pointer) override;
    void OnDrag(PointerEvent &pointer) override;
    void OnEndDrag(PointerEvent &pointer) override;

    // --- What events and pets put on the buttons ---

    void RefreshProgressionRewards();
    void PlayProgressionEffects();
    // The first of the events' views that fits, or null.
    template <typename T, typename Predicate>
    T *FindButtonObject(const Predicate &predicate) const {
        for (const Ref<Norvex::View> &view : levelButtonObjects) {
            if (T *found = dynamic_cast<T *>(view.Get()); found && predicate(*found))
                return found;
        }
        return nullptr;
    }

    static void Describe(TypeDescription<IslandDefault> type);

protected:
    // --- The island and what stands on it ---

    void OnCreated() override;
    Routine LoadLayoutData() override;
    void PostProcessLayoutData() override;
    virtual void PopulateLevelDotDictionary();

    void PlaceIslandObjects() override;
    void PlaceOverlay();
    virtual void PlaceLandingPad();
    void PlaceButtons() override;
    // Adds the dots that lead to the button of this index and level.
    virtual void AddLevelDots(int32_t levelIndex, int32_t levelId);
    void PlaceClouds();
    virtual void PlaceThemeParticleEffects();
    void SortIslandPathByYPosition();
    Routine AddUserDataToIslandObjects() override;

    virtual void OnLoadLevel();
    virtual void OnUnloadLevel();
    virtual void SetBackgroundSprite();
    void FrameIslandInLevel();

    // --- Flows ---

    virtual void OnPreWinLevel(MatchGame::LevelPreWinEvent &event);
    virtual void OnAirShipFlow() { wantAirshipFlow = false; }
    Routine LevelUp(int32_t completedLevel);
    Routine ClearClouds();

    // --- Pan and zoom ---

    virtual bool CanZoom() const;
    virtual bool CanDrag() const;
    virtual void OnSocialPanelOpen() { isSocialPanelOpen = true; }
    virtual void OnSocialPanelClose() { isSocialPanelOpen = false; }
    void OnOrientationChange() override { Reframe(); }
    void OnResolutionChange() override { Reframe(); }

    // --- What events and pets put on the buttons ---

    virtual void PlaceProgressionRewards();
    virtual void PlaceNextPetBox(bool petJustUnlocked, bool forceReset);
    void CleanButtonObjects();

    // What the last win has changed, until the map has shown it.
    bool wantAirshipFlow = false;
    bool isLevelingUp = false;
    bool isUnlockingIsland = false;

private:
    // Indices of the names in stageUnlockAnims.
    enum CloudClip : size_t { Covered, Parting, Cleared, PartingVertical, CloudClipCount };

    void LoadIslandConfigMapData();
    static float ObjectScale(float layoutScale);
    void OnDifficultyKnown(int32_t level, int32_t difficulty);
    void OnThemeLoaded(MapHUDThemeData *theme);
    void ShowProgressOn(LevelButton &button) const;
    Vector3 MooringAt(const IslandObject &object) const;
    void MoorAirship(const IslandObject &object);
    void PlayClouds(CloudClip clip);

    void SkipLevelUp();
    Path RouteTo(LevelButton &button) const;
    Routine FlyTo(Ref<LevelButton> button);
    Routine GlideTo(Vector3 position, float seconds);
    void FadeInUnlockIslandCanvas();
    void PlayIslandCanvasUnlockFx();

    void OnLateUpdate() override;
    void ZoomTo(float scale);
    bool RefocusesByItself() const { return panZoomEnabled && IslandConfig().islandAutoRefocus; }
    void CancelRefocus();
    void Reframe();

    void OnPetUnlocked() { PlaceNextPetBox(true, false); }
    void CleanPetBox();

    Ref<LoopingTweenManager> loopingCloudMananger;
    // Shown for an episode whose island has no picture.
    Ref<Sprite> defaultIslandSprite;
    Ref<SceneObject> airShipTemplate;
    Ref<SceneObject> landingPadTemplate;
    Ref<SceneObject> dotTemplate;
    int32_t dotPoolSize = 0;
    Ref<ClipPlayer> stageUnlockAnimation;
    std::vector<std::string> stageUnlockAnims;
    Ref<Norvex::SoundDefinition> airshipSoundDefinition;
    Ref<Norvex::SoundDefinition> episodeCompleteSoundDefinition;
    Ref<Transform> particleSystemTopTransform;

    // In seconds.
    float airshipFlightTime = 0.9f;
    float islandUnlockZoomOutTime = 2;
    float islandUnlockFramedZoomOutTime = 1;
    float islandUnlockCloudDelayTime = 1;
    // Has no effect: the clouds' animation clip decides how long they fade.
    float islandUnlockCloudFadeTime = 1;
    float islandCanvasShowDelay = 0;
    float islandCanvasUnlockFxDelay = 0.9f;
    Vector3 islandCenterPosition;

    // How fast the map follows a drag. At 120 ÷ the screen's height, it stays under the pointer exactly. If a reference
    // height is set, that counts instead of the screen's, so that one speed fits all screens.
    float dragSpeedCoef = 0.0789f;
    float dragReferenceHeight = 0;
    // The change of scale for each pixel that two fingers move apart.
    float zoomSpeedCoef = 0.0001f;

    Ref<IslandLandingPad> landingPad;
    Ref<IslandAirship> airShip;
    Norvex::SceneObjectPool dotPool{
        Delegate(static_cast<BaseLevelIsland *>(this), &IslandDefault::AllocateMapTemplateObject)};
    std::vector<Ref<IslandDot>> dotList;
    // The dots, by the index of the button that they lead to.
    std::map<int32_t, std::vector<MapPlaceholder>> levelDotDictionary;
    Ref<SceneObject> overlayObject;
    bool hudParticlesCreated = false;
    std::vector<Ref<Norvex::View>> levelButtonObjects;
    Ref<Norvex::View> petRewardViewClone;

    bool panZoomEnabled = false;
    bool isZooming = false;
    // The distance between the two fingers.
    float previousMagnitude = 0;
    bool isSocialPanelOpen = false;
    bool isRefocusing = false;
    float refocusTimer = 0;
    float refocusDelay = 3;
    Routine levelUp;
    Routine refocusRoutine;
};

}
