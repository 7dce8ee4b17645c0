/*
 * Tells the type system which members the store, sale and pass containers have, and registers
 * those types by name. Each Describe names the base first and then the members, as pointers to
 * them. The macros at the end tie each type to its name, and the values of PrizeShopSpriteId to
 * theirs. A member added to a class in the header also needs a place in its Describe, because the
 * lists are kept by hand.
 */
#include "Game/Themes/StoreThemeData.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void StoreBundleThemeData::Describe(TypeDescription<StoreBundleThemeData> type) {
    using Self = StoreBundleThemeData;
    type.Base<DataAsset>()
        .Fields<&Self::NonPayerTitleTextKey, &Self::NonPayerBundleSprite, &Self::PayerTitleTextKey,
                &Self::PayerBundleSprite>();
}
void RiraThemeData::Describe(TypeDescription<RiraThemeData> type) {
    using Self = RiraThemeData;
    // Both straw lists are described as whole vectors, so their lengths are independent of each
    // other.
    type.Base<DataAsset>()
        .Fields<&Self::strawSprites, &Self::strawColors, &Self::chalkboardDecoration, &Self::tiledBackground>();
}
void LadderSalesThemeData::Describe(TypeDescription<LadderSalesThemeData> type) {
    using Self = LadderSalesThemeData;
    type.Base<DataAsset>()
        .Fields<&Self::TrackBaseColor, &Self::TrackTileColor, &Self::FreeTrayColor, &Self::FreeKnobIconColor,
                &Self::KnobIconSprite>();
}
void PrizeShopThemeData::Describe(TypeDescription<PrizeShopThemeData> type) {
    using Self = PrizeShopThemeData;
    // Inside this class, SpriteMapThemeData without arguments means the base's own instance,
    // SpriteMapThemeData<PrizeShopSpriteId>. Its Describe adds spriteAtlas and the list of
    // mappings; the map made from that list isn't described, since OnLoaded builds it anew.
    type.Base<SpriteMapThemeData>()
        .Fields<&Self::prizeShopNameKey, &Self::ticketTextColor, &Self::expireTextColor, &Self::particleTexture>();
}
void PastryPassThemeData::Describe(TypeDescription<PastryPassThemeData> type) {
    using Self = PastryPassThemeData;
    // The members stand in the order of their declarations, which makes it easy to compare the two
    // lists when one is added.
    type.Base<DataAsset>()
        .Fields<&Self::popupTopTemplate, &Self::topSectionBackground, &Self::badgeSprite, &Self::welcomeFeaturedBanner,
                &Self::welcomeEventBanner, &Self::themedIcon, &Self::eventTitle, &Self::freeRewardElement_1,
                &Self::freeRewardElement_2, &Self::rewardElementTextColor, &Self::progressBarBackingLight,
                &Self::progressBarBackingDark, &Self::barHighlight, &Self::pipOffMaterial, &Self::pipOffSprite,
                &Self::pipOffColor, &Self::mainPopupBackground1, &Self::mainPopupBackground2,
                &Self::scrollContainerSprite, &Self::scrollContainerSpriteColor, &Self::scrollBarTopperLeft1,
                &Self::scrollBarTopperLeft2, &Self::scrollBarTopperRight1, &Self::scrollBarTopperRight2,
                &Self::scrollBarTopperTextColor, &Self::endPopupUI>();
}
void ColorThemeData::Describe(TypeDescription<ColorThemeData> type) {
    using Self = ColorThemeData;
    type.Base<DataAsset>().Fields<&Self::color>();
}
void GradientThemeData::Describe(TypeDescription<GradientThemeData> type) {
    using Self = GradientThemeData;
    type.Base<DataAsset>().Fields<&Self::topColor, &Self::bottomColor>();
}
void SeasonPassThemeData::Describe(TypeDescription<SeasonPassThemeData> type) {
    using Self = SeasonPassThemeData;
    // The first four members refer to other containers, GradientThemeData and ColorThemeData,
    // which have their own descriptions above.
    type.Base<DataAsset>()
        .Fields<&Self::freeGradientThemeData, &Self::deluxeGradientThemeData, &Self::freeColorThemeData,
                &Self::deluxeColorThemeData, &Self::featureDecor, &Self::topperDecor, &Self::coinSprite,
                &Self::badgeSprite, &Self::backgroundSprite, &Self::eventTitleKey>();
}

// ThemeService looks up a container's bundle by the name of its type, so the names of types and
// the keys of FeatureDataMap must be changed together. The enumeration is registered as a part of
// PrizeShopThemeData, although in C++ it stands outside the class.
DESCRIBED_TYPE(StoreBundleThemeData, "Tarrowby.StoreBundleThemeData")
DESCRIBED_TYPE(RiraThemeData, "Tarrowby.RiraThemeData")
DESCRIBED_TYPE(LadderSalesThemeData, "Tarrowby.LadderSalesThemeData")
DESCRIBED_ENUM(PrizeShopSpriteId, "Tarrowby.PrizeShopThemeData.SpriteId", {"Ticket", PrizeShopSpriteId::Ticket},
               {"TicketCenter", PrizeShopSpriteId::TicketCenter}, {"TicketBadge", PrizeShopSpriteId::TicketBadge},
               {"MainImage", PrizeShopSpriteId::MainImage}, {"OnStandImage", PrizeShopSpriteId::OnStandImage},
               {"Awning", PrizeShopSpriteId::Awning}, {"TicketStack", PrizeShopSpriteId::TicketStack},
               {"AirshipIcon", PrizeShopSpriteId::AirshipIcon})
DESCRIBED_TYPE(PrizeShopThemeData, "Tarrowby.PrizeShopThemeData")
DESCRIBED_TYPE(PastryPassThemeData, "Tarrowby.PastryPassThemeData")
DESCRIBED_TYPE(ColorThemeData, "Tarrowby.ColorThemeData")
DESCRIBED_TYPE(GradientThemeData, "Tarrowby.GradientThemeData")
DESCRIBED_TYPE(SeasonPassThemeData, "Tarrowby.SeasonPassThemeData")

}
