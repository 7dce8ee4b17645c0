#pragma once

#include <string_view>

namespace Tarrowby {

// Where the player's state has the passes that he has paid for: in the season's own data how many, and beside the
// quests those that wait for a season, by its id.
struct SeasonPasses {
    static constexpr std::string_view TOKEN = "SeasonPassToken";
    static constexpr std::string_view PAID_AHEAD = "seasonsPaidAhead";
    // In the season's data: the tiers whose prizes he has taken.
    static constexpr std::string_view CLAIMED = "claimedRewardData";
};

}
