/*
 * Turns a reward into the name, the cosmetic id and the quantity that analytics report. The public
 * methods for rewards look up the strategy for the reward's key, and its class decides the result.
 */
#include "Game/Analytics/AnalyticsUtil.h"

#include "Game/Pets/Costumes/WearableRewards.h"
#include "Game/Rewards/Strategies/AirshipRewards.h"
#include "Game/Rewards/Strategies/BoosterRewards.h"
#include "Game/Rewards/Strategies/CosmeticRewards.h"
#include "Game/Rewards/Strategies/CurrencyRewards.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Conversion.h"

namespace Tarrowby {

using namespace Norvex;

// Also true for classes derived from those listed. A null strategy gives false, since a
// dynamic_cast of null is null.
template <typename... Classes>
static bool IsOneOf(const IRewardStrategy *strategy) {
    return (dynamic_cast<const Classes *>(strategy) || ...);
}

// The first matching class decides. A booster without a mapping gives null, whereas a timed reward
// without one, or a cosmetic without an id, falls back to the key.
std::optional<std::string> AnalyticsUtil::GetItemTrackingName(const RewardModel &reward) {
    const IRewardStrategy *const strategy = ServiceRef<IRewardService>()->GetReward(reward.Key);
    if (IsOneOf<CoinsReward>(strategy))
        return "lollipops";
    if (IsOneOf<BoosterReward>(strategy))
        return GetMapping(AnalyticsMapping::Boosters, reward.Key);
    // The strategy for unknown rewards may have no key; then the reward's own is used.
    const std::string key = strategy && !strategy->Key().empty() ? strategy->Key() : reward.Key;
    if (IsOneOf<TimedReward>(strategy))
        return GetMapping(AnalyticsMapping::TimedRewards, reward.Key).value_or(key);
    return GetCosmeticID(reward).value_or(key);
}

std::optional<std::string> AnalyticsUtil::GetCosmeticID(const RewardModel &reward) {
    const IRewardStrategy *const strategy = ServiceRef<IRewardService>()->GetReward(reward.Key);
    if (!IsOneOf<PlayerAvatarReward, PlayerFrameReward, AirshipReward, AvatarWearableReward>(strategy))
        return std::nullopt;
    // An absent id and a null one both count as none, and callers then fall back to a key.
    const Value *const id = reward.FindData("id");
    return id && !id->IsNull() ? std::optional(Convert<std::string>(*id)) : std::nullopt;
}

int32_t AnalyticsUtil::GetItemTrackingQuantity(const RewardModel &reward) {
    const IRewardStrategy *const strategy = ServiceRef<IRewardService>()->GetReward(reward.Key);
    // The Quantity of a timed reward is a length of time, so 30 is reported as one item and not as
    // 30.
    return IsOneOf<TimedReward>(strategy) ? 1 : reward.Quantity;
}

std::optional<std::string> AnalyticsUtil::GetMapping(const AnalyticsMapping::Table &map, std::string_view key) {
    const auto mapped = map[key];
    return mapped ? std::optional<std::string>(*mapped) : std::nullopt;
}

}
