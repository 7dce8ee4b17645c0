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
    // Whatever lasts for a time counts as one.
    static int32_t GetItemTrackingQuantity(const Norvex::RewardModel &reward);
    static std::optional<std::string> GetMapping(const AnalyticsMapping::Table &map, std::string_view key);
};

}
