/*
 * Puts level buttons on an island's page and moves the island under the camera. Load() clears the
 * old page, lets BaseIsland load the new one, places the buttons and then gives them the player's
 * progress. Panning and zooming don't move the camera: they change islandTargetPosition and
 * islandTargetScale, and RepositionIsland() turns these into the transform's position and scale.
 * The scale limits depend on the screen's orientation, so a turn of the screen carries the zoom
 * over from one range to the other.
 */
#include "Game/Map/Island/BaseLevelIsland.h"

#include "Game/Events/LevelFlowEvents.h"
#include "Game/Levels/LevelStateManager.h"
#include "Game/Levels/Sources/IslandLevels.h"
#include "Game/Map/AmbientMotion.h"
#include "Game/Map/Island/IslandFactory.h"
#include "Game/Map/Objects/IslandDot.h"
#include "Game/Map/Objects/LevelButton.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/LevelUtil.h"
#include "Game/Player/Levels.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Services/Yielders.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Drawing/SpriteRenderer.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

using namespace Norvex;

// Turns the layout's map size into units: a mapWidth of 2000 spans 20 units.
static constexpr float unitsPerPixel = 0.01f;

static bool IsScreenUpright() {
    const ServiceRef<IUserInterfaceService> screens;
    // Without the user interface service, the screen counts as landscape.
    return screens && screens->ScreenManager().IsPortrait();
}

void BaseLevelIsland::OnCreated() {
    BaseIsland::OnCreated();
    const auto events = Services::Event();
    events->AddEventHandler<EnteringLevel>(Action(this, [this] { OnEnteringLevel(); }));
    events->AddEventHandler<ScreenOrientationChangeEvent>(this, &BaseLevelIsland::OnOrientationChange);
    events->AddEventHandler<ScreenResolutionChangeEvent>(this, &BaseLevelIsland::OnResolutionChange);
    // LoadLevels() uses this without a check, so the component has to sit on the same object.
    islandLevels = GetComponent<IslandLevels>();
}

// The objects on the island aren't returned to their pools, since they are destroyed with it.
void BaseLevelIsland::OnDestroyed() {
    BaseIsland::OnDestroyed();
    UnbindComponents();
}

int32_t BaseLevelIsland::UnlockedLevel() const { return LevelProgression().UnlockedLevel(); }

// --- Loading a page ---

Routine BaseLevelIsland::Load(int32_t theId) {
    // Has to come before the load, while the old buttons can still go back to their pool. On the
    // first load there is no factory yet, but no buttons either, so Clean() doesn't touch it.
    Clean();
    co_await BaseIsland::Load(theId);
    PlaceIslandObjects();
    // Clean() has already done this, but with the old page's picture. A page that is shown whole
    // needs the size of its own.
    RecalculateDefaults();
    RepositionIsland(true, false, 1);
    // Comes last because it walks over the buttons that PlaceIslandObjects() has made. Until then,
    // they show as locked.
    co_await AddUserDataToIslandObjects();
}

Routine BaseLevelIsland::LoadAssets() {
    co_await BaseIsland::LoadAssets();
    // In the default world, a page beyond the player's episode has no level to play, so none is
    // loaded for it.
    const bool isLocked =
        LevelProgression().Type() == WorldType::DEFAULT && LevelProgression().UnlockedEpisode() < Id();
    if (isLocked)
        co_await Yielders::YieldNull();
    else
        co_await LoadLevels();
}

Routine BaseLevelIsland::LoadLevels() { co_await islandLevels->LoadLevel(LevelProgression().UnlockedLevel()); }

void BaseLevelIsland::PopulateLevelLists() {
    levelNumbers.clear();
    // The range includes its last level: 21 to 40 gives 20 numbers. DownloadFutureLevels() counts
    // on from the last of them.
    for (auto [level, last] = LevelUtil::GetEpisodeLevelRange(Id()); level <= last; ++level)
        levelNumbers.push_back(level);
}

void BaseLevelIsland::OnEnteringLevel(bool refresh) {
    // A refresh keeps the buttons and the path as they are.
    if (!refresh)
        Clean();
}

