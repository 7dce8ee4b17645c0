/*
 * Ties the fields of the stamp card's settings to their keys in the event's definition. Each
 * nested group describes its own keys, and the last function joins the groups under keys of their
 * own, so the definition is nested like the struct. The keys are texts apart from the C++ names:
 * renaming a field leaves the definition readable, while changing a key cuts the field off from
 * existing definitions.
 */
#include "Game/LiveEvents/StampCard/StampCardEventGemCustomData.h"

#include "Game/LiveEvents/StampCard/StampCardEventGemConstants.h"

namespace Tarrowby {

// The keys of this group are in camel case, unlike the snake case of min_spot_count and its
// neighbours, so a new key can't be derived from one general pattern.
void StampCardEventGemCustomData::PrerequisiteSettings::Describe(TypeDescription<PrerequisiteSettings> type) {
    type.Field<&PrerequisiteSettings::DailyTriggerCap>("dailyTriggerCap")
        .Field<&PrerequisiteSettings::LoseStreak>("loseStreak");
}
void StampCardEventGemCustomData::SpotCountSettings::Describe(TypeDescription<SpotCountSettings> type) {
    type.Field<&SpotCountSettings::MinSpotCount>("min_spot_count")
        .Field<&SpotCountSettings::MaxSpotCount>("max_spot_count")
        .Field<&SpotCountSettings::SpotMultiplier>("spot_multiplier")
        .Field<&SpotCountSettings::SpotOffset>("spot_offset");
}
// These keys mix both styles: targetWR_mult keeps its capitals after a lower-case start, and has
// to be written that way in the definition.
void StampCardEventGemCustomData::HeartsSettings::Describe(TypeDescription<HeartsSettings> type) {
    type.Field<&HeartsSettings::MinHeart>("min_heart")
        .Field<&HeartsSettings::MaxHeart>("max_heart")
        .Field<&HeartsSettings::TargetWRMult>("targetWR_mult")
        .Field<&HeartsSettings::TargetWROffset>("targetWR_offset");
}
// CoinPWin is all lower case in its keys, while ExpWR keeps its capitals in expWR_mult and
// expWR_offset.
void StampCardEventGemCustomData::GrandPriceSettings::Describe(TypeDescription<GrandPriceSettings> type) {
    type.Field<&GrandPriceSettings::MinCoinPWin>("min_coinpwin")
        .Field<&GrandPriceSettings::MaxCoinPWin>("max_coinpwin")
        .Field<&GrandPriceSettings::CoinMult>("coin_mult")
        .Field<&GrandPriceSettings::CoinOffset>("coin_offset")
        .Field<&GrandPriceSettings::ExpWRMult>("expWR_mult")
        .Field<&GrandPriceSettings::ExpWROffset>("expWR_offset");
}
// The list is one level down: the definition has random_Rewards, and within it rewards with the
// weighted entries.
void StampCardEventGemCustomData::RandomRewardsSettings::Describe(TypeDescription<RandomRewardsSettings> type) {
    type.Field<&RandomRewardsSettings::Rewards>("rewards");
}
void StampCardEventGemCustomData::Describe(TypeDescription<StampCardEventGemCustomData> type) {
    using Names = StampCardEventGemConstants;
    // The first three keys come from the shared constants, the rest are written only here.
    // Prerequisite and random_Rewards have capitals that the other group keys lack; evening them
    // out would break the match with definitions that use them.
    type.Field<&StampCardEventGemCustomData::Duration>(Names::DURATION)
        .Field<&StampCardEventGemCustomData::DBLastXHearts>(Names::DB_LAST_X_HEARTS)
        .Field<&StampCardEventGemCustomData::DBXStampAwayFromWin>(Names::DB_X_STAMP_AWAY_FROM_WIN)
        .Field<&StampCardEventGemCustomData::Prerequisite>("Prerequisite")
        .Field<&StampCardEventGemCustomData::SpotCount>("spot_count_settings")
        .Field<&StampCardEventGemCustomData::Hearts>("hearts_settings")
        .Field<&StampCardEventGemCustomData::GrandPrice>("grand_price_settings")
        .Field<&StampCardEventGemCustomData::RewardChance>("reward_chance")
        .Field<&StampCardEventGemCustomData::RandomRewards>("random_Rewards");
}

}
