#pragma once

#include "Game/Map/IslandCanvasLayoutConfig.h"
#include "Game/Map/MapLayoutDefinition.h"
#include "Game/Map/Worlds/IWorld.h"

namespace Hostside {
class BoxCollider;
class Camera;
class PreparedSprite;
class Sprite;
class SpriteMask;
class SpriteRenderer;
}
namespace Norvex {
class PopupOverrideGroup;
}

namespace Tarrowby {

class ILevelProgressionManager;
class IslandFactory;
class IslandObjectFactoryDefinition;
class IslandReleaseListener;
class IslandZoomListener;

// A world that is a floating island. Each page is a bundle with a layout and a picture (see content/map/README.md), and
// what stands on it comes from the island's factory.
class BaseIsland : public AbstractWorld {
public:
    // The layout of this bundle stands in for a missing one.
    static constexpr std::string_view DEFAULT_LAYOUT_ASSET_BUNDLE = "map0";

    BaseIsland();
    ~BaseIsland() override;

    int32_t Id() const override { return id; }
    void SetId(int32_t value) override;
    int32_t Type() const override;
    // Empty until the page's layout has been loaded.
    std::string DisplayName() const override;

    virtual std::string MapAssetBundlePrefix() const { return "map"; }
    std::string MapAssetBundle() const { return BundleOfPage(id); }
    // Null until islandData, the page's layout, is set.
    const WeakReference *PreLevelSprite() const { return islandData ? &islandData->preLevelSprite : nullptr; }
    // Loads the sprite of the island that the map shows. Doesn't call back if there is none.
    static void LoadPreLevelSprite(const Delegate<void(const Ref<Sprite> &)> &onLoaded);
    Norvex::PopupOverrideGroup *PopupOverrideGroup() const { return popupOverrideGroup.Get(); }

    // The usual scale for the page that the player has reached; every other page is shown whole.
    float initialIslandScale() const;
    // The scale at which the whole picture just fits into the view.
    float CalculateFramedIslandScale() const;

    Routine Load(int32_t theId) override;
    // Sets whether the next load of the same page keeps its layout and picture.
    void OverrideMapLayoutLoaded(bool isLoaded) { mapLayoutLoaded = isLoaded; }

    // Derived classes override these with animations. Here, they only take a frame.
    Routine EnterFlow() override;
    virtual Routine AnimateCompleteLevel();
    virtual Routine UnlockFlow();

    static void Describe(TypeDescription<BaseIsland> type);

protected:
    static ILevelProgressionManager &LevelProgression();
    static const IslandCanvasLayoutConfig &IslandConfig();

    void OnCreated() override;
    void OnEnabled() override;

    virtual Routine LoadAssets();
    virtual Routine LoadFactoryData();
    virtual Routine LoadLayoutData();
    virtual void PostProcessLayoutData() {}
    void ShowPicture(Sprite *picture);

    // These start downloads, but don't wait for them.
    void DownloadFutureLevels() const;
    void DownloadFutureMaps() const;

    Ref<SpriteRenderer> islandSprite;
    Ref<SpriteMask> islandMask;
    Ref<IslandZoomListener> zoomListener;
    Ref<IslandReleaseListener> releaseListener;
    // As large as the picture.
    Ref<BoxCollider> islandCollider;

    Ref<Camera> worldCamera;
    IslandCanvasLayoutConfig::IslandDisplayConfig displayConfig;
    // Both are null until the first load has got them.
    std::unique_ptr<IslandFactory> islandFactory;
    Ref<MapLayoutDefinition> islandData;
    std::vector<int32_t> levelNumbers;
    bool isMapVertical = false;

private:
    std::string BundleOfPage(int32_t page) const;
    float DefaultScale() const;
    Routine FindLayout();
    Routine LoadPicture();
    // The largest number of screen pixels that a unit of the island can cover, at the closest zoom.
    float PixelsOfUnit() const;
    Routine KeepPictureSharp();
    void DrawNeighboursAhead() const;

    // One for each type of object.
    std::vector<Ref<IslandObjectFactoryDefinition>> islandObjectDefinitions;
    Ref<Norvex::PopupOverrideGroup> popupOverrideGroup;

    int32_t id = 0;
    bool mapLayoutLoaded = false;
    Owned<MapLayoutDefinition> emptyLayout;
    // The picture of the page that is shown.
    std::shared_ptr<PreparedSprite> preparedPicture;
    Routine sharpening;
};

}