void BaseLevelIsland::Clean() {
    RecalculateDefaults();
    islandTargetPosition = islandPositionDelta = Vector3::Zero;
    islandPath.clear();
    // Empties the list before the buttons are given back, so that buttonList never holds a pooled
    // one. References to buttons that are gone are skipped.
    for (const Ref<LevelButton> &button : std::exchange(buttonList, {})) {
        if (!button)
            continue;
        button->Reset();
        islandFactory->ReleaseToPool(*button);
    }
    UnbindComponents();
}

// --- What stands on the island ---

Vector3 BaseLevelIsland::CalculateMapPosition(float x, float y, float z) const {
    // The layout gives places as parts of the map, with y pointing down; here, the origin is the
    // centre and y points up. On a map of 2000 x 1000, the place (0.75, 0.25) becomes (5, 2.5).
    return {(x - 0.5f) * islandData->mapWidth * unitsPerPixel, (0.5f - y) * islandData->mapHeight * unitsPerPixel, z};
}

SceneObject *BaseLevelIsland::AllocateMapTemplateObject(SceneObject &prototype) {
    SceneObject *object = Instantiate(&prototype, GetTransform());
    // The copy stays hidden until the caller activates it.
    object->SetActive(false);
    return object;
}

void BaseLevelIsland::PlaceIslandObjects() {
    // Only the path is cleared here. buttonList has to be empty already, as Clean() leaves it, or
    // the buttons of two calls would pile up in it.
    islandPath.clear();
    PlaceButtons();
    BindComponents();
}

// Creates the page's level buttons. Here, the id of each placeholder is the number of its level.
void BaseLevelIsland::PlaceButtons() {
    const std::vector<MapPlaceholder> &places = islandData->levelButtons;
    // The shorter list decides: 25 places and 20 levels give 20 buttons. The level number at an
    // index only tells whether its place is used; the button gets its number from the place.
    for (size_t i = 0; i < std::min(places.size(), LevelNumbers().size()); ++i) {
        if (LevelNumbers()[i] <= 0)
            continue;
        IslandObject *object =
            CreateButton(places[i].id, places[i], places[i].angle, 1 / islandData->levelButtonsScaleX);
        // An object that isn't a level button would never be released by Clean(), as it is in no
        // list, so it goes back to the pool at once.
        if (auto *button = dynamic_cast<LevelButton *>(object))
            AddButton(*button, places[i].id);
        else if (object)
            islandFactory->ReleaseToPool(*object);
    }
}

IslandObject *BaseLevelIsland::CreateButton(int32_t level, const MapPlaceholder &place, float angle, float scale) {
    const auto data = std::make_shared<IslandLevelButtonData>();
    data->LevelID = level;
    data->TransformData.Position = CalculateMapPosition(place.x, place.y, 0);
    data->TransformData.Rotation = {0, 0, angle};
    data->TransformData.Scale = Vector3::One * scale;
    return islandFactory->Create(data);
}

void BaseLevelIsland::AddButton(LevelButton &button, int32_t level) {
    // Locked and without stars until AddUserDataToIslandObjects() sets the real state.
    button.SetData(level, 0, LevelButton::LevelButtonState::Locked);
    buttonList.emplace_back(&button);
    islandPath.emplace_back(&button);
}

LevelButton *BaseLevelIsland::FindButton(int32_t level) const {
    // Gives the first match, or null if the page has no button for this level.
    const auto found = std::ranges::find_if(
        buttonList, [level](const Ref<LevelButton> &button) { return button && button->LevelNum() == level; });
    return found != buttonList.end() ? found->Get() : nullptr;
}

LevelButton *BaseLevelIsland::ButtonAt(int32_t levelIndex) const {
    for (const Ref<LevelButton> &button : buttonList) {
        // Counts only buttons that still exist, since a null one ends the test before the index
        // goes down. With a button, a null and a button, index 1 gives the last. An index that is
        // negative or too large gives null.
        if (button && levelIndex-- == 0)
            return button.Get();
    }
    return nullptr;
}

