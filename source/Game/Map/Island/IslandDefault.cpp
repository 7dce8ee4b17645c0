/*
 * Builds a page of the main map and keeps it in step with the player's progress. Load reads the
 * configuration and runs the base class's load, while the overrides for layout, objects and
 * progress supply the page's content. The landing pad and the airship are made once and reset by
 * Clean, and dots go back to a pool. The flags wantAirshipFlow, isLevelingUp and isUnlockingIsland
 * hold back what a win has changed, so they must be set before objects are placed. When a level
 * starts, the island becomes its blurred background.
 */
#include "Game/Map/Island/IslandDefault.h"

#include "Game/Events/HudEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Events/PetEvents.h"
#include "Game/Events/SocialPanelEvents.h"
#include "Game/Levels/Sources/IslandLevels.h"
#include "Game/LiveEvents/CandiedOrchard/IHarvestSeasonMainQuestModel.h"
#include "Game/Map/Objects/IslandAirship.h"
#include "Game/Map/Objects/IslandDot.h"
#include "Game/Map/Objects/IslandLandingPad.h"
#include "Game/Map/Objects/LevelButton.h"
#include "Game/Map/Scenery/LoopingTweenManager.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"
#include "Game/RainbowRun/IRainbowRunManager.h"
#include "Game/Themes/IThemeService.h"
#include "Game/Themes/MapThemeData.h"
#include "Game/UI/Sprites/ISpriteService.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/LiveEvents/GemEvents.h"
#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Services/Yielders.h"
#include "Engine/Sound/SoundDefinition.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Drawing/SpriteRenderer.h"

