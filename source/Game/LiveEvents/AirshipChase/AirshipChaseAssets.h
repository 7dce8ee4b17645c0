#pragma once

#include "Game/EventKit/Components/FeaturePreWarmer.h"
#include "Game/UI/Templates/BatchAssetLoaders.h"

#include "Hostside/Drawing/Sprite.h"

#include <map>

namespace Tarrowby {

// The airship race's pictures, in a day and a night version. Only those of the running version are loaded, before the
// event is shown.
class AirshipChaseAssets final : public DataAsset {
public:
    struct SpriteTableItem {
        WeakReference dayBackgroundSprite;
        WeakReference nightBackgroundSprite;

        static void Describe(TypeDescription<SpriteTableItem> type);
    };

    Ref<Sprite> LoadedBadgeBackgroundSprite;
    Ref<Sprite> LoadedStartPopupBackgroundSprite;
    Ref<Sprite> LoadedMainPopupUpperSprite;
    Ref<Sprite> LoadedMainPopupInfoSeparatorSprite;
    Ref<Sprite> LoadedMainPopupSkyBackgroundSprite;
    Ref<Sprite> InfoPopupFirstTipSprite;
    Sprite *LoadedWelcomeBannerBackgroundSprite() const { return loadedWelcomeBannerBackgroundSprite.Get(); }
    Sprite *LoadedWelcomeBannerCarouselBackgroundSprite() const {
        return loadedWelcomeBannerCarouselBackgroundSprite.Get();
    }
    bool shouldUseNightColors = false;

    static void Describe(TypeDescription<AirshipChaseAssets> type);

private:
    friend class AirshipChasePreWarmAssetsStep;

    SpriteTableItem badgeBackgroundSprite;
    // Used if enableStandardBadgeViewOverrides is set.
    SpriteTableItem badgeBackgroundSpriteOverride;
    SpriteTableItem startPopupBackgroundSprite;
    SpriteTableItem mainPopupUpperSprite;
    SpriteTableItem mainPopupInfoSeparatorSprite;
    SpriteTableItem mainPopupSkyBackgroundSprite;
    SpriteTableItem welcomeBannerBackgroundSprite;
    SpriteTableItem welcomeBannerCarouselBackgroundSprite;
    SpriteTableItem infoPopupFirstTipSprite;

    Ref<Sprite> loadedWelcomeBannerBackgroundSprite;
    Ref<Sprite> loadedWelcomeBannerCarouselBackgroundSprite;
};

class AirshipChasePreWarmAssetsStep final : public ScriptablePreWarmStep {
public:
    void Initialize(Norvex::IEventModel *eventModel) override;
    void PreWarm(Action done) override;

    static void Describe(TypeDescription<AirshipChasePreWarmAssetsStep> type);

private:
    Ref<AirshipChaseAssets> airshipChaseAssets;
    std::unique_ptr<BatchAssetLoader<Sprite>> batchAssetLoader;
};

// The picture of each airship in a race. If an airship is listed several times, the first entry counts.
class AirshipChasePlayerAirshipSpriteTable final : public DataAsset {
public:
    struct TableItem {
        std::string AirshipId;
        WeakReference airshipSpriteReference;

        static void Describe(TypeDescription<TableItem> type);
    };

    // The airship's picture; empty for an unknown id.
    WeakReference GetSpriteWeakReference(std::string_view airshipId);

    static void Describe(TypeDescription<AirshipChasePlayerAirshipSpriteTable> type);

private:
    std::vector<TableItem> airshipOptions;
    std::map<std::string, WeakReference, std::less<>> spriteWeakReferencePerAirshipId;
};

}