Routine BaseLevelIsland::AddUserDataToIslandObjects() {
    using enum LevelButton::LevelButtonState;
    using enum IslandDot::IslandDotState;
    const int32_t unlocked = UnlockedLevel();
    for (const Ref<IslandObject> &object : islandPath) {
        // With level 12 unlocked, the dots with ids up to 12 are on.
        if (auto *dot = dynamic_cast<IslandDot *>(object.Get()))
            dot->ChangeState(unlocked < dot->ButtonID() ? Off : On);
        auto *button = dynamic_cast<LevelButton *>(object.Get());
        if (!button)
            continue;
        const int32_t level = button->LevelNum();
        // With level 12 unlocked, 11 is Played, 12 is Available and 13 is Locked. Stars are looked
        // up only for levels that the player has reached.
        if (level > unlocked)
            button->SetData(level, 0, Locked);
        else
            button->SetData(level, LevelProgression().Levels()[level].Stars(), level == unlocked ? Available : Played);
    }
    co_await Yielders::YieldNull();
}

// --- Scale, pan and zoom ---

float BaseLevelIsland::minIslandScale() const {
    return IsScreenUpright() ? displayConfig.minIslandScalePortrait : displayConfig.minIslandScaleLandscape;
}
// Changes the limit of the present orientation only; the other keeps its own. SetMaxIslandScale()
// works the same way.
void BaseLevelIsland::SetMinIslandScale(float value) {
    (IsScreenUpright() ? displayConfig.minIslandScalePortrait : displayConfig.minIslandScaleLandscape) = value;
}
float BaseLevelIsland::maxIslandScale() const {
    return IsScreenUpright() ? displayConfig.maxIslandScalePortrait : displayConfig.maxIslandScaleLandscape;
}
void BaseLevelIsland::SetMaxIslandScale(float value) {
    (IsScreenUpright() ? displayConfig.maxIslandScalePortrait : displayConfig.maxIslandScaleLandscape) = value;
}

bool BaseLevelIsland::FramesAll() const { return IslandConfig().islandForceFrameAll && Type() == WorldType::DEFAULT; }

// Sets the target and the present scale together, so that no zoom is left pending between them.
void BaseLevelIsland::RecalculateDefaults() { islandTargetScale = islandScale = initialIslandScale(); }

Routine BaseLevelIsland::IslandPanToLevelPip(int32_t levelIndex, float seconds) {
    const LevelButton *button = ButtonAt(levelIndex);
    // The routine is null if the page has no such button, so a caller has to check it.
    return button ? IslandZoomToPosition(button->Position(), islandScale, TimeSpan::FromSeconds(seconds)) : nullptr;
}

Routine BaseLevelIsland::IslandPanToLevelPipSpeed(int32_t levelIndex, float speed) {
    const LevelButton *button = ButtonAt(levelIndex);
    return button ? IslandZoomToPosition(button->Position(), islandScale, speed) : nullptr;
}

Routine BaseLevelIsland::IslandZoomToPosition(Vector3 position, float zoomScale, float speed) {
    // Keeps the division below from getting a zero; the caller gets a null routine instead.
    if (speed <= 0)
        return nullptr;
    // Measured from the present target, without the depth: 6 units at a speed of 3 take 2 seconds.
    const float distance = Math::Distance(islandTargetPosition.XY(), position.XY());
    return IslandZoomToPosition(position, zoomScale, TimeSpan::FromSeconds(distance / speed));
}

Routine BaseLevelIsland::IslandZoomToPosition(Vector3 position, float zoomScale, TimeSpan duration) {
    const auto seconds = float(duration.TotalSeconds());
    // A jump on an island that is always framed fits the whole picture into the view and ignores
    // the position and the scale asked for.
    if (seconds <= 0 && FramesAll()) {
        RepositionIsland(false, true, 1);
        co_return;
    }
    const Vector3 startPosition = islandTargetPosition;
    const float startScale = islandScale;
    const float finalScale = zoomScale * worldCamera->OrthographicSize();
    // Uses unscaled time, so the movement keeps its pace when game time is slowed or stopped. The
    // step is added after the wait, with the new frame's time.
    for (float elapsed = 0;; elapsed += FrameTime::UnscaledDelta()) {
        // After 0.5 of 2 seconds, this is 0.25. At the end it is exactly 1, so the comparison
        // below holds and the last step lands on the target. A duration of zero gives 1 at once,
        // without a division.
        const float part = elapsed < seconds ? elapsed / seconds : 1;
        islandTargetScale = Math::Lerp(startScale, finalScale, part);
        islandTargetPosition = Math::Lerp(startPosition, position, part);
        RepositionIsland(true, false, 1);
        if (part == 1)
            co_return;
        co_await Yielders::YieldNull();
    }
}

