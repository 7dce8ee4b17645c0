/*
 * Holds the sprites, colours, text keys and scene objects that a theme can supply for the title
 * screen, the map HUD, the campaign badge, the welcome screen and the daily features. ThemeService
 * loads a container from the bundle that the theme's FeatureDataMap names for its type, and
 * answers with null if there is none. Two types add a lookup to their fields:
 * WelcomeScreenThemeData finds an entry by its variant, and DailySpinnerThemeData inherits a map
 * from enumeration values to sprites.
 */
#pragma once

#include "Game/Themes/ThemeData.h"

// What a theme changes outside the levels: the title, the map, and what greets the player there.
namespace Tarrowby {

// ThemeService loads this container ahead of any request, as soon as all of the theme's bundles
// have come, if FeatureDataMap has an entry for it.
class TitleScreenThemeData final : public DataAsset {
public:
    Ref<SceneObject> BackgroundTemplate;

    static void Describe(TypeDescription<TitleScreenThemeData> type);
};

class MapHUDThemeData final : public DataAsset {
public:
    enum class Template : int32_t { MapHUDTopper, MapHUDBottom };

    Ref<SceneObject> mapHUDTopper;
    Ref<SceneObject> mapHUDBottom;
    Ref<SceneObject> mapHUDParticles;
    Ref<Texture> mapHUDParticleTexture1;
    Ref<Texture> mapHUDParticleTexture2;
    Ref<Texture> mapHUDParticleTexture3;

    static void Describe(TypeDescription<MapHUDThemeData> type);
};

// The badge of campaigns.
class CRMThemeData final : public DataAsset {
public:
    Ref<Sprite> CRMBadgeSprite;
    Color TextOutlineColor;
    float TextY = 0;

    static void Describe(TypeDescription<CRMThemeData> type);
};

class WelcomeScreenThemeData final : public DataAsset {
public:
    struct CollectionEventData {
        // The key that GetEventData compares, letter for letter. With entries "a", "b" and "a", a
        // search for "a" finds the first one, and the third is never reached.
        std::string VariantReference;
        std::string TitleTextKey;
        Ref<Sprite> BackgroundSprite;
        Ref<Sprite> FeaturedSprite;
        std::string FeaturedTextKey;
        static void Describe(TypeDescription<CollectionEventData> type);
    };

    std::vector<CollectionEventData> collectionEventData;
    Ref<Sprite> PrizeShopEventBannerSprite;
    Ref<Sprite> PrizeShopFeaturedSprite;
    std::string PrizeShopTitleText;
    Ref<Sprite> FeaturedSprite;
    std::string FeaturedTitleTextKey;
    std::string FeaturedBodyTextKey;
    Ref<Sprite> RibbonSprite;
    Ref<Hostside::SpriteAtlas> spriteAtlas;

    // This method hides the type of the same name inside the class, so the type has to be written
    // with Hostside:: here.
    Hostside::SpriteAtlas *SpriteAtlas() const { return spriteAtlas.Get(); }
    // variantName is the block variant that is collected. If it has no entry, these functions return null or an empty
    // value.
    const CollectionEventData *GetEventData(std::string_view variantName) const {
        // The pointer leads into collectionEventData, so it must not be kept once that vector
        // changes or the container is gone.
        return FindThemeEntry(collectionEventData, variantName, &CollectionEventData::VariantReference);
    }
    std::string GetCollectionEventTitleTextKey(std::string_view variantName) const {
        return FieldOfEntry(GetEventData(variantName), &CollectionEventData::TitleTextKey);
    }
    Sprite *GetCollectionEventBackgroundSprite(std::string_view variantName) const {
        // Null can mean that no entry matches, or that the matching entry leaves its sprite out.
        return FieldOfEntry(GetEventData(variantName), &CollectionEventData::BackgroundSprite).Get();
    }
    Sprite *GetCollectionEventFeaturedSprite(std::string_view variantName) const {
        return FieldOfEntry(GetEventData(variantName), &CollectionEventData::FeaturedSprite).Get();
    }
    std::string GetCollectionEventFeaturedTextKey(std::string_view variantName) const {
        return FieldOfEntry(GetEventData(variantName), &CollectionEventData::FeaturedTextKey);
    }

    static void Describe(TypeDescription<WelcomeScreenThemeData> type);
};

class DailyRewardThemeData final : public DataAsset {
public:
    // A key that the theme leaves out stays an empty string.
    std::string themedTitleKey;
    std::string themedJuniorGoodMorningKey;
    std::string themedJuniorGoodAfternoonKey;
    std::string themedJuniorGoodEveningKey;
    std::string themedJuniorGoodNightKey;
    std::string themedJuniorWakeLateKey;
    std::string themedJuniorWakeEarlyKey;
    std::string themedJuniorMissedDayKey;
    std::string themedJuniorStartAgainKey;
    std::string themedJuniorKeptStreakKey;
    std::string themedJuniorCongratsKey;
    std::string themedJuniorSpecialStreakCongratsKey;
    std::string themedJuniorCollected1Key;
    std::string themedJuniorCollected2Key;
    Ref<Sprite> juniorChefSpriteIdle;
    Ref<Sprite> juniorChefSpriteSad;
    Ref<Sprite> juniorChefSpriteMixing;
    Ref<Sprite> juniorChefSpriteCelebrate;
    Ref<Sprite> topBackgroundSprite;
    Ref<Sprite> dailyPageBadgeSprite;
    Color baseRibbonColor;
    Ref<Sprite> leftRibbonSprite;
    Ref<Sprite> rightRibbonSprite;
    Color streakTextColor;
    Ref<Material> dayNumberTextOutlineMaterial;
    Ref<Material> daysWordTextOutlineMaterial;
    Color rewardGroupBackgroundColor;

    static void Describe(TypeDescription<DailyRewardThemeData> type);
};

enum class DailySpinnerSpriteId : int32_t {
    WedgeDark,
    WedgeLight,
    WedgeJackpot,
    CenterHub,
    WheelBacking,
    StarIconLeft,
    StarIconRight,
    StarIconCenter
};

// The base builds the map in OnLoaded. If an id is listed twice, the first sprite stays, and an id
// without a mapping is missing from Sprites(), so look it up with find.
class DailySpinnerThemeData final : public SpriteMapThemeData<DailySpinnerSpriteId> {
public:
    static void Describe(TypeDescription<DailySpinnerThemeData> type);
};

}
