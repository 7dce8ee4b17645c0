#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Game/Player/Wallet/AnalyticsMapping.h"

#include <optional>
#include <string>

namespace Tarrowby {

// The names and quantities under which analytics know rewards.
struct AnalyticsUtil {
    // The reward's name; null for a booster that analytics don't know.
    static std::optional<std::string> GetItemTrackingName(const Norvex::RewardModel &reward);
    // The id of the picture, frame, airship or wearable that the reward brings, if it names one.
    static std::optional<std::string> GetCosmeticID(const Norvex::RewardModel &reward);
    // The reward's quantity; 1 if the reward lasts for a time.
    static int32_t GetItemTrackingQuantity(const Norvex::RewardModel &reward);
    static std::optional<std::string> GetMapping(const AnalyticsMapping::Table &map, std::string_view key);
};

}
