#pragma once

#include "LeaderboardsSdk/Leaderboard.h"

#include <span>

namespace Tarrowby {

// Functions that evaluate answers of the leaderboards service.
struct LeaderboardsServiceUtil {
    using Entries = std::span<const Kelvane::LeaderboardsSdk::LeaderboardEntry>;

    // Whether the event's two ids and two dates are all set.
    static bool IsValid(const Kelvane::LeaderboardsSdk::LeaderboardEvent &event);

    // Finds the lowest and the highest score among the entries whose rank is below rankFilter. If there are none, `min`
    // is the largest 32-bit number and `max` the smallest.
    static bool TryGetMinAndMaxScoreForEntries(Entries entries, int64_t &min, int64_t &max,
                                               int32_t rankFilter = INT32_MAX);
    static bool TryGetMinAndMaxRankForEntries(Entries entries, int32_t &min, int32_t &max,
                                              int32_t rankFilter = INT32_MAX);
};

}
