#include "Game/Themes/MapThemeData.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

#define FIELD(name) Field<&Self::name>(#name)
void TitleScreenThemeData::Describe(TypeDescription<TitleScreenThemeData> type) {
    using Self = TitleScreenThemeData;
    type.Base<DataAsset>().FIELD(BackgroundTemplate);
}
void MapHUDThemeData::Describe(TypeDescription<MapHUDThemeData> type) {
    using Self = MapHUDThemeData;
    type.Base<DataAsset>()
        .FIELD(mapHUDTopper)
        .FIELD(mapHUDBottom)
        .FIELD(mapHUDParticles)
        .FIELD(mapHUDParticleTexture1)
        .FIELD(mapHUDParticleTexture2)
        .FIELD(mapHUDParticleTexture3);
}
void CRMThemeData::Describe(TypeDescription<CRMThemeData> type) {
    using Self = CRMThemeData;
    type.Base<DataAsset>().FIELD(CRMBadgeSprite).FIELD(TextOutlineColor).FIELD(TextY);
}
void WelcomeScreenThemeData::CollectionEventData::Describe(TypeDescription<CollectionEventData> type) {
    using Self = CollectionEventData;
    type.FIELD(VariantReference)
        .FIELD(TitleTextKey)
        .FIELD(BackgroundSprite)
        .FIELD(FeaturedSprite)
        .FIELD(FeaturedTextKey);
}
void WelcomeScreenThemeData::Describe(TypeDescription<WelcomeScreenThemeData> type) {
    using Self = WelcomeScreenThemeData;
    type.Base<DataAsset>()
        .FIELD(collectionEventData)
        .FIELD(PrizeShopEventBannerSprite)
        .FIELD(PrizeShopFeaturedSprite)
        .FIELD(PrizeShopTitleText)
        .FIELD(FeaturedSprite)
        .FIELD(FeaturedTitleTextKey)
        .FIELD(FeaturedBodyTextKey)
        .FIELD(RibbonSprite)
        .FIELD(spriteAtlas);
}
void DailyRewardThemeData::Describe(TypeDescription<DailyRewardThemeData> type) {
    using Self = DailyRewardThemeData;
    type.Base<DataAsset>()
        .FIELD(themedTitleKey)
        .FIELD(themedJuniorGoodMorningKey)
        .FIELD(themedJuniorGoodAfternoonKey)
        .FIELD(themedJuniorGoodEveningKey)
        .FIELD(themedJuniorGoodNightKey)
        .FIELD(themedJuniorWakeLateKey)
        .FIELD(themedJuniorWakeEarlyKey)
        .FIELD(themedJuniorMissedDayKey)
        .FIELD(themedJuniorStartAgainKey)
        .FIELD(themedJuniorKeptStreakKey)
        .FIELD(themedJuniorCongratsKey)
        .FIELD(themedJuniorSpecialStreakCongratsKey)
        .FIELD(themedJuniorCollected1Key)
        .FIELD(themedJuniorCollected2Key)
        .FIELD(juniorChefSpriteIdle)
        .FIELD(juniorChefSpriteSad)
        .FIELD(juniorChefSpriteMixing)
        .FIELD(juniorChefSpriteCelebrate)
        .FIELD(topBackgroundSprite)
        .FIELD(dailyPageBadgeSprite)
        .FIELD(baseRibbonColor)
        .FIELD(leftRibbonSprite)
        .FIELD(rightRibbonSprite)
        .FIELD(streakTextColor)
        .FIELD(dayNumberTextOutlineMaterial)
        .FIELD(daysWordTextOutlineMaterial)
        .FIELD(rewardGroupBackgroundColor);
}
void DailySpinnerThemeData::Describe(TypeDescription<DailySpinnerThemeData> type) { type.Base<SpriteMapThemeData>(); }
#undef FIELD

DESCRIBED_TYPE(TitleScreenThemeData, "Tarrowby.TitleScreenThemeData")
DESCRIBED_TYPE(MapHUDThemeData, "Tarrowby.MapHUDThemeData")
DESCRIBED_TYPE(CRMThemeData, "Tarrowby.CRMThemeData")
DESCRIBED_TYPE(WelcomeScreenThemeData, "Tarrowby.WelcomeScreenThemeData")
DESCRIBED_TYPE(DailyRewardThemeData, "Tarrowby.DailyRewardThemeData")
DESCRIBED_ENUM(DailySpinnerSpriteId, "Tarrowby.DailySpinnerThemeData.SpriteId",
               {"WedgeDark", DailySpinnerSpriteId::WedgeDark}, {"WedgeLight", DailySpinnerSpriteId::WedgeLight},
               {"WedgeJackpot", DailySpinnerSpriteId::WedgeJackpot}, {"CenterHub", DailySpinnerSpriteId::CenterHub},
               {"WheelBacking", DailySpinnerSpriteId::WheelBacking},
               {"StarIconLeft", DailySpinnerSpriteId::StarIconLeft},
               {"StarIconRight", DailySpinnerSpriteId::StarIconRight},
               {"StarIconCenter", DailySpinnerSpriteId::StarIconCenter})
DESCRIBED_TYPE(DailySpinnerThemeData, "Tarrowby.DailySpinnerThemeData")

}
