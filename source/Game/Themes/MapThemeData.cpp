/*
 * Describes to the type system the theme containers for the title screen, the map and its daily
 * features. Each Describe names the base class and lists the fields by member pointer, and the
 * macros at the end register the containers under fixed names. There is no other logic here. A
 * misspelt or removed field stops the build, but one that is missing from its list doesn't, so
 * compare the list with the class after each change.
 */
#include "Game/Themes/MapThemeData.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void TitleScreenThemeData::Describe(TypeDescription<TitleScreenThemeData> type) {
    using Self = TitleScreenThemeData;
    type.Base<DataAsset>().Fields<&Self::BackgroundTemplate>();
}
// The three particle textures are single fields and not a list, so a fourth would need a new field
// and a new entry here.
void MapHUDThemeData::Describe(TypeDescription<MapHUDThemeData> type) {
    using Self = MapHUDThemeData;
    type.Base<DataAsset>()
        .Fields<&Self::mapHUDTopper, &Self::mapHUDBottom, &Self::mapHUDParticles, &Self::mapHUDParticleTexture1,
                &Self::mapHUDParticleTexture2, &Self::mapHUDParticleTexture3>();
}
void CRMThemeData::Describe(TypeDescription<CRMThemeData> type) {
    using Self = CRMThemeData;
    type.Base<DataAsset>().Fields<&Self::CRMBadgeSprite, &Self::TextOutlineColor, &Self::TextY>();
}
// Describes one entry for the welcome screen. It has no base class, and it isn't among the types
// registered at the end.
void WelcomeScreenThemeData::CollectionEventData::Describe(TypeDescription<CollectionEventData> type) {
    using Self = CollectionEventData;
    type.Fields<&Self::VariantReference, &Self::TitleTextKey, &Self::BackgroundSprite, &Self::FeaturedSprite,
                &Self::FeaturedTextKey>();
}
// The prize shop has its own banner, featured sprite and title, apart from the general featured
// fields. What belongs to a single collection variant lies in the entries of collectionEventData.
void WelcomeScreenThemeData::Describe(TypeDescription<WelcomeScreenThemeData> type) {
    using Self = WelcomeScreenThemeData;
    type.Base<DataAsset>()
        .Fields<&Self::collectionEventData, &Self::PrizeShopEventBannerSprite, &Self::PrizeShopFeaturedSprite,
                &Self::PrizeShopTitleText, &Self::FeaturedSprite, &Self::FeaturedTitleTextKey,
                &Self::FeaturedBodyTextKey, &Self::RibbonSprite, &Self::spriteAtlas>();
}
// Every line of the junior chef has its own text key, and each of the chef's moods its own sprite,
// so a new line or mood means a new field and an addition to this list. The ribbon is described by
// one base colour and separate sprites for its left and right sides.
void DailyRewardThemeData::Describe(TypeDescription<DailyRewardThemeData> type) {
    using Self = DailyRewardThemeData;
    type.Base<DataAsset>()
        .Fields<&Self::themedTitleKey, &Self::themedJuniorGoodMorningKey, &Self::themedJuniorGoodAfternoonKey,
                &Self::themedJuniorGoodEveningKey, &Self::themedJuniorGoodNightKey, &Self::themedJuniorWakeLateKey,
                &Self::themedJuniorWakeEarlyKey, &Self::themedJuniorMissedDayKey, &Self::themedJuniorStartAgainKey,
                &Self::themedJuniorKeptStreakKey, &Self::themedJuniorCongratsKey,
                &Self::themedJuniorSpecialStreakCongratsKey, &Self::themedJuniorCollected1Key,
                &Self::themedJuniorCollected2Key, &Self::juniorChefSpriteIdle, &Self::juniorChefSpriteSad,
                &Self::juniorChefSpriteMixing, &Self::juniorChefSpriteCelebrate, &Self::topBackgroundSprite,
                &Self::dailyPageBadgeSprite, &Self::baseRibbonColor, &Self::leftRibbonSprite, &Self::rightRibbonSprite,
                &Self::streakTextColor, &Self::dayNumberTextOutlineMaterial, &Self::daysWordTextOutlineMaterial,
                &Self::rewardGroupBackgroundColor>();
}
// Adds no fields of its own, as the sprites are in the base class. Inside the class, the name
// SpriteMapThemeData without arguments means the very base that it derives from, with its enum
// already filled in.
void DailySpinnerThemeData::Describe(TypeDescription<DailySpinnerThemeData> type) { type.Base<SpriteMapThemeData>(); }

// The registered strings don't follow the C++ names, so renaming a class or enumerator leaves them
// unchanged. The enum is registered as a SpriteId inside DailySpinnerThemeData, and pairs each of
// the eight listed names with a value. A new sprite id needs its own pair there.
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
