#pragma once

#include "Game/Events/FlowEvent.h"

#include <map>
#include <optional>
#include <string>

// What the player gets and loses besides coins.
namespace Tarrowby {

// A loss is told before the wallet has changed.
struct HeartsChangedEvent : FlowEvent<HeartsChangedEvent> {
    int32_t current = 0;
    int32_t previous = 0;
};

// A reward was granted, as analytics tell it.
struct RewardReceivedEvent : FlowEvent<RewardReceivedEvent> {
    int32_t Amount = 0;
    std::string ItemID;
    std::string Currency;
    std::string BundleID;
    int32_t ItemQuantity = 0;
};

// The player has got something without paying coins for it, in the names of analytics.
struct TBRewardReceivedEvent : FlowEvent<TBRewardReceivedEvent> {
    std::string ItemID;
    std::optional<std::string> LegacyItemID;
    std::string Prefix;
    int32_t ItemQuantity = 0;
    // In seconds.
    std::optional<int64_t> Duration;
    // It was used at once, and never was in the player's stock.
    bool IsImmediate = false;

    std::string Source;
    std::string BundleID;
    // What it cost.
    std::string Currency;
    int32_t Amount = 0;
    std::map<std::string, std::string> Data;
};

}
