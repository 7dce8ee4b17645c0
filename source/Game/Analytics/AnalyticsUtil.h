#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Game/Player/Wallet/AnalyticsMapping.h"

#include <optional>
#include <string>

namespace Tarrowby {

// What analytics call a reward.
struct AnalyticsUtil {
    // None for a booster that they don't know.
    static std::optional<std::string> GetItemTrackingName(const Norvex::RewardModel &reward);
    // Which picture, frame, airship or wearable the reward is, if it is one and says so.
    static std::optional<std::string> GetCosmeticID(const Norvex::RewardModel &reward);
    // Whatever lasts for a time counts as one.
    static int32_t GetItemTrackingQuantity(const Norvex::RewardModel &reward);
    static std::optional<std::string> GetMapping(const AnalyticsMapping::Table &map, std::string_view key);
};

}
