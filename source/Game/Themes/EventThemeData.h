/*
 * Holds the pictures, colours, templates and text keys that a theme supplies for live events, one
 * data asset class for each container. Most of the classes are plain data that their users read
 * directly. The collection container holds a list of entries, and its getters all go through one
 * lookup by variant name. Another chooses an opponent's airship from a pool, and one keeps its
 * sprites in a map keyed by an enum. Each class has a Describe, whose field list must be kept in
 * step with the fields here.
 */
#pragma once

#include "Game/Themes/ThemeData.h"

// What a theme changes in live events.
namespace Tarrowby {

class AirshipChaseOpponentAirshipPoolThemedData final : public DataAsset {
public:
    // The order matters, since a hash picks a key by its position. Adding, removing or moving keys
    // can give an opponent a different airship for the same hash.
    std::vector<std::string> opponentAirshipKeyPool;

    // The airship of an opponent: always the same one for a hash, and not the player's own unless there is no other.
    // Empty if the pool is empty.
    std::string GetAirshipKeyFromHash(std::string_view localPlayerAirshipId, uint32_t hash) const;

    static void Describe(TypeDescription<AirshipChaseOpponentAirshipPoolThemedData> type);
};

// Day and night backgrounds are separate fields. This class doesn't choose between them, so the
// user has to.
class AirshipChaseThemeData final : public DataAsset {
public:
    Ref<Sprite> infoPopupAirshipSprite;
    Ref<Sprite> startPopupAirshipSprite;
    Ref<Sprite> startPopupDayBackgroundSprite;
    Ref<Sprite> startPopupNightBackgroundSprite;
    Ref<SceneObject> startPopupVfxTemplate;
    Ref<SceneObject> progressPopupVfxTemplate;
    Ref<Sprite> upperDayBackgroundSprite;
    Ref<Sprite> upperNightBackgroundSprite;
    Ref<Sprite> chestSprite;

    static void Describe(TypeDescription<AirshipChaseThemeData> type);
};

class BakingThemeData final : public DataAsset {
public:
    Ref<Sprite> background;
    Ref<Hostside::SpriteAtlas> spriteAtlas;

    // Within the class this name hides the type SpriteAtlas, which is why the type is written with
    // its namespace. Returns null if no atlas is set.
    Hostside::SpriteAtlas *SpriteAtlas() const { return spriteAtlas.Get(); }
    static void Describe(TypeDescription<BakingThemeData> type);
};

class CollectionTimeThemeData final : public DataAsset {
public:
    struct EventData {
        // The key of the entry, compared with the variantName passed to the functions below.
        std::string VariantReference;
        Ref<Sprite> BlockSprite;
        Ref<Sprite> PopupBanner;
        std::string TitleTextKey;
        std::string IntroTextKey;
        Ref<Sprite> EmptyBlockSprite;
        Ref<Sprite> FullBlockSprite;
        static void Describe(TypeDescription<EventData> type);
    };

    // The field has the same name as its type, so the type needs its namespace here too.
    Ref<Hostside::SpriteAtlas> SpriteAtlas;
    std::vector<EventData> eventDataVariants;
    Ref<Sprite> PopupCharacter;
    Ref<Sprite> CanvasEffectBox;

    // variantName is the block variant that is collected. If it has no entry, these functions return null or an empty
    // value.
    const EventData *GetEventDataVariant(std::string_view variantName) const {
        return FindThemeEntry(eventDataVariants, variantName, &EventData::VariantReference);
    }
    // Tells only that there is an entry. Its sprites may still be unset, so GetBlockSprite can
    // return null even when this is true.
    bool HasVariant(std::string_view variantName) const { return GetEventDataVariant(variantName) != nullptr; }
    Sprite *GetBlockSprite(std::string_view variantName) const {
        // The result of the lookup is passed on unchecked. FieldOfEntry turns a missing entry into
        // an empty field, so a null sprite can mean either no entry or an entry without this
        // picture.
        return FieldOfEntry(GetEventDataVariant(variantName), &EventData::BlockSprite).Get();
    }
    Sprite *GetEmptyBlockSprite(std::string_view variantName) const {
        return FieldOfEntry(GetEventDataVariant(variantName), &EventData::EmptyBlockSprite).Get();
    }
    Sprite *GetFullBlockSprite(std::string_view variantName) const {
        return FieldOfEntry(GetEventDataVariant(variantName), &EventData::FullBlockSprite).Get();
    }
    Sprite *GetPopupBannerSprite(std::string_view variantName) const {
        return FieldOfEntry(GetEventDataVariant(variantName), &EventData::PopupBanner).Get();
    }
    // Returns a key for a text, not the text itself, and by value, so the caller's string doesn't
    // depend on this asset.
    std::string GetTitleTextKey(std::string_view variantName) const {
        return FieldOfEntry(GetEventDataVariant(variantName), &EventData::TitleTextKey);
    }
    std::string GetIntroTextKey(std::string_view variantName) const {
        return FieldOfEntry(GetEventDataVariant(variantName), &EventData::IntroTextKey);
    }

    static void Describe(TypeDescription<CollectionTimeThemeData> type);
};

class BiscaneClimbThemeData final : public DataAsset {
public:
    Ref<Sprite> welcomeItemSeasonalBgSprite;
    Ref<Sprite> welcomeFeaturedEventItemSeasonalBgSprite;
    Ref<Sprite> seasonalBiscaneSprite;
    Ref<Sprite> originalBiscaneSprite;
    // This list and the others in the class are as long as the asset makes them. Nothing here ties
    // their lengths to the tiers, so check the size before using an index.
    std::vector<Ref<Sprite>> seasonalBiscaneCrumbleSprites;
    Ref<Sprite> mainBiscaneDecorSprite;
    Color poolTintColor;
    Ref<Sprite> Tier1seasonalBgSprite;
    Ref<Sprite> Tier2seasonalBgSprite;
    std::vector<Ref<Sprite>> tier2GooReplacements;
    Ref<Sprite> Tier3seasonalBgSprite;
    std::vector<Ref<Sprite>> tier3GooReplacements;
    Color rowBgColor;
    std::vector<Color> tierBgColors;
    Color tierBorderColor;

    static void Describe(TypeDescription<BiscaneClimbThemeData> type);
};

// The values run from 0 for Ticket to 4 for HalfBackground. An enumerator inserted in the middle
// would shift those after it, so add new ones at the end, and also to the DESCRIBED_ENUM list.
enum class CountyFairSpriteId : int32_t { Ticket, TicketBadge, TicketMap, OnGrassTile, HalfBackground };

// The base class holds the sprites by id, so a further picture needs a new enumerator and not a
// new field.
class CountyFairThemeData final : public SpriteMapThemeData<CountyFairSpriteId> {
public:
    std::string nameKey;
    WeakReference ticketWeakRef;

    static void Describe(TypeDescription<CountyFairThemeData> type);
};

// The three lists about donuts are separate, and nothing here keeps them at the same length.
class DadavUvoriThemeData final : public DataAsset {
public:
    std::vector<Ref<Sprite>> donutSprites;
    Ref<Sprite> topBackingSprite;
    Ref<Sprite> coffeeCupFrontSprite;
    Ref<Sprite> coffeeCupBackSprite;
    std::vector<std::string> donutNameTranslationKeys;
    std::vector<Ref<Sprite>> donutInMugSprites;

    static void Describe(TypeDescription<DadavUvoriThemeData> type);
};

}
