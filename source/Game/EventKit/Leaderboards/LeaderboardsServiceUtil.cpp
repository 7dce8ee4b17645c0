/*
 * Checks and summarizes what the leaderboards service has answered; the two range functions share
 * TryGetRange and differ just in the member they look at.
 */
#include "Game/EventKit/Leaderboards/LeaderboardsServiceUtil.h"

namespace Tarrowby {

using Kelvane::LeaderboardsSdk::LeaderboardEntry;

// Returns false if no entry has a rank below rankFilter. With scores 40, 15 and 90 at ranks 1, 2
// and 3 and a rankFilter of 3, it finds 15 and 40.
template <typename Number>
static bool TryGetRange(LeaderboardsServiceUtil::Entries entries, Number LeaderboardEntry::*member, Number &min,
                        Number &max, int32_t rankFilter) {
    min = INT32_MAX;
    max = INT32_MIN;
    bool hasAny = false;
    for (const LeaderboardEntry &entry : entries) {
        if (entry.Rank >= rankFilter)
            continue;
        // The first entry replaces the starting values instead of being compared with them, since
        // a 64-bit score such as 5000000000 is above INT32_MAX.
        min = hasAny ? std::min(min, entry.*member) : entry.*member;
        max = hasAny ? std::max(max, entry.*member) : entry.*member;
        hasAny = true;
    }
    return hasAny;
}

bool LeaderboardsServiceUtil::IsValid(const Kelvane::LeaderboardsSdk::LeaderboardEvent &event) {
    return !event.Id.empty() && !event.EventId.empty() && event.StartDate > 0 && event.EndDate > 0;
}

bool LeaderboardsServiceUtil::TryGetMinAndMaxScoreForEntries(Entries entries, int64_t &min, int64_t &max,
                                                             int32_t rankFilter) {
    return TryGetRange(entries, &LeaderboardEntry::Score, min, max, rankFilter);
}

bool LeaderboardsServiceUtil::TryGetMinAndMaxRankForEntries(Entries entries, int32_t &min, int32_t &max,
                                                            int32_t rankFilter) {
    return TryGetRange(entries, &LeaderboardEntry::Rank, min, max, rankFilter);
}

}
