/*
 * Chooses the airships of opponents and describes the fields of the event theme containers to the
 * type system. Each Describe names the base class and lists the fields by member pointer, and the
 * macros at the end register the containers under their names. Renaming or removing a field breaks
 * the build here, but a new field that isn't added to its list goes unnoticed by the compiler.
 */
#include "Game/Themes/EventThemeData.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The remainder of the hash picks a place in the pool, and if the player's own airship is there,
// the next place is taken, wrapping round at the end. With the pool A, B, C, hash 8 gives index 2,
// so C; a player who flies C sees (2 + 1) % 3 = 0, so A. A pool of one gives its only key, even if
// it is the player's. Only one step is made, so the keys in the pool must differ from each other.
std::string AirshipChaseOpponentAirshipPoolThemedData::GetAirshipKeyFromHash(std::string_view localPlayerAirshipId,
                                                                             uint32_t hash) const {
    const std::vector<std::string> &pool = opponentAirshipKeyPool;
    // Must come before the remainder, since dividing by a size of zero is undefined.
    if (pool.empty())
        return {};
    const size_t index = hash % pool.size();
    return pool[pool[index] == localPlayerAirshipId ? (index + 1) % pool.size() : index];
}

void AirshipChaseOpponentAirshipPoolThemedData::Describe(
    TypeDescription<AirshipChaseOpponentAirshipPoolThemedData> type) {
    using Self = AirshipChaseOpponentAirshipPoolThemedData;
    type.Base<DataAsset>().Fields<&Self::opponentAirshipKeyPool>();
}
void AirshipChaseThemeData::Describe(TypeDescription<AirshipChaseThemeData> type) {
    using Self = AirshipChaseThemeData;
    type.Base<DataAsset>()
        .Fields<&Self::infoPopupAirshipSprite, &Self::startPopupAirshipSprite, &Self::startPopupDayBackgroundSprite,
                &Self::startPopupNightBackgroundSprite, &Self::startPopupVfxTemplate, &Self::progressPopupVfxTemplate,
                &Self::upperDayBackgroundSprite, &Self::upperNightBackgroundSprite, &Self::chestSprite>();
}
void BakingThemeData::Describe(TypeDescription<BakingThemeData> type) {
    using Self = BakingThemeData;
    type.Base<DataAsset>().Fields<&Self::background, &Self::spriteAtlas>();
}
// The type of the entries in eventDataVariants. It has no base class, and it isn't among the types
// registered at the end.
void CollectionTimeThemeData::EventData::Describe(TypeDescription<EventData> type) {
    using Self = EventData;
    type.Fields<&Self::VariantReference, &Self::BlockSprite, &Self::PopupBanner, &Self::TitleTextKey,
                &Self::IntroTextKey, &Self::EmptyBlockSprite, &Self::FullBlockSprite>();
}
void CollectionTimeThemeData::Describe(TypeDescription<CollectionTimeThemeData> type) {
    using Self = CollectionTimeThemeData;
    type.Base<DataAsset>()
        .Fields<&Self::SpriteAtlas, &Self::eventDataVariants, &Self::PopupCharacter, &Self::CanvasEffectBox>();
}
void BiscaneClimbThemeData::Describe(TypeDescription<BiscaneClimbThemeData> type) {
    using Self = BiscaneClimbThemeData;
    type.Base<DataAsset>()
        .Fields<&Self::welcomeItemSeasonalBgSprite, &Self::welcomeFeaturedEventItemSeasonalBgSprite,
                &Self::seasonalBiscaneSprite, &Self::originalBiscaneSprite, &Self::seasonalBiscaneCrumbleSprites,
                &Self::mainBiscaneDecorSprite, &Self::poolTintColor, &Self::Tier1seasonalBgSprite,
                &Self::Tier2seasonalBgSprite, &Self::tier2GooReplacements, &Self::Tier3seasonalBgSprite,
                &Self::tier3GooReplacements, &Self::rowBgColor, &Self::tierBgColors, &Self::tierBorderColor>();
}
// Inside the class, SpriteMapThemeData without arguments means the base that it derives from, the
// map keyed by CountyFairSpriteId. The sprites belong to that base, so only the two extra fields
// are listed.
void CountyFairThemeData::Describe(TypeDescription<CountyFairThemeData> type) {
    using Self = CountyFairThemeData;
    type.Base<SpriteMapThemeData>().Fields<&Self::nameKey, &Self::ticketWeakRef>();
}
void DadavUvoriThemeData::Describe(TypeDescription<DadavUvoriThemeData> type) {
    using Self = DadavUvoriThemeData;
    type.Base<DataAsset>()
        .Fields<&Self::donutSprites, &Self::topBackingSprite, &Self::coffeeCupFrontSprite, &Self::coffeeCupBackSprite,
                &Self::donutNameTranslationKeys, &Self::donutInMugSprites>();
}

// The strings are independent of the C++ names: renaming a class leaves its registered name as it
// was. The enum shows this, being registered as a SpriteId inside CountyFairThemeData although it
// is declared outside the class. A new enumerator needs its own pair in that list.
DESCRIBED_TYPE(AirshipChaseOpponentAirshipPoolThemedData, "Tarrowby.AirshipChaseOpponentAirshipPoolThemedData")
DESCRIBED_TYPE(AirshipChaseThemeData, "Tarrowby.AirshipChaseThemeData")
DESCRIBED_TYPE(BakingThemeData, "Tarrowby.BakingThemeData")
DESCRIBED_TYPE(CollectionTimeThemeData, "Tarrowby.CollectionTimeThemeData")
DESCRIBED_TYPE(BiscaneClimbThemeData, "Tarrowby.BiscaneClimbThemeData")
DESCRIBED_ENUM(CountyFairSpriteId, "Tarrowby.CountyFairThemeData.SpriteId", {"Ticket", CountyFairSpriteId::Ticket},
               {"TicketBadge", CountyFairSpriteId::TicketBadge}, {"TicketMap", CountyFairSpriteId::TicketMap},
               {"OnGrassTile", CountyFairSpriteId::OnGrassTile}, {"HalfBackground", CountyFairSpriteId::HalfBackground})
DESCRIBED_TYPE(CountyFairThemeData, "Tarrowby.CountyFairThemeData")
DESCRIBED_TYPE(DadavUvoriThemeData, "Tarrowby.DadavUvoriThemeData")

}
