/*
 * Declares the containers for bundles, ladder sales, the prize shop and the passes. They are
 * mostly bare fields, filled from a theme's assets and read directly by whoever gets the
 * container. SeasonPassThemeData takes its colours from separate ColorThemeData and
 * GradientThemeData assets instead of holding them itself. Of these containers, ThemeService
 * preloads only StoreBundleThemeData; the others are loaded when they are asked for.
 */
#pragma once

#include "Game/Themes/ThemeData.h"

// What a theme changes in the store, in sales and in passes.
namespace Tarrowby {

// The looks of the large bundle: one for players who have never paid, one for those who have.
class StoreBundleThemeData final : public DataAsset {
public:
    std::string NonPayerTitleTextKey;
    Ref<Sprite> NonPayerBundleSprite;
    std::string PayerTitleTextKey;
    Ref<Sprite> PayerBundleSprite;

    static void Describe(TypeDescription<StoreBundleThemeData> type);
};

class RiraThemeData final : public DataAsset {
public:
    // Nothing ties the length of this list to that of strawColors, so code that pairs them by
    // index must check both sizes.
    std::vector<Ref<Sprite>> strawSprites;
    std::vector<Color> strawColors;
    Ref<Sprite> chalkboardDecoration;
    Ref<Sprite> tiledBackground;

    static void Describe(TypeDescription<RiraThemeData> type);
};

class LadderSalesThemeData final : public DataAsset {
public:
    Color TrackBaseColor;
    Color TrackTileColor;
    Color FreeTrayColor;
    Color FreeKnobIconColor;
    Ref<Sprite> KnobIconSprite;

    static void Describe(TypeDescription<LadderSalesThemeData> type);
};

// Declared outside PrizeShopThemeData because the base of that class takes it as a template
// argument, before the class itself is complete. A new value also needs its pair in the
// DESCRIBED_ENUM list.
enum class PrizeShopSpriteId : int32_t {
    Ticket,
    TicketCenter,
    TicketBadge,
    MainImage,
    OnStandImage,
    Awning,
    TicketStack,
    AirshipIcon
};

class PrizeShopThemeData final : public SpriteMapThemeData<PrizeShopSpriteId> {
public:
    std::string prizeShopNameKey;
    Color ticketTextColor;
    Color expireTextColor;
    Ref<Texture> particleTexture;

    static void Describe(TypeDescription<PrizeShopThemeData> type);
};

class PastryPassThemeData final : public DataAsset {
public:
    Ref<SceneObject> popupTopTemplate;
    Ref<Sprite> topSectionBackground;
    Ref<Sprite> badgeSprite;
    Ref<Sprite> welcomeFeaturedBanner;
    Ref<Sprite> welcomeEventBanner;
    Ref<Sprite> themedIcon;
    std::string eventTitle;
    Color freeRewardElement_1;
    Color freeRewardElement_2;
    Color rewardElementTextColor;
    Color progressBarBackingLight;
    Color progressBarBackingDark;
    Color barHighlight;
    Ref<Material> pipOffMaterial;
    Ref<Sprite> pipOffSprite;
    Color pipOffColor;
    Color mainPopupBackground1;
    Color mainPopupBackground2;
    Ref<Sprite> scrollContainerSprite;
    Color scrollContainerSpriteColor;
    Color scrollBarTopperLeft1;
    Color scrollBarTopperLeft2;
    Color scrollBarTopperRight1;
    Color scrollBarTopperRight2;
    Color scrollBarTopperTextColor;
    Ref<SceneObject> endPopupUI;

    static void Describe(TypeDescription<PastryPassThemeData> type);
};

class ColorThemeData final : public DataAsset {
public:
    // The type is qualified because the method Color() hides its name in this class.
    Foundation::Color color = Foundation::Color::Black;

    // Returns a reference to the field, so copy the colour if it has to outlive the container.
    const Foundation::Color &Color() const { return color; }
    static void Describe(TypeDescription<ColorThemeData> type);
};

class GradientThemeData final : public DataAsset {
public:
    Color topColor = Color::Black;
    Color bottomColor = Color::Black;

    const Color &TopColor() const { return topColor; }
    const Color &BottomColor() const { return bottomColor; }
    static void Describe(TypeDescription<GradientThemeData> type);
};

class SeasonPassThemeData final : public DataAsset {
public:
    // None is 0, so a value-initialized ImageType stands for no image.
    enum class ImageType : int32_t { None, Coin, Badge, Background };

    // This may be null, as may the three after it, so check the Ref before reading a colour. A
    // container that is there but sets no colour gives black.
    Ref<GradientThemeData> freeGradientThemeData;
    Ref<GradientThemeData> deluxeGradientThemeData;
    Ref<ColorThemeData> freeColorThemeData;
    Ref<ColorThemeData> deluxeColorThemeData;
    Ref<SceneObject> featureDecor;
    Ref<SceneObject> topperDecor;
    Ref<Sprite> coinSprite;
    Ref<Sprite> badgeSprite;
    Ref<Sprite> backgroundSprite;
    // The other strings in these containers start empty. This one doesn't, so a test for an empty
    // key won't show that the theme left it out.
    std::string eventTitleKey = "Event Title";

    static void Describe(TypeDescription<SeasonPassThemeData> type);
};

}
