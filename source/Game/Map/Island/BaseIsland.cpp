/*
 * Loads and shows one page of the map at a time: its layout, its picture and the templates of what
 * stands on it. Load() sets the id and runs LoadAssets(), which builds the factory once and then
 * gets the layout and the picture, unless mapLayoutLoaded says that the page is already there.
 * From then on, a routine prepares the picture again whenever the window needs more pixels.
 * Derived classes extend the virtual steps and work with islandData and islandFactory, which these
 * steps fill.
 */
#include "Game/Map/Island/BaseIsland.h"

#include "Game/Configuration/LevelMappingConfig.h"
#include "Game/Levels/AssetServiceExtensions.h"
#include "Game/Map/Island/IslandFactory.h"
#include "Game/Map/Island/IslandInput.h"
#include "Game/Map/Worlds/IIslandManager.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/UI/RegisteredUIComponent.h"

#include "Engine/Assets/Bundles/AssetBundleSettings.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Yielders.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Engine/UI/Screens/CanvasFactories.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Format.h"
#include "Hostside/Drawing/PreparedSprite.h"
#include "Hostside/Drawing/SpriteMask.h"
#include "Hostside/Drawing/SpriteRenderer.h"
#include "Hostside/Physics/BoxCollider.h"

namespace Tarrowby {

using namespace Norvex;

// How far ahead downloads reach: levels count from the page's last one, maps from the page's own
// number.
static constexpr int32_t levelsToPrefetch = 50;
static constexpr int32_t mapsToPrefetch = 5;

// Without a mapping, or without an entry for this bundle, the name stays as it is.
static std::string MappedBundle(const std::string &name) {
    const auto *mapping = Services::Config()->Get<IslandMappingConfig>();
    return mapping && mapping->mapBundleNameMapping.contains(name) ? mapping->mapBundleNameMapping.at(name) : name;
}

BaseIsland::BaseIsland() = default;
BaseIsland::~BaseIsland() = default;

ILevelProgressionManager &BaseIsland::LevelProgression() {
    return *ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
}

const IslandCanvasLayoutConfig &BaseIsland::IslandConfig() {
    return *Services::Config()->Get<IslandCanvasLayoutConfig>();
}

void BaseIsland::OnCreated() {
    AbstractWorld::OnCreated();
    GetTransform()->SetLocalScale(Vector3::One * initialIslandScale());
    GetTransform()->SetLocalPosition(Vector3::Zero);

    const SceneObject *tagged = SceneObject::FindWithTag("WorldCamera");
    worldCamera = tagged ? tagged->GetComponent<Camera>() : ICameraService::Main();
    if (!tagged)
        Services::GetLogger<BaseIsland>().Warn(
            "No WorldCamera found in scene. Please add one with the WorldCamera tag. Using MainCamera instead");

    UIComponentRegistry &registry = ServiceRef<IUserInterfaceService>()->ComponentRegistry();
    // Clears the key first, so that this island takes the place of one registered before it.
    registry.Unregister(ScreenOrientation::AutoRotation, UIComponentRegistryKey::Island);
    registry.Register(*this, ScreenOrientation::AutoRotation, UIComponentRegistryKey::Island);
}

// Starts KeepPictureSharp() again, since all routines have ended while another screen hid the map.
void BaseIsland::OnEnabled() {
    AbstractWorld::OnEnabled();
    // Before the first load there is no picture to watch. LoadLayoutData() starts the routine
    // itself at its end.
    if (mapLayoutLoaded)
        sharpening = StartRoutine(KeepPictureSharp());
}

void BaseIsland::SetId(int32_t value) {
    // Only a change of page makes the layout stale: going from 3 to 4, the next load fetches it;
    // setting 4 again keeps what is loaded.
    if (std::exchange(id, value) != value)
        mapLayoutLoaded = false;
}

int32_t BaseIsland::Type() const { return WorldType::DEFAULT; }

std::string BaseIsland::DisplayName() const {
    return islandData ? Services::Translation()->Translate("episode_name_" + ToText(id)) : std::string();
}

// With the default prefix, page 12 is "map12", unless the configuration maps that name to another
// bundle.
std::string BaseIsland::BundleOfPage(int32_t page) const { return MappedBundle(MapAssetBundlePrefix() + ToText(page)); }

void BaseIsland::LoadPreLevelSprite(const Delegate<void(const Ref<Sprite> &)> &onLoaded) {
    // The cast gives null for a world that isn't an island, which ends the same way as an island
    // without a layout: no load and no call.
    const auto *island = dynamic_cast<const BaseIsland *>(CurrentWorld::Get());
    if (const WeakReference *picture = island ? island->PreLevelSprite() : nullptr; picture && !picture->IsEmpty())
        Services::Asset()->Load<Sprite>(*picture)->WithValue(onLoaded);
}

// --- The scale ---

float BaseIsland::DefaultScale() const {
    const ServiceRef<IUserInterfaceService> screens;
    return screens && screens->ScreenManager().IsLandscape() ? displayConfig.islandScaleDefaultLandscape
                                                             : displayConfig.islandScaleDefaultPortrait;
}

float BaseIsland::initialIslandScale() const {
    // An island that isn't active in the scene gets the usual scale too, whatever its page.
    const bool isOtherPage = id != LevelProgression().UnlockedEpisode() && Host()->IsActiveInHierarchy();
    return isOtherPage ? CalculateFramedIslandScale() : DefaultScale();
}

float BaseIsland::CalculateFramedIslandScale() const {
    const Sprite *picture = islandSprite ? islandSprite->Sprite() : nullptr;
    if (!picture || !worldCamera)
        return DefaultScale();
    // The orthographic size is half the view's height. With a size of 5 on a screen of 1080 x
    // 1920, the view is 10 high and 5.625 wide. A picture of 11.25 x 10 then gets min(0.5, 1) =
    // 0.5: the tighter side decides.
    const float viewHeight = 2 * worldCamera->OrthographicSize();
    const float viewWidth = viewHeight * float(ScreenManager::Width()) / float(ScreenManager::Height());
    return std::min(viewWidth / picture->Area().width, viewHeight / picture->Area().height);
}

// --- Loading a page ---

Routine BaseIsland::Load(int32_t theId) {
    SetId(theId);
    co_await LoadAssets();
}

Routine BaseIsland::LoadAssets() {
    // The templates don't depend on the page, so the factory is kept when the page changes. It has
    // to exist before objects are placed.
    if (!islandFactory)
        co_await LoadFactoryData();
    co_await LoadLayoutData();
}

Routine BaseIsland::LoadFactoryData() {
    std::vector<std::pair<int32_t, AssetService::Loaded<SceneObject>>> loads;
    // Starts all loads before waiting for the first, so that they can run side by side.
    for (const Ref<IslandObjectFactoryDefinition> &definition : islandObjectDefinitions)
        loads.emplace_back(definition->Type(), Services::Asset()->Load<SceneObject>(definition->Template()));

    IslandFactory::Templates templates;
    for (const auto &[type, load] : loads) {
        co_await load;
        templates.emplace(type, load->Value());
    }
    islandFactory = std::make_unique<IslandFactory>(GetTransform(), islandObjectDefinitions, std::move(templates));
}

Routine BaseIsland::LoadLayoutData() {
    if (mapLayoutLoaded)
        co_return;
    // KeepPictureSharp() also calls LoadPicture(). If it went on here, two loads could set the
    // picture in turn, and the older could win.
    sharpening.Stop();
    co_await FindLayout();
    PostProcessLayoutData();
    co_await LoadPicture();
    // Set only now, so that a load which was broken off earlier starts afresh the next time.
    // islandData alone doesn't show that the page is complete, since it is set before the picture.
    mapLayoutLoaded = true;
    isMapVertical = islandData->verticalMap;
    DrawNeighboursAhead();
    sharpening = StartRoutine(KeepPictureSharp());
}

Routine BaseIsland::FindLayout() {
    // The page's own bundle comes first, then the default one. The first that holds a layout wins,
    // and each miss is logged.
    const std::string bundles[] = {MapAssetBundle(), MappedBundle(std::string(DEFAULT_LAYOUT_ASSET_BUNDLE))};
    for (const std::string &bundle : bundles) {
        const auto load = AssetServiceExtensions::LoadAssetInBundle<MapLayoutDefinition>(bundle);
        co_await load;
        if (load->Value()) {
            islandData = load->Value();
            co_return;
        }
        Services::GetLogger<BaseIsland>().Error("The bundle {0} has no map layout", bundle);
    }
    // Without any layout, shows an empty map, so that the player can at least play on from the HUD.
    emptyLayout = CreateAsset<MapLayoutDefinition>();
    // The name matters: BaseLevelIsland::RepositionIsland() lets an island with an empty name
    // float, while this one stays still.
    emptyLayout->mapName = "empty";
    // emptyLayout owns the asset and has to live as long as islandData points to it.
    islandData = emptyLayout.get();
}

// Loads and shows the page's picture. The previous page stays in view until that can be done without holding up a
// frame.
Routine BaseIsland::LoadPicture() {
    const auto load = AssetServiceExtensions::LoadAssetInBundle<Sprite>(MapAssetBundle());
    co_await load;
    if (!load->Value()) {
        Services::GetLogger<BaseIsland>().Error("The bundle {0} has no picture of its island", MapAssetBundle());
        ShowPicture(nullptr);
        co_return;
    }
    // Prepared for the closest zoom, so zooming in needs no new picture; only a larger window
    // does.
    const auto picture = std::make_shared<PreparedSprite>(*load->Value(), PixelsOfUnit());
    co_await picture;
    // The renderer gets the new sprite before preparedPicture lets go of the old one, so it never
    // shows a sprite whose holder has just been replaced.
    ShowPicture(picture->Get());
    preparedPicture = picture;
}

// How many pixels a unit takes at the closest zoom, in the orientation of the screen that needs more.
float BaseIsland::PixelsOfUnit() const {
    // The view's height covers the longer side when upright and the shorter one when wide. With
    // sides of 1080 and 1920, largest scales of 1.5 upright and 2 wide, a padding of 1 and a view
    // 10 high, this gives max(2880, 2160) / 10 = 288 pixels.
    const auto [shorter, longer] = std::minmax({float(ScreenManager::Width()), float(ScreenManager::Height())});
    const float upright = std::max(displayConfig.maxIslandScalePortrait, displayConfig.islandScaleDefaultPortrait);
    const float wide = std::max(displayConfig.maxIslandScaleLandscape, displayConfig.islandScaleDefaultLandscape);
    const float viewHeight = worldCamera ? 2 * worldCamera->OrthographicSize() : 1;
    return std::max(upright * longer, wide * shorter) * displayConfig.islandScalePadding / viewHeight;
}

// Loads the picture again, with more pixels, if the window grows.
Routine BaseIsland::KeepPictureSharp() {
    // Ends at once if no picture has ever been prepared, as there is nothing to compare with the
    // window.
    while (preparedPicture) {
        co_await WaitUntil([this] { return !preparedPicture->IsSharpAt(PixelsOfUnit()); });
        co_await LoadPicture();
    }
}

void BaseIsland::ShowPicture(Sprite *picture) {
    islandSprite->SetSprite(picture);
    // The size is read after the sprite has been set, so the collider follows the new picture.
    // Collider and mask are optional, the renderer isn't.
    if (islandCollider)
        islandCollider->SetSize({islandSprite->Size().x, islandSprite->Size().y, 0});
    if (islandMask)
        islandMask->SetSprite(picture);
}

// Draws the pictures of the neighbouring pages into files: in memory, each would take up to 30 MB.
void BaseIsland::DrawNeighboursAhead() const {
    for (const int32_t page : {id + 1, id - 1}) {
        // Neighbours outside the player's episodes are left out, and so are those whose bundle
        // isn't available yet: this must not start a download.
        const bool exists = page >= LevelProgression().MinEpisode() && page <= LevelProgression().MaxEpisode();
        if (!exists || !Services::Asset()->IsBundleAvailable(BundleOfPage(page)))
            continue;
        // Nobody waits for this load. The callback holds the number of pixels by value and doesn't
        // touch the island, which may be gone by then.
        AssetServiceExtensions::LoadAssetInBundle<Sprite>(BundleOfPage(page))
            ->WithValue([pixels = PixelsOfUnit()](const Ref<Sprite> &picture) {
                if (picture)
                    PreparedSprite::DrawAhead(*picture, pixels);
            });
    }
}

// --- Downloads ---

void BaseIsland::DownloadFutureLevels() const {
    if (levelNumbers.empty())
        return;
    const ILevelProgression &progression = LevelProgression();
    // If the page ends with level 40 and the highest level is 70, this is min(90, 70) = 70, so
    // levels 41 to 70 are requested. In other worlds the limit of 50 levels stands alone.
    int32_t last = levelNumbers.back() + levelsToPrefetch;
    if (progression.Type() == WorldType::DEFAULT)
        last = std::min(last, progression.MaxLevel());
    for (int32_t level = levelNumbers.back() + 1; level <= last; ++level) {
        const std::string bundle = progression.GetLevelBundleMapping(level);
        // Stops at the first level that doesn't exist yet, as in an unfinished last episode: it is neither listed nor
        // on the device. A listed level may still have to be downloaded.
        const bool isListed = bundle != LevelBundleUtil::GetDefaultName(level);
        if (bundle.empty() || !(isListed || AssetServiceExtensions::LevelBundleExists(bundle)))
            return;
        Services::Asset()->FireAndForgetBundleDownload(bundle);
    }
}

void BaseIsland::DownloadFutureMaps() const {
    if (LevelProgression().Type() != WorldType::DEFAULT)
        return;
    // On page 3 with 6 as the last episode, this requests pages 4 to 6; with 20 as the last, pages
    // 4 to 8.
    for (int32_t page = id + 1; page <= std::min(id + mapsToPrefetch, LevelProgression().MaxEpisode()); ++page)
        Services::Asset()->FireAndForgetBundleDownload(MapAssetBundlePrefix() + ToText(page));
}

Routine BaseIsland::EnterFlow() { co_await Yielders::YieldNull(); }
Routine BaseIsland::AnimateCompleteLevel() { co_await Yielders::YieldNull(); }
Routine BaseIsland::UnlockFlow() { co_await Yielders::YieldNull(); }

void BaseIsland::Describe(TypeDescription<BaseIsland> type) {
    type.Base<AbstractWorld>()
        .Fields<&BaseIsland::islandObjectDefinitions, &BaseIsland::popupOverrideGroup, &BaseIsland::displayConfig,
                &BaseIsland::islandSprite, &BaseIsland::islandMask, &BaseIsland::zoomListener,
                &BaseIsland::releaseListener, &BaseIsland::islandCollider>();
}
DESCRIBED_TYPE(BaseIsland, "Tarrowby.BaseIsland")

}