// Applies the target position and scale to the transform. With frame, the target scale is first
// replaced by the one that fits the whole picture; with withLimits, the result is held within the
// orientation's range.
void BaseLevelIsland::RepositionIsland(bool withLimits, bool frame, float scaleOffset) {
    if (!islandData) {
        Services::GetLogger<BaseLevelIsland>().Warn("RepositionIsland called with null islandData");
        return;
    }
    if (frame)
        islandTargetScale = CalculateFramedIslandScale();
    // With limits of 1 and 2, a target of 3 becomes 2. The target itself keeps its 3. If the
    // limits cross, the minimum wins.
    islandScale =
        withLimits ? std::max(minIslandScale(), std::min(islandTargetScale, maxIslandScale())) : islandTargetScale;

    const float padding = Type() == WorldType::DEFAULT ? displayConfig.islandScalePadding : 1;
    const float scale = islandScale * padding * scaleOffset;
    // Moves the island the opposite way, so that the target point comes to rest at the parent's
    // origin, before the offset. At a scale of 1.5, the target (2, 1) gives (-3, -1.5).
    islandPositionDelta = -islandTargetPosition * scale;
    Vector3 position = islandPositionDelta + displayConfig.islandPositionOffset;
    // Also drops the offset's x, not just the pan.
    if (displayConfig.forceIslandCenterX)
        position.x = 0;
    GetTransform()->SetLocalScale(Vector3::One * scale);
    GetTransform()->SetLocalPosition(position);

    // Only the island of the rainbow run floats, or one without a name. It floats around the position that was just
    // set.
    if (!islandData->mapName.empty() && islandData->mapName.find("rainbow") == std::string::npos)
        return;
    SimpleFloatAnimation::SetAnimate(true);
    SimpleFloatAnimation::SetTransformPositionChanged(true);
    // This point can be reached in each frame of a zoom, so clouds that are already enabled aren't
    // populated again.
    if (!CloudManager::CloudsEnabled()) {
        CloudManager::PopulateClouds();
        CloudManager::SetAnimate(true);
    }
}

void BaseLevelIsland::OnOrientationChange() {
    const ServiceRef<MatchGame::ILevelManager> levelManager;
    const auto *level = levelManager ? levelManager->GetModule<LevelStateManager>() : nullptr;
    // While a level is loaded, or without a level manager, the scale stays as it was and only the
    // position and the transform are set anew.
    if (level && !level->IsLevelLoaded())
        CarryScaleOver();
    RepositionIsland(false, false, 1);
}

// Keeps the zoom when the screen is turned: moves the scale from the old orientation's range to the same part of the
// new one's.
void BaseLevelIsland::CarryScaleOver() {
    // The screen has already turned when this runs, so the old range is that of the other
    // orientation.
    const bool isUpright = IsScreenUpright();
    const float oldMin = isUpright ? displayConfig.minIslandScaleLandscape : displayConfig.minIslandScalePortrait;
    const float oldMax = isUpright ? displayConfig.maxIslandScaleLandscape : displayConfig.maxIslandScalePortrait;
    // A scale of 2 in an old range of 1 to 3 is the part 0.5; in a new range of 2 to 6, that gives
    // 4.
    const float part = Math::InverseLerp(oldMin, oldMax, islandScale);
    islandTargetScale = islandScale = Math::Lerp(minIslandScale(), maxIslandScale(), part);
}

// The blur is all in the material, so both arguments are ignored.
void BaseLevelIsland::SetBlurOn(float, Color) { UseCopyOf(blurMat.Get()); }
void BaseLevelIsland::SetBlurOff() { UseCopyOf(defaultMat.Get()); }

void BaseLevelIsland::UseCopyOf(Material *material) {
    islandSprite->SetSharedMaterial(material);
    // A null material is still passed to the renderer, but no copy is asked for.
    if (material)
        islandSprite->Material();
}

void BaseLevelIsland::Describe(TypeDescription<BaseLevelIsland> type) {
    type.Base<BaseIsland>()
        .Fields<&BaseLevelIsland::defaultMat, &BaseLevelIsland::blurMat, &BaseLevelIsland::islandScaleZoomedOut,
                &BaseLevelIsland::deltaPosLimit>();
}
DESCRIBED_TYPE(BaseLevelIsland, "Tarrowby.BaseLevelIsland")

}
