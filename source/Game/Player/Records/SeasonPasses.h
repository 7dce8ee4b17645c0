#pragma once

#include <string_view>

namespace Tarrowby {

// Where the player's state keeps the season passes that he has paid for: their number in the season's own data, and
// those that wait for a season in a dictionary beside the quests, by the season's id.
struct SeasonPasses {
    static constexpr std::string_view TOKEN = "SeasonPassToken";
    static constexpr std::string_view PAID_AHEAD = "seasonsPaidAhead";
    // A key in the season's data: the tiers whose prizes the player has taken.
    static constexpr std::string_view CLAIMED = "claimedRewardData";
};

}
