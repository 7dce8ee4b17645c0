#pragma once

#include <string_view>

namespace Tarrowby {

// Keys for season passes in the player's state. TOKEN, in a season's data, is above 0 if the player has its pass.
// PAID_AHEAD, at the top of the state, counts the paid passes that still wait for a season, by the season's id.
struct SeasonPasses {
    static constexpr std::string_view TOKEN = "SeasonPassToken";
    static constexpr std::string_view PAID_AHEAD = "seasonsPaidAhead";
    // A key in the season's data: the tiers whose prizes the player has taken.
    static constexpr std::string_view CLAIMED = "claimedRewardData";
};

}
