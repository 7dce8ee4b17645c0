#pragma once

#include "Game/Events/LevelFlowEvents.h"

#include <map>
#include <optional>
#include <string>

// What the game's flow tells analytics.
namespace Tarrowby {

// The launch is over.
struct AppInitEndEvent : FlowEvent<AppInitEndEvent> {};

// A quest has been completed.
struct GameAchievementEvent : FlowEvent<GameAchievementEvent> {
    std::string AchievementId;
};

struct RoundEndEvent : FlowEvent<RoundEndEvent> {
    LevelEndType ResultType = LevelEndType::Lose;
};

// The player has bought something for coins, in the names of analytics.
struct TBGameItemBuyEvent : FlowEvent<TBGameItemBuyEvent> {
    std::string ItemID;
    std::optional<std::string> LegacyItemID;
    std::string Prefix;
    int32_t ItemQuantity = 0;
    // In seconds.
    std::optional<int64_t> Duration;
    // It was used at once, and never was in the player's stock.
    bool IsImmediate = false;
    // To go on with a level that was lost.
    bool IsKeepPlaying = false;

    std::string Source;
    std::string PlacementID;
    std::string BundleID;
    // What it cost.
    std::string Currency;
    int32_t Amount = 0;
    std::map<std::string, std::string> Data;
};

}
