#include "Game/Themes/StoreThemeData.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

#define FIELD(name) Field<&Self::name>(#name)
void StoreBundleThemeData::Describe(TypeDescription<StoreBundleThemeData> type) {
    using Self = StoreBundleThemeData;
    type.Base<DataAsset>()
        .FIELD(NonPayerTitleTextKey)
        .FIELD(NonPayerBundleSprite)
        .FIELD(PayerTitleTextKey)
        .FIELD(PayerBundleSprite);
}
void RiraThemeData::Describe(TypeDescription<RiraThemeData> type) {
    using Self = RiraThemeData;
    type.Base<DataAsset>().FIELD(strawSprites).FIELD(strawColors).FIELD(chalkboardDecoration).FIELD(tiledBackground);
}
void LadderSalesThemeData::Describe(TypeDescription<LadderSalesThemeData> type) {
    using Self = LadderSalesThemeData;
    type.Base<DataAsset>()
        .FIELD(TrackBaseColor)
        .FIELD(TrackTileColor)
        .FIELD(FreeTrayColor)
        .FIELD(FreeKnobIconColor)
        .FIELD(KnobIconSprite);
}
void PrizeShopThemeData::Describe(TypeDescription<PrizeShopThemeData> type) {
    using Self = PrizeShopThemeData;
    type.Base<SpriteMapThemeData>()
        .FIELD(prizeShopNameKey)
        .FIELD(ticketTextColor)
        .FIELD(expireTextColor)
        .FIELD(particleTexture);
}
void PastryPassThemeData::Describe(TypeDescription<PastryPassThemeData> type) {
    using Self = PastryPassThemeData;
    type.Base<DataAsset>()
        .FIELD(popupTopTemplate)
        .FIELD(topSectionBackground)
        .FIELD(badgeSprite)
        .FIELD(welcomeFeaturedBanner)
        .FIELD(welcomeEventBanner)
        .FIELD(themedIcon)
        .FIELD(eventTitle)
        .FIELD(freeRewardElement_1)
        .FIELD(freeRewardElement_2)
        .FIELD(rewardElementTextColor)
        .FIELD(progressBarBackingLight)
        .FIELD(progressBarBackingDark)
        .FIELD(barHighlight)
        .FIELD(pipOffMaterial)
        .FIELD(pipOffSprite)
        .FIELD(pipOffColor)
        .FIELD(mainPopupBackground1)
        .FIELD(mainPopupBackground2)
        .FIELD(scrollContainerSprite)
        .FIELD(scrollContainerSpriteColor)
        .FIELD(scrollBarTopperLeft1)
        .FIELD(scrollBarTopperLeft2)
        .FIELD(scrollBarTopperRight1)
        .FIELD(scrollBarTopperRight2)
        .FIELD(scrollBarTopperTextColor)
        .FIELD(endPopupUI);
}
void ColorThemeData::Describe(TypeDescription<ColorThemeData> type) {
    using Self = ColorThemeData;
    type.Base<DataAsset>().FIELD(color);
}
void GradientThemeData::Describe(TypeDescription<GradientThemeData> type) {
    using Self = GradientThemeData;
    type.Base<DataAsset>().FIELD(topColor).FIELD(bottomColor);
}
void SeasonPassThemeData::Describe(TypeDescription<SeasonPassThemeData> type) {
    using Self = SeasonPassThemeData;
    type.Base<DataAsset>()
        .FIELD(freeGradientThemeData)
        .FIELD(deluxeGradientThemeData)
        .FIELD(freeColorThemeData)
        .FIELD(deluxeColorThemeData)
        .FIELD(featureDecor)
        .FIELD(topperDecor)
        .FIELD(coinSprite)
        .FIELD(badgeSprite)
        .FIELD(backgroundSprite)
        .FIELD(eventTitleKey);
}
#undef FIELD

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
