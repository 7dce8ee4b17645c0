#include "Game/Themes/EventThemeData.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

std::string AirshipChaseOpponentAirshipPoolThemedData::GetAirshipKeyFromHash(std::string_view localPlayerAirshipId,
                                                                             uint32_t hash) const {
    const std::vector<std::string> &pool = opponentAirshipKeyPool;
    if (pool.empty())
        return {};
    const size_t index = hash % pool.size();
    return pool[pool[index] == localPlayerAirshipId ? (index + 1) % pool.size() : index];
}

#define FIELD(name) Field<&Self::name>(#name)
void AirshipChaseOpponentAirshipPoolThemedData::Describe(
    TypeDescription<AirshipChaseOpponentAirshipPoolThemedData> type) {
    using Self = AirshipChaseOpponentAirshipPoolThemedData;
    type.Base<DataAsset>().FIELD(opponentAirshipKeyPool);
}
void AirshipChaseThemeData::Describe(TypeDescription<AirshipChaseThemeData> type) {
    using Self = AirshipChaseThemeData;
    type.Base<DataAsset>()
        .FIELD(infoPopupAirshipSprite)
        .FIELD(startPopupAirshipSprite)
        .FIELD(startPopupDayBackgroundSprite)
        .FIELD(startPopupNightBackgroundSprite)
        .FIELD(startPopupVfxTemplate)
        .FIELD(progressPopupVfxTemplate)
        .FIELD(upperDayBackgroundSprite)
        .FIELD(upperNightBackgroundSprite)
        .FIELD(chestSprite);
}
void BakingThemeData::Describe(TypeDescription<BakingThemeData> type) {
    using Self = BakingThemeData;
    type.Base<DataAsset>().FIELD(background).FIELD(spriteAtlas);
}
void CollectionTimeThemeData::EventData::Describe(TypeDescription<EventData> type) {
    using Self = EventData;
    type.FIELD(VariantReference)
        .FIELD(BlockSprite)
        .FIELD(PopupBanner)
        .FIELD(TitleTextKey)
        .FIELD(IntroTextKey)
        .FIELD(EmptyBlockSprite)
        .FIELD(FullBlockSprite);
}
void CollectionTimeThemeData::Describe(TypeDescription<CollectionTimeThemeData> type) {
    using Self = CollectionTimeThemeData;
    type.Base<DataAsset>().FIELD(SpriteAtlas).FIELD(eventDataVariants).FIELD(PopupCharacter).FIELD(CanvasEffectBox);
}
void BiscaneClimbThemeData::Describe(TypeDescription<BiscaneClimbThemeData> type) {
    using Self = BiscaneClimbThemeData;
    type.Base<DataAsset>()
        .FIELD(welcomeItemSeasonalBgSprite)
        .FIELD(welcomeFeaturedEventItemSeasonalBgSprite)
        .FIELD(seasonalBiscaneSprite)
        .FIELD(originalBiscaneSprite)
        .FIELD(seasonalBiscaneCrumbleSprites)
        .FIELD(mainBiscaneDecorSprite)
        .FIELD(poolTintColor)
        .FIELD(Tier1seasonalBgSprite)
        .FIELD(Tier2seasonalBgSprite)
        .FIELD(tier2GooReplacements)
        .FIELD(Tier3seasonalBgSprite)
        .FIELD(tier3GooReplacements)
        .FIELD(rowBgColor)
        .FIELD(tierBgColors)
        .FIELD(tierBorderColor);
}
void CountyFairThemeData::Describe(TypeDescription<CountyFairThemeData> type) {
    using Self = CountyFairThemeData;
    type.Base<SpriteMapThemeData>().FIELD(nameKey).FIELD(ticketWeakRef);
}
void DadavUvoriThemeData::Describe(TypeDescription<DadavUvoriThemeData> type) {
    using Self = DadavUvoriThemeData;
    type.Base<DataAsset>()
        .FIELD(donutSprites)
        .FIELD(topBackingSprite)
        .FIELD(coffeeCupFrontSprite)
        .FIELD(coffeeCupBackSprite)
        .FIELD(donutNameTranslationKeys)
        .FIELD(donutInMugSprites);
}
#undef FIELD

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