namespace Tarrowby {

using namespace Norvex;

// Ids of dots are numbered in groups of this size, one group for each button index.
static constexpr int32_t dotsInGroup = 10;

template <typename T>
static T *MakeOnIsland(const Ref<SceneObject> &prototype, Transform *island, std::string name) {
    // As a child of the island, the copy moves and scales with it when the map pans or zooms.
    SceneObject *object = Instantiate(prototype, island);
    object->SetName(std::move(name));
    return object->GetComponent<T>();
}

void IslandDefault::OnCreated() {
    BaseLevelIsland::OnCreated();
    const auto events = Services::Event();
    events->AddEventHandler<RequestAirShipFlow>(this, &IslandDefault::OnAirShipFlow);
    events->AddEventHandler<RequestPreLevelPopup>(this, &IslandDefault::SkipLevelUp);
    events->AddEventHandler<MatchGame::LevelPreWinEvent>(this, &IslandDefault::OnPreWinLevel);
    events->AddEventHandler<MatchGame::LevelLoadComplete>(this, &IslandDefault::OnLoadLevel);
    events->AddEventHandler<MatchGame::LevelUnloadComplete>(this, &IslandDefault::OnUnloadLevel);
    events->AddEventHandler<PetAwarded>(this, &IslandDefault::OnPetUnlocked);
    events->AddEventHandler<OpenSocialPanelEvent>(this, &IslandDefault::OnSocialPanelOpen);
    events->AddEventHandler<CloseSocialPanelEvent>(this, &IslandDefault::OnSocialPanelClose);

    landingPad = MakeOnIsland<IslandLandingPad>(landingPadTemplate, GetTransform(), "LandingPad");
    airShip = MakeOnIsland<IslandAirship>(airShipTemplate, GetTransform(), "IslandAirShip");
    // A negative size would turn into a huge count when cast to size_t, so it is raised to 0.
    dotPool.Allocate(*dotTemplate, size_t(std::max(dotPoolSize, 0)));
}

int32_t IslandDefault::UnlockedLevel() const {
    // Both flags are needed to step back. With progress at 25 this gives 24 while the flight is
    // still to come, and 25 as soon as wantAirshipFlow is cleared, even if isLevelingUp is still
    // set.
    return LevelProgression().UnlockedLevel() - (wantAirshipFlow && isLevelingUp ? 1 : 0);
}

// --- Loading a page ---

Routine IslandDefault::Load(int32_t theId) {
    // Comes before the base load, because placing the objects uses displayConfig for scales and
    // offsets.
    LoadIslandConfigMapData();
    const ServiceRef<IRainbowRunManager> rainbowRun;
    // Coming back from the rainbow run with a new island counts as a win that the map has not
    // shown yet. The flags have to be set before the base load, since clouds, buttons and airship
    // are placed by them.
    if (rainbowRun && rainbowRun->TransitionToDefault() && rainbowRun->UnlockedNewIsland())
        wantAirshipFlow = isLevelingUp = isUnlockingIsland = true;

    co_await BaseLevelIsland::Load(theId);

    const auto events = Services::Event();
    if (isUnlockingIsland) {
        IslandCanvasShowEvent hideCanvas;
        hideCanvas.Enable = false;
        events->Dispatch(hideCanvas);
        IslandHudUnlockEvent hideHud;
        hideHud.PlayState = IslandHudUnlockEvent::IslandCanvasState::HideBottomHud;
        events->Dispatch(hideHud);
    } else if (rainbowRun && rainbowRun->TransitionToRainbowRun()) {
        RecalculateDefaults();
    }
    events->AddEventHandler<MapProgressionRefresh>(this, &IslandDefault::RefreshProgressionRewards);
    events->AddEventHandler<GemModelsUpdatedEvent>(this, &IslandDefault::RefreshProgressionRewards);
    co_await Yielders::YieldNull();
}

void IslandDefault::LoadIslandConfigMapData() {
    if (Type() != WorldType::DEFAULT)
        return;
    // If the configuration names no display settings, the current ones stay.
    displayConfig = IslandConfig().islandDisplayConfig.value_or(displayConfig);
    refocusDelay = IslandConfig().islandAutoRefocusDelay;
    if (loopingCloudMananger && displayConfig.loopingCloudsEnabled)
        loopingCloudMananger->Init();
    else if (loopingCloudMananger)
        loopingCloudMananger->Disable();
}

Routine IslandDefault::LoadLayoutData() {
    co_await BaseLevelIsland::LoadLayoutData();
    // Checked after the base class has loaded the layout, so that the default picture steps in
    // just where the episode brought none.
    if (!islandSprite->Sprite())
        ShowPicture(defaultIslandSprite.Get());
}

void IslandDefault::PostProcessLayoutData() {
    BaseLevelIsland::PostProcessLayoutData();
    // Has to follow the loading of the layout and precede PlaceButtons, which looks up the dots of
    // each button in this dictionary.
    PopulateLevelDotDictionary();
    DownloadFutureLevels();
}

void IslandDefault::PopulateLevelDotDictionary() {
    levelDotDictionary.clear();
    // Integer division finds the button: ids 30 to 39 all give 3, so these dots lead to the button
    // at index 3.
    for (const MapPlaceholder &place : islandData->levelDots)
        levelDotDictionary[place.id / dotsInGroup].push_back(place);
}

void IslandDefault::Clean() {
    BaseLevelIsland::Clean();
    CancelRefocus();
    CleanButtonObjects();
    landingPad->Reset();
    airShip->Reset();
    // The list is emptied before the dots are released, so it does not keep dots that the pool may
    // hand out again for another page.
    for (const Ref<IslandDot> &dot : std::exchange(dotList, {})) {
        dot->Reset();
        dotPool.Release(*dot->Host());
    }
    CleanPetBox();
    // Setting the field to null is what lets PlaceOverlay create the overlay of the next page.
    Destroy(std::exchange(overlayObject, nullptr));
}

// --- What stands on the island ---

void IslandDefault::PlaceIslandObjects() {
    const IslandCanvasLayoutConfig &config = IslandConfig();
    // Vertical settings replace those that LoadIslandConfigMapData read; without any, the general
    // ones stay in force.
    if (isMapVertical)
        displayConfig = config.islandDisplayConfigVertical.value_or(displayConfig);
    panZoomEnabled = isMapVertical ? config.islandPanZoomVertical : config.islandPanZoom;
    PanZoomEnabled(panZoomEnabled);
    IslandLayoutLoadEvent event;
    event.VignetteEnabled = displayConfig.uiVignetteEnabled;
    event.PanZoomEnabled = panZoomEnabled;
    Services::Event()->Dispatch(event);

    SetBlurOff();
    PlaceOverlay();
    airShip->SetAirshipHeight(displayConfig.airshipAltitude);
    // The path is rebuilt in the order of the road: first the landing pad, then for each button
    // its dots and the button itself. PlaceLandingPad and PlaceButtons therefore have to run in
    // this order.
    islandPath.clear();
    PlaceLandingPad();
    PlaceButtons();
    PlaceProgressionRewards();
    PlaceNextPetBox(false, false);
    PlaceClouds();
    BindComponents();
    PlaceThemeParticleEffects();
    // Runs last, when the path is complete.
    SortIslandPathByYPosition();
}

void IslandDefault::PlaceOverlay() {
    if (islandData->mapOverlayTemplate && !overlayObject)
        overlayObject = Instantiate(islandData->mapOverlayTemplate, GetTransform());
}

// Converts the scale that a layout names into that of its objects. If it names none, the templates keep their own size.
float IslandDefault::ObjectScale(float layoutScale) { return layoutScale != 0 ? 0.5f / layoutScale : 1; }

void IslandDefault::PlaceLandingPad() {
    // Reset comes before the check, so that a layout without a landing pad does not keep the state
    // from the previous page.
    landingPad->Reset();
    const MapSizedPlaceholder &place = islandData->landingPad;
    if (place.isEmpty())
        return;
    const Vector3 scale = Vector3(place.scaleX, place.scaleY, 1) * displayConfig.mapObjectsScaleOffset;
    // The layout gives only x and y; the pad keeps its own z and with it its depth.
    landingPad->SetIslandObjectData(0, CalculateMapPosition(place.x, place.y, landingPad->Position().z), scale,
                                    place.angle);
    islandPath.emplace_back(landingPad);
    landingPad->SetActive(true);
}

void IslandDefault::PlaceButtons() {
    const std::vector<MapPlaceholder> &places = islandData->levelButtons;
    // A smaller layout scale makes larger objects: 0.25 gives 0.5 / 0.25 = 2, and an offset of 1.2
    // turns that into 2.4.
    const float scale = ObjectScale(islandData->levelButtonsScaleX) * displayConfig.mapObjectsScaleOffset;
    // Stops at the shorter list, so a place without a level, or a level without a place, gets no
    // button. A level number of 0 or less leaves a gap, but the index still counts on: with levels
    // 21, 0 and 23, the dots 20 to 29 lead to level 23.
    for (size_t i = 0; i < std::min(places.size(), LevelNumbers().size()); ++i) {
        const int32_t level = LevelNumbers()[i];
        if (level <= 0)
            continue;
        AddLevelDots(int32_t(i), level);
        // The cast of a null pointer is null too, so a button that could not be created and one of
        // another type both end in the error below.
        if (auto *button = dynamic_cast<LevelButton *>(CreateButton(level, places[i], -places[i].angle, scale)))
            AddButton(*button, level);
        else
            Services::GetLogger<IslandDefault>().Error("islandObj is not LevelButton");
    }
    // Asked for after the loop, so that OnDifficultyKnown can find the buttons whenever the answer
    // comes.
    islandLevels->LoadLevelsForHeaderData(LevelNumbers(), Delegate(this, &IslandDefault::OnDifficultyKnown));

    // The real progress counts here, not the held back one: at 25, the level just won is 24. Its
    // flags stay hidden under the base cover until a later OnDifficultyKnown switches both.
    LevelButton *won = FindButton(LevelProgression().UnlockedLevel() - 1);
    if (won && isLevelingUp && LevelButtonABTest()) {
        won->SetFlagsActive(false);
        won->ShowBaseCover(true);
    }
}

void IslandDefault::OnDifficultyKnown(int32_t level, int32_t difficulty) {
    // The page may have been cleaned or changed meanwhile.
    LevelButton *button = FindButton(level);
    if (!button)
        return;
    button->SetDifficulty(difficulty);
    if (!LevelButtonABTest())
        return;
    button->SetFlagsActive(true);
    button->ShowBaseCover(false);
    button->ShowPfxFlagVFX(false);
    // A level that has been played no longer shows the icon of its difficulty.
    if (button->ButtonState() == LevelButton::LevelButtonState::Played)
        button->EnableDifficultyIconAbTest(false);
}

void IslandDefault::AddLevelDots(int32_t levelIndex, int32_t levelId) {
    // A button may have no dots. Using find instead of the index operator avoids adding an empty
    // group for it.
    const auto group = levelDotDictionary.find(levelIndex);
    if (group == levelDotDictionary.end())
        return;
    const Vector3 scale = Vector3::One * ObjectScale(islandData->levelDotsScaleX) * displayConfig.mapObjectsScaleOffset;
    for (const MapPlaceholder &place : group->second) {
        IslandDot &dot = Require(dotPool.Get(*dotTemplate)->GetComponent<IslandDot>(), "dot");
        // A dot from the pool may have served on another page, so its old state is cleared before
        // it gets new data.
        dot.Reset();
        dot.SetIslandObjectData(place.id, CalculateMapPosition(place.x, place.y, dot.Position().z), scale, place.angle);
        // Invisible dots are named by id in a list of their own. They still join dotList and
        // islandPath, so they shape the road like the others.
        const bool isInvisible = std::ranges::count(islandData->invisibleLevelDots, place.id, &MapPlaceholder::id) > 0;
        dot.SetDotData(levelId, IslandDot::IslandDotState::Off, isInvisible);
        dotList.emplace_back(&dot);
        islandPath.emplace_back(&dot);
        dot.SetActive(true);
    }
}

void IslandDefault::PlaceClouds() {
    // With episode 4 unlocked, page 5 is covered and page 4 is clear. An island that is just being
    // unlocked already counts as reached, so its flag has to cover it until UnlockFlow parts the
    // clouds.
    const bool isAhead = LevelProgression().GetModel(WorldType::DEFAULT)->UnlockedEpisode() < Id();
    PlayClouds(isUnlockingIsland || isAhead ? Covered : Cleared);
}

void IslandDefault::PlayClouds(CloudClip clip) {
    // The names come from data and may be fewer than the clips in the enum: with two names,
    // Cleared has index 2 and nothing is played.
    if (stageUnlockAnimation && clip < stageUnlockAnims.size() && stageUnlockAnimation->Play(stageUnlockAnims[clip]))
        stageUnlockAnimation->Sample();
}

void IslandDefault::PlaceThemeParticleEffects() {
    // The flag is not reset by Clean, so the particles outlive a change of page and are not loaded
    // again.
    if (const ServiceRef<IThemeService> themes; themes && !hudParticlesCreated)
        themes->LoadThemeDataContainer<MapHUDThemeData>(Delegate(this, &IslandDefault::OnThemeLoaded));
}

void IslandDefault::OnThemeLoaded(MapHUDThemeData *theme) {
    // Several pages may have asked before the first theme arrived, so the flag is tested and set
    // in one step and just one answer creates particles. A theme without particles leaves it
    // unset, and a later page asks again.
    if (theme && theme->mapHUDParticles && !std::exchange(hudParticlesCreated, true))
        Instantiate(theme->mapHUDParticles, particleSystemTopTransform.Get());
}

// Draws what stands lower on the page in front: it comes later among the siblings.
void IslandDefault::SortIslandPathByYPosition() {
    // Sorts a separate list, so that islandPath keeps the order of the road.
    std::vector<Transform *> sorted;
    for (const Ref<IslandObject> &object : islandPath) {
        if (object)
            sorted.push_back(object->GetTransform());
    }
    // The list rises by y and is walked from its end: heights 3, 1 and 2 are sorted to 1, 2, 3 and
    // moved last as 3, 2, 1, which leaves the object at height 1 in front. At equal heights, the
    // one earlier on the path ends up in front.
    std::ranges::stable_sort(sorted, {}, [](const Transform *each) { return each->Position().y; });
    for (auto each = sorted.rbegin(); each != sorted.rend(); ++each)
        (*each)->SetAsLastSibling();
}

// --- The player's progress ---

// Shows on dots and buttons how far the player has come. What a win has changed is left for LevelUp to show.
Routine IslandDefault::AddUserDataToIslandObjects() {
    using enum IslandDot::IslandDotState;
    // Unlike UnlockedLevel, this steps back for isLevelingUp alone. After a win that raises
    // progress to 25, the dots up to 24 are lit, and those for 25 stay dark.
    const int32_t reached = LevelProgression().UnlockedLevel() - (isLevelingUp ? 1 : 0);
    for (const Ref<IslandDot> &dot : dotList)
        dot->ChangeState(dot->ButtonID() <= reached ? On : Off);
    for (const Ref<LevelButton> &button : buttonList)
        ShowProgressOn(*button);

    airShip->Reset();
    LevelButton *target = FindButton(UnlockedLevel());
    // On a new island, the level one step back belongs to the page before. If 41 is the first
    // level here, UnlockedLevel gives 40, which has no button, and 41 is taken instead.
    if (!target && isUnlockingIsland)
        target = FindButton(UnlockedLevel() + 1);
    if (target) {
        LevelButton *next = isLevelingUp ? FindButton(reached + 1) : nullptr;
        // After a win the airship waits at the start of the route to the next button, from where
        // it will fly. The call to front requires that this route is not empty.
        MoorAirship(next ? *RouteTo(*next).front() : *target);
        // An island that is being unlocked is not zoomed here, because its clouds have yet to
        // part.
        if (!isUnlockingIsland)
            co_await ZoomToObject(airShip, TimeSpan());
    }
    co_await Yielders::YieldNull();
}

void IslandDefault::ShowProgressOn(LevelButton &button) const {
    using enum LevelButton::LevelButtonState;
    const int32_t level = button.LevelNum();
    const int32_t unlocked = UnlockedLevel();
    // With progress at 25 and isLevelingUp set but no flight awaited, 25 stays locked, and 24
    // counts as played with 0 stars. Without the flags, 25 is available and 24 shows its stars.
    if (level > unlocked || (level == unlocked && isLevelingUp))
        return button.SetData(level, 0, Locked);
    const bool isJustWon = isLevelingUp && level == unlocked - 1;
    button.SetData(level, isJustWon ? 0 : LevelProgression().Levels()[level].Stars(),
                   level == unlocked ? Available : Played);
}

Vector3 IslandDefault::MooringAt(const IslandObject &object) const {
    const auto *button = dynamic_cast<const LevelButton *>(&object);
    const Transform *anchor = button ? button->CenterAnchor() : nullptr;
    Vector3 place = object.Position();
    if (anchor) {
        const Vector3 beside = anchor->LocalPosition() + Vector3(displayConfig.airshipPosOffsetX, 0, 0);
        // The anchor lies deeper in the button's hierarchy, so the point goes from the space of
        // the anchor's parent to the world and back into that of the button's parent. The offset
        // is added before this and so scales with the button.
        place = button->GetTransform()->Parent()->InverseTransformPoint(anchor->Parent()->TransformPoint(beside));
    }
    // The airship keeps its own z, whatever it is moored to.
    return {place.x, place.y, airShip->Position().z};
}

void IslandDefault::MoorAirship(const IslandObject &object) {
    // Starts from the scale of the buttons, so that the airship stays in proportion to them on
    // each layout.
    const float scale = ObjectScale(islandData->levelButtonsScaleX) * displayConfig.airshipScaleOffset;
    airShip->SetIslandObjectData(0, MooringAt(object), Vector3::One * scale, 0);
    airShip->SetActive(true);
}

// --- Background during levels ---

void IslandDefault::OnLoadLevel() {
    isInLevel = true;
    SetBackgroundSprite();
    // A level can start while no layout is loaded, hence the check for null.
    SetBlurOn(islandData ? islandData->blurFactor : 0, Color::White);
    if (Type() == WorldType::DEFAULT)
        FrameIslandInLevel();
}

void IslandDefault::OnUnloadLevel() { isInLevel = false; }

void IslandDefault::FrameIslandInLevel() {
    // At an orthographic size of 10 this gives a scale of 1 in portrait and 1.5 in landscape.
    islandTargetScale =
        worldCamera->OrthographicSize() * 0.1f * (ServiceRef<IScreenManager>()->IsLandscape() ? 1.5f : 1);
    // The fixed shift of 2.5 applies only if the configuration has no vertical offset of its own.
    islandTargetPosition = {0, displayConfig.islandPositionOffset.y == 0 ? 2.5f : 0, 0};
    // Reads the two targets set above, so it has to come last. With frame set to true, it would
    // replace the scale by the one that shows the whole island.
    RepositionIsland(false, false, 1);
}

// Shows the picture of the harvest festival while the player is at one of its levels.
void IslandDefault::SetBackgroundSprite() {
    using Harvest = IHarvestSeasonMainQuestModel;
    const ServiceRef<IQuestModelManager> quests;
    const Harvest *harvest = quests ? quests->GetFirstActiveQuest<Harvest>() : nullptr;
    // The picture is changed only if a harvest quest is active, its task is to play a level, this
    // is the right level, and a picture is named. In other cases the island's own picture stays as
    // the background.
    if (!harvest || harvest->CurrentTaskState() != Harvest::TaskState::PlayLevel || !harvest->IsInCorrectLevel() ||
        harvest->BackgroundSpriteKey().empty())
        return;
    const auto show = [this](const Ref<Sprite> &picture) {
        // The picture may arrive later, so both it and the island's renderer are checked at that
        // time.
        if (!picture || !islandSprite)
            return;
        islandSprite->SetSprite(picture.Get());
        // Makes the next LoadLayoutData bring the island's own picture back.
        OverrideMapLayoutLoaded(false);
    };
    const ServiceRef<ISpriteService> sprites;
    if (const auto load = sprites->TryLoadSprite(sprites->GetSpriteReference(harvest->BackgroundSpriteKey()), false))
        load->WithValue({this, show});
}

void IslandDefault::Describe(TypeDescription<IslandDefault> type) {
    using Self = IslandDefault;
    // Fields that are not listed get their values elsewhere: refocusDelay, for example, comes from
    // the island configuration.
    type.Base<BaseLevelIsland>()
        .Fields<&Self::loopingCloudMananger, &Self::defaultIslandSprite, &Self::airShipTemplate,
                &Self::landingPadTemplate, &Self::dotTemplate, &Self::dotPoolSize, &Self::stageUnlockAnimation,
                &Self::stageUnlockAnims, &Self::airshipSoundDefinition, &Self::episodeCompleteSoundDefinition,
                &Self::particleSystemTopTransform, &Self::airshipFlightTime, &Self::islandUnlockZoomOutTime,
                &Self::islandUnlockFramedZoomOutTime, &Self::islandUnlockCloudDelayTime,
                &Self::islandUnlockCloudFadeTime, &Self::islandCanvasShowDelay, &Self::islandCanvasUnlockFxDelay,
                &Self::islandCenterPosition, &Self::dragSpeedCoef, &Self::dragReferenceHeight, &Self::zoomSpeedCoef>()
        .Methods<&Self::IslandZoom, &Self::IslandRelease>();
}
DESCRIBED_TYPE(IslandDefault, "Tarrowby.IslandDefault")

}
