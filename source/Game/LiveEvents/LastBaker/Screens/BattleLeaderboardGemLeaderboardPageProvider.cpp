/*
 * Keeps the latest entries of five fixed leaderboard pages in a map and answers questions about
 * their score range, rank range and the player nearest to a threshold. The constructor creates the
 * keys, and afterwards the map neither gains nor loses one: StorePage and Clear change just the
 * entries. The lookups go through TryGetPage and treat an unknown id and an empty page alike, as
 * nothing found.
 */
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemLeaderboardPageProvider.h"

#include "Game/EventKit/Leaderboards/LeaderboardsServiceUtil.h"

namespace Tarrowby {

BattleLeaderboardGemLeaderboardPageProvider::BattleLeaderboardGemLeaderboardPageProvider() {
    for (const std::string_view pageId : {TOP, CURRENT_BOTTOM, PAST_BOTTOM, CURRENT, FALLBACK})
        pages.emplace(pageId, Page());
}

void BattleLeaderboardGemLeaderboardPageProvider::Clear() {
    for (auto &[id, page] : pages)
        page.Entries.clear();
}

void BattleLeaderboardGemLeaderboardPageProvider::StorePage(std::string_view pageId,
                                                            std::vector<LeaderboardEntry> entries) {
    if (const auto found = pages.find(pageId); found != pages.end())
        found->second.Entries = std::move(entries);
}

const BattleLeaderboardGemLeaderboardPageProvider::Page *
BattleLeaderboardGemLeaderboardPageProvider::TryGetPage(std::string_view pageId) const {
    // The map's std::less<> lets find compare a string_view with the keys directly, without a
    // temporary string.
    const auto found = pages.find(pageId);
    // Map nodes don't move and no key is erased, so the pointer holds as long as the provider
    // lives, but the next StorePage or Clear changes the entries behind it.
    return found == pages.end() ? nullptr : &found->second;
}

bool BattleLeaderboardGemLeaderboardPageProvider::TryGetMinAndMaxScoreForPage(std::string_view pageId,
                                                                              int32_t maxThresholdRank, int64_t &min,
                                                                              int64_t &max) const {
    // The range starts inside out. An unknown or empty page leaves it so, because the && stops
    // before the helper call, so read min and max just after a true result.
    min = INT64_MAX;
    max = INT64_MIN;
    const Page *page = TryGetPage(pageId);
    return page && !page->Entries.empty() &&
           LeaderboardsServiceUtil::TryGetMinAndMaxScoreForEntries(page->Entries, min, max, maxThresholdRank);
}

bool BattleLeaderboardGemLeaderboardPageProvider::TryGetMinAndMaxRankForPage(std::string_view pageId,
                                                                             int32_t maxThresholdRank, int32_t &min,
                                                                             int32_t &max) const {
    min = INT32_MAX;
    max = INT32_MIN;
    const Page *page = TryGetPage(pageId);
    return page && !page->Entries.empty() &&
           LeaderboardsServiceUtil::TryGetMinAndMaxRankForEntries(page->Entries, min, max, maxThresholdRank);
}

bool BattleLeaderboardGemLeaderboardPageProvider::TryGetPlayerIdNearZone(std::string_view pageId, int32_t thresholdRank,
                                                                         bool isAboveZone,
                                                                         std::string &playerId) const {
    playerId.clear();
    const Page *page = TryGetPage(pageId);
    if (!page || page->Entries.empty())
        return false;
    int64_t closest = INT64_MAX;
    for (const LeaderboardEntry &entry : page->Entries) {
        // With a threshold of 10 and isAboveZone set, rank 8 gives 2, rank 10 gives 0 and rank 12
        // gives -2, which is skipped as the wrong side.
        const int64_t distance =
            isAboveZone ? int64_t(thresholdRank) - entry.Rank : int64_t(entry.Rank) - thresholdRank;
        // The >= keeps the first of two entries at the same distance.
        if (distance < 0 || distance >= closest)
            continue;
        closest = distance;
        playerId = entry.Id;
    }
    return true;
}

}
