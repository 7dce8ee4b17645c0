#pragma once

#include <string_view>

namespace Tarrowby {

// Where the player's state keeps the season passes that he has paid for. TOKEN is a key in a season's data: the number
// of passes that opened it. PAID_AHEAD is a key of the state itself: a dictionary with the number of passes that still
// wait for their season, by season id.
struct SeasonPasses {
    static constexpr std::string_view TOKEN = "SeasonPassToken";
    static constexpr std::string_view PAID_AHEAD = "seasonsPaidAhead";
    // A key in the season's data: the tiers whose prizes the player has taken.
    static constexpr std::string_view CLAIMED = "claimedRewardData";
};

}
